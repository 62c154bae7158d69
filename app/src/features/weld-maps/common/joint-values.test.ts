import assert from 'node:assert/strict'
import test from 'node:test'
import { proposedValues } from './joint-values.ts'

test('a proposal changes no more of a joint than its panel, whatever another program wrote', () => {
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
