// The document beside the values that were read from it. It follows the keyboard from card to card.
import { EXT } from '../../kernel/window/registry.ts'
import { redrawDialog } from '../../page/dialogs.ts'
import { $ } from '../../page/dom.ts'
import { type Html, html } from '../../page/html.ts'
import { closePdf, showPdf } from '../../page/pdf-view.ts'
import { remembered } from '../../page/remembered.ts'
import type { SortedDocument } from '../common/channels.ts'

const isWanted = remembered('tolvex-paper', true)

/**
 * A file that could not be kept has an empty `stored`, so its name alone is not enough.
 */
const isPdf = ({ stored, file }: SortedDocument): boolean => stored !== '' && /\.pdf$/i.test(file)

/** Nothing when none of the documents has pages to show. */
export const paper = (documents: readonly SortedDocument[]): Html | false =>
  isWanted.get() &&
  documents.some(isPdf) &&
  html`<aside id="paper" class="paper" aria-label="The document" tabindex="0" data-drawn-apart></aside>`

/**
 * Depends on the documents only, not on the choice: otherwise a hidden page could not be brought
 * back.
 */
export const paperButton = (documents: readonly SortedDocument[]): Html | false =>
  documents.some(isPdf) &&
  html`<button type="button" class="button" data-act="paper" aria-pressed="${String(isWanted.get())}">${isWanted.get() ? 'Hide' : 'Show'} the page</button>`

let current: { document: SortedDocument; page?: number } | undefined

export function showPaper(document: SortedDocument, page?: number): void {
  // Noted even when there is no place to draw in, so that switching the page on later shows the
  // document of the card last visited.
  current = { document, page }
  const place = $('#paper')
  if (!place) return
  if (isPdf(document)) {
    showPdf(place, document.stored, page).catch(({ message }: Error) =>
      say(place, `${message}. Open the file to compare it.`),
    )
  } else say(place, document.text?.trim() || 'Open the file to compare it.')
}

function say(place: HTMLElement, text: string): void {
  // The PDF view is closed before its elements are replaced. The text goes in as `textContent`, so
  // markup in a document stays plain text.
  closePdf(place)
  const lines = globalThis.document.createElement('pre')
  lines.textContent = text
  place.replaceChildren(lines)
}

export function installPaper(): void {
  EXT.actions.paper = () => {
    isWanted.set(!isWanted.get())
    redrawDialog()
    // Only after the redraw, which creates the empty place or removes it. When it was removed,
    // this just notes the document again.
    if (current) showPaper(current.document, current.page)
  }
  // A click enlarges the page around that place, another one shows it whole again.
  globalThis.document.addEventListener('click', event => {
    const sheet = event.target as Element
    const place = sheet.closest<HTMLElement>('#paper')
    if (!place || !(sheet instanceof HTMLCanvasElement)) return
    const box = sheet.getBoundingClientRect()
    // The click as a share of the canvas, taken before the class changes its size. A click 300 px
    // into a canvas 400 px wide gives 0.75.
    const [right, down] = [(event.clientX - box.left) / box.width, (event.clientY - box.top) / box.height]
    place.classList.toggle('enlarged')
    const { left, top, width, height } = place.getBoundingClientRect()
    const now = sheet.getBoundingClientRect()
    // Brings the same share of the resized canvas to the middle of the place. If the canvas is now
    // 1000 px wide, 0.75 lies at 750 px; with both left edges level and a place 400 px wide, it
    // scrolls right by 750 - 200 = 550 px.
    place.scrollBy(now.left + right * now.width - left - width / 2, now.top + down * now.height - top - height / 2)
  })
}
