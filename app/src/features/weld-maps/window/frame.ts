// The builder's window: its screens, and the tabs of the open project. A feature adds its own in its install():
//
//   TABS.spools = { label: 'Spools', place: 30, draw: () => html`…`, count: () => spools().length }
//   SCREENS.ai = { label: 'AI options', draw: () => html`…` }
//
// They are drawn again after every change of the project, and only what differs changes on the page.
import { chips } from '../../../base/page/chips.ts'
import { redrawDialog } from '../../../base/page/dialogs.ts'
import { part } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patch, patchIfOther } from '../../../base/page/patch.ts'
import { registry } from '../../../base/page/registry.ts'
import { slot } from '../../../base/page/slot.ts'
import { endTyping, project, projectChanged } from './open-project.ts'

interface Screen {
  label: string
  draw: () => Html
}

interface Tab extends Screen {
  /** Its order. */
  place: number
  /** Stands behind its name, unless it is 0. */
  count?: () => number
  /** Called when it comes into view: it may have to ask the host. */
  opened?: () => unknown
}

/** Besides the open project. */
export const SCREENS = registry<Screen>('screen')
export const TABS = registry<Tab>('tab')

/** Buttons of the top bar, on every screen. */
export const topButtons = slot()

/** The first tab: its sheet stays on the page under the others, and so is there at once. */
const DRAWINGS = 'drawings'

/** What the window shows: a screen, or the project with one of its tabs, and what is selected there. */
export const shown = { screen: 'home', tab: DRAWINGS, sheet: '', joint: '' }

export const isTabShown = (tab: string): boolean => shown.screen === 'project' && shown.tab === tab
export const isDrawingsShown = (): boolean => isTabShown(DRAWINGS)

let isWaiting = false

/** Once the key or click in hand is done: what is pressed right after typing must still be there for its click. */
export async function redraw(): Promise<void> {
  if (isWaiting) return
  isWaiting = true
  await press
  await new Promise(resolve => setTimeout(resolve))
  isWaiting = false
  draw()
}

let press: Promise<unknown> | undefined

function draw(): void {
  const isProject = shown.screen === 'project'
  patchIfOther(part('crumbs'), crumbs())
  patchIfOther(part('topButtons'), topButtons())
  part('tabs').hidden = !isProject
  if (isProject) patchIfOther(part('tabs'), tabBar())
  part('drawings').hidden = !isDrawingsShown()
  part('main').hidden = isDrawingsShown()
  if (!isDrawingsShown()) drawMain()
  redrawDialog()
  whenDrawn()
}

/** Called after every redraw. */
export const whenDrawn = extendable((): void => {})

let drawn = ''

function drawMain(): void {
  const main = part('main')
  const isProject = shown.screen === 'project'
  const now = isProject ? `${project?.id} ${shown.tab}` : shown.screen
  // Another screen is read from its beginning.
  const isOther = drawn !== now
  if (isOther) main.replaceChildren()
  drawn = now
  patch(main, html`${(isProject ? TABS[shown.tab] : SCREENS[shown.screen])?.draw()}`)
  if (isOther && isProject) void TABS[shown.tab]?.opened?.()
}

/** The top of every tab. */
export const tabHead = (title: string, text: string): Html =>
  html`<div class="screen-head"><div><h1>${title}</h1><p>${text}</p></div></div>`

/** Numbers over a tab. Those that need somebody stand out. */
export const figures = (all: readonly (readonly [label: string, count: number, needsUser?: boolean])[]): Html =>
  html`<div class="tiles">${all.map(
    ([label, count, needsUser]) =>
      html`<div class="tile${needsUser && count > 0 && ' warn'}"><span>${label}</span><b>${count.toLocaleString('en')}</b></div>`,
  )}</div>`

function crumbs(): Html {
  if (shown.screen === 'home') return html``
  const names = shown.screen === 'project' ? [project?.name, project?.settings.client] : [SCREENS[shown.screen]?.label]
  return html`<button class="link" data-act="home">Projects</button> › <b>${names.filter(Boolean).join(' — ')}</b>`
}

function tabBar(): Html {
  const tabs = Object.entries(TABS).sort(([, a], [, b]) => a.place - b.place)
  return chips('tab', shown.tab, [
    [DRAWINGS, 'Drawings'],
    ...tabs.map(([key, { label, count }]) => [key, label, count?.() || undefined] as const),
  ])
}

export function showScreen(key: string): void {
  shown.screen = key
  void redraw()
}

export function showTab(key: string): void {
  shown.tab = key
  void redraw()
}

export function installFrame(): void {
  ACTIONS.tab = ({ dataset }) => showTab(dataset.v ?? '')
  projectChanged.extend(next => () => {
    next()
    void redraw()
  })
  document.addEventListener('pointerdown', watchPress, { capture: true })
  document.addEventListener('focusout', endTyping)
}

/** A list that opens keeps the end of its press to itself, and tells of the choice. */
const ENDS_OF_PRESS = ['pointerup', 'pointercancel', 'dragstart', 'input', 'keydown']

function watchPress(): void {
  press = new Promise<void>(resolve => {
    const ended = new AbortController()
    const end = () => {
      ended.abort()
      resolve()
    }
    for (const sign of ENDS_OF_PRESS) document.addEventListener(sign, end, { capture: true, signal: ended.signal })
  })
}
