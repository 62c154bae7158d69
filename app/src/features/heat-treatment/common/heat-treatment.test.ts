/*
 * Checks how heat rules become a requirement for one weld, how its recorded examinations are held
 * against it, and which flags come out for a whole database. The record helpers supply complete
 * projects and welds, and each test overrides the fields at issue. Many flags are compared word
 * for word, so a new wording or rounding shows up here.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { ExamEntry, HeatRuleRow, WeldRecord } from '../../welding/common/records.ts'
import { database, exam, project, weld, welds } from '../../welding/testing/records.ts'
import { heatReq, heatStatus } from './heat-treatment.ts'
import { heatFlags } from './treatment-checks.ts'

/**
 * The wall of 0.875 lies over the 3/4 that the first test asks for; `fields` are spread last, so a
 * test can override it.
 */
const required = (rules: HeatRuleRow[], fields: Partial<WeldRecord> = {}) =>
  heatReq(project({ heatRules: rules }), weld(1, { thk: '0.875', ...fields }))

test('a rule covers its materials, line classes and thicknesses', () => {
  // The default weld meets every condition of this rule, so each line below can spoil just one of
  // them.
  const thick: HeatRuleRow = { pNos: '1; 3', lineClass: 'b2 F1', thkOver: '3/4', pwht: true }
  const covers = (rule: HeatRuleRow, fields?: Partial<WeldRecord>) => required([rule], fields).rules.length === 1
  assert.equal(covers(thick), true)
  // The limit itself is not covered: 0.75 is not over 3/4.
  assert.equal(covers(thick, { thk: '0.75' }), false)
  // An unknown wall counts as -Infinity, which is over no limit.
  assert.equal(covers(thick, { thk: '' }), false)
  assert.equal(covers(thick, { pNo: '4' }), false)
  assert.equal(covers(thick, { pNo: '' }), false)
  assert.equal(covers(thick, { lineClass: 'A1' }), false)
  // A condition that is left empty asks nothing, so even a weld without wall and P-No matches.
  assert.equal(covers({ pwht: true }, { thk: '', pNo: '' }), true)
  assert.equal(covers({ ...thick, off: true }), false)
  // These entries name steels, not P-Nos, so the P-No 4 given below cannot match and the material
  // alone decides.
  const flanges: HeatRuleRow = { pNos: 'A182 F11 Cl 2, A302 Gr B, A533', pwht: true }
  // One of two joined steels is enough, and spellings such as SA-302B and A302 Gr B are the same
  // steel.
  const steels = { 'A335 P11 / SA-182 F11': true, 'SA-533 Type B Cl 1': true, 'SA-302B': true }
  const others = { 'A335 P11': false, 'A182 F11 CL 1': false, 'A302 Gr A': false, '': false }
  for (const [material, isCovered] of Object.entries({ ...steels, ...others }))
    assert.equal(covers(flanges, { pNo: '4', material }), isCovered, material)
})

test('of several rules the strictest holds', () => {
  // Each rule is labelled with its own limit, so `rule` in the result tells which one won.
  const hardness = (...limits: string[]) => required(limits.map(htMax => ({ ht: true, htMax, label: htMax }))).ht
  // An empty limit counts as infinite and sorts last. "200" and "200 HB" tie, and the stable sort
  // keeps the first.
  assert.deepEqual(hardness('225', '', '200', '200 HB'), { max: 200, scale: 'HB', rule: '200', pct: 100 })
  const shares = [
    { ht: true, htMax: '200', htPct: '10' },
    { ht: true, htMax: '225', htPct: '20%' },
  ]
  // Limit and share are picked separately: 200 comes from the first rule, 20% from the second.
  assert.deepEqual(required(shares).ht, { max: 200, scale: 'HB', rule: '', pct: 20 })
  const scales = required([
    { ht: true, htMax: '225' },
    { ht: true, htMax: '18', htScale: 'HRC' },
    { ht: true, htMax: '22', htScale: 'HRC' },
  ])
  // Limits are compared in HV. By the bare numbers 18 HRC would wrongly beat 225 HB.
  assert.equal(scales.ht?.scale, 'HB')
  assert.deepEqual(hardness('', 'none'), { max: undefined, scale: 'HB', rule: '', pct: 100 })
  assert.equal(hardness('190–250 HBW')?.max, 250)
  const pmi = required([
    { pmi: true, pmiPct: '10', label: 'some' },
    { pmi: true, label: 'all' },
  ]).pmi
  // A rule without a share asks for 100%, which outranks 10%.
  assert.deepEqual(pmi, { pct: 100, rule: 'all' })
  const pwht = required([
    { pwht: true, pwhtTemp: '1100', label: 'first' },
    { pwht: true, label: 'second' },
  ]).pwht
  // Heat treatments are not ranked: the first rule that asks for one supplies temperature, hold
  // and label together.
  assert.deepEqual(pwht, { temp: '1100', hold: '', rule: 'first' })
})

const rules: HeatRuleRow[] = [{ label: 'P1', pwht: true, ht: true, htMax: '225' }]

test('where a weld stands, from its records', () => {
  const state = (...exams: ExamEntry[]) => {
    const { pwht, ht, pmi } = heatStatus(project({ heatRules: rules }), weld(1, { exams }))
    return [pwht, ht, pmi].join(' ')
  }
  assert.equal(state(), 'due due na')
  // An examination without a result does not count as accepted, so the hardness stays due.
  assert.equal(state(exam('PWHT', 'Accept'), exam('HT', '')), 'done due na')
  // 225 is at the limit, not over it, and passes.
  assert.equal(state(exam('PWHT', 'Reject'), exam('HT', 'Accept', { readings: '198, 225 HB' })), 'reject done na')
  // The reading of 235 overrules the recorded Accept.
  assert.equal(state(exam('HT', 'Accept', { readings: '198, 235' })), 'due reject na')
  const treatedAgain = [exam('PWHT', 'Reject'), exam('HT', 'Reject', { readings: '260' }), exam('PWHT', 'Accept')]
  // The second treatment settles the first one's reject, but the hardness stays rejected until it
  // is tested again.
  assert.equal(state(...treatedAgain), 'done reject na')
  assert.equal(state(...treatedAgain, exam('HT', 'Accept', { readings: '201' })), 'done done na')
  // The readings of a repaired entry are not held against the limit, so 240 does no harm here.
  assert.equal(state(exam('HT', 'Repaired - Accept', { readings: '240' })), 'due done na')
})

test('a weld that is rejected after its heat treatment is treated again', () => {
  const treated = [exam('PWHT', 'Accept', { date: '2026-05-10' }), exam('HT', 'Accept', { date: '2026-05-11' })]
  const state = (fields: Partial<WeldRecord>, ...more: ExamEntry[]) => {
    const { pwht, ht } = heatStatus(project({ heatRules: rules }), weld(1, { exams: [...treated, ...more], ...fields }))
    return `${pwht} ${ht}`
  }
  // The accepted repair is dated 30 May, but what counts is the date of the reject before it: work
  // from that day on is valid.
  const rejectedOn = (date: string): Partial<WeldRecord> => ({
    ...{ ndeMethod: 'RT', ndeResult: 'Repaired - Accept', ndeReport: 'RT-9', ndeDate: '2026-05-30' },
    ndeHistory: [exam('RT', 'Reject', { report: 'RT-4', date })],
  })
  assert.equal(state(rejectedOn('2026-05-02')), 'done done', 'repaired before')
  assert.equal(state(rejectedOn('2026-05-20')), 'due due')
  // The treatment of 25 May follows the reject of 20 May; the hardness test of 11 May does not.
  assert.equal(state(rejectedOn('2026-05-20'), exam('PWHT', 'Accept', { date: '2026-05-25' })), 'done due')
  // A plain Accept under the same report number is no repair, so the earlier treatment still
  // holds.
  assert.equal(
    state({ ...rejectedOn('2026-05-20'), ndeResult: 'Accept', ndeReport: 'RT-4' }),
    'done done',
    'the report was corrected',
  )
})

test('hardness is asked for once the heat treatment is recorded', () => {
  // Weld 2 has no weld date and must raise nothing: the expected lists name weld 1 alone.
  const told = (heatRules: HeatRuleRow[], ...exams: ExamEntry[]) =>
    heatFlags(database({ welds: [weld(1, { exams }), weld(2, { weldDate: '' })] }, { heatRules }), 'p').map(
      ({ severity, message }) => `${severity} ${message}`,
    )
  const treated = exam('PWHT', 'Accept')
  assert.deepEqual(told(rules), ['high Weld 1 needs PWHT (P1) — none recorded'])
  assert.deepEqual(told(rules, treated), ['medium Weld 1 needs a hardness test (max 225 HB) — none recorded'])
  assert.deepEqual(told(rules, treated, exam('HT', 'Accept', { readings: '198, 235' })), [
    'high Weld 1: hardness 235 HB is over the 225 HB limit',
  ])
  // 25 HRC is converted to 253 HB before it is compared.
  assert.deepEqual(told(rules, treated, exam('HT', 'Accept', { readings: '25 HRC' })), [
    'high Weld 1: hardness 253 HB is over the 225 HB limit',
  ])
  assert.deepEqual(told(rules, treated, exam('HT', 'Accept', { readings: '420 HLD' })), [
    'medium Weld 1: hardness "420 HLD" cannot be compared with the 225 HB limit',
  ])
  assert.deepEqual(told([{ ht: true }], exam('HT', 'Reject')), ['high Weld 1: hardness rejected'])
})

test('a heat treatment that was recorded before its rule is held against it, too', () => {
  const told = (...exams: ExamEntry[]) => {
    const heatRules = [{ pwht: true, pwhtTemp: '1300–1375 °F', pwhtHold: '1 hr/in, 1 hr min' }]
    return heatFlags(database({ welds: [weld(1, { exams })] }, { heatRules }), 'p').map(({ message }) => message)
  }
  const soak = (temp: string, hold: string, date = '2026-05-10') => exam('PWHT', 'Accept', { temp, hold, date })
  assert.deepEqual(told(soak('1240 °F', '60')), [
    'Weld 1: A soak at 1240 °F is outside the 1300–1375 °F that the rules ask for',
  ])
  // 60 min is the least that "1 hr/in, 1 hr min" allows.
  assert.match(told(soak('1325 °F', '45')).join(), /45 min is shorter than the 60 min/)
  assert.deepEqual(told(soak('1240 °F', '60'), soak('1325 °F', '60', '2026-05-12')), [], 'treated again')
  // A treatment without temperature or hold is not told, as there is nothing to compare.
  assert.deepEqual(told(exam('PWHT', 'Accept')), [])
})

test('a weld whose metal is not known is told, where the rules go by P-Numbers', () => {
  const told = (...heatRules: HeatRuleRow[]) =>
    heatFlags(database({ welds: [weld(1, { pNo: '', material: 'WB 36' })] }, { heatRules }), 'p').map(
      ({ message }) => message,
    )
  assert.deepEqual(told({ pNos: '4', pwht: true }), [
    'Weld 1 has no P-No (WB 36), and the rules that go by it say nothing of the weld',
  ])
  // Another rule on it says nothing of its heat treatment.
  assert.match(told({ pNos: '4', pwht: true }, { ht: true }).join(), /has no P-No/)
  // The first rule goes by a steel's name, so a missing P-No does not matter to it; the second is
  // switched off.
  for (const rule of [
    { pNos: 'A533', pwht: true },
    { pNos: '4', pwht: true, off: true },
  ])
    assert.deepEqual(told(rule), [])
})

test('PMI is asked of a share of the welds under each rule', () => {
  const short = (pmiPct: string, done: number) => {
    const list = welds(10).map((record, index) => ({ ...record, exams: index < done ? [exam('PMI', 'Accept')] : [] }))
    return heatFlags(database({ welds: list }, { heatRules: [{ pmi: true, pmiPct, label: 'alloy' }] }), 'p')
  }
  const [some] = short('10', 0)
  assert.equal(some?.message, 'PMI (alloy): 0 of 1 required welds examined (10% of 10)')
  assert.equal(some?.group, undefined)
  assert.deepEqual(short('10', 1), [])
  const [all] = short('', 2)
  assert.equal(all?.message, 'PMI (alloy): 2 of 10 required welds examined (100% of 10)')
  // The flag carries a group at a share of 100%, and none at 10%.
  assert.equal(all?.group, 'pmi-due')
})

test('a share of the welds is tested for hardness, once they are treated', () => {
  const heatRules = [{ label: 'P4', pwht: true, ht: true, htMax: '225', htPct: '10' }]
  const told = (treated: number, ...tests: ExamEntry[]) => {
    // The first `treated` welds are treated, and the tests go to the welds in order from the
    // first.
    const list = welds(25).map((record, at) => {
      const tested = tests[at]
      return { ...record, exams: [...(at < treated ? [exam('PWHT', 'Accept')] : []), ...(tested ? [tested] : [])] }
    })
    const found = heatFlags(database({ welds: list }, { heatRules }), 'p').map(({ message }) => message)
    return found.filter(message => !message.includes('needs PWHT'))
  }
  const sound = exam('HT', 'Accept', { readings: '198, 205' })
  assert.deepEqual(told(0), [])
  // The share is taken of the treated welds and rounded up: 10% of 11 is 1.1, so 2 tests. Of 25 it
  // is 2.5, so 3.
  assert.deepEqual(told(11), ['Hardness (P4): 0 of 2 required welds examined (10% of 11)'])
  assert.deepEqual(told(11, sound, sound), [])
  assert.deepEqual(told(25, sound, sound), ['Hardness (P4): 2 of 3 required welds examined (10% of 25)'])
  // A weld that is too hard was tested, and is told by itself.
  assert.deepEqual(told(11, sound, exam('HT', 'Accept', { readings: '240' })), [
    'Weld 2: hardness 240 HB is over the 225 HB limit',
  ])
})

test('a heat treatment before the weld was made is of the one that was cut out there', () => {
  const stateOn = (date: string) => {
    const joint = weld(1, { weldDate: '2026-10-20', exams: [exam('PWHT', 'Accept', { date })] })
    return heatStatus(project({ heatRules: rules }), joint).pwht
  }
  // The day before the weld date still counts, for night work, and so does a missing date; the
  // treatment of 2025 belongs to an earlier weld.
  assert.deepEqual(['2025-04-13', '2026-10-19', '2026-10-22', ''].map(stateOn), ['due', 'done', 'done', 'done'])
})

test('a range for the hardness of P91 finds welds that are too soft, but not beside another steel', () => {
  // For 15E the lower maximum of 250 joins the minimum of 190 from the other rule.
  const p91: HeatRuleRow[] = [
    { pNos: '15E', ht: true, htMax: '190–280' },
    { pNos: '15E', ht: true, htMax: '250' },
    { pNos: '5A', ht: true, htMax: '225' },
  ]
  const found = (pNo: string, readings: string) => {
    const tested = weld(1, { pNo, exams: [exam('HT', 'Accept', { readings })] })
    return heatFlags(database({ welds: [tested] }, { heatRules: p91 }), 'p').map(({ message }) => message)
  }
  assert.deepEqual(found('15E', '214, 172, 220 HB'), ['Weld 1: hardness 172 HB is under the 190 HB minimum'])
  // 190 is not under the minimum. Beside 5A or 1 the minimum is dropped, as no reading tells which
  // side it was taken on; 5A alone has none.
  for (const [pNo, readings] of [
    ['15E', '190, 214 HB'],
    ['15E/5A', '172, 214 HB'],
    ['15E/1', '150, 214 HB'],
    ['5A', '172 HB'],
  ] as const)
    assert.deepEqual(found(pNo, readings), [], pNo)
})
