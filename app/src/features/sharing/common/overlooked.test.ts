/*
 * Makes changes to one weld with `applyAll`, which fills the tombs, and hands the same changes to
 * `overlookedIn`, which takes the lost record from there. Neither sorts, so each case lists its
 * changes in order of time.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { applyAll } from './merge.ts'
import { overlookedIn } from './overlooked.ts'
import type { Reach } from './reach.ts'
import type { TeamPatch, Tombs } from './records.ts'

const change = (by: string, t: number, facts: Partial<TeamPatch>): TeamPatch => ({
  ...{ c: 'welds', id: 'w', by, who: by, t },
  ...facts,
})

const found = (...patches: TeamPatch[]): string[] => {
  const tombs: Tombs = {}
  applyAll({ welds: [{ id: 'w' }] }, patches, tombs)
  return overlookedIn(patches, tombs).map(({ changedBy, fields }) => `${changedBy}: ${fields}`)
}

test('a change counts as overlooked only when whoever deleted the record did not know of it', () => {
  const reject = change('bob', 5, { set: { visual: 'Reject' } })
  const deleted = (by: string, t: number, knew: number) => change(by, t, { del: true, knew })
  assert.deepEqual(found(reject, deleted('ann', 7, 0)), ['bob: visual'])
  // The deletion may also come first: Bob's change then lands in the tomb's record.
  assert.deepEqual(found(deleted('ann', 4, 0), reject), ['bob: visual'])
  assert.deepEqual(found(reject, deleted('ann', 7, 5)), [])
  assert.deepEqual(found(reject, deleted('bob-pc2', 7, 0)), [], 'on another computer')
  // One deletion by somebody who knew is enough, here Bob's own.
  assert.deepEqual(found(reject, deleted('bob', 6, 5), deleted('ann', 7, 0)), [], 'by both')
  assert.deepEqual(found(reject, deleted('ann', 7, 0), change('ann', 8, { add: true, back: true })), [], 'it is back')
  const unaware = deleted('dan', 8, 0)
  assert.deepEqual(found(reject, deleted('ann', 7, 5), unaware), [], 'Ann has decided')
  const undone = change('bob', 6, { add: true, back: true })
  // Bob's deletion at 4 would count as knowing, as it is his own, but `back` at 6 clears it, and
  // only Dan's is left.
  assert.deepEqual(found(deleted('bob', 4, 0), undone, { ...reject, t: 7 }, unaware), ['bob: visual'], 'after an Undo')

  // Bob was offline: his reject arrives after Ann has read a note of a later hour.
  const note = change('cleo', 6, { set: { notes: 'x' } })
  const known = (heard: Reach) => change('ann', 7, { del: true, knew: 6, heard })
  // `knew: 6` covers the time 5 of the reject, but `heard` names no change of Bob's, and that
  // decides.
  assert.deepEqual(found(reject, note, known({ cleo: 6 })), ['bob: visual'])
  assert.deepEqual(found(reject, note, known({ cleo: 6, bob: 5 })), [])
  // Of thousands that are deleted at once, the first change tells it for all.
  const others = { ...known({ cleo: 6 }), id: 'v' }
  // This deletion carries no `heard`. Its time less its `seq`, 8 - 1 = 7, leads to Ann's first
  // change of that save, which has heard of Cleo alone.
  assert.deepEqual(found(reject, note, others, change('ann', 8, { seq: 1, del: true, knew: 6 })), ['bob: visual'])
})
