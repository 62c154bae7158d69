/*
 * Checks how a new exam merges into a weld's list, and how soak temperatures and times are held
 * against the wording of a rule. Each test wraps its function in a small helper, so that a case is
 * little more than input and outcome. recordExam changes the weld it is given, so its helper
 * builds a fresh one each time; the other two return a text for a fault and `undefined` for none.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { exam, weld } from '../../welding/testing/records.ts'
import { type HeatExam, recordExam, shortSoak, soakProblem } from './treatment-exams.ts'

test('a record completes its own entry, and never writes over another result', () => {
  const chart = (report: string, result: HeatExam['result']) => exam('PWHT', result, { report, tech: 'kept' })
  // The unfinished HT entry stands first to prove that an entry of another method is not
  // completed; slice(1) then drops it. `kept` shows that fields which the new exam lacks survive
  // the merge.
  const after = (report: string, ...earlier: ReturnType<typeof chart>[]) => {
    const record = weld(1, { exams: [exam('HT', ''), ...earlier] })
    recordExam(record, exam('PWHT', 'Accept', { report }) as HeatExam)
    return record.exams?.slice(1).map(({ report, result, tech = '' }) => [report, result, tech].join(' '))
  }
  assert.deepEqual(after('C-1'), ['C-1 Accept '])
  assert.deepEqual(after('C-1', chart('C-1', 'Reject')), ['C-1 Accept kept'])
  assert.deepEqual(after('C-1', chart('', '')), ['C-1 Accept kept'])
  assert.deepEqual(after('C-1', chart('', 'Reject')), [' Reject kept', 'C-1 Accept '])
  // An empty report number matches nothing, so two unnumbered records with results stay side by
  // side.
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
  // 730 °C is 1346 °F and so below 1350: it passes because the range in the unit of the chart is
  // used.
  assert.equal(problem('730 °C', '1350–1425 °F (730–775 °C)'), undefined, 'the limits are rounded in each unit')
  assert.equal(problem('760', '730–775 °C'), undefined)
  assert.equal(problem('1400 °F', '730–775 °C'), undefined)
  assert.match(problem('700,5 °C', '1350–1425 °F') ?? '', /^A soak at 700,5 °C is outside the 1350–1425 °F/)
  // Without a unit both are tried, and 760 °C is 1400 °F, which fits.
  assert.equal(problem('760', '1350–1425 °F'), undefined, 'nobody treats steel at 760 °F')
  assert.equal(problem('see chart', '1350–1425 °F'), undefined)
  assert.equal(problem('1050', 'per WPS'), undefined)
  assert.equal(soakProblem('1050', [{ rules: [] }]), undefined)
})

test('a soak that is too short for the wall is told', () => {
  const isShort = (minutes: string, hold: string, wall: string) =>
    shortSoak(minutes, { rules: [], pwht: { temp: '', hold, rule: '' } }, wall) !== undefined
  const carbon = '1 hr/in to 2 in, then 15 min/in; 15 min least'
  assert.deepEqual([isShort('59', carbon, '1'), isShort('60', carbon, '1')], [true, false])
  // Two inches at 60 min and one at 15 min make 135.
  assert.deepEqual([isShort('134', carbon, '3'), isShort('135', carbon, '3')], [true, false])
  assert.deepEqual([isShort('14', carbon, '0.2'), isShort('15', carbon, '0.2')], [true, false])
  assert.deepEqual([isShort('100', '1 hr/in, 2 hr min', '1'), isShort('120', '1 hr/in, 2 hr min', '1')], [true, false])
  assert.deepEqual([isShort('10', 'per WPS', '1'), isShort('1 hr 10', carbon, '2')], [false, false])
  // Only times per inch are added up, 2 × 60 + 2 × 15 = 150; the `2 hr +` is not counted again.
  assert.equal(isShort('149', '1 hr/in to 2 in, then 2 hr + 15 min/in over 2 in', '4'), true)
})
