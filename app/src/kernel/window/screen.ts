// The screen shown, and how it is redrawn: a change of the data ends in `commit`,
// typing that must not be interrupted in `persist` alone.
import { part } from '../../page/dom.ts'
import { extendable } from '../../page/extendable.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import { patch } from '../../page/patch.ts'
import { slot } from '../../page/slot.ts'
import { db, proj, revision } from './database.ts'
import { closeDrawer, redrawDrawer } from './drawer.ts'
import { refreshFlags } from './flags.ts'
import { EXT } from './registry.ts'
import { persist } from './saving.ts'

/** Key of the screen shown. */
export let view = 'dashboard'

let drawn = ''
let completed = -1

export const commit = extendable((...changed: object[]): void => {
  persist(...changed)
  render()
})

export const render = extendable((): void => {
  if (completed !== revision) for (const complete of EXT.ensure) complete(db)
  completed = revision
  if (!refreshFlags(render)) return
  renderProjects()
  const main = part('main')
  const content = EXT.views[view]?.draw() ?? html``
  if (drawn === view) patch(main, content)
  else {
    // Afterwards it would have the new content laid out at once, and again when the rest is drawn.
    main.scrollTop = 0
    main.innerHTML = content.toString()
  }
  drawn = view
  redrawDrawer()
})

/** Makes a screen current without drawing it: the caller's commit does. */
export function showScreen(key: string): void {
  view = EXT.views[key] ? key : 'dashboard'
}

/** Opens a screen at its top. */
export function go(key: string): void {
  showScreen(key)
  closeDrawer()
  const main = part('main')
  for (const scrolled of [main, ...main.querySelectorAll('.fill')]) scrolled.scrollTop = 0
  render()
}

export function renderProjects(): void {
  const choices = db.projects.map(
    ({ id, name }) => html`<option value="${id}" ${id === db.currentProjectId && html`selected`}>${name}</option>`,
  )
  const choice = part('projectSel')
  choice.title = proj().name
  patch(choice, html`${choices}`)
}

/** What other features show right under a screen's heading. */
export const afterHeading = slot<[screen: string]>()

/** The top of every screen: its name, a line that explains it, and what can be done here. */
export const screenHead = (title: Value, text: Value, buttons: Value = ''): Html => html`<div class="screen-head">
    <div><h1>${title}</h1><p>${text}</p></div>
    <div class="buttons">${buttons}</div>
  </div>
  ${afterHeading(view)}`

/** A number on the dashboard. */
export const tile = (label: string, value: string | number, state: '' | 'bad' | 'warn' = ''): Html =>
  html`<div class="tile ${state}"><span title="${label}">${label}</span><b>${value}</b></div>`
