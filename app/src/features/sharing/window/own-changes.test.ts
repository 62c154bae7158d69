/*
 * Checks that asOne() joins successive edits of one record only while the _at they started from
 * stays the same, and hands that time on as knew.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { asOne } from './own-changes.ts'

test('each change tells what its author knew, also of what a colleague changed between two of them', () => {
  const typed = (notes: string, before: object) => ({
    c: 'welds',
    id: 'w',
    set: { notes },
    before: { id: 'w', ...before },
  })
  // Here _at is 5 where the typed changes have none, so this one stays separate.
  const accept = {
    c: 'welds',
    id: 'w',
    set: { visual: 'Accept' },
    before: { id: 'w', notes: 'ab', visual: 'Reject', _at: 5 },
  }
  assert.deepEqual(asOne([typed('a', {}), typed('ab', { notes: 'a' }), accept]), [
    { c: 'welds', id: 'w', set: { notes: 'ab' }, knew: 0 },
    { c: 'welds', id: 'w', set: { visual: 'Accept' }, knew: 5 },
  ])
})
