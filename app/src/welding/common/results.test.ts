/*
 * Checks how the wording of an examination result is read, and how that result then counts for a
 * weld. A table of wordings goes through normResult, small literal welds through isReject,
 * isExamined and isComplete, and ndeHistoryAfter gets a weld together with the change about to be
 * made to it. The tests share no state, so their order does not matter.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weld } from '../testing/records.ts'
import type { ExamResult, WeldRecord } from './records.ts'
import { isComplete, isExamined, isReject, ndeHistoryAfter, normResult } from './results.ts'

test('words become the result that they mean, and a doubtful weld is never accepted', () => {
  // Each key is the result expected of its wordings. The Record type asks for a row for every
  // ExamResult, the empty one included.
  const results: Record<ExamResult, string[]> = {
    Accept: [
      'Accepted',
      'acc.',
      'A',
      'PASS',
      'ok',
      'Sat.',
      'NRI',
      'good',
      'Accepted, report RT-12',
      'No rejectable indications',
      ...['i. O.', 'in Ordnung', 'erfüllt', 'e'],
    ],
    Reject: [
      ...['Rejected', 'R', 'fail', 'Unsatisfactory', 'REJ / see report 3', 'Accepted film 1, rejected film 2'],
      ...['n.i.O.', 'nicht i.O.', 'nicht in Ordnung', 'nicht erfüllt', 'nicht bestanden', 'ne'],
      ...['Unacceptable', 'Not OK', 'not yet accepted', 'no good', 'Non-acceptable'],
      ...[
        'Reject - repair required',
        'Repair',
        'to be repaired',
        'not repaired',
        'Repaired - rejected again',
        'Repair not accepted',
      ],
    ],
    'Repaired - Accept': [
      ...['Repaired - Accept', 'repaired', 'Rep. OK', 'Accept after repair', 'Rejected, repaired, accepted'],
      ...['Not acceptable; repaired'],
    ],
    '': ['', 'later', 'pending', 'N/A', 'n.a.', '--', 'see report RT-1', 'awaiting a report', 'broken film'],
  }
  for (const [result, texts] of Object.entries(results)) {
    // The wording is also the failure message; without it a failure would show two results but not
    // the text that was misread.
    for (const text of texts) assert.equal(normResult(text), result, text)
  }
  assert.equal(normResult(undefined), '')
})

test('a repaired weld stays a reject; a weld that failed visual inspection is never complete', () => {
  // Without "as const" the result would widen to string and no longer fit the parameter type.
  const repaired = { ndeSelected: true, ndeResult: 'Repaired - Accept' } as const
  assert.equal(isReject(repaired), true)
  assert.equal(isExamined(repaired), true)
  // A result alone is not enough: the weld must also still be selected.
  assert.equal(isExamined({ ndeSelected: false, ndeResult: 'Accept' }), false)
  assert.equal(isComplete({ weldDate: '2026-05-01', visual: 'Reject' }), false)
  // A blank visual result does not hold a weld back, only a Reject does.
  assert.equal(isComplete({ weldDate: '2026-05-01', visual: '' }), true)
  assert.equal(isComplete({ weldDate: '' }), false)
})

test('a result over a reject leaves the reject in the history', () => {
  const rejected = weld(1, { ndeMethod: 'RT', ndeResult: 'Reject', ndeReport: 'RT-7', ndeDate: '2026-05-03' })
  const kept = [{ method: 'RT', result: 'Reject', report: 'RT-7', date: '2026-05-03' }]
  // The change is spread last, so a case that names no report keeps RT-7 and counts as the same
  // report.
  const after = (next: Partial<WeldRecord>, from = rejected) => ndeHistoryAfter(from, { ndeReport: 'RT-7', ...next })
  assert.deepEqual(after({ ndeResult: 'Repaired - Accept', ndeReport: 'RT-9' }), kept)
  assert.deepEqual(after({ ndeResult: 'Reject', ndeReport: 'RT-9' }), kept, 'rejected again')
  assert.equal(after({ ndeResult: 'Reject' }), undefined)
  assert.equal(after({ ndeResult: 'Reject' }, { ...rejected, ndeReport: '' }), undefined, 'its report number follows')
  // Clearing a result replaces nothing, so no history entry arises.
  assert.equal(after({ ndeResult: '' }), undefined)
  assert.equal(after({ ndeResult: 'Reject' }, { ...rejected, ndeResult: 'Accept' }), undefined)
})
