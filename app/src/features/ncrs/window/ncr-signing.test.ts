/*
 * Runs the whole app through signing an NCR and checks what is left in the saved data, in the
 * exported workbook and on screen. The steps build on one another: two wrong PINs, a signature
 * broken off, a valid one, then a change to the signed record. The last part makes saving a PDF
 * fail and looks for the message.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { read, utils } from '@e965/xlsx'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { database } from '../../welding/testing/records.ts'
import { newNcr } from '../common/ncrs.ts'

test('each wrong PIN is logged, a cancelled signature is none, and the workbook vouches for no changed record', async () => {
  const { projects, ...none } = database({})
  const ncrs = [newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', title: 'Crack', status: 'Closed' })]
  // The second project is there so that the audit trail can be exported while the signed NCR's own
  // project is not selected.
  const data = { ...none, ncrs, projects: [...projects, { ...projects[0]!, id: 'other', name: 'Tank farm' }] }
  await using app = await openApp({ data })
  const { page } = app
  const openNcr = async () => {
    await app.act('go', { v: 'ncr' })
    await page.click('#ncr-register tbody tr')
  }
  const closed = () => page.waitForFunction(() => !document.querySelector('#modal[open]'))
  await addSigner(app)

  await openNcr()
  await page.click('[data-act=ncr-sign]')
  for (const [before, pin] of ['0000', '1111'].entries()) {
    await sign(app, pin)
    // The count is saved some time after the click, so it is polled: above 0 after the first PIN,
    // above 1 after the second.
    while (((await app.saved()).signers[0]!.fails ?? 0) <= before) await setTimeout(50)
  }
  const tries = (await app.saved()).auditLog.flatMap(({ changes = [] }) => changes)
  assert.deepEqual(tries, [
    ['fails', '', '1'],
    ['fails', '1', '2'],
  ])

  await page.locator('[name=pin]').fill('4711')
  // Both buttons are clicked in one go inside the page, so a signing that has to wait for anything
  // cannot finish before the dialog is closed. The count of one signature below then comes from
  // the second attempt alone.
  await page.$$eval('#modal :is([data-act=sig-go], [data-act=close-modal])', buttons => {
    for (const button of buttons.reverse()) (button as HTMLElement).click()
  })
  await closed()
  await openNcr()
  await page.click('[data-act=ncr-sign]')
  await sign(app)
  await closed()
  assert.equal((await app.saved()).signatures.length, 1)

  await openNcr()
  // This alters the title after signing, which the exported status must report.
  await page.type('#modal [name=title]', 'Deep ')
  await page.click('[data-act=save-record]')
  await closed()
  await page.select('#projectSel', 'other')
  app.dialogs.save = 'trail.xlsx'
  await app.act('go', { v: 'audit' })
  await app.act('audit-export')
  await app.hears('Exported')
  const { Sheets } = read(readFileSync(join(app.folder, 'trail.xlsx')))
  const rows = utils.sheet_to_json<Record<string, string>>(Sheets.Signatures!)
  assert.deepEqual(
    rows.map(({ Record, Status }) => [Record, Status]),
    [['NCR NCR-001', 'Record changed after signing']],
  )

  // The folder does not exist, so writing must fail, and the failure has to reach the user.
  app.dialogs.save = 'no such folder/trail.pdf'
  await page.select('#projectSel', 'p')
  await openNcr()
  await page.click('[data-act=ncr-pdf]')
  await page.waitForSelector('#failures ::-p-text(Could not save the PDF: )')
})
