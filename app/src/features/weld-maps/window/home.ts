// The first screen of the builder: its projects, and the ways to start one.
import { localTime } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { askConfirm, cancelButton, closeModal, modal } from '../../../base/page/dialogs.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { takeDroppedFiles } from '../../../base/page/dropped-files.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { field, textInput } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { toast } from '../../../base/page/toast.ts'
import { RATING_PAGE, SUPPORT_MAIL } from '../../../base/product.ts'
import type { ProjectSummary } from '../common/channels.ts'
import { redraw, SCREENS, showScreen } from './frame.ts'
import { askHost } from './host.ts'
import { adopt, project, setProject } from './open-project.ts'
import { addIsos, isAdding } from './read-sheets.ts'
import { save } from './saving.ts'

/** Nothing until they are read for the first time. */
let projects: ProjectSummary[] | undefined

/**
 * Asks the host for the whole list anew. Until the answer comes the old list stays in place, and
 * if the request fails it is not replaced.
 */
async function listProjects(): Promise<void> {
  projects = await askHost('wm:project:list')
  await redraw()
}

/**
 * While projects is undefined neither cards nor "No projects yet" are drawn, so a list still
 * loading is not taken for an empty one.
 */
const draw = (): Html => html`<div class="home">
  <div class="screen-head"><div><h1>Weld map projects</h1>
      <p>Add piping isometrics, check the joints, export weld maps, the weld log and a cover sheet.</p></div>
    <div class="buttons"><button class="button main-action" data-act="new-project">New project</button></div></div>
  <p class="drop-zone">Drop isometric PDFs here to start a new project</p>
  <h2>Recent</h2>
  ${projects?.length === 0 && html`<p class="muted">No projects yet.</p>`}
  <div class="cards">${projects?.map(card)}</div>
  <p class="muted small">Tolvex Weld Map${
    RATING_PAGE && html` · <button class="link" data-act="rate-app">Rate this app</button>`
  } · ${SUPPORT_MAIL}</p>
</div>`

const card = ({ id, name, client, drawings, joints, updated, drafts }: ProjectSummary): Html =>
  html`<section class="card" id="project-${id}" data-act="open-project" data-id="${id}">
    <h3><button class="link" data-act="open-project" data-id="${id}">${name}</button></h3>
    <p>${client || 'No client set'}</p>
    <p>${plural(drawings, 'isometric')} · ${plural(joints, 'joint')}${
      drafts > 0 && html` · <span class="tag warn">${plural(drafts, 'AI suggestion')}</span>`
    }</p>
    <p class="muted small">Updated ${localTime(updated)}</p>
    <div class="buttons"><button class="button small" data-act="copy-project" data-id="${id}" data-once>Duplicate</button>
      <button class="button small danger" data-act="delete-project" data-id="${id}">Delete</button></div></section>`

/** Stays on the project when it cannot be saved. */
async function goHome(): Promise<void> {
  // Sheets being added belong to the open project, so it must not be closed under them.
  if (isAdding()) return toast('Wait a moment: isometrics are being added')
  // Has to come before the project is let go: after setProject(undefined) there would be nothing
  // left to save, and the last edits would be lost.
  if (!(await save())) return toast('The project stays open until it can be saved')
  setProject(undefined)
  showScreen('home')
  // Read again because the edits may have changed the counts and the time on the project's card.
  await listProjects()
}

async function openProject(id: string): Promise<void> {
  // The screen changes after the project has loaded. If loading fails, the user is still on the
  // list.
  setProject(await askHost('wm:project:load', id))
  showScreen('project')
}

async function deleteProject(id: string): Promise<void> {
  const question =
    'Delete this project and its stored isometrics?\nExported weld maps and logs in your own folders, and welds already sent to the Tolvex ZOD weld log, are not touched.'
  // Nothing has been asked of the host yet, so declining leaves everything as it is.
  if (!(await askConfirm(question, { ok: 'Delete' }))) return
  await askHost('wm:project:delete', id)
  await listProjects()
}

function askForProject(): void {
  // The Create button stands outside the form and is tied to it by the form's id. Submitting the
  // form and pressing the button lead to the same action.
  void modal(() => ({
    title: 'New project',
    body: html`<form class="fields" id="newProject" data-draft="passing" data-submit="create-project">
      ${field('Project name', textInput('name', '', { hint: 'e.g. Unit 5 feed water' }))}
      ${field('Client', textInput('client', '', { hint: 'e.g. Sample Power Co.' }))}</form>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="create-project" form="newProject" data-once>Create</button>`,
  }))
}

async function createProject(): Promise<void> {
  const form = part<HTMLFormElement>('newProject')
  const { name, client } = formData(form) as Record<'name' | 'client', string>
  // The form is still open during this wait. If the host refuses, what was typed is not lost,
  // because the dialog closes after the answer.
  const created = await askHost('wm:project:create', name)
  settle(form)
  closeModal()
  setProject(created)
  showScreen('project')
  // The host is given the name alone, so the client is added as a first change to the new project.
  // It has to follow setProject(), as adopt() works on the open one. An empty client changes
  // nothing.
  if (client) adopt(state => ({ ...state, settings: { ...state.settings, client } }))
}

/** On the first screen they start a project, which is named after the first of them. */
async function takeFiles(files: File[]): Promise<void> {
  // Goes by the ending of the name, in capitals or not. Other files dropped along with PDFs are
  // passed over; the message below comes when no PDF is among them.
  const isometrics = files.filter(({ name }) => /\.pdf$/i.test(name))
  if (isometrics.length === 0) return toast('Drop PDF isometrics')
  if (!project) setProject(await askHost('wm:project:create', isometrics[0]!.name.replace(/\.pdf$/i, '')))
  showScreen('project')
  // Comes after the project is set and its screen is chosen, so there is a project for the sheets
  // to go into.
  await addIsos(isometrics)
}

export function installHome(): void {
  SCREENS.home = { label: 'Projects', draw }
  Object.assign(ACTIONS, {
    home: goHome,
    'new-project': askForProject,
    'rate-app': () => askHost('open:web', `${RATING_PAGE}?p=weldmap`),
    'create-project': createProject,
    'open-project': ({ dataset }: HTMLElement) => openProject(dataset.id!),
    'delete-project': ({ dataset }: HTMLElement) => deleteProject(dataset.id!),
    async 'copy-project'({ dataset }: HTMLElement) {
      // Awaited, so that the list read next already has the copy.
      await askHost('wm:project:duplicate', dataset.id!)
      await listProjects()
    },
  })
  takeDroppedFiles(
    html`<h2>Drop to add</h2><p>Isometric PDFs: the joints on each sheet are found automatically.</p>`,
    takeFiles,
  )
  // Not waited for: the window can be drawn at once, and the cards follow when the host has
  // answered.
  void listProjects()
}
