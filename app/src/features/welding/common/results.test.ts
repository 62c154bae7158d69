/*
 * Pins down how the result of an examination, once stored or typed, counts for a weld: as a
 * reject, as examined, as still open or as closed. Most cases build a weld with the record
 * helpers, pass it to a function of results.ts and compare what stands afterwards. Two rules run
 * through them: a reject is closed by a later accept of the same method or by a newer issue of its
 * report, and a result that is typed over may have to leave the old one in the history.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { exam, weld } from '../testing/records.ts'
import type { ExamEntry, WeldRecord } from './records.ts'
import { afterTyping, isComplete, isExamined, isReject, openRejects, otherExams } from './results.ts'

test('a repaired weld stays a reject; a weld that failed visual inspection is never complete', () => {
  const repaired = { ndeSelected: true, ndeResult: 'Repaired - Accept' } as const
  assert.equal(isReject(repaired), true)
  assert.equal(isExamined(repaired), true)
  // An accept counts only where the weld was selected, whereas a reject counts as selected by
  // itself.
  assert.equal(isExamined({ ndeSelected: false, ndeResult: 'Accept' }), false)
  assert.equal(isComplete({ weldDate: '2026-05-01', visual: 'Reject' }), false)
  // Only a visual reject holds a weld back; an inspection not yet recorded does not.
  assert.equal(isComplete({ weldDate: '2026-05-01', visual: '' }), true)
  assert.equal(isComplete({ weldDate: '' }), false)
})

test('a later accept by the same method closes a reject, in whatever order the reports came', () => {
  const open = (exams: ExamEntry[], fields: Partial<WeldRecord> = {}) =>
    openRejects(weld(1, { ...fields, exams })).map(({ report }) => report)
  const rejected = exam('PT', 'Reject', { report: 'PT-1', date: '2026-05-02' })
  const accepted = exam('PT', 'Accept', { report: 'PT-2', date: '2026-05-09' })
  assert.deepEqual(open([rejected]), ['PT-1'])
  assert.deepEqual(open([rejected, accepted]), [])
  assert.deepEqual(open([accepted, rejected]), [], 'the reports came the wrong way round')
  // Both are of 2026-05-09 here, so PT-2 counts as later than PT-1 although it is listed first.
  assert.deepEqual(open([accepted, { ...rejected, date: accepted.date }]), [], 'of one day, the numbers tell')
  assert.deepEqual(
    open([
      { ...rejected, report: '' },
      { ...accepted, date: '' },
    ]),
    [],
    'else the order of the lines',
  )
  // The same two lines swapped: the accept now stands before the reject and no longer closes it,
  // so the reject stays open with its empty report number.
  assert.deepEqual(
    open([
      { ...accepted, date: '' },
      { ...rejected, report: '' },
    ]),
    [''],
  )
  assert.deepEqual(open([{ ...accepted, date: '2026-05-01' }, rejected]), ['PT-1'], 'rejected after an accept')
  assert.deepEqual(open([rejected, accepted, { ...rejected, report: 'PT-3', date: '2026-05-12' }]), ['PT-3'])
  assert.deepEqual(open([rejected, { ...accepted, method: 'MT' }]), ['PT-1'], 'by another method')
  assert.deepEqual(open([rejected, { ...accepted, result: '' }]), ['PT-1'], 'still pending')
  // The lot's result lives in the weld's own fields, not in exams, yet the RT accept of 2026-05-09
  // closes its reject of 2026-05-02.
  const lot = { ndeMethod: 'RT', ndeResult: 'Reject', ndeReport: 'RT-1', ndeDate: '2026-05-02' } as const
  assert.deepEqual(open([{ ...accepted, method: 'RT' }], lot), [], 'of the lot, examined again beside it')
})

test('a result that is typed over a reject leaves it in the history, and by another report is of the repaired weld', () => {
  const rejected = weld(1, { ndeMethod: 'RT', ndeResult: 'Reject', ndeReport: 'RT-7', ndeDate: '2026-05-03' })
  const ndeHistory = [{ method: 'RT', result: 'Reject', report: 'RT-7', date: '2026-05-03' }]
  // The report stays RT-7 unless a case names another. Only history and result are compared, as
  // another report also blanks the revision, technician and document.
  const after = (next: Partial<WeldRecord>, from = rejected) => {
    const { ndeHistory, ndeResult } = afterTyping(from, { ndeReport: 'RT-7', ...next })
    return { ...(ndeHistory && { ndeHistory }), ...(ndeResult && { ndeResult }) }
  }
  assert.deepEqual(after({ ndeResult: 'Accept', ndeReport: 'RT-9' }), { ndeHistory, ndeResult: 'Repaired - Accept' })
  assert.deepEqual(after({ ndeResult: 'Accept' }), { ndeHistory }, 'the same report is corrected')
  assert.deepEqual(after({ ndeResult: 'Repaired - Accept', ndeReport: 'RT-9' }), { ndeHistory })
  assert.deepEqual(after({ ndeResult: 'Reject', ndeReport: 'RT-9' }), { ndeHistory }, 'rejected again')
  assert.deepEqual(after({ ndeResult: 'Reject' }), {})
  // Filling in a missing report number with the same result is no new examination, so nothing goes
  // to the history.
  assert.deepEqual(after({ ndeResult: 'Reject' }, { ...rejected, ndeReport: '' }), {}, 'its report number follows')
  assert.deepEqual(after({ ndeResult: '' }), {})
  const accepted = { ...rejected, ndeResult: 'Accept', ndeDate: '2024-05-04' } as const
  // Two days after the accept and under the same report, the reject is a correction; past 30 days,
  // as below, it is a new reading and the accept is kept.
  assert.deepEqual(after({ ndeResult: 'Reject', ndeDate: '2024-05-06' }, accepted), {})
  const disputed = after({ ndeResult: 'Reject', ndeDate: '2026-02-10' }, accepted)
  assert.deepEqual(
    disputed.ndeHistory?.map(({ result, date }) => [result, date]),
    [['Accept', '2024-05-04']],
  )
})

test('an accept in the lot closes the reject of an additional examination by its method', () => {
  const exams = [exam('PAUT', 'Reject', { report: 'U-1', date: '2026-05-02' }), exam('HT', 'Accept')]
  // The lot's own accept closes the PAUT reject but is not listed itself, since otherExams names
  // only entries of exams.
  const repaired = weld(1, { exams, ndeMethod: 'PAUT', ndeResult: 'Repaired - Accept', ndeDate: '2026-05-09' })
  assert.equal(otherExams(repaired), 'HT Accept')
})

test('the next issue of a report replaces what the first said, whichever line comes last', () => {
  const first = exam('HT', 'Reject', { report: 'HT-5', date: '2025-04-19', readings: '296 HB' })
  // Report number and date stay those of the first issue, so only the revision tells the two
  // apart.
  const next = (result: 'Accept' | 'Reject') => ({ ...first, result, revision: '1', readings: '269 HB' })
  const rejects = (...exams: ExamEntry[]) => openRejects({ exams }).map(({ revision }) => revision)
  assert.deepEqual([rejects(next('Accept'), first), rejects(first, next('Accept'))], [[], []])
  assert.deepEqual([rejects(next('Reject'), first), rejects(first)], [['1'], [undefined]])
})
