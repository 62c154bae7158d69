/*
 * Checks that entries become values of a joint by one table of fields, whoever wrote them.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { proposedValues, takenValue } from './joint-values.ts'

test('a proposal changes no more of a joint than its panel, whatever another program wrote', () => {
  // Every object inherits a constructor, so a plain lookup would find one. 'yes' is not true, so
  // the hold is cleared.
  const change = {
    id: 'x',
    pt: [0, 0],
    deleted: true,
    constructor: 1,
    size: '4',
    kind: 'Welded',
    status: 'Welded',
    hold: 'yes',
  }
  assert.deepEqual(proposedValues(change), {
    size: 4,
    sizeConfirmed: true,
    status: 'Welded',
    hold: false,
    holdNote: '',
  })
})

test('a size is typed as people write it', () => {
  // Empty and 0 clear the size; 'large' changes nothing.
  const sizes = ['1 1/2', '3/4"', '0.75', 'DN50', '', '0', 'large'].map(text => takenValue('size', text).size)
  assert.deepEqual(sizes, [1.5, 0.75, 0.75, 2, null, null, undefined])
})
