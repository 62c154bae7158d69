/*
 * Drives the whole app through its pages to check the audit trail and the storing of signers. Each
 * test opens its own app on a small database, acts as a user would, then compares the saved data
 * or the text on the screen. An app opened with "await using" is closed when its block ends, even
 * when an assertion fails.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { database, weld } from '../../welding/testing/records.ts'

/** Ann signs with 4711. */
async function addSigner(app: TestApp): Promise<void> {
  await app.act('signer-edit')
  const { page } = app
  await page.type('#modal [name=name]', 'Ann Lee')
  await page.type('#modal [name=role]', 'QC Manager')
  await page.type('#modal [name=pin]', '4711')
  // The repeat differs on purpose: the form must refuse it and stay open before the right PIN is
  // tried.
  await page.type('#modal [name=repeat]', '4712')
  await app.act('save-record')
  await page.waitForSelector('.field-error ::-p-text(The two PINs do not match)')
  await page.type('#modal [name=repeat]', '\u0008\u0008\u0008\u0008')
  // Selecting what the field holds makes the next typing replace it, so the repeat ends as 4711
  // whatever the backspaces left behind.
  await page.$eval('#modal [name=repeat]', field => (field as HTMLInputElement).select())
  await page.type('#modal [name=repeat]', '4711')
  // Twice, as a double click does: one signer.
  await app.act('save-record')
  await app.act('save-record')
  // The dialog has to be gone before a caller goes on, as the next step may open it again.
  await page.waitForFunction(() => !document.querySelector('#modal[open]'))
}

test('who changed what is logged, and what is typed into a field counts once', async () => {
  await using app = await openApp({ data: database({ welds: [weld('1')] }) })
  const { page } = app
  await app.act('go', { v: 'audit' })
  // This name is what the log entries carry as their author, so it is typed before anything is
  // changed.
  await page.type('[data-input=my-name]', 'Ann Lee')
  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id: '1' })
  await page.click('summary ::-p-text(Fit-up and visual)')
  await page.select('#weldForm [name=visual]', 'Reject')
  await page.type('#weldForm [name=visualReason]', 'undercut')
  await app.act('save-weld')
  await app.act('go', { v: 'settings' })
  await page.type('[data-proj=client]', 'Sample Power')
  await app.act('go', { v: 'audit' })
  // The line class of the weld became one of the project's.
  const log = (await app.saved()).auditLog.filter(({ changes }) => !changes?.[0]?.[0].startsWith('settings'))
  // Two records were changed, so two entries are expected, although three fields were filled in
  // and two of them letter by letter.
  assert.deepEqual(
    log.map(({ by, coll, action, label }) => [by, coll, action, label]),
    [
      ['Ann Lee', 'welds', 'changed', '1 · ISO-1'],
      ['Ann Lee', 'projects', 'changed', 'Boiler house'],
    ],
  )
  // Both fields of the weld stand in one entry, each as name, old value and new value.
  assert.deepEqual(log[0]!.changes, [
    ['visual', 'Accept', 'Reject'],
    ['visualReason', '', 'undercut'],
  ])
  assert.deepEqual(log[1]!.changes, [['client', '', 'Sample Power']])
  assert.match((await app.texts('.trail td')).join(), /Visual: Accept → Reject/)
})

test('a record that another one names is told as people call it', async () => {
  // The id looks nothing like the weld number, so the check for R-7 fails if the trail shows the
  // id of the weld it refers to.
  const rejected = weld('k3x9q0z1a2b3', { weldNo: 'R-7', drawing: '', ndeSelected: true, ndeResult: 'Reject' })
  await using app = await openApp({ data: database({ welds: [rejected, weld('2'), weld('3')] }) })
  await app.act('go', { v: 'welds' })
  await app.act('autoselect')
  await app.act('go', { v: 'audit' })
  assert.match((await app.texts('.trail td')).join(), /Selected for the reject of: — → R-7/)
})

test('what was typed last is logged, too, when the computer fails before the field is left', async () => {
  // A folder of its own lets the test read the data file from the disk while the app is still
  // running.
  const folder = mkdtempSync(join(tmpdir(), 'tolvex-typed-'))
  const file = join(folder, 'qc-data.json')
  try {
    await using app = await openApp({ folder, data: database({}) })
    await app.act('go', { v: 'settings' })
    await app.page.type('[data-proj=client]', 'Sample Power')
    // Nothing clicks or leaves the field here; the loop looks every 50 ms until the typed text has
    // reached the file by itself.
    while (!readFileSync(file, 'utf8').includes('Sample Power')) await setTimeout(50)
    const left: Database = JSON.parse(readFileSync(file, 'utf8'))
    // The value is on the disk but its log entry is not. This state is what the second app starts
    // from, as it would after a failure.
    assert.deepEqual(left.auditLog, [])
    await using again = await openApp({ data: left })
    await again.act('go', { v: 'audit' })
    // Exactly one entry may appear: the missing change is logged once at the next start, and
    // nothing else with it.
    const [entry, ...others] = await again.texts('.trail tbody tr')
    assert.match(entry!, /Client: — → Sample Power/)
    assert.deepEqual(others, [])
  } finally {
    // Both apps are closed at the end of the try block, before this runs, so the folder is no
    // longer in use when it goes.
    rmSync(folder, { recursive: true, force: true })
  }
})

test('a signer is stored once, with a PIN that nobody can read', async () => {
  await using app = await openApp({ data: database({}) })
  await addSigner(app)
  // Somebody else's PIN under her name would sign on the strength of her certificates.
  await app.act('signer-edit')
  // Lower case on purpose: the same name in other letters must still count as the same signer.
  await app.page.type('#modal [name=name]', 'ann lee')
  await app.page.type('#modal [name=pin]', '9999')
  await app.page.type('#modal [name=repeat]', '9999')
  await app.act('save-record')
  await app.page.waitForSelector('.field-error ::-p-text(Ann Lee is a signer already)')
  const { signers, auditLog } = await app.saved()
  assert.deepEqual([signers.length, signers[0]!.active, signers[0]!.pinHash.length], [1, true, 64])
  // The quotes in the pattern matter: they catch a stored field called pin or repeat, but let
  // pinHash pass.
  assert.doesNotMatch(JSON.stringify([signers, auditLog]), /4711|"pin"|"repeat"/)
})
