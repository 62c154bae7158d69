/*
 * Feeds hand-made changes of one weld, in order of time, to `replacedIn` and checks which earlier
 * value it reports as lost, and to whom. What an author knew is given by `knew` and, for changes
 * that arrived late, by `heard`.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Reach } from './reach.ts'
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
  // Both authors are the member `ann`, who counts as knowing their own changes from any computer.
  assert.deepEqual(found(reject, visual('ann-pc2', 7, 0, 'Accept')), [])
  // Ann knows of Bob's value when she sets hers again, and her first one equals what stands now,
  // so neither is lost.
  assert.deepEqual(found(reject, visual('bob', 7, 0, 'Accept'), visual('ann', 9, 7, 'Reject')), [])

  // Ann was offline: her reject arrives after Cleo has read Bob's note of a later hour.
  const note: TeamPatch = { ...visual('bob', 6, 0, ''), set: { notes: 'x' } }
  const accept = (heard: Reach): TeamPatch => ({ ...visual('cleo', 7, 6, 'Accept'), heard })
  const unseen = accept({ bob: 6 })
  const told = [['ann', 'Reject', 'cleo', 'Accept']]
  assert.deepEqual(found(reject, note, unseen), told)
  assert.deepEqual(found(reject, note, accept({ bob: 6, ann: 5 })), [])
  const cleared: TeamPatch = { ...note, set: {}, unset: ['visual'], knew: 5 }
  // Clearing the field counts as setting it: Bob knew the reject at 5 when he cleared it at 6, so
  // it is settled, though Cleo never heard of it.
  assert.deepEqual(found(reject, cleared, accept({ bob: 6 })), [])
  // Cleo and Dan go on before it arrives; then Dan chooses what stands there.
  const typo = { ...visual('cleo', 8, 7, 'Acept'), heard: { bob: 6 } }
  const again = { ...typo, ...visual('cleo', 9, 8, 'Accept') }
  const dan = { ...visual('dan', 10, 9, 'Accept'), heard: { bob: 6, cleo: 9 } }
  assert.deepEqual(found(reject, note, unseen, typo, again), told)
  // The loss is told with the last one who set the field. Dan had not heard of Ann either, so it
  // stays open.
  assert.deepEqual(found(reject, note, unseen, typo, again, dan), [['ann', 'Reject', 'dan', 'Accept']])
  const chosen = { ...visual('dan', 11, 11, 'Accept'), heard: { ...dan.heard, ann: 5 } }
  // Dan sets the same value again, but has now heard of Ann up to 5, which settles it.
  assert.deepEqual(found(reject, note, unseen, typo, again, dan, chosen), [])
})
