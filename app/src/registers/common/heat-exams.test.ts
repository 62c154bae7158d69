/*
 * Runs recordExam on a weld that already holds exams and compares the entries after the first as
 * "report result tech" strings.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { exam, weld } from '../../welding/testing/records.ts'
import { type HeatExam, recordExam } from './heat-exams.ts'

test('a record completes its own entry, and never writes over another result', () => {
  const chart = (report: string, result: HeatExam['result']) => exam('PWHT', result, { report, tech: 'kept' })
  const after = (report: string, ...earlier: ReturnType<typeof chart>[]) => {
    // The blank HT entry must stay untouched: were the method not compared, it would pass for a
    // begun record and be completed.
    const record = weld(1, { exams: [exam('HT', ''), ...earlier] })
    recordExam(record, exam('PWHT', 'Accept', { report }) as HeatExam)
    return record.exams?.slice(1).map(({ report, result, tech = '' }) => [report, result, tech].join(' '))
  }
  assert.deepEqual(after('C-1'), ['C-1 Accept '])
  assert.deepEqual(after('C-1', chart('C-1', 'Reject')), ['C-1 Accept kept'])
  assert.deepEqual(after('C-1', chart('', '')), ['C-1 Accept kept'])
  assert.deepEqual(after('C-1', chart('', 'Reject')), [' Reject kept', 'C-1 Accept '])
  assert.deepEqual(after('', chart('', 'Reject')), [' Reject kept', ' Accept '])
  // The same number wins over the blank entry before it, which keeps its empty report and result.
  assert.deepEqual(after('C-2', chart('', ''), chart('C-2', '')), ['  kept', 'C-2 Accept kept'])
})
