import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weld } from '../testing/records.ts'
import type { WeldRecord } from './records.ts'
import { isComplete, isExamined, isReject, ndeHistoryAfter } from './results.ts'

test('a repaired weld stays a reject; a weld that failed visual inspection is never complete', () => {
  const repaired = { ndeSelected: true, ndeResult: 'Repaired - Accept' } as const
  assert.equal(isReject(repaired), true)
  assert.equal(isExamined(repaired), true)
  assert.equal(isExamined({ ndeSelected: false, ndeResult: 'Accept' }), false)
  assert.equal(isComplete({ weldDate: '2026-05-01', visual: 'Reject' }), false)
  assert.equal(isComplete({ weldDate: '2026-05-01', visual: '' }), true)
  assert.equal(isComplete({ weldDate: '' }), false)
})

test('a result over a reject leaves the reject in the history', () => {
  const rejected = weld(1, { ndeMethod: 'RT', ndeResult: 'Reject', ndeReport: 'RT-7', ndeDate: '2026-05-03' })
  const kept = [{ method: 'RT', result: 'Reject', report: 'RT-7', date: '2026-05-03' }]
  const after = (next: Partial<WeldRecord>, from = rejected) => ndeHistoryAfter(from, { ndeReport: 'RT-7', ...next })
  assert.deepEqual(after({ ndeResult: 'Repaired - Accept', ndeReport: 'RT-9' }), kept)
  assert.deepEqual(after({ ndeResult: 'Reject', ndeReport: 'RT-9' }), kept, 'rejected again')
  assert.equal(after({ ndeResult: 'Reject' }), undefined)
  assert.equal(after({ ndeResult: 'Reject' }, { ...rejected, ndeReport: '' }), undefined, 'its report number follows')
  assert.equal(after({ ndeResult: '' }), undefined)
  assert.equal(after({ ndeResult: 'Reject' }, { ...rejected, ndeResult: 'Accept' }), undefined)
})
