/*
 * Drives the app in a browser: turns a project into a pipeline, edits its settings and one joint,
 * then reads back the saved data and the dashboard. The steps build on each other, as the joints
 * table appears only once the pipeline is on.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, weld } from '../../welding/testing/records.ts'

test('a project becomes a pipeline, and its joints get their place along the line', async () => {
  // Stations sort as numbers, so 9+900 comes before 10+250, which plain text order would reverse;
  // W-2 has none and comes last.
  const welds = [weld('W-1', { station: '10+250' }), weld('W-2'), weld('W-3', { station: '9+900', ndeSelected: true })]
  await using app = await openApp({ data: database({ welds }) })
  const { page } = app
  await app.act('go', { v: 'pipeline' })
  await page.click('#main [data-k=on]')
  await page.waitForSelector('#pipelineJoints')
  assert.deepEqual(await app.texts('#pipelineJoints td:first-child'), ['W-3', 'W-1', 'W-2'])
  await page.select('#main [data-k=system]', 'liquid')
  assert.match((await app.texts('#main .card p')).join(), /^Minimum NDE: 10% — 49 CFR 195.234\(d\)/)
  // Whoever types on is not interrupted by the redraw.
  await page.$eval('#main [data-k=code]', field => (field as HTMLInputElement).select())
  await page.type('#main [data-k=code]', 'CSA Z662', { delay: 60 })
  await page.type('#pipelineJoints-W-2 [data-k=station]', '10+300')
  await page.click('#pipelineJoints-W-2 [data-k=tieIn]')
  const { projects, welds: stored } = await app.saved()
  // Class location and method were never touched and come from the defaults.
  const pipeline = { on: true, system: 'liquid', classLocation: 1, code: 'CSA Z662', method: 'RT' }
  assert.deepEqual(projects[0]?.settings.pipeline, pipeline)
  assert.equal(stored[1]?.station, '10+300')
  await app.act('go', { v: 'dashboard' })
  await page.waitForSelector('.flag ::-p-text(Weld W-2 at station 10+300 is a tie-in weld)')
})
