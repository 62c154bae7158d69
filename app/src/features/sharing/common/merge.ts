// Makes one state of what all members changed. Every computer that reads the same files gets the same data:
// the order depends on the changes alone. On the same field the later change wins; a deletion is final for all
// but those who take it back.
import { clone, isRecords, type Rec, type State } from '../../../base/kernel/common/changes.ts'
import { put } from '../../../base/kernel/common/parts.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { extended, reaches } from './reach.ts'
import type { SnapshotHead, TeamChangeFile, TeamPatch, TeamSnapshot, Tomb, Tombs } from './records.ts'

type Changes = Pick<TeamChangeFile, 'patches'>

/** By time, then by author, then by the place within a save. */
export const inOrder = (a: TeamPatch, b: TeamPatch): number =>
  a.t - b.t || plainOrder(a.by, b.by) || (a.seq ?? 0) - (b.seq ?? 0)

/** Of the record that was changed. */
export const key = ({ c, id }: Pick<TeamPatch, 'c' | 'id'>): string => `${c}/${id}`

/** Each once: the copies that synchronising tools make of a file hold the same changes. */
const sorted = (patches: TeamPatch[]): TeamPatch[] =>
  patches.sort(inOrder).filter((patch, at) => at === 0 || !isSameChange(patches[at - 1]!, patch))

const isSameChange = (a: TeamPatch, b: TeamPatch): boolean => inOrder(a, b) === 0 && key(a) === key(b)

/** What the change files hold beyond the snapshot, in order. */
export function pending({ folded }: Pick<SnapshotHead, 'folded'>, files: readonly Changes[]): TeamPatch[] {
  const all = files.flatMap(({ patches }) => patches).filter(({ t }) => t)
  const { made = [], fresh = [] } = Object.groupBy(all, patch => (reaches(folded, patch) ? 'made' : 'fresh'))
  return withLater(fresh, made)
}

/** A change that arrives late does not beat later ones that were made already: those are made once more. */
export function withLater(fresh: readonly TeamPatch[], made: readonly TeamPatch[]): TeamPatch[] {
  const late = sorted([...fresh])
  const first = new Map(late.toReversed().map(patch => [key(patch), patch]))
  const later = made.filter(patch => {
    const before = first.get(key(patch))
    return before && inOrder(patch, before) > 0
  })
  return later.length > 0 ? sorted([...late, ...later]) : late
}

/** Folds every change up to `cutoff` into the snapshot. */
export function compact(snapshot: TeamSnapshot, files: readonly Changes[], cutoff: number): TeamSnapshot {
  if (cutoff <= snapshot.at) return snapshot
  const { data, tombs } = snapshot
  const due = pending(snapshot, files).filter(({ t }) => t <= cutoff)
  applyAll(data, due, tombs)
  followProjects(data, tombs)
  // The oldest entries of the audit trail go every day, for good.
  delete tombs.auditLog
  return { ...snapshot, at: cutoff, folded: extended(snapshot.folded, due), data, tombs }
}

/** What was signed, logged or drafted outlives its project. */
const OUTLIVES = ['signatures', 'auditLog', 'aiDrafts']

/** A weld that somebody added while a colleague deleted its project goes as well: nobody would ever see it. */
function followProjects(data: State, tombs: Tombs): void {
  const deleted = tombs.projects ?? {}
  const isLeft = ({ projectId }: Rec) => typeof projectId === 'string' && Object.hasOwn(deleted, projectId)
  for (const [list, records] of Object.entries(data)) {
    if (OUTLIVES.includes(list) || !isRecords(records) || !records.some(isLeft)) continue
    tombs[list] ??= {}
    for (const record of records.filter(isLeft))
      tombs[list][record.id] = { t: deleted[record.projectId as string]!.t, record }
    data[list] = records.filter(record => !isLeft(record))
  }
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
  const { id, set = {}, was = {}, unset = [], add, del, back, who, t } = patch
  if (del) {
    // Nobody takes back what was cut off the audit trail.
    tombs[id] = patch.c === 'auditLog' ? { t } : { t, record: records.get(id) ?? tombs[id]?.record }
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
  if (gone && patch.c === 'auditLog') return
  const record = ((gone ? gone.record : records.get(id)) ?? { id }) as Rec
  if (gone) gone.record = record
  else records.set(id, record)
  for (const place in set) put(record, place, set[place], was[place])
  for (const field of unset) delete record[field]
  if (who) Object.assign(record, { _by: who, _at: t })
}
