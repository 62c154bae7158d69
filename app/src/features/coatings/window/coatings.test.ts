/*
 * Drives the coatings screens through one long scenario in which every stage needs the records
 * left by the one before. The starter systems come first, because the form offers its system
 * picker only when the library holds a system. A report is then typed, filled from a system,
 * saved, found again on the dashboard, and edited once more. Both sides are checked: the texts on
 * the page and the data that was saved.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { instrument } from '../../instruments/testing/records.ts'
import { database } from '../../welding/testing/records.ts'

const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

test('a report is filled in from its coating system, and checked while it is typed', async () => {
  // The report takes today as its date, which lies after this due date, so the gauge has to be
  // flagged.
  const equipment = [instrument('DFT-01', { calDue: '2025-01-01' })]
  await using app = await openApp({ data: { ...database({}), equipment }, size: { width: 1400, height: 1600 } })
  const { page } = app
  const cell = (grid: string, row: number, key: string) =>
    `[data-grid=${grid}] tbody tr:nth-child(${row}) [data-k=${key}]`
  await app.act('go', { v: 'coatings' })
  await app.act('coatings-tab', { v: 'systems' })
  await page.click('#main [data-act=csys-starters]')
  await app.act('coat-new')
  await page.click('[data-act=save-record]')
  assert.deepEqual(await app.texts('.field-error'), ['Say which item or area was coated'])
  await page.type('[name=item]', 'Tank T-101 shell')
  // Mixes decimal commas, a comma between readings and the bar between spots; two spots must come
  // out of it.
  await page.type(cell('coats', 1, 'spots'), '6,1 6,2 | 9.0 9.1,9.2')
  await page.type(cell('coats', 2, 'product'), 'Batch 7')
  await page.type(cell('ambient', 1, 'time'), '07:00')
  for (const [key, value] of [
    ['airF', '70'],
    ['rh', '50'],
    ['steelF', '55'],
  ] as const)
    await page.type(cell('ambient', 2, key), value)
  // Air at 70 °F and 50 % humidity has its dew point at 50.5 °F; steel at 55 °F is 4.5 above that,
  // short of the 5 required.
  assert.deepEqual(await app.texts('[data-grid=ambient] tbody tr:nth-child(2) .result'), ['50.5', '4.5'])
  assert.match((await app.texts('#modal .problem')).join(), /Steel 55°F is only 4.5°F above/)

  const { coatSystems } = await app.saved()
  await page.select('[name=sysId]', coatSystems[1]!.id)
  // Picking the system gives the first coat its minimum of 8 mils. 80 % of that is 6.4, which both
  // readings of the first spot, 6.1 and 6.2, miss.
  await page.waitForSelector(
    '#modal .problem ::-p-text(First coat: Spot 1: 6.2 mils is below 80% of the 8 mil minimum)',
  )
  await page.type('[name=gauges]', 'DFT-01')
  await page.select('[name=result]', 'Accept')
  await page.click('[data-act=save-record]')
  await closed(app)
  const [report] = (await app.saved()).coatings
  assert.equal(report?.system, 'Immersion — two-coat epoxy')
  assert.match(report.prep, /SP 5/)
  // 'Batch 7' has given way to the product of the system, while the two typed spots have stayed
  // with the first coat.
  assert.deepEqual(
    report.coats.map(({ name, product, min, spots }) => [name, product, min, spots.length]),
    [
      ['First coat', 'Novolac epoxy', '8', 2],
      ['Second coat', 'Novolac epoxy', '8', 0],
    ],
  )
  assert.deepEqual(report.profile, { min: '3', max: '4.5', readings: [] })
  assert.equal(report.ambient.length, 1, 'a time alone is no reading')

  await app.act('go', { v: 'dashboard' })
  await page.waitForSelector('.flag ::-p-text(Coating report CR-001 (Tank T-101 shell) accepted with)')
  await page.waitForSelector('.flag ::-p-text(gauge DFT-01 — DFT-01 calibration expired 2025-01-01)')

  // Later only the holiday test is added.
  await app.act('coat-edit', { id: report.id })
  await page.select('[name="holiday.result"]', 'Fail')
  await page.click('[data-act=save-record]')
  await closed(app)
  const [later] = (await app.saved()).coatings
  // Nothing but the holiday result may differ: fields shown as text, such as spots, must survive
  // opening and saving unchanged.
  assert.deepEqual(later, { ...report, holiday: { ...report.holiday, result: 'Fail' } })
  await app.act('go', { v: 'coatings' })
  await app.act('coatings-tab', { v: 'board' })
  assert.equal((await app.texts('#coatedItems tbody td')).at(-1), 'Repair / retest')
})
