/*
 * Runs `judge` on reported examinations and checks the verdict along with the problem it names.
 * The project's rules, or else a specified value, can turn a reported Accept into a Reject or
 * leave it open. The second test covers welds that join two steels.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { exam, project, weld } from '../../welding/testing/records.ts'
import { judge } from './judged-results.ts'

test('the rules decide over what a report says of its own numbers', () => {
  const rules = project({
    heatRules: [
      {
        ht: true,
        htMax: '241',
        htScale: 'HB',
        pwht: true,
        pwhtTemp: '1250–1400 °F (675–760 °C)',
        pwhtHold: '1 hr min',
      },
    ],
  })
  // An empty verdict is shown as a dash, followed by the problem's text if there is one.
  const judged = (method: string, result: 'Accept' | 'Reject' | '', values: object, specified = '') => {
    const { problem, ...rest } = judge(rules, weld(1), exam(method, result, values), specified)
    return `${rest.result || '—'}${problem ? `: ${problem.text}` : ''}`
  }
  assert.equal(judged('HT', 'Accept', { readings: '205, 241 HB' }), 'Accept')
  assert.equal(judged('HT', 'Accept', { readings: '205, 248 HB' }), 'Reject: 248 HB is over the 241 HB limit')
  // 260 HV is converted to 247 HB first, which is over 241.
  assert.equal(judged('HT', 'Accept', { readings: '260 HV' }), 'Reject: 247 HB is over the 241 HB limit')
  assert.match(judged('HT', 'Accept', {}), /^Accept: No readings were found/)
  // Without heat rules the specified value serves as the limit.
  const withoutRules = judge(project(), weld(1), exam('HT', 'Accept', { readings: '205, 248 HB' }), '241 HB')
  assert.equal(withoutRules.problem?.text, '248 HB is over the 241 HB limit')
  // No verdict is made up, and what cannot be compared is open.
  assert.equal(judged('HT', '', { readings: '205 HB' }), '—')
  assert.match(judged('HT', 'Accept', { readings: '462 HL' }), /^—: 462 HL cannot be compared/)
  assert.match(judged('PWHT', 'Accept', { temp: '1200 °F' }), /^—: A soak at 1200 °F is outside/)
  // 715 °C lies within the 675–760 °C of the rule, and 70 min is over its hour.
  assert.equal(judged('PWHT', 'Accept', { temp: '715 °C', hold: '70' }), 'Accept')
  assert.match(judged('PWHT', 'Accept', { temp: '715 °C', hold: '48' }), /^—: A soak of 48 min is shorter than the 60/)
  assert.equal(judged('PMI', 'Accept', { readings: '304L' }, '316L'), 'Reject: 304L was found, not 316L')
})

test('of a weld between two steels only what fits neither is wrong', () => {
  const rules = project({
    heatRules: [
      { pNos: '5A', ht: true, htMax: '225' },
      { pNos: '15E', ht: true, htMax: '280' },
    ],
  })
  const results = (pNo: string) => {
    const joint = weld(1, { pNo, material: 'A335 P91' })
    const readings = { HT: ['238 HB', '291 HB'], PMI: ['P22'] }
    return Object.entries(readings).flatMap(([method, found]) =>
      found.map(values => judge(rules, joint, exam(method, 'Accept', { readings: values })).result),
    )
  }
  // 238 HB is over the 225 of 5A but within the 280 of 15E; 291 is over both. P22 passes as the
  // steel of the other side.
  assert.deepEqual(results('15E/5A'), ['Accept', 'Reject', 'Accept'])
  assert.deepEqual(results('15E'), ['Accept', 'Reject', 'Reject'])
  // PMI is left out here; both readings are over 225.
  assert.deepEqual(results('5A').slice(0, 2), ['Reject', 'Reject'])
})
