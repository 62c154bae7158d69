/*
 * Checks how revisions are counted on, compared and recognised as as-built, through tables of
 * short cases.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { isAsBuilt, isEarlier, nextInOrder, nextRevision } from './revisions.ts'

test('revisions go on in their own way of counting', () => {
  // Z has no successor here, as only A to Y are counted on.
  assert.deepEqual(['2', 'b', 'Z', 'P1', ''].map(nextInOrder), ['3', 'C', '', '', ''])
  assert.deepEqual(['0', '', 'A', 'A1', 'B09'].map(nextRevision), ['1', '1', 'A1', 'A2', 'B10'])
})

test('a revision is earlier within its way of counting alone', () => {
  for (const pair of ['A B', 'B 0', '2 10', 'P01 P02', 'C9 c10']) {
    // The one blank parts the pair, so " 1" below gives an empty revision and "1".
    const [rev, next] = pair.split(' ')
    assert.deepEqual([isEarlier(rev, next), isEarlier(next, rev)], [true, false], pair)
  }
  // Without a common series or two known places both sides become NaN, and neither comparison
  // holds.
  for (const pair of ['P02 C01', 'A1 0', ' 1']) {
    const [rev, other] = pair.split(' ')
    assert.deepEqual([isEarlier(rev, other), isEarlier(other, rev)], [false, false], pair)
  }
})

test('an as-built is known by its name', () => {
  for (const rev of ['AB', 'ab-1', 'As-Built', 'AS BUILT REV. 2', '3 (As-built)', '2AB', 'TQC'])
    assert.ok(isAsBuilt(rev), rev)
  for (const rev of ['', 'A', 'B', 'AA', 'A1', 'AB-C', '3', undefined]) assert.ok(!isAsBuilt(rev), rev)
})
