/*
 * Checks nextNumber with the first weld standing for the one entered last: from AS-4 the count
 * goes on past J-4 of the next drawing, while ISO-1 gets W-2 although ISO-2 has one.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weld } from '../testing/records.ts'
import { nextNumber } from './new-weld.ts'

test('numbers go on over the drawings of a pipeline, and begin anew on each isometric', () => {
  const after = (...numbers: [drawing: string, weldNo: string][]) => {
    const welds = numbers.map(([drawing, weldNo]) => weld(weldNo, { drawing }))
    return nextNumber(welds, welds[0]!)
  }
  assert.equal(
    after(['AS-4', 'KP1+0 J-1'], ['AS-4', 'KP1+12 J-2'], ['AS-5', 'KP1+24 J-3'], ['AS-5', 'KP1+36 J-4']),
    'J-5',
  )
  assert.equal(after(['ISO-1', 'W-1'], ['ISO-2', 'W-1'], ['ISO-2', 'W-2']), 'W-2')
})
