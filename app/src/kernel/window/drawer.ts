// The panel at the right, which shows one record beside the screen.
import { part } from '../../page/dom.ts'
import { extendable } from '../../page/extendable.ts'
import type { Html } from '../../page/html.ts'
import { patch } from '../../page/patch.ts'

interface Shown {
  /** The record shown; another one starts at the top, with nothing typed. */
  key: string
  /** Answers null when the record is gone. */
  draw: () => Html | null
}

let shown: Shown | undefined

export function openDrawer(next: Shown): void {
  const place = part('drawer')
  if (shown?.key !== next.key) place.replaceChildren()
  shown = next
  redrawDrawer()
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

/** Closes without a redraw. */
export const closeDrawer = extendable((): void => {
  shown = undefined
  const place = part('drawer')
  place.hidden = true
  place.replaceChildren()
})
