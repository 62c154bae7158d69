// The weld map projects on the disk: a folder for each, with project.json and copies of its drawings in "isos".
// The state before the last save stays beside it as ".bak". Other programs may add proposals to a project's file.
import { cpSync, existsSync, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import { basename, join } from 'node:path'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { copyWhole, readJson, writeWhole } from '../../../base/kernel/host/files.ts'
import { DEFAULT_PROFILE } from '../../../papers/isometrics/common/profile.ts'
import type { ProjectSummary } from '../common/channels.ts'
import type { WeldMapAiDraft, WeldMapProject } from '../common/records.ts'
import { DEFAULT_SETTINGS } from '../common/weld-map-settings.ts'
import { newProject, uid } from './weld-map-project.ts'

export interface ProjectStore {
  /** The latest first. */
  list(): ProjectSummary[]
  create(name: string): WeldMapProject
  load(id: string): WeldMapProject
  /** Answers the proposals that were in the file, and not in the project. */
  save(project: WeldMapProject): WeldMapAiDraft[]
  remove(id: string): void
  duplicate(id: string): WeldMapProject
  /** Where the copies of a project's drawings lie. */
  isoDir(id: string): string
}

export function projectStore(root: string): ProjectStore {
  /** When each file was written that this app last read or wrote: while that holds, there is nothing new in it. */
  const known = new Map<string, number>()
  const summaries = new Map<string, { written: number; summary: ProjectSummary }>()

  function folderOf(id: string): string {
    const name = id.replace(/[^\w-]/g, '')
    // It would be the folder of all projects.
    if (!name) throw new Error('This is no weld map project.')
    return join(root, name)
  }
  const fileOf = (id: string) => join(folderOf(id), 'project.json')
  const isoDir = (id: string) => join(folderOf(id), 'isos')

  /** The folder may have come from another computer, or from another project. */
  function withOwnFiles(project: WeldMapProject): WeldMapProject {
    for (const drawing of project.drawings) {
      const own = join(isoDir(project.id), basename(drawing.file.replaceAll('\\', '/')))
      if (existsSync(own)) drawing.file = own
    }
    return project
  }

  function load(id: string): WeldMapProject {
    const file = fileOf(id)
    const written = writtenAt(file)
    try {
      const project = readProject(file)
      known.set(file, written)
      return withOwnFiles({ ...project, id })
    } catch (failure) {
      // The copy stays as it is: the damaged file never takes its place.
      known.delete(file)
      if (!existsSync(copyOf(file))) throw failure
      return withOwnFiles({ ...readProject(copyOf(file)), id })
    }
  }

  /** What another program has written since; nothing where nobody has, or where it cannot be read. */
  function writtenByOthers(file: string): WeldMapProject | undefined {
    if (!existsSync(file) || known.get(file) === writtenAt(file)) return undefined
    try {
      return readProject(file)
    } catch {
      return undefined
    }
  }

  function save(project: WeldMapProject): WeldMapAiDraft[] {
    const file = fileOf(project.id)
    mkdirSync(folderOf(project.id), { recursive: true })
    const others = writtenByOthers(file)
    if (others || (existsSync(file) && known.get(file) === writtenAt(file))) copyWhole(file, copyOf(file))
    const { aiDrafts = [] } = project
    const added = (others?.aiDrafts ?? []).filter(({ id }) => !aiDrafts.some(draft => draft.id === id))
    const stored: WeldMapProject = { ...project, updated: new Date().toISOString(), aiDrafts: [...aiDrafts, ...added] }
    writeWhole(file, JSON.stringify(stored))
    known.set(file, writtenAt(file))
    return added
  }

  function saved(project: WeldMapProject): WeldMapProject {
    save(project)
    return project
  }

  function summaryOf(id: string): ProjectSummary[] {
    try {
      const [file] = [fileOf(id), copyOf(fileOf(id))].filter(existsSync)
      const written = writtenAt(file!)
      const last = summaries.get(id)
      const summary = last?.written === written ? last.summary : summarise(load(id))
      summaries.set(id, { written, summary })
      return [summary]
    } catch {
      return []
    }
  }

  return {
    list: () =>
      (existsSync(root) ? readdirSync(root) : []).flatMap(summaryOf).sort((a, b) => -plainOrder(a.updated, b.updated)),
    create: name => saved(newProject(name.trim())),
    load,
    save,
    remove: id => rmSync(folderOf(id), { recursive: true, force: true }),
    duplicate(id) {
      const source = load(id)
      const created = new Date().toISOString()
      const copy = { ...source, id: uid(), name: `${source.name} (copy)`, created, aiDrafts: [] }
      if (existsSync(isoDir(id))) cpSync(isoDir(id), isoDir(copy.id), { recursive: true })
      return saved(withOwnFiles(copy))
    },
    isoDir,
  }
}

const copyOf = (file: string): string => `${file}.bak`

/** 0 when there is no such file. */
const writtenAt = (file: string): number => (existsSync(file) ? statSync(file).mtimeMs : 0)

/** Older versions knew fewer settings. */
function readProject(file: string): WeldMapProject {
  const project = readJson(file) as WeldMapProject
  if (!Array.isArray(project.drawings)) throw new Error('This file holds no weld map project.')
  const settings = { ...DEFAULT_SETTINGS, ...project.settings }
  return { ...project, settings: { ...settings, profile: { ...DEFAULT_PROFILE, ...settings.profile } } }
}

const summarise = (project: WeldMapProject): ProjectSummary => ({
  id: project.id,
  name: project.name,
  client: project.settings.client,
  drawings: project.drawings.length,
  joints: project.drawings
    .filter(({ excluded }) => !excluded)
    .flatMap(({ joints }) => joints)
    .filter(({ deleted }) => !deleted).length,
  updated: project.updated ?? project.created,
  drafts: (project.aiDrafts ?? []).filter(({ status }) => status === 'pending').length,
})
