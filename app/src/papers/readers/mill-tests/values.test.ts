/*
 * Pins down how printed text becomes numbers, ksi strengths, heat numbers and analysis values,
 * with undefined wherever a text gives no usable value.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { chemValue } from './chemistry.ts'
import { isHeatLike, mechKsi, numOf, unitOf } from './values.ts'

test('numbers as mills print them', () => {
  // Expected values are without and with `thousands`: the comma in 51,200 is a decimal point in
  // the first and groups digits in the second.
  const cases: [string, number | undefined, number | undefined][] = [
    ['0,17', 0.17, 0.17],
    ['.18', 0.18, 0.18],
    ['<0.005', 0.005, 0.005],
    ['51,200', 51.2, 51200],
    ['1,234.5', 1234.5, 1234.5],
    ['1.2.3', undefined, undefined],
    ['0,17,', 0.17, 0.17],
    ['0.O12', 0.012, 0.012],
    ['355 N/mm2', 355, 355],
    ['52 / 53', undefined, undefined],
    ['—', undefined, undefined],
  ]
  for (const [text, plain, grouped] of cases) assert.deepEqual([numOf(text), numOf(text, true)], [plain, grouped], text)
})

test('strengths become ksi with one decimal', () => {
  // Without a unit the size decides: 355 exceeds 200, so it counts as MPa. A given unit wins, as
  // 70 alone would stay 70 ksi. 35,050 psi is 35.05, whose half goes up.
  const strengths = [mechKsi('51,200'), mechKsi('355'), mechKsi('485', 'mpa'), mechKsi('70', 'mpa'), mechKsi('35,050')]
  assert.deepEqual(strengths, [51.2, 51.5, 70.3, 10.2, 35.1])
  // 543 / 10; without the heading's unit it would pass for MPa.
  assert.equal(mechKsi('543', unitOf('YIELD PSI X 100')), 54.3)
  assert.equal(mechKsi('0'), undefined)
})

test('heat numbers, and what looks like them', () => {
  for (const heat of ['5H2207', 'X42', '00071234', 'B71-204']) assert.ok(isHeatLike(heat), heat)
  // 12 is too short, TOTAL has no digit and 51,200 has a comma; OTHER_NUMBERS turns down the rest.
  const others = ['A106', 'SCH40', '0.021', '0.29-1.06', '2024-05-01', '05.03.2024', '12', '51,200', 'TOTAL']
  for (const other of others) assert.ok(!isHeatLike(other), other)
})

test('an analysis value that no steel can have', () => {
  const scan = { ocr: true }
  assert.deepEqual(chemValue('C', '18'), {
    value: 0.18,
    note: 'C printed as 18, taken as 0.18 — check the certificate',
  })
  assert.equal(chemValue('C', '5000'), undefined)
  assert.equal(chemValue('P', '25', 100)?.value, 0.025, 'thousandths amid hundredths')
  assert.deepEqual(chemValue('V', '<1', 100), { value: 0.01, note: '' })
  // Already a decimal, so the scale of 100 leaves it alone, unlike <1 above.
  assert.deepEqual(chemValue('Nb', '<0.005', 100), { value: 0.005, note: '' })
  assert.deepEqual(chemValue('C', '18', 1, scan), { value: 0.18, note: 'C read as 18 on the scan, taken as 0.18' })
  assert.equal(chemValue('S', '87', 1, scan), undefined)
})
