// Making, switching and deleting projects. The last project is emptied, never removed.
import { cancelButton, closeModal, confirmTyped, modal } from '../../page/dialogs.ts'
import { $, part } from '../../page/dom.ts'
import { html } from '../../page/html.ts'
import { showUndo } from '../../page/toast.ts'
import { plural } from '../common/text.ts'
import { db, newProject, proj, pWelds, replaceDb } from './database.ts'
import { closeDrawer } from './drawer.ts'
import { EXT } from './registry.ts'
import { persist } from './saving.ts'
import { commit, renderProjects, showScreen } from './screen.ts'
import { takeUndo } from './undo.ts'

/** Opens a project; the drawer's draft belongs to the old one. */
export function switchProject(id: string): void {
  // The new id has to stand before `commit`, because the key of the flags contains it; the old
  // project's flags are then no longer taken as current.
  db.currentProjectId = id
  closeDrawer()
  commit()
}

function askNewProject(): void {
  modal({
    title: 'New project',
    body: html`<form data-submit="create-project">
      <label class="field"><span>Project name</span><input id="projectName" autocomplete="off" autofocus></label>
    </form>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="create-project">Create</button>`,
  })
}

function createProject(): void {
  // A name of blanks alone counts as none: the return comes before `closeModal`, so the dialog
  // stays open for another try.
  const name = part<HTMLInputElement>('projectName').value.trim()
  if (!name) return
  const project = newProject(name)
  db.projects.push(project)
  closeModal()
  // `showScreen` merely sets the key of the screen; the `commit` inside `switchProject` saves and
  // redraws, so it has to come second.
  showScreen('settings')
  switchProject(project.id)
  $('[data-proj="client"]')?.focus()
}

/**
 * One project has to remain for `currentProjectId` to point at, so the last one takes the clearing
 * path.
 */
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
    body: html`“${project.name}” is the only project, so it will be emptied rather than removed: its welds and its quality records go, and its rules reset. Welders, WPSs and the code library are kept.`,
    run() {
      // The snapshot is a copy of the whole database as JSON, so it must be taken before the first
      // record goes.
      takeUndo('project')
      removeRecords(project.id)
      // The old id is spread over the one from `newProject`, so `currentProjectId` stays valid and
      // needs no change here.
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
    body: html`This deletes <b>${project.name}</b>, its ${plural(pWelds().length, 'weld')}, and its client specs, ITPs, quality plan, audits, client log, actions and reviews. Welders, WPSs and the code library are shared, so they are kept.`,
    run() {
      takeUndo('project')
      removeRecords(project.id)
      db.projects = db.projects.filter(({ id }) => id !== project.id)
      // The first of those left opens: of A, B and C, deleting B leads to A, and deleting A leads
      // to B.
      db.currentProjectId = db.projects[0]?.id ?? ''
      afterDeletion()
      showUndo(`Deleted “${project.name}”`)
    },
  })
}

/**
 * Welds are filtered out here; records of other features go through the purge functions that they
 * registered.
 */
function removeRecords(projectId: string): void {
  db.welds = db.welds.filter(weld => weld.projectId !== projectId)
  for (const purge of EXT.purge) purge(projectId)
}

function afterDeletion(): void {
  closeDrawer()
  showScreen('dashboard')
  commit()
}

export function installProjects(): void {
  EXT.actions['new-project'] = askNewProject
  EXT.actions['create-project'] = createProject
  EXT.actions['del-project'] = deleteProject
  part<HTMLSelectElement>('projectSel').addEventListener('change', event =>
    switchProject((event.currentTarget as HTMLSelectElement).value),
  )
  // Undo, too, can lead to another project.
  replaceDb.extend(next => (data, kind) => {
    // Read before `next` swaps the database; at the first load there may be none yet, hence the
    // `?.`.
    const open = db?.currentProjectId
    next(data, kind)
    // An undo within the same project leaves the drawer as it is.
    if (db.currentProjectId !== open) closeDrawer()
  })
  // Name, client and site, on whichever screen they stand.
  EXT.inputs.push(field => {
    const key = field.dataset.proj
    // False hands the field on to the handlers after this one.
    if (key !== 'name' && key !== 'client' && key !== 'site') return false
    proj()[key] = (field as HTMLInputElement).value
    renderProjects()
    // Saved without `commit`, so that the field being typed in is not redrawn.
    persist(proj())
    return true
  })
}
