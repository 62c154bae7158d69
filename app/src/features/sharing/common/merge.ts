// Makes one state of what all members changed. Every computer that reads the same files gets the same data:
// the order depends on the changes alone. On the same field the later change wins; a deletion is final for all
// but those who take it back.
import { clone, type Rec, type State } from '../../../base/kernel/common/changes.ts'
import { put } from '../../../base/kernel/common/parts.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import type { TeamChangeFile, TeamPatch, TeamSnapshot, Tomb, Tombs } from './records.ts'

/** By time, then by author, then by the place within a save. */
export const inOrder = (a: TeamPatch, b: TeamPatch): number =>
  a.t - b.t || plainOrder(a.by, b.by) || (a.seq ?? 0) - (b.seq ?? 0)

const isFolded = ({ t, by }: TeamPatch, { folded }: TeamSnapshot): boolean => t <= (folded[by] ?? 0)

const key = ({ c, id }: TeamPatch): string => `${c}/${id}`

/** Each once: the copies that synchronising tools make of a file hold the same changes. */
const sorted = (patches: TeamPatch[]): TeamPatch[] =>
  patches.sort(inOrder).filter((patch, at) => at === 0 || !isSameChange(patches[at - 1]!, patch))

const isSameChange = (a: TeamPatch, b: TeamPatch): boolean => inOrder(a, b) === 0 && key(a) === key(b)

/** What the change files hold beyond the snapshot, in order. */
export function pending(snapshot: TeamSnapshot, files: readonly TeamChangeFile[]): TeamPatch[] {
  const all = files.flatMap(({ patches }) => patches).filter(({ t }) => t)
  const fresh = sorted(all.filter(patch => !isFolded(patch, snapshot)))
  // A change that arrives late does not beat later ones that are folded in already: those are applied once more.
  const first = new Map(fresh.toReversed().map(patch => [key(patch), patch]))
  const later = all.filter(patch => {
    const late = first.get(key(patch))
    return late && isFolded(patch, snapshot) && inOrder(patch, late) > 0
  })
  return later.length > 0 ? sorted([...fresh, ...later]) : fresh
}

/** The state that all members share now. */
export function build(snapshot: TeamSnapshot, files: readonly TeamChangeFile[]) {
  const patches = pending(snapshot, files)
  const data = clone(snapshot.data)
  const tombs = clone(snapshot.tombs)
  applyAll(data, patches, tombs)
  return { data, tombs, patches }
}

/** The snapshot with every change up to `cutoff` folded in. */
export function compact(snapshot: TeamSnapshot, files: readonly TeamChangeFile[], cutoff: number): TeamSnapshot {
  if (cutoff <= snapshot.at) return snapshot
  const data = clone(snapshot.data)
  const tombs = clone(snapshot.tombs)
  applyAll(
    data,
    pending(snapshot, files).filter(({ t }) => t <= cutoff),
    tombs,
  )
  const folded = { ...snapshot.folded }
  for (const { t, by } of files.flatMap(({ patches }) => patches)) {
    if (t <= cutoff && t > (folded[by] ?? 0)) folded[by] = t
  }
  return { ...snapshot, at: cutoff, data, tombs, folded }
}

/** Makes changes in `state` that are in order already. */
export function applyAll(state: State, patches: readonly TeamPatch[], tombs: Tombs): void {
  const lists = new Map<string, Map<string, Rec>>()
  const records = (list: string): Map<string, Rec> => {
    let found = lists.get(list)
    if (!found) {
      const before = Array.isArray(state[list]) ? (state[list] as Rec[]) : []
      found = new Map(before.map(record => [record.id, record]))
      lists.set(list, found)
    }
    return found
  }
  for (const patch of patches) {
    if (patch.c === '$') {
      applyValue(state, patch)
      continue
    }
    tombs[patch.c] ??= {}
    applyRecord(records(patch.c), tombs[patch.c]!, patch)
  }
  for (const [list, found] of lists) state[list] = [...found.values()]
}

function applyValue(state: State, { id, set = {} }: TeamPatch): void {
  if (set.v === null) delete state[id]
  else if ('v' in set) state[id] = clone(set.v)
}

function applyRecord(records: Map<string, Rec>, tombs: Record<string, Tomb>, patch: TeamPatch): void {
  const { id, set = {}, unset = [], add, del, back, who, t } = patch
  if (del) {
    tombs[id] = { t, record: records.get(id) ?? tombs[id]?.record }
    records.delete(id)
    return
  }
  const tomb = tombs[id]
  if (tomb && add && back) {
    delete tombs[id]
    if (tomb.record) records.set(id, tomb.record as Rec)
  }
  // A deleted record goes on taking changes, unseen: who takes the deletion back gets it as it is then.
  const gone = tombs[id]
  const record = ((gone ? gone.record : records.get(id)) ?? { id }) as Rec
  if (gone) gone.record = record
  else records.set(id, record)
  for (const place in set) put(record, place, set[place])
  for (const field of unset) delete record[field]
  if (who) Object.assign(record, { _by: who, _at: t })
}
