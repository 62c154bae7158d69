// Short messages at the foot of the window. The newest one decides when the line hides.
import { part } from './dom.ts'
import { type Html, html } from './html.ts'

const SHORT_MS = 2600
const UNDO_MS = 12_000

let hiding: ReturnType<typeof setTimeout> | undefined

export const toast = (text: string): void => show(html`<span>${text}</span>`, SHORT_MS)

export const showUndo = (text: string): void =>
  show(html`<span>${text}</span> <button class="button small" data-act="undo">Undo</button>`, UNDO_MS)

export function hideToast(): void {
  clearTimeout(hiding)
  const line = part('toast')
  line.hidePopover()
  line.replaceChildren()
}

function show(message: Html, time: number): void {
  const line = part('toast')
  // Shown anew each time, so that it stands above a dialog that opened since.
  line.hidePopover()
  line.innerHTML = message.toString()
  line.showPopover()
  clearTimeout(hiding)
  hiding = setTimeout(hideToast, time)
}
