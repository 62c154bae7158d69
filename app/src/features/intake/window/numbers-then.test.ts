/*
 * Checks how a report is matched after welds were renumbered. Four reports are dropped on one weld
 * log, the review has to show present and former numbers side by side, and the saved log shows
 * which weld got which report. The day of the report, the day of welding and the welder are what
 * can tell the two numberings apart.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { drop, ndeReport, printed } from '../testing/papers.ts'

test('an old report means the welds by the numbers that they had on its day', async () => {
  // The weld bore this number until 10 June.
  const since = (weldNo: string) => ({ formerNumbers: [{ weldNo, until: '2026-06-10' }] })
  const welds = [
    weld('1', { weldDate: '2026-05-01' }),
    weld('2', { weldDate: '2026-06-12' }),
    weld('3', { weldDate: '2026-05-02', ...since('2') }),
    weld('4', { weldDate: '2026-05-03', ...since('3') }),
    // Either numbering is possible for a report on these.
    weld('7', { drawing: 'ISO-2', weldDate: '2026-05-01', welders: 'K7', ...since('8') }),
    weld('8', { drawing: 'ISO-2', weldDate: '2026-05-01', welders: 'K8', ...since('7') }),
  ]
  await using app = await openApp({ data: database({ welds }) })
  const report = (number: string, date: string, ...rows: string[]) =>
    printed(
      ndeReport(
        { number, date },
        rows.map(row => [...row.split(' '), 'Accept']),
      ),
    )
  // On 2 June the numbers 2 and 3 meant the present 3 and 4; the present 2 was welded only on 12
  // June. In RT-4 the welder K8 points to the present 8, while D101 in RT-3 fits neither weld.
  await drop(app, {
    'old.pdf': await report('RT-1', '2026-06-02', '2 ISO-1 D101', '3 ISO-1 D101'),
    'new.pdf': await report('RT-2', '2026-06-15', '2 ISO-1 D101'),
    'unsure.pdf': await report('RT-3', '2026-06-03', '7 ISO-2 D101'),
    'told.pdf': await report('RT-4', '2026-06-03', '8 ISO-2 K8'),
  })
  await app.page.waitForSelector('#review')
  assert.match((await app.texts('#review tbody')).join(), /3 \(then 2\).*4 \(then 3\).*8 \(then 7\)/s)
  // Only RT-3 is left open.
  assert.equal((await app.texts('#review .problem')).length, 1)
  await app.act('review-save')
  const reports = (await app.saved()).welds.map(({ weldNo, ndeReport = '' }) => `${weldNo} ${ndeReport}`.trim())
  // RT-3 is missing because its row was not applied, so weld 7 stays empty.
  assert.deepEqual(reports, ['1', '2 RT-2', '3 RT-1', '4 RT-1', '7', '8 RT-4'])
})
