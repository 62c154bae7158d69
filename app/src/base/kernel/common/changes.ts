// What differs between two states of the data, record by record and field by field.
// Undo, the audit trail, the team's sharing and data fixes all speak in these changes.
// Two people who edit different fields of one weld never overwrite each other.

/** The data as this module sees them: lists of records, and single values such as a setting. */
export type State = Record<string, unknown>

export type Rec = { id: string } & Record<string, unknown>

export interface Patch {
  /** Key of the list, or "$" for a single value. */
  c: string
  /** Of the record; for a single value its key. */
  id: string
  /** The changed fields. For a single value `v` alone, null when it is gone. */
  set?: Record<string, unknown>
  /** Fields that the record no longer has. */
  unset?: string[]
  add?: true
  del?: true
}

/** They belong to one computer, as everything does whose name begins with an underscore. */
const LOCAL_KEYS = ['currentProjectId', 'version']

export const isShared = (key: string): boolean => !key.startsWith('_') && !LOCAL_KEYS.includes(key)

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** A list whose elements all carry an id. An empty one is a list of records, too. */
export const isRecords = (value: unknown): value is Rec[] =>
  Array.isArray(value) && value.every(entry => isObject(entry) && !Array.isArray(entry) && hasId(entry))

const hasId = (entry: object): boolean => {
  const { id } = entry as Partial<Rec>
  return typeof id === 'string' && id !== ''
}

/** A missing value counts as null. */
export const isSame = (a: unknown, b: unknown): boolean =>
  (a ?? null) === (b ?? null) || (isObject(a) && isObject(b) && JSON.stringify(a) === JSON.stringify(b))

export const clone = <T>(value: T): T => (isObject(value) ? JSON.parse(JSON.stringify(value)) : value)

/** Texts and numbers cannot change under the copy's hands: only what is nested has to be copied, too. */
export function copyOf(record: Rec): Rec {
  const copied = { ...record }
  for (const field in copied) if (typeof copied[field] === 'object') copied[field] = clone(copied[field])
  return copied
}

/** What turns `base` into `now`. */
export function diff(base: State = {}, now: State = {}): Patch[] {
  const keys = new Set([...Object.keys(base), ...Object.keys(now)].filter(isShared))
  return [...keys].flatMap(key => diffOf(key, base[key], now[key]))
}

/** The same for one list, or one single value. */
export function diffOf(key: string, base: unknown, now: unknown): Patch[] {
  const isList = (base ?? now) !== undefined && isRecords(base ?? []) && isRecords(now ?? [])
  const byId = (list: unknown) => new Map(((list ?? []) as Rec[]).map(record => [record.id, record]))
  if (isList) return diffRecords(key, byId(base), (now ?? []) as Rec[])
  return isSame(base, now) ? [] : [{ c: '$', id: key, set: { v: clone(now ?? null) } }]
}

/** The same for a list whose former records are known by their ids. */
export function diffRecords(list: string, base: ReadonlyMap<string, Rec>, now: readonly Rec[]): Patch[] {
  const changed = now.flatMap(record => diffRecord(list, base.get(record.id), record) ?? [])
  const left = new Set(now.map(({ id }) => id))
  const gone = [...base.keys()].filter(id => !left.has(id))
  return [...changed, ...gone.map(id => ({ c: list, id, del: true as const }))]
}

/** Nothing when the record is as it was. */
export function diffRecord(list: string, base: Rec | undefined, now: Rec): Patch | undefined {
  const set: Record<string, unknown> = {}
  for (const field in now) {
    // Far the most: thousands of records may be compared while somebody waits.
    if (base && base[field] === now[field]) continue
    if (field === 'id' || field.startsWith('_') || now[field] === undefined) continue
    if (!base || !isSame(base[field], now[field])) set[field] = clone(now[field])
  }
  if (!base) return { c: list, id: now.id, set, add: true }
  const unset: string[] = []
  for (const field in base) {
    if (now[field] === undefined && base[field] !== undefined && !field.startsWith('_')) unset.push(field)
  }
  if (unset.length > 0) return { c: list, id: now.id, set, unset }
  return Object.keys(set).length > 0 ? { c: list, id: now.id, set } : undefined
}

/** Makes the changes in `state`, in their order. A record that is not there is made from what the change carries. */
export function apply(state: State, patches: readonly Patch[]): void {
  const lists = new Map<string, Map<string, Rec>>()
  const deleted = new Set<Rec>()
  for (const { c, id, set = {}, unset = [], del } of patches) {
    if (c === '$') {
      if (set.v === null) delete state[id]
      else if ('v' in set) state[id] = clone(set.v)
      continue
    }
    if (!Array.isArray(state[c])) state[c] = []
    const list = state[c] as Rec[]
    const byId = lists.get(c) ?? new Map(list.map(record => [record.id, record]))
    lists.set(c, byId)
    let record = byId.get(id)
    if (del) {
      if (record) deleted.add(record)
      byId.delete(id)
      continue
    }
    if (record) for (const field in set) record[field] = clone(set[field])
    else {
      record = copyOf({ id, ...set })
      byId.set(id, record)
      list.push(record)
    }
    for (const field of unset) delete record[field]
  }
  if (deleted.size === 0) return
  for (const key of lists.keys()) state[key] = (state[key] as Rec[]).filter(record => !deleted.has(record))
}
