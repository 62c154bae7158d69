import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { TeamPatch } from './records.ts'
import { replacedIn } from './replaced.ts'

test('a value counts as replaced only by somebody who did not know it, until one who knows sets it again', () => {
  const visual = (by: string, t: number, knew: number, value: string): TeamPatch => ({
    ...{ c: 'welds', id: 'w', by, who: by, t, knew },
    set: { visual: value },
  })
  const found = (...patches: TeamPatch[]) =>
    replacedIn(patches).map(({ by, value, nowBy, now }) => [by, value, nowBy, now])
  const reject = visual('ann', 5, 0, 'Reject')
  assert.deepEqual(found(reject, visual('bob', 7, 0, 'Accept')), [['ann', 'Reject', 'bob', 'Accept']])
  assert.deepEqual(found(reject, visual('bob', 7, 5, 'Accept')), [])
  assert.deepEqual(found(reject, visual('bob', 7, 0, 'Reject')), [])
  assert.deepEqual(found(reject, visual('ann-pc2', 7, 0, 'Accept')), [])
  assert.deepEqual(found(reject, visual('bob', 7, 0, 'Accept'), visual('ann', 9, 7, 'Reject')), [])

  // Ann was offline: her reject arrives after Cleo has read Bob's note of a later hour.
  const note: TeamPatch = { ...visual('bob', 6, 0, ''), set: { notes: 'x' } }
  const accept = (was: string): TeamPatch => ({ ...visual('cleo', 7, 6, 'Accept'), was: { visual: was } })
  assert.deepEqual(found(reject, note, accept('')), [['ann', 'Reject', 'cleo', 'Accept']])
  assert.deepEqual(found(reject, note, accept('Reject')), [])
  const cleared: TeamPatch = { ...note, set: {}, unset: ['visual'], knew: 5 }
  assert.deepEqual(found(reject, cleared, accept('')), [])
})
