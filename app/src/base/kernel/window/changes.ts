// What each change of the data was, field by field. `persist` names the records that changed and has them
// compared with how they were known; the audit trail, the team's sharing and Undo hear of what differs.
import { extendable } from '../../page/extendable.ts'
import {
  apply,
  clone,
  copyOf,
  diffOf,
  diffRecord,
  diffRecords,
  isRecords,
  isSame,
  isShared,
  type Patch,
  type Rec,
  type State,
} from '../common/changes.ts'
import { partsThatDiffer, put, withOwn } from '../common/parts.ts'
import { remember } from '../common/remember.ts'
import { inParts, type Steps } from '../common/steps.ts'
import { completeProjects, completeRecords, dataChanged, db, replaceDb } from './database.ts'

export interface Change extends Patch {
  /** The record as it was, unless it is new; of a single value `{ v }`. */
  before?: Record<string, unknown>
  /** It brings back what was deleted: by Undo, or from a backup. */
  back?: true
}

/** Hears of every change, right after it was made and before it is saved. */
export const whenChanged = extendable((_changes: readonly Change[]): void => {})

let isBack = false

/** Undo and backups bring back records that were deleted: what `change` adds is marked so. */
export function bringBack(change: () => void): void {
  isBack = true
  try {
    change()
  } finally {
    isBack = false
  }
}

const known = { lists: new Map<string, Map<string, Rec>>(), values: new Map<string, unknown>() }

/** The data as they are now hold no change of the user's: they were loaded, or came from a colleague. */
function knowAll(): void {
  known.lists.clear()
  known.values.clear()
  for (const [key, value] of Object.entries(db)) {
    if (isRecords(value)) known.lists.set(key, new Map(value.map(record => [record.id, copyOf(record)])))
    else known.values.set(key, clone(value))
  }
}

/** What changed since the last time. With no record named, or one that is in no list, all of them are compared. */
export function takeChanges(named: readonly object[] = []): Change[] {
  const records = new Set(named.flat() as Rec[])
  const listOf = listFinder()
  const places = [...records].map(record => ({ record, key: listOf(record) }))
  const isNamed = places.length > 0 && places.every(({ key }) => key)
  const changes = isNamed
    ? places.flatMap(({ record, key = '' }) => diffRecord(key, known.lists.get(key)?.get(record.id), record) ?? [])
    : [...new Set([...known.lists.keys(), ...known.values.keys(), ...Object.keys(db)])]
        .filter(isShared)
        .flatMap(changesIn)
  const withBefore = changes.map(patch => {
    const before = patch.c === '$' ? { v: known.values.get(patch.id) } : known.lists.get(patch.c)?.get(patch.id)
    return { ...patch, ...(before && { before }), ...(isBack && patch.add && { back: true as const }) }
  })
  for (const change of withBefore) follow(change, after(change))
  const all = [...made, ...withBefore]
  made = []
  return all
}

function follow({ c, id, del }: Change, record: Rec): void {
  if (c === '$') return void known.values.set(id, clone(data()[id]))
  const list = known.lists.get(c) ?? new Map<string, Rec>()
  known.lists.set(c, list)
  if (del) list.delete(id)
  else list.set(id, record)
}

/** Copying whole records again would take most of the time that a change of thousands may take. */
function after({ id, set, unset = [], before }: Change): Rec {
  const record: Rec = { id, ...before, ...set }
  for (const field of unset) delete record[field]
  return record
}

/** Changes that were worked out before they were made: nobody has to compare anything. */
let made: Change[] = []

/**
 * Works out in steps what changes of thousands of records make of the data. They are made, all at once, by calling what
 * it answers; the next `commit`, which may name any record, has them logged and saved.
 */
export function* prepareChanges(patches: readonly Change[]): Steps<() => void> {
  const changes: [change: Change, record: Rec][] = []
  const added: [list: string, record: Rec][] = []
  for (const part of inParts(patches, AT_ONCE)) {
    for (const patch of part) {
      const before = patch.c === '$' ? { v: known.values.get(patch.id) } : known.lists.get(patch.c)?.get(patch.id)
      const change = { ...patch, ...(before && { before }) }
      const record = after(change)
      changes.push([change, record])
      if (patch.add) added.push([patch.c, copyOf(record)])
    }
    yield
  }
  const others = patches.filter(({ add }) => !add)
  return () => {
    apply(data(), others)
    for (const [key, record] of added) (data()[key] as Rec[]).push(record)
    for (const [change, record] of changes) follow(change, record)
    made = [...made, ...changes.map(([change]) => change)]
  }
}

/** Changes that are worked out in a millisecond or two. */
const AT_ONCE = 500

const data = (): State => db as unknown as State

/** The last record of a list is found at once. Thousands, as an import brings them, lie in one list. */
function listFinder(): (record: Rec) => string | undefined {
  const lists = Object.entries(db).filter((entry): entry is [string, Rec[]] => Array.isArray(entry[1]))
  const members = remember((list: Rec[]) => new Set(list))
  const find = (record: Rec) =>
    [...known.lists.keys()].find(key => known.lists.get(key)!.has(record.id)) ??
    (lists.find(([, list]) => list.at(-1) === record) ?? lists.find(([, list]) => members(list).has(record)))?.[0]
  let last: string | undefined
  return record => {
    const isBeside =
      last && (known.lists.get(last)?.has(record.id) || members((data()[last] ?? []) as Rec[]).has(record))
    if (!isBeside) last = find(record)
    return last
  }
}

function changesIn(key: string): Patch[] {
  const before = known.lists.get(key)
  const now = data()[key] ?? []
  if (before && isRecords(now)) return diffRecords(key, before, now)
  return diffOf(key, before ? [...before.values()] : known.values.get(key), data()[key])
}

function know(key: string, changes: readonly Patch[]): void {
  if (key === '$') {
    for (const { id } of changes) known.values.set(id, clone(data()[id]))
    return
  }
  const list = known.lists.get(key) ?? new Map<string, Rec>()
  known.lists.set(key, list)
  const changed = new Set(changes.map(({ id }) => id))
  for (const { id, del } of changes) if (del) list.delete(id)
  for (const record of (data()[key] ?? []) as Rec[]) if (changed.has(record.id)) list.set(record.id, copyOf(record))
}

export function installChanges(): void {
  replaceDb.extend(next => (data, kind) => {
    next(data, kind)
    // A restored backup and a data fix are changes like any other.
    if (kind !== 'restore' && kind !== 'fix') knowAll()
  })
}

/** By list and id, a record as a colleague left it; null when it is gone. */
type Arrived = [list: string, id: string, record: Record<string, unknown> | null]

/** Brings in what others changed. It is no change of this user's, and leaves what they changed meanwhile (`own`). */
export const takeIn = extendable(bringIn)

function bringIn(records: readonly Arrived[], values: Record<string, unknown>, own: readonly Change[]): void {
  const state = data()
  const mine = Map.groupBy(own, ({ c, id }) => `${c} ${id}`)
  for (const [key, arrived] of Map.groupBy(records, ([list]) => list)) {
    const list = (state[key] ?? []) as Rec[]
    const byId = new Map(list.map(record => [record.id, record]))
    const gone = new Set<string>()
    for (const [, id, next] of arrived) {
      const changes = mine.get(`${key} ${id}`) ?? []
      const now = byId.get(id)
      if (!next) gone.add(id)
      else if (now) merge(now, withOwn(next, now, changes.flatMap(ownPlaces), changes[0]?.before))
      else if (!changes.some(({ del }) => del)) list.push(withUnsaved(next, changes) as Rec)
    }
    state[key] = gone.size > 0 ? list.filter(({ id }) => !gone.has(id)) : list
  }
  for (const [key, value] of Object.entries(values)) {
    if (mine.has(`$ ${key}`)) continue
    if (value === null) delete state[key]
    else state[key] = clone(value)
  }
  // What a feature adds to an older project is no change of this user's either.
  completeProjects(db)
  completeRecords(db)
  for (const [key, arrived] of Map.groupBy(records, ([list]) => list)) {
    know(
      key,
      arrived.map(([c, id, next]) => ({ c, id, ...(!next && { del: true }) })),
    )
  }
  for (const id of Object.keys(values)) know('$', [{ c: '$', id }])
  dataChanged()
}

/** A record that returns takes along what this user changed before it went. */
function withUnsaved(next: Record<string, unknown>, own: readonly Change[]): Record<string, unknown> {
  const record = clone(next)
  for (const { set = {}, unset = [], before } of own) {
    for (const [place, value] of Object.entries(partsThatDiffer(set, before))) put(record, place, value)
    for (const field of unset) delete record[field]
  }
  return record
}

const ownPlaces = ({ set = {}, unset = [], before }: Change): string[] => [
  ...Object.keys(partsThatDiffer(set, before)),
  ...unset,
]

function merge(now: Rec, next: Record<string, unknown>): void {
  for (const field of new Set([...Object.keys(now), ...Object.keys(next)])) {
    if (isSame(now[field], next[field])) continue
    if (next[field] === undefined) delete now[field]
    else now[field] = clone(next[field])
  }
}
