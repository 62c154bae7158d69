/*
 * Reads hardness texts into the scale of a limit and compares the rounded numbers, covering
 * decimal commas, load suffixes and conversion between scales.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { readings } from './hardness.ts'

// 25 HRC lies midway between 24 and 26, which stand beside 260 and 272 HV, hence 266. Above a
// table's end the reading stays in the list as undefined; a text without numbers gives an empty
// list.
test('readings are held against a limit in its own scale', () => {
  const cases: [text: string, scale: string, read: (number | undefined)[]][] = [
    ['198, 205 HB', 'HB', [198, 205]],
    ['198, 205', 'HV', [198, 205]],
    ['HBW 198-205', 'HB', [198, 205]],
    ['22HRC', 'HB', [237]],
    ['22,6 HRC', 'HRC', [23]],
    ['185,192', 'HB', [185, 192]],
    ['187 HB / 25 HRC', 'HV', [187, 266]],
    ['248 HV10', 'HRC', [22]],
    ['241 HBW 10/3000', 'HB', [241]],
    ['95 HRB', 'HB', [210]],
    // Softer than the scale begins: no higher than its lowest value.
    ['180 HB', 'HRC', [20]],
    ['62 HRC', 'HB', [undefined]],
    ['520 HLD', 'HB', [undefined]],
    ['no reading', 'HB', []],
  ]
  for (const [text, scale, read] of cases) {
    assert.deepEqual(
      readings(text, scale).map(value => value && Math.round(value)),
      read,
      `${text} in ${scale}`,
    )
  }
})
