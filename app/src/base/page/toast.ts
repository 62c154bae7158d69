// Messages above everything else. Those of success are short and go by themselves, the newest one in place of the last;
// what failed stays until the user closes it.
import { part } from './dom.ts'
import { type Html, html } from './html.ts'
import { icon } from './icons.ts'

const SHORT_MS = 2600
const UNDO_MS = 12_000

let hiding: ReturnType<typeof setTimeout> | undefined

export const toast = (text: string): void => show(html`<span>${text}</span>`, SHORT_MS)

/** For what tells the user of something to do. */
export const toLearn = (text: string): void => show(html`<span>${text}</span>`, UNDO_MS)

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
  line.innerHTML = message.toString()
  raise(line)
  clearTimeout(hiding)
  hiding = setTimeout(hideToast, time)
}

/** Shown anew each time, so that it stands above a dialog that opened since. */
function raise(line: HTMLElement): void {
  line.hidePopover()
  line.showPopover()
}

/** Outside of an open dialog they would lie under it, and no click could close them. */
export function moveMessages(place: Element): void {
  for (const list of [part('toast'), part('failures')]) {
    if (list.parentElement === place) continue
    place.append(list)
    if (list.childElementCount > 0) raise(list)
  }
}

/** Say what it was about and what the user can do: "log.xlsx is open in Excel. Close it there and export again." */
export function showFailure(text: string): void {
  const list = part('failures')
  for (const earlier of list.children) if (earlier.textContent?.trim() === text) earlier.remove()
  const line = document.createElement('p')
  line.innerHTML = html`<span>${text}</span><button class="button quiet small only-icon" title="Close"
    aria-label="Close this message">${icon('close')}</button>`.toString()
  line.querySelector('button')?.addEventListener('click', () => {
    line.remove()
    if (list.childElementCount === 0) list.hidePopover()
  })
  list.append(line)
  raise(list)
}
