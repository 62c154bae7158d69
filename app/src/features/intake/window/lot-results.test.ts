/*
 * Opens the app on two welds with the same examinations, edits the method of a line class in the
 * settings, and compares what is then saved for each weld.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, exam, weld } from '../../welding/testing/records.ts'

test('an examination on record is that of the lot once the rules ask for its method', async () => {
  const exams = [exam('PMI', 'Accept'), exam('PAUT', 'Accept', { report: 'PAUT-1' })]
  // With RT alone asked for, PAUT starts out as an additional examination.
  const lineClasses = [{ lineClass: 'B2', method: 'RT', pct: 100 }]
  const data = database({ welds: [weld(1, { exams }), weld(2, { exams, lineClass: 'A1' })] }, { lineClasses })
  await using app = await openApp({ data })
  await app.act('go', { v: 'settings' })
  await app.page.locator('[data-lc=method]').fill('RT or UT')
  const { welds } = await app.saved()
  // PAUT leaves the list of the first weld and PMI remains; class A1 has no rule, so the second
  // keeps both.
  assert.deepEqual(
    welds.map(({ ndeSelected, ndeMethod, ndeReport, exams = [] }) => [ndeSelected, ndeMethod, ndeReport, exams.length]),
    [
      [true, 'PAUT', 'PAUT-1', 1],
      [undefined, undefined, undefined, 2],
    ],
  )
})
