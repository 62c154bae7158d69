// The whole database in memory, as `db`. Read records through it each time: it is replaced as a whole when
// a backup is restored or a colleague's changes arrive. After any `await`, find a record again by its id.

import { extendable } from '../../page/extendable.ts'
import { today } from '../common/days.ts'
import { ofProject } from '../common/groups.ts'
import type { Database, Project } from '../common/records.ts'
import { uid } from './ids.ts'
import { EXT, type ListKey, type RecordOf } from './registry.ts'

/** Unset until the window has started. */
export let db: Database

/** Advances with every change of the data; what is worked out from it stays valid until then. */
export let revision = 0

export const dataChanged = (): void => {
  revision++
}

/** Who replaced the data: the window's start, a backup, the team folder, a refused save, a support file, a data fix. */
type Replacement = 'start' | 'restore' | 'team' | 'refused' | 'support' | 'fix'

/** The only way in which `db` becomes another database. */
export const replaceDb = extendable((data: Database, _kind: Replacement): void => {
  db = ensureDb(data)
  dataChanged()
})

/** The features give it its settings. */
export function newProject(name: string): Project {
  const project = { id: uid(), name, client: '', site: '', created: today() } as Project
  for (const complete of EXT.projects) complete(project)
  return project
}

export function emptyDb(): Database {
  const project = newProject('First project')
  return ensureDb({ version: 1, projects: [project], currentProjectId: project.id } as Database)
}

/** Gives older or damaged data every list that the window expects, and at least one project. */
export function ensureDb(data: Database): Database {
  dropNulls(data)
  for (const key of ['projects', ...Object.keys(EXT.lists)] as ListKey[]) {
    const records = Array.isArray(data[key]) ? (data[key] as unknown[]).filter(isRecord) : []
    Object.assign(data, { [key]: records })
    giveIds(data[key] as { id: string }[])
  }
  completeProjects(data)
  completeRecords(data)
  return data
}

/** One of them is always open. */
export function completeProjects(data: Database): void {
  // Where a team has deleted them all, every computer goes on with the same one.
  const first = data.projects[0] ?? { ...newProject('First project'), id: 'first' }
  if (data.projects.length === 0) data.projects.push(first)
  if (!data.projects.some(({ id }) => id === data.currentProjectId)) data.currentProjectId = first.id
  for (const project of data.projects) for (const complete of EXT.projects) complete(project)
}

/** From every list, however deep. */
function dropNulls(value: object): void {
  if (Array.isArray(value) && value.includes(null)) value.splice(0, value.length, ...value.filter(one => one !== null))
  for (const part of Object.values(value)) if (part instanceof Object) dropNulls(part)
}

/** No record, however old or damaged, keeps a screen from opening. */
export function completeRecords(data: Database): void {
  for (const [key, { always, sometimes }] of Object.entries(EXT.lists)) {
    const records = data[key as ListKey] as unknown as Fields[]
    if (sometimes) for (const record of records) dropOtherKinds(record, sometimes as Fields)
    if (always) for (const record of records) fillIn(record, always as Fields)
  }
  for (const complete of EXT.ensure) complete(data)
}

type Fields = Record<string, unknown>

function fillIn(record: Fields, always: Fields): void {
  for (const [field, usual] of Object.entries(always)) record[field] = completed(record[field], usual)
}

function dropOtherKinds(record: Fields, kinds: Fields): void {
  for (const field in kinds) {
    if (!(field in record)) continue
    const [value, kind] = [record[field], kinds[field]]
    if (shape(value) === shape(kind)) record[field] = completed(value, kind)
    else delete record[field]
  }
}

/** Numbers and texts stand for each other. */
const shape = (value: unknown): string =>
  Array.isArray(value) ? 'list' : isRecord(value) ? 'record' : value === null ? 'nothing' : 'text'

/** A value of another kind is as good as none, but a number stands for its text. */
function completed(value: unknown, usual: unknown): unknown {
  if (Array.isArray(usual)) return completedList(Array.isArray(value) ? value : [], usual[0])
  if (isRecord(usual)) {
    const record = (isRecord(value) ? value : {}) as Fields
    fillIn(record, usual as Fields)
    return record
  }
  if (typeof value === 'number' && typeof usual === 'string') return String(value)
  return typeof value === typeof usual ? value : usual
}

function completedList(list: unknown[], usual: unknown): unknown[] {
  if (usual !== undefined) for (const [at, entry] of list.entries()) list[at] = completed(entry, usual)
  if (isRecord(usual) && 'id' in (usual as Fields)) giveIds(list as { id: string }[])
  return list
}

const isRecord = (entry: unknown): boolean => entry instanceof Object && !Array.isArray(entry)

/** Every record is found by its id: without one, or with another's, changes would go astray. */
function giveIds(records: { id: string }[]): void {
  const taken = new Set<string>()
  for (const record of records) {
    if (!record.id || typeof record.id !== 'string' || taken.has(record.id)) record.id = uid()
    taken.add(record.id)
  }
}

/** The open project. */
export const proj = (): Project =>
  db.projects.find(project => project.id === db.currentProjectId) ?? (db.projects[0] as Project)

/** The open project's records of a list, in the order in which they were added. */
export function mine<Key extends ListKey>(list: Key): RecordOf<Key>[] {
  return ofProject((db[list] ?? []) as (RecordOf<Key> & { projectId?: string })[], proj().id)
}

/** Works something out as if another project were open. Nothing is drawn, and `work` must not wait. */
export function inProject<Result>(id: string, work: () => Result): Result {
  const open = db.currentProjectId
  db.currentProjectId = id
  try {
    return work()
  } finally {
    db.currentProjectId = open
  }
}
