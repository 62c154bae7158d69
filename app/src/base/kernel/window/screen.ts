// The screen shown, and how it is redrawn: a change of the data ends in `commit`,
// typing that must not be interrupted in `persist` alone.
import { closeModal, isDialogOpen, leaving, redrawDialog } from '../../page/dialogs.ts'
import { part } from '../../page/dom.ts'
import { extendable } from '../../page/extendable.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import { patch } from '../../page/patch.ts'
import { slot } from '../../page/slot.ts'
import { completeRecords, db, proj, revision } from './database.ts'
import { closeDrawer, redrawDrawer } from './drawer.ts'
import { refreshFlags } from './flags.ts'
import { EXT } from './registry.ts'
import { persist } from './saving.ts'
import { pause } from './steps.ts'
import { tellWhetherDone, unfinished } from './unfinished.ts'

/** Key of the screen shown. */
export let view = 'dashboard'

let drawn = ''
let completed = -1

/** So many changes take a while by themselves: keys that were pressed meanwhile come before the redraw. */
const MANY = 1000

export const commit = extendable((...changed: object[]): void => {
  const isLarge = persist(...changed) > MANY
  if (isShown || isLarge) void unfinished(() => pause().then(() => redraw(drawInParts)))
  else render()
})

let isShown = false

/** For what its form shows already: whoever types on does not wait for the redraw. */
export function commitShown(...changed: object[]): void {
  isShown = true
  try {
    commit(...changed)
  } finally {
    isShown = false
  }
}

export const render = (): void => redraw(draw)

function redraw(drawNow: () => void): void {
  if (completed !== revision) completeRecords(db)
  completed = revision
  refreshFlags(drawInParts)
  drawNow()
}

/** Another record on the same screen is read from its beginning. */
export const toTop = (): void => {
  part('main').scrollTop = 0
}

export function drawFromTop(): void {
  toTop()
  render()
}

/**
 * For a field that saves as one types: what depends on it follows when the user leaves it. A redraw that takes the
 * field away makes them leave it, too, and has to end first.
 */
export const redrawWhenLeft = (field: HTMLElement): void => field.addEventListener('change', redrawSoon, { once: true })

/** One function for all keys that are typed into a field: the browser keeps it once. */
const redrawSoon = (): void => queueMicrotask(render)

/** The screen as it is now; on a large project its flags follow a moment later. */
const draw = (): void => {
  for (const part of PARTS) part()
  tellWhetherDone()
}

/** Keys that are pressed meanwhile come first. */
const drawInParts = (): Promise<void> =>
  unfinished(async () => {
    for (const part of PARTS) {
      part()
      await pause()
    }
  })

const PARTS = [drawScreen, redrawDrawer, redrawDialog, renderProjects, () => whenDrawn()]

/** Who opens a row or deletes it works on with the keyboard, though what they had in use is gone. */
function drawScreen(): void {
  const main = part('main')
  const isInUse = main.contains(document.activeElement)
  drawMain(main)
  if (isInUse && document.activeElement === document.body) main.focus({ preventScroll: true })
}

function drawMain(main: HTMLElement): void {
  if (drawn !== view) {
    // Afterwards it would have the new content laid out at once, and again when the rest is drawn.
    toTop()
    main.replaceChildren()
  }
  const content = () => html`${windowBars()}${EXT.views[view]?.draw()}${afterScreen(view)}`
  if (drawn === view) return patch(main, content())
  try {
    main.innerHTML = content().toString()
    drawn = view
  } catch (failure) {
    // The way to all other screens stays free.
    reportError(failure)
    main.innerHTML = html`<p class="empty">This screen cannot be shown: ${(failure as Error).message}</p>`.toString()
  }
}

/** Called after every redraw, for what no markup can do. */
export const whenDrawn = extendable((): void => {})

/** Makes a screen current without drawing it: the caller's commit does. */
export function showScreen(key: string): void {
  view = EXT.views[key] ? key : 'dashboard'
}

/** Opens a screen at its top, once nothing unsaved would be lost. */
export const go = (key: string): void =>
  leaving(document.body, () => {
    if (isDialogOpen()) closeModal()
    // The next Tab leads into the screen, not through the side bar. Once it is drawn, it would be laid out twice.
    const main = part('main')
    main.focus({ preventScroll: true })
    showScreen(key)
    closeDrawer()
    for (const scrolled of [main, ...main.querySelectorAll('.fill, .register')]) scrolled.scrollTop = 0
    render()
  })

export function renderProjects(): void {
  const choices = db.projects.map(
    ({ id, name }) =>
      html`<option value="${id}" ${id === db.currentProjectId && html`selected`}>${name || '(no name)'}</option>`,
  )
  const choice = part<HTMLSelectElement>('projectSel')
  choice.title = proj().name
  patch(choice, html`${choices}`)
  choice.value = db.currentProjectId
}

/** What other features show right under a screen's heading… */
export const afterHeading = slot<[screen: string]>()

/** …as buttons beside it… */
export const headButtons = slot<[screen: string]>()

/** …and at its foot. */
export const afterScreen = slot<[screen: string]>()

/** Lines above every screen, such as a support file that is open. */
export const windowBars = slot()

/** The top of every screen: its name, a line that explains it, and what can be done here. */
export const screenHead = (title: Value, text: Value, buttons: Value = ''): Html => html`<div class="screen-head">
    <div><h1>${title}</h1><p>${text}</p></div>
    <div class="buttons">${headButtons(view)}${buttons}</div>
  </div>
  ${afterHeading(view)}`

/** A number on the dashboard. */
export const tile = (label: string, value: string | number, state: '' | 'bad' | 'warn' = ''): Html =>
  html`<div class="tile ${state}"><span title="${label}">${label}</span><b>${value.toLocaleString('en')}</b></div>`
