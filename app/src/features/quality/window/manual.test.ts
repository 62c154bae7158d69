/*
 * Drives the QC manual screen in a running app and compares what it saves with what was done. A
 * single manual goes through its life: drafted from a template, signed, given a new revision that
 * is deleted, then revised and signed once more. Each stage works on the record that the stage
 * before it left, so the steps cannot be reordered. Stored values are read back through saved(),
 * while locks, errors and flags are read from the page.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database } from '../../welding/testing/records.ts'
import { addSigner, sign } from '../testing/signer.ts'

test('a manual is written, signed, revised, and the approved revision comes back when the draft goes', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  const manual = async () => (await app.saved()).qcManuals[0]!
  await addSigner(app)
  await app.act('go', { v: 'manual' })
  await app.act('man-new')
  await page.select('#modal [name=template]', 'iso')
  await app.act('save-record')
  await page.type('[data-input=manual][data-k=company]', 'Acme')
  await app.act('man-ins', { i: '0' })
  await page.type('[data-input=manual-section][data-i="1"][data-k=text]', 'Our sites')
  // The section inserted below index 0 sits at 1, and this move takes it to 0, where the next step
  // ticks its evidence. The 8 sections expected further down include it; if the undo failed, 7
  // would be left.
  await app.act('man-mv', { i: '1', d: '-1' })
  await page.click('[data-input=manual-evidence][data-i="0"][value=staff]')
  await app.act('man-sdel', { i: '2' })
  await app.act('undo')
  const { company, sections } = await manual()
  assert.deepEqual(
    [company, sections.length, sections[0]!.text, sections[0]!.evidence],
    ['Acme', 8, 'Our sites', ['staff']],
  )

  await app.act('man-sign')
  await sign(app)
  await page.waitForSelector('#main .signature')
  assert.equal(await page.$$eval('#main textarea:enabled', found => found.length), 0)
  const approved = await manual()
  assert.deepEqual([approved.status, approved.approvedBy], ['Approved', 'Ann Lee'])

  await app.act('man-rev')
  // Saving without a note must be refused and leave the dialog open, since the next steps type
  // into that same dialog.
  await app.act('save-fields')
  assert.deepEqual(await app.texts('.field-error'), ['Describe the revision'])
  await page.type('#modal [name=note]', 'New shop')
  await app.act('save-fields')
  await page.waitForSelector('[data-act=man-del]')
  assert.deepEqual([(await manual()).rev, (await manual()).status], ['1', 'Draft'])
  await app.act('man-del')
  // Compares the whole record, so anything that the deleted draft left behind would fail here, not
  // just a wrong status.
  assert.deepEqual(await manual(), approved)

  // The signature of a revision that was followed by another needs no second look.
  await app.act('man-rev')
  await page.type('#modal [name=note]', 'Another shop')
  await app.act('save-fields')
  // Makes the contents of revision 1 differ from what was signed before it. A comparison that
  // ignored revisions would then raise the flag that the last line rules out.
  await app.act('man-sdel', { i: '0' })
  await app.act('man-sign')
  await sign(app)
  await page.waitForSelector('#main .signature ::-p-text(revision 1)')
  await app.act('go', { v: 'dashboard' })
  // Waits until some flag is drawn; on a dashboard still empty the check below would pass without
  // testing anything.
  await page.waitForSelector('.flag')
  assert.doesNotMatch((await app.texts('.flag')).join(), /after Ann Lee signed/)
})
