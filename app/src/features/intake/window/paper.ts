// The document beside the values that were read from it. It follows the keyboard and the wheel from card to card:
// each card says with `paperOf` which pages it is about.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { closeModal, redrawDialog } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { closePdf, showPdf } from '../../../base/page/pdf-view.ts'
import { remembered } from '../../../base/page/remembered.ts'
import type { KeptFile } from '../common/channels.ts'

const isWanted = remembered('tolvex-paper', true)

const isPdf = ({ stored, file }: KeptFile): boolean => stored !== '' && /\.pdf$/i.test(file)

/** The attributes of a card. `page`: where its values begin, from 1. */
export const paperOf = (document: KeptFile, page = 1): Html =>
  html`data-paper="${isPdf(document) && document.stored}" data-page="${page}"`

/** Its place in the body of a dialog; nothing when none of the documents has pages to show. */
export const paper = (documents: readonly KeptFile[]): Html | false =>
  isWanted.get() &&
  documents.some(isPdf) &&
  html`<aside id="paper" class="paper" aria-label="The document" tabindex="0" data-drawn-apart></aside>`

export const paperButton = (documents: readonly KeptFile[]): Html | false =>
  documents.some(isPdf) &&
  html`<button type="button" class="button" data-act="paper" aria-pressed="${String(isWanted.get())}">${isWanted.get() ? 'Hide' : 'Show'} the page</button>`

/** Whoever scrolls on with the wheel reads another card than that in use. */
function showPaperInSight(body: Element): void {
  const box = body.getBoundingClientRect()
  const inSight = [...body.querySelectorAll<HTMLElement>('[data-paper]')].filter(card => {
    const { top, bottom } = card.getBoundingClientRect()
    return bottom > box.top + box.height / 3 && top < box.bottom
  })
  showPaper(inSight.find(card => card.matches(':focus-within')) ?? inSight[0])
}

/** That of the card in use, or of the first one. */
export function showPaper(card = $('#modal [data-paper]:focus-within') ?? $('#modal [data-paper]')): void {
  const place = $('#paper')
  if (!place || !card) return
  const { paper: stored = '', page } = card.dataset
  if (stored) showPdf(place, stored, Number(page)).catch(({ message }: Error) => say(place, message))
  else say(place, 'Open this file to compare it.')
}

function say(place: HTMLElement, text: string): void {
  closePdf(place)
  const line = document.createElement('p')
  line.textContent = text
  place.replaceChildren(line)
}

export function installPaper(): void {
  // A document that nobody closes would keep its thread and its memory.
  const close = () => {
    const place = $('#paper')
    if (place) closePdf(place)
  }
  closeModal.extend(next => () => {
    close()
    next()
  })
  EXT.actions.paper = () => {
    close()
    isWanted.set(!isWanted.get())
    redrawDialog()
    showPaper()
  }
  document.addEventListener('focusin', event => {
    const card = (event.target as Element).closest<HTMLElement>('#modal [data-paper]')
    if (card) showPaper(card)
  })
  document.addEventListener(
    'scrollend',
    ({ target }) => {
      if (target instanceof Element && target.matches('.dialog-body:has(> #paper)')) showPaperInSight(target)
    },
    { capture: true },
  )
  // A click enlarges the page around that place, another one shows it whole again.
  document.addEventListener('click', event => {
    const sheet = event.target as Element
    const place = sheet.closest<HTMLElement>('#paper')
    if (!place || !(sheet instanceof HTMLCanvasElement)) return
    const box = sheet.getBoundingClientRect()
    const [right, down] = [(event.clientX - box.left) / box.width, (event.clientY - box.top) / box.height]
    place.classList.toggle('enlarged')
    const { left, top, width, height } = place.getBoundingClientRect()
    const now = sheet.getBoundingClientRect()
    place.scrollBy(now.left + right * now.width - left - width / 2, now.top + down * now.height - top - height / 2)
  })
}
