// Making, switching and deleting projects. The last project is emptied, never removed.
import { leaving } from '../../page/dialogs.ts'
import { $, part } from '../../page/dom.ts'
import { extendable } from '../../page/extendable.ts'
import { html } from '../../page/html.ts'
import { slot } from '../../page/slot.ts'
import { showUndo } from '../../page/toast.ts'
import { confirmTyped } from '../../page/typed-confirmation.ts'
import type { Project } from '../common/records.ts'
import { plural } from '../common/text.ts'
import { askFields } from './ask-fields.ts'
import { command } from './commands.ts'
import { db, mine, newProject, proj, replaceDb } from './database.ts'
import { closeDrawer } from './drawer.ts'
import { EXT, type ListKey } from './registry.ts'
import { persist } from './saving.ts'
import { commit, renderProjects, showScreen } from './screen.ts'
import { takeUndo } from './undo.ts'

/** Opens a project, once nothing unsaved would be lost: what the drawer shows belongs to the old one. */
export const switchProject = (id: string): void =>
  leaving(document.body, () => {
    db.currentProjectId = id
    closeDrawer()
    commit(proj())
  })

async function createProject(): Promise<void> {
  const asked = await askFields<{ name: string }>({
    title: 'New project',
    fields: [{ k: 'name', label: 'Project name', full: true }],
    check: ({ name }) => (name ? undefined : { name: 'Name the project' }),
    saveLabel: 'Create',
  })
  if (!asked) return
  const project = newProject(asked.name)
  db.projects.push(project)
  showScreen('settings')
  switchProject(project.id)
  $('[data-proj="client"]')?.focus()
}

/** What else a project takes along, as its deletion says. */
export const goesAlong = slot<[project: Project]>()

/** "its rules, its quality plan, 42 welds, 3 heats, and 1 NCR" */
function belongings(): string {
  const records = Object.entries(EXT.lists).flatMap(([key, { ofProject }]) => {
    const count = ofProject ? mine(key as ListKey).length : 0
    return count > 0 ? plural(count, ofProject!) : []
  })
  return new Intl.ListFormat('en').format(['its rules', 'its quality plan', ...records])
}

function deleteProject(): void {
  if (db.projects.length === 1) askToClear()
  else askToDelete()
}

function askToClear(): void {
  const project = proj()
  confirmTyped({
    title: 'Clear this project',
    word: 'DELETE',
    button: 'Clear project',
    body: html`“${project.name}” is the only project, so it will be emptied rather than removed. This deletes ${belongings()}. Welders, WPSs and the code library are kept.${goesAlong(project)}`,
    run() {
      takeUndo('Project cleared')
      removeRecords(project.id)
      db.projects = [{ ...newProject(project.name), id: project.id }]
      afterDeletion()
      showUndo('Project cleared')
    },
  })
}

function askToDelete(): void {
  const project = proj()
  const name = project.name.trim()
  confirmTyped({
    title: 'Delete project',
    // A project without a name has none to type.
    word: name || 'DELETE',
    button: 'Delete project',
    body: html`This deletes <b>${project.name}</b>: ${belongings()}. Welders, WPSs and the code library are shared, so they are kept.${goesAlong(project)}`,
    run() {
      takeUndo('Project deleted')
      removeRecords(project.id)
      db.projects = db.projects.filter(({ id }) => id !== project.id)
      db.currentProjectId = db.projects[0]?.id ?? ''
      afterDeletion()
      showUndo(`Deleted “${project.name}”`)
    },
  })
}

/** Features keep what other projects need, and take along what belongs to no list of this one. */
export const removeRecords = extendable((projectId: string): void => {
  for (const [key, { ofProject }] of Object.entries(EXT.lists)) {
    if (!ofProject) continue
    const list = db[key as ListKey] as { projectId?: string }[]
    Object.assign(db, { [key]: list.filter(record => record.projectId !== projectId) })
  }
})

function afterDeletion(): void {
  closeDrawer()
  showScreen('dashboard')
  commit()
}

export function installProjects(): void {
  EXT.actions['new-project'] = createProject
  command({ name: 'del-project', label: 'Delete this project', icon: 'dashboard', place: 160, run: deleteProject })
  part<HTMLSelectElement>('projectSel').addEventListener('change', event => {
    switchProject((event.currentTarget as HTMLSelectElement).value)
    // Who stays with unsaved changes stays in the project.
    renderProjects()
  })
  replaceDb.extend(next => (data, kind) => {
    const open = db?.currentProjectId
    next(data, kind)
    if (db.currentProjectId !== open) closeDrawer()
  })
  // Name, client and site, on whichever screen they stand.
  EXT.inputs.project = ({ dataset, value }) => {
    proj()[dataset.proj as 'name' | 'client' | 'site'] = value
    renderProjects()
    persist(proj())
  }
}
