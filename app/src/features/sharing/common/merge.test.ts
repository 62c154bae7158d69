/*
 * Builds a snapshot and the change files of several authors by hand, lets `pending` pick and order
 * what the snapshot lacks, and checks the state that `applyAll` makes of it. Some cases fold a
 * part with `compact` first, since the result must be the same whether changes are folded early or
 * arrive late.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { applyAll, compact, pending } from './merge.ts'
import type { TeamChangeFile, TeamPatch, TeamSnapshot } from './records.ts'

const snapshot = (weld: object, folded = {}): TeamSnapshot => ({
  format: 1,
  teamName: '',
  created: '',
  at: 0,
  data: { welds: [{ id: 'w', ...weld }] },
  tombs: {},
  folded,
})

/**
 * `who` stays empty so that `applyRecord` stamps no `_by` and `_at`, which the expected records
 * would otherwise have to list.
 */
const file = (by: string, ...changes: Partial<TeamPatch>[]): TeamChangeFile => ({
  memberId: by,
  name: by,
  patches: changes.map(change => ({ c: 'welds', id: 'w', t: 1, by, who: '', ...change })),
})

const welds = (from: TeamSnapshot, ...files: TeamChangeFile[]) => {
  // `applyAll` writes into what it gets; the copy lets one snapshot serve several checks.
  const { data, tombs } = structuredClone(from)
  applyAll(data, pending(from, files), tombs)
  return data.welds
}

test('of two changes the later one wins, however late the other arrives', () => {
  const ann = file('ann', { t: 20, set: { visual: 'Accept' } })
  const bob = file('bob', { t: 10, set: { visual: 'Reject', notes: 'undercut' } })
  const merged = [{ id: 'w', visual: 'Accept', notes: 'undercut' }]
  assert.deepEqual(welds(snapshot({}), ann, bob), merged)
  const tidied = compact(snapshot({}), [ann], 30)
  assert.deepEqual([tidied.folded, pending(tidied, [ann])], [{ ann: 20 }, []])
  // Bob's change at 10 is new to a snapshot that holds Ann's at 20. Made alone it would turn
  // `visual` back to Reject, so `withLater` makes Ann's once more after it.
  assert.deepEqual(welds(tidied, ann, bob), merged)
  assert.deepEqual(welds(compact(structuredClone(tidied), [ann, bob], 40)), merged)
})

test('what several people do to one list at a time stays, in one order', () => {
  const [awaited, radiograph, penetrant, visual] = ['RT', 'RT Accept', 'PT Reject', 'VT'].map(exam => ({ exam }))
  const added = (exam: object) => ({ [`exams/+${JSON.stringify(exam)}`]: true })
  const ann = file('ann', { t: 1, set: added(penetrant!) })
  const cleo = file('cleo', { t: 2, set: added(visual!) })
  // Bob enters the result that was awaited, and knows of neither.
  const bob = file('bob', { t: 3, set: { exams: [radiograph] }, was: { exams: [awaited] } })
  const merged = [{ id: 'w', exams: [radiograph, penetrant, visual] }]
  const before = snapshot({ exams: [awaited] })
  assert.deepEqual(welds(before, ann, bob, cleo), merged)
  // Ann's change at 1 arrives after those at 2 and 3 are folded in. All three are made again in
  // order, and VT must end up behind PT, not twice in the list.
  assert.deepEqual(welds(compact(structuredClone(before), [bob, cleo], 3), ann, bob, cleo), merged)
})

test('a deletion is final for all but who takes it back, and then the record has what others changed', () => {
  const ann = file('ann', { t: 1, del: true })
  const bob = file('bob', { t: 2, set: { notes: 'undercut' } })
  const again = { t: 3, add: true as const, set: { size: '6' } }
  // `add` without `back` leaves the record among the tombs, where it goes on taking changes
  // unseen.
  assert.deepEqual(welds(snapshot({ size: '4', heat: 'H1' }), ann, bob, file('cleo', again)), [])
  assert.deepEqual(welds(snapshot({ size: '4', heat: 'H1' }), ann, bob, file('cleo', { ...again, back: true })), [
    { id: 'w', size: '6', heat: 'H1', notes: 'undercut' },
  ])
})

test('what is added to a project while a colleague deletes it goes with it, unless the project comes back', () => {
  const before = snapshot({ projectId: 'p' })
  Object.assign(before.data, { projects: [{ id: 'p' }], signatures: [] })
  const added = { add: true as const, set: { projectId: 'p' } }
  const bob = file('bob', { t: 2, id: 'late', ...added }, { t: 2, seq: 1, c: 'signatures', id: 's', ...added })
  const gone = [
    { t: 1, c: 'projects', id: 'p', del: true as const },
    { t: 1, seq: 1, del: true as const },
  ]
  const left = (...changes: Partial<TeamPatch>[]) => {
    const { data } = compact(structuredClone(before), [file('ann', ...gone, ...changes), bob], 9)
    return [data.welds, data.signatures].map(list => (list as { id: string }[]).map(({ id }) => id).join())
  }
  // Ann's deletion at 1 does not name the weld `late`; `followProjects` removes it by its
  // `projectId`, but spares signatures.
  assert.deepEqual(left(), ['', 's'])
  // The project has left the tombs before `followProjects` looks, so `late` stays. Weld `w` has a
  // deletion of its own, which nobody took back.
  assert.deepEqual(left({ t: 3, c: 'projects', id: 'p', add: true, back: true }), ['late', 's'])
})
