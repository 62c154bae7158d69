/*
 * Deletes a project through the running app and checks that its welds live on as continuity
 * entries, and that the remaining project then has no finding about welders.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { evaluate } from '../common/evaluate.ts'
import { database, project, weld } from '../testing/records.ts'

test('welders stay current when the project that kept them so is deleted', async () => {
  // The 11th lies between the first and the last day of May and is left out. June has a single
  // day, both first and last, which must still be logged only once.
  const days = ['2026-05-04', '2026-05-11', '2026-05-28', '2026-06-09']
  const welds = [
    ...days.map((weldDate, at) => weld(at, { id: weldDate, projectId: 'q', weldDate })),
    weld('later', { weldDate: '2026-11-03' }),
  ]
  const data = { ...database({ welds }), currentProjectId: 'q' }
  data.projects.push({ ...project(), id: 'q', name: 'North Yard' })
  await using app = await openApp({ data })
  await app.act('del-project')
  await app.page.keyboard.type('North Yard')
  await app.page.keyboard.press('Enter')
  const saved = await app.saved()
  assert.deepEqual(
    saved.continuity.map(({ stamp, process, date, ref }) => [stamp, process, date, ref].join(' ')),
    ['2026-05-04', '2026-05-28', '2026-06-09'].map(day => `D101 GTAW ${day} North Yard`),
  )
  assert.deepEqual(
    evaluate(saved, 'p').filter(({ category }) => category === 'Welder'),
    [],
  )
})
