// The whole database in memory, as `db`. Read records through it each time: it is
// replaced as a whole when a backup is restored or a change undone.
import type { Database } from '../../database.ts'
import { extendable } from '../../page/extendable.ts'
import type { Project } from '../common/records.ts'
import { today, uid } from './ids.ts'
import { EXT } from './registry.ts'

/** Unset until the window has started. */
export let db: Database

/** Advances with every change of the data; what is worked out from it stays valid until then. */
export let revision = 0

export const dataChanged = (): void => {
  revision++
}

export type Replacement = 'start' | 'undo' | 'restore'

/** The only way in which `db` becomes another database. */
export const replaceDb = extendable((data: Database, _kind: Replacement): void => {
  db = ensureDb(data)
  dataChanged()
})

export function newProject(name: string): Project {
  return {
    id: uid(),
    name,
    client: '',
    site: '',
    created: today(),
    settings: { defaultPct: 5, defaultMethod: 'RT', continuityMonths: 6, repairAlertPct: 5, lineClasses: [] },
  }
}

export function emptyDb(): Database {
  const project = newProject('First project')
  return {
    version: 1,
    projects: [project],
    welders: [],
    wps: [],
    welds: [],
    continuity: [],
    currentProjectId: project.id,
  }
}

/** Gives older or damaged data every list that the window expects, and at least one project. */
function ensureDb(data: Database): Database {
  for (const key of ['projects', 'welders', 'wps', 'welds', 'continuity'] as const) {
    if (!Array.isArray(data[key])) data[key] = []
  }
  const first = data.projects[0] ?? newProject('First project')
  if (data.projects.length === 0) data.projects.push(first)
  if (!data.projects.some(({ id }) => id === data.currentProjectId)) data.currentProjectId = first.id
  for (const project of data.projects) project.settings ??= newProject('').settings
  for (const welder of data.welders) if (!Array.isArray(welder.quals)) welder.quals = []
  for (const complete of EXT.ensure) complete(data)
  return data
}

/** The open project. */
export const proj = (): Project =>
  db.projects.find(project => project.id === db.currentProjectId) ?? (db.projects[0] as Project)

/** The open project's welds, in the order in which they were added. */
export const pWelds = (): Database['welds'] => {
  const { id } = proj()
  return db.welds.filter(weld => weld.projectId === id)
}
