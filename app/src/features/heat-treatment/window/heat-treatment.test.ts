/*
 * Drives the heat treatment screen in a running app, from choosing a rule to the data that is
 * saved. The first test goes through one recording in order, and each step builds on the ticks and
 * rows that the one before has left. The second deletes a rule in the middle of an edit.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, exam, weld } from '../../welding/testing/records.ts'

test('a common rule tells which welds need a hardness test, and one set of readings is recorded on those ticked', async () => {
  const welds = [weld('W-10'), weld('W-2'), weld('W-3', { pNo: '8' }), weld('W-4', { exams: [exam('HT', 'Accept')] })]
  await using app = await openApp({ data: database({ welds }) })
  const { page } = app
  await app.act('go', { v: 'heat' })
  await page.waitForSelector('#main ::-p-text(Add rules above)')
  // The value is a position in HEAT_PRESETS: 5 is the sour service rule, P-No 1 with at most 200
  // HB.
  await page.select('[data-input=heat-preset]', '5')
  const outstanding = () => app.texts('#heatWelds tbody tr:not(.gap) td:nth-child(2)')
  await page.waitForSelector('#heatWelds')
  // W-3 has P-No 8 and W-4 its accept, so two remain; W-2 is listed before W-10 though it is
  // stored after it.
  assert.deepEqual(await outstanding(), ['W-2', 'W-10'])
  assert.deepEqual((await app.texts('.flag, .tile')).slice(0, 3), [
    'Welds with a requirement3',
    'PWHT due0',
    'Hardness due2',
  ])

  await app.act('heat-record', { v: 'HT' })
  assert.equal(await app.said(), 'Tick the welds first')
  await page.click('#heatWelds th [data-act=heat-tick-all]')
  // The box of a row ticks it, and does not open the weld.
  await page.click('#heatWelds-W-10 .tick-row')
  // The first click took the tick away and this one sets it again, so both welds are still
  // selected for the recording.
  await page.click('#heatWelds-W-10 .tick-row')
  assert.equal(await page.$('#weldForm'), null)
  await page.click('#main ::-p-text(Record hardness for selected)')
  await page.type('#modal [name=report]', 'HT-7')
  await page.type('#modal [name=readings]', '198, 205')
  await page.click('#modal ::-p-text(Record for 2 welds)')
  await page.waitForSelector('#heatWelds .tag.bad')
  assert.match((await app.said()) ?? '', /^HT recorded on 2 welds/)
  // One reading is over the limit of 200.
  assert.deepEqual(await outstanding(), ['W-2', 'W-10'])
  const [first, , other] = (await app.saved()).welds
  const { report, result } = first?.exams?.[0] ?? {}
  // The test enters no result: 205 against a limit of 200 makes it a Reject. W-3, third in the
  // saved data, must stay without exams.
  assert.deepEqual([report, result, other?.exams], ['HT-7', 'Reject', undefined])
  await app.act('go', { v: 'dashboard' })
  await page.waitForSelector('.flag ::-p-text(hardness 205 HB is over the 200 HB limit)')
})

test('a rule that goes while it is typed into takes only itself along', async () => {
  const heatRules = [{ label: 'First' }, { label: 'Second' }]
  await using app = await openApp({ data: database({}, { heatRules }) })
  const { page } = app
  await app.act('go', { v: 'heat' })
  const last = await page.waitForSelector('[data-rule=label][data-i="1"]')
  await last?.type(' of all')
  // Deleted with the cursor still in the field: the label just typed must not bring the row back,
  // nor cost the first rule.
  await app.act('hr-del', { i: '1' })
  assert.equal(await app.said(), 'Heat rule deleted Undo')
  assert.equal((await page.$$('[data-rule=label]')).length, 1)
})
