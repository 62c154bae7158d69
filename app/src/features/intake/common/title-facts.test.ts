/*
 * The order of day and month in a title's date is taken from the table's dates, else from the
 * caller's default.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { titleFacts } from './title-facts.ts'

test('the days in the table tell how the one above it is written', () => {
  // Only 17/03/2026 settles the order; slicing off its row leaves 05/03/2026 ambiguous.
  const aoa = [['RT report RT-7'], ['Date', '05/03/2026'], ['Weld', 'Shot', 'Result'], ['W-1', '17/03/2026', 'Acc']]
  const dateOf = (aoa: string[][], isDayFirst = false) =>
    titleFacts([{ sheet: { name: '', aoa }, header: 2 }], isDayFirst).date
  assert.equal(dateOf(aoa), '2026-03-05')
  assert.equal(dateOf(aoa.slice(0, 3)), '2026-05-03')
  assert.equal(dateOf(aoa.slice(0, 3), true), '2026-03-05')
})
