/*
 * Pins how `byNumber` sorts labels given in pipe order, each row joined back to a string; a label
 * without a number, such as `-`, stays behind its predecessor.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { byNumber } from './weld-order.ts'

test('the numbers on a sheet set the order of its welds; field welds counted by themselves stay in their places', () => {
  // Numbers repeat across S and F, so only the larger S series leads there.
  const cases: [alongPipe: string, ordered: string][] = [
    ['W3 W2-1 W2 W1', 'W1 W2 W2-1 W3'],
    ['W1 FW3 W2 FW4', 'W1 W2 FW3 FW4'],
    ['S1 S2 F1 S3 F2 S4', 'S1 S2 F1 S3 F2 S4'],
    ['S4 S3 F2 S2 S1 F1', 'F1 S1 S2 F2 S3 S4'],
    ['1 3 - 2', '1 2 3 -'],
  ]
  for (const [alongPipe, ordered] of cases) {
    const joints = alongPipe.split(' ').map(existing => ({ existing }))
    assert.equal(
      byNumber(joints)
        .map(({ existing }) => existing)
        .join(' '),
      ordered,
    )
  }
})
