// A drop of a hundred reports makes a hundred cards: only those in sight, and their neighbours, have content. The others
// keep their place, so that a key press takes the same time however many there are.
import { redrawDialog } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'

const FIRST = 4
/** Of a card that nobody has seen yet, in pixels. */
const GUESSED_HEIGHT = 320

let drawn = new Set<number>()
const heights = new Map<number, number>()

/** Before the first card of a dialog is drawn. */
export function startCards(): void {
  drawn = new Set(Array.from({ length: FIRST }, (_, at) => at))
  heights.clear()
}

export const cardInSight = (at: number, card: () => Html): Html =>
  drawn.has(at)
    ? card()
    : html`<section class="card review" style="height: ${heights.get(at) ?? GUESSED_HEIGHT}px"></section>`

export function showCard(at: number): void {
  drawn.add(at)
  redrawDialog()
}

/** Gives content to the cards that came into sight, until all there have some. */
export function drawCardsInSight(): void {
  for (let tries = 0; tries < 3; tries++) {
    const next = cardsAround()
    const isSame = next.size === drawn.size && [...next].every(at => drawn.has(at))
    if (isSame) return
    drawn = next
    redrawDialog()
  }
}

function cardsAround(): Set<number> {
  const form = $('#review')
  const box = form?.closest('.dialog-body')?.getBoundingClientRect()
  if (!form || !box) return drawn
  const around = new Set<number>()
  for (const [at, card] of [...form.children].entries()) {
    const { top, bottom, height } = card.getBoundingClientRect()
    if (drawn.has(at)) heights.set(at, height)
    const isNear = bottom > box.top - box.height && top < box.bottom + box.height
    if (isNear || card.contains(document.activeElement)) around.add(at)
  }
  return around
}

export function installCardsInSight(): void {
  document.addEventListener(
    'scroll',
    event => {
      if (event.target instanceof Element && event.target.matches('.dialog-body:has(> #review)')) drawCardsInSight()
    },
    { capture: true },
  )
}
