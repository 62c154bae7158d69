import assert from 'node:assert/strict'
import { test } from 'node:test'
import { exam, weld } from '../../welding/testing/records.ts'
import { type HeatExam, recordExam, soakProblem } from './treatment-exams.ts'

test('a record completes its own entry, and never writes over another result', () => {
  const chart = (report: string, result: HeatExam['result']) => exam('PWHT', result, { report, tech: 'kept' })
  const after = (report: string, ...earlier: ReturnType<typeof chart>[]) => {
    const record = weld(1, { exams: [exam('HT', ''), ...earlier] })
    recordExam(record, exam('PWHT', 'Accept', { report }) as HeatExam)
    return record.exams?.slice(1).map(({ report, result, tech = '' }) => [report, result, tech].join(' '))
  }
  assert.deepEqual(after('C-1'), ['C-1 Accept '])
  assert.deepEqual(after('C-1', chart('C-1', 'Reject')), ['C-1 Accept kept'])
  assert.deepEqual(after('C-1', chart('', '')), ['C-1 Accept kept'])
  assert.deepEqual(after('C-1', chart('', 'Reject')), [' Reject kept', 'C-1 Accept '])
  assert.deepEqual(after('', chart('', 'Reject')), [' Reject kept', ' Accept '])
  assert.deepEqual(after('C-2', chart('', ''), chart('C-2', '')), ['  kept', 'C-2 Accept kept'])
})

test('a soak outside the range of a rule is told, where the rule gives one', () => {
  const problem = (soak: string, temp: string) => soakProblem(soak, [{ rules: [], pwht: { temp, hold: '', rule: '' } }])
  assert.equal(
    problem('1050', '1125–1175 °F (607–635 °C)'),
    'A soak at 1050 is outside the 1125–1175 °F that the rules ask for',
  )
  assert.equal(problem('1,150 °F', '1100 to 1200F'), undefined)
  assert.equal(problem('760 °C', '1350–1425 °F (730–775 °C)'), undefined)
  assert.equal(problem('730 °C', '1350–1425 °F (730–775 °C)'), undefined, 'the limits are rounded in each unit')
  assert.equal(problem('760', '730–775 °C'), undefined)
  assert.equal(problem('1400 °F', '730–775 °C'), undefined)
  assert.match(problem('700,5 °C', '1350–1425 °F') ?? '', /^A soak at 700,5 °C is outside the 1350–1425 °F/)
  assert.equal(problem('1050', 'per WPS'), undefined)
  assert.equal(soakProblem('1050', [{ rules: [] }]), undefined)
})
