// The panel at the right, which shows one record beside the screen.
import { isDialogOpen, isQuestionOpen, leaving } from '../../page/dialogs.ts'
import { part } from '../../page/dom.ts'
import { extendable } from '../../page/extendable.ts'
import type { Html } from '../../page/html.ts'
import { closeMenus } from '../../page/menus.ts'
import { patch } from '../../page/patch.ts'
import { EXT } from './registry.ts'
import { render } from './screen.ts'

interface Shown {
  /** The record shown; another one starts at the top, with nothing typed. */
  key: string
  /** Answers null when the record is gone. */
  draw: () => Html | null
}

let shown: Shown | undefined

/** What the keyboard goes back to afterwards. */
let opener: Element | null = null

/** The keyboard goes along: the next Tab reaches the first field. */
export function openDrawer(next: Shown): void {
  const place = part('drawer')
  const isOther = shown?.key !== next.key
  if (!shown) opener = document.activeElement
  const topBefore = opener?.getBoundingClientRect().top ?? 0
  if (isOther) place.replaceChildren()
  shown = next
  redrawDrawer()
  // The screen beside it gets narrower and longer: what was clicked stays under the mouse.
  if (opener?.closest('#main > *')) part('main').scrollTop += opener.getBoundingClientRect().top - topBefore
  if (isOther) place.focus({ preventScroll: true })
}

/** Part of every redraw. */
export function redrawDrawer(): void {
  if (!shown) return
  const content = shown.draw()
  if (!content) return closeDrawer()
  const place = part('drawer')
  patch(place, content)
  place.hidden = false
}

export const isDrawerOpen = (): boolean => shown !== undefined

export function installDrawer(): void {
  EXT.actions.close = leaveDrawer
  document.addEventListener('keydown', event => {
    // A dialog closes itself, and nothing below it acts on the key.
    if (event.key !== 'Escape' || event.defaultPrevented || isDialogOpen() || isQuestionOpen()) return
    // The same key would close a question that it brings up.
    event.preventDefault()
    if (!closeMenus() && isDrawerOpen()) leaveDrawer()
  })
}

const leaveDrawer = (): void =>
  leaving(part('drawer'), () => {
    closeDrawer()
    render()
  })

/** Closes without a redraw, and without a question. */
export const closeDrawer = extendable((): void => {
  shown = undefined
  const place = part('drawer')
  if (place.contains(document.activeElement)) {
    const back = opener?.isConnected && opener !== document.body ? (opener as HTMLElement) : part('main')
    back.focus({ preventScroll: true })
  }
  place.hidden = true
  place.replaceChildren()
})
