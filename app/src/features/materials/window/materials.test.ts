/*
 * Takes two certificates through the whole app: a PDF is dropped, its heats are reviewed and
 * corrected, saved into the register and then edited there. All steps share one open app and its
 * saved data, so each relies on those before it. The texts on screen are checked along the way,
 * and the stored records after each save.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { drop, printed, tableOf } from '../../intake/testing/papers.ts'
import { database, weld } from '../../welding/testing/records.ts'

/**
 * Prints one certificate as HTML; the cells of each heat must follow the order of the column
 * headings.
 */
const report = (certNo: string, ...heats: string[][]): string =>
  `<h2>Northmoor Steel Works</h2><h3>Mill Test Report</h3><p>Certificate No: ${certNo}</p><p>Specification: ASTM A106 Gr B</p>
    ${tableOf([['Heat No', 'Size', 'Schedule', 'C', 'Mn', 'P', 'S', 'Yield ksi', 'Tensile ksi'], ...heats])}`

test('heats of mill test reports are checked against their specification and traced to welds', async () => {
  // Already in the register, with a PO, silicon and boron that the certificates do not give, to
  // see that saving keeps them.
  const materials = [
    { id: 'm', projectId: 'p', heat: 'K48213', poNo: '7781', chem: { C: '0.2', Si: '0.21', B: '0.0004' } },
  ]
  const welds = [weld('W-1', { heat1: 'k48213', heat2: 'Z99' })]
  await using app = await openApp({ data: database({ welds, materials }) })
  const pages = [
    report('NM-1', ['K48213', '4', '40', '0.18', '0.95', '0.012', '0.008', '42.5', '66.1']),
    report('NM-2', ['K48290', '6', '40', '0.36', '0.84', '0.011', '0.009', '44.1', '67.0']),
  ]
  // The page break puts the certificates on separate pages of one PDF, which the review has to
  // show as two.
  await drop(app, { 'package.pdf': await printed(pages.join('<div style="break-after: page"></div>')) })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('.review-head b'), [
    'Northmoor Steel Works · Cert NM-1',
    'Northmoor Steel Works · Cert NM-2',
  ])
  // K48290 has 0.36% carbon, over the 0.3% that the specification allows; K48213 is within its
  // limits.
  assert.deepEqual(await app.texts('#review .tag:is(.good, .bad):not(.review-head *)'), ['✓ A106-B', '1 out of spec'])
  // The certificate gives no PO, so the known one stays, while its 0.18% carbon takes the place of
  // 0.2%.
  assert.deepEqual(await app.texts('#review small'), ['stays 7781', 'was 0.2'])
  // The reviewer corrects a misread figure, and the check follows.
  const carbon = app.page.locator('#review [data-i="1"][data-k="C"]')
  await carbon.fill('0.16')
  assert.deepEqual(await app.texts('#review .tag:is(.good, .bad):not(.review-head *)'), ['✓ A106-B', '✓ A106-B'])
  await app.act('review-save')
  assert.equal(await app.said(), 'Material register: 2 heats saved Undo')
  // Z99 is on the weld but in neither certificate. K48213 is not named, although the weld writes
  // it in small letters.
  assert.match((await app.texts('.problem')).join(), /no MTR here: Z99/)

  const [known, added] = (await app.saved()).materials ?? []
  // Elements are merged one by one: carbon is replaced, Si and B stay, and Mn, P and S are new.
  assert.deepEqual(known?.chem, { C: '0.18', Si: '0.21', Mn: '0.95', P: '0.012', S: '0.008', B: '0.0004' })
  assert.deepEqual([known?.poNo, known?.certNo], ['7781', 'NM-1'])
  assert.deepEqual([added?.heat, added?.chem?.C, added?.docName], ['K48290', '0.16', 'package.pdf'])

  await app.act('mat-values', { id: 'm' })
  // 210 is taken as MPa, which is 30.5 ksi, yet the record keeps the text as it was typed.
  await app.page.locator('[name=ys]').fill('210')
  assert.match((await app.texts('dialog .problem')).join(), /Yield 30.5 ksi is below/)
  await app.page.$eval('[name="chem.Mn"]', field => (field as HTMLInputElement).select())
  await app.press('Backspace')
  await app.act('save-record')
  const [edited] = (await app.saved()).materials ?? []
  assert.equal(edited?.ys, '210')
  // An element cleared in this dialog leaves the record, whereas one that a report does not give
  // stays.
  assert.deepEqual(edited.chem, { C: '0.18', Si: '0.21', P: '0.012', S: '0.008', B: '0.0004' })
})
