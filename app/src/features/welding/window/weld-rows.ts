// The rows of the weld log. Only those in sight have cells, so that a redraw costs the same
// however far the user has scrolled.
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { unlessDrawn } from '../../../base/page/patch.ts'
import { redrawOnScroll, rowsInSight, withGaps } from '../../../base/page/rows-in-sight.ts'
import { tierName } from '../common/progressive.ts'
import type { WeldRecord } from '../common/records.ts'
import { SEARCHED, weldLog, weldsInOrder } from './weld-list.ts'
import { weldRow } from './weld-row.ts'

/** The stylesheet gives every row this height. */
export const WELD_TABLE = { id: 'weldTable', rowHeight: 27 }
/** New rows that are laid out in the time that a key press may wait. */
const AT_ONCE = 5

/** Rows that have cells so far, while another list builds up. */
let built = Number.POSITIVE_INFINITY
/** The list that builds up. */
let building: readonly WeldRecord[] = []

/**
 * Another list is read from its first weld. To compare its rows with the old ones would only take time.
 * While somebody types, it builds up a few rows at a time.
 */
export function startRows(isTyping = false): void {
  $('#weldTable tbody')?.remove()
  built = isTyping ? AT_ONCE : Number.POSITIVE_INFINITY
}

export function weldRows(welds: WeldRecord[]): Html {
  const { from, to } = rowsInSight(WELD_TABLE)
  // Who scrolls on already waits for no row.
  if (from >= built) built = Number.POSITIVE_INFINITY
  const end = Math.min(to, built)
  buildOn(welds.slice(0, to))
  return html`<tbody>${withGaps(
    welds.map((weld, at) => at >= from && at < end && unlessDrawn(`weld-${weld.id}`, weldRow(weld))),
    WELD_TABLE,
  )}</tbody>
    <tfoot aria-hidden="true">${widest().map((weld, at) => weldRow({ ...weld, id: `widest${at}` }))}</tfoot>`
}

/** Puts a few more rows at a time into the gap below the first ones. */
function buildOn(welds: readonly WeldRecord[]): void {
  building = welds
  if (built >= welds.length) {
    built = Number.POSITIVE_INFINITY
    return
  }
  requestAnimationFrame(() =>
    setTimeout(() => {
      const gap = $('#weldTable tbody > .gap:last-child')
      // The next search, or a redraw, may have come in between.
      if (!gap || building !== welds) return
      const next = welds.slice(built, built + AT_ONCE)
      gap.style.height = `${gap.offsetHeight - next.length * WELD_TABLE.rowHeight}px`
      gap.insertAdjacentHTML('beforebegin', html`${next.map(weldRow)}`.toString())
      built += next.length
      markReached()
      buildOn(welds)
    }),
  )
}

/**
 * Welds with the longest text of each column. Nobody sees their rows, which keep the columns
 * from moving while others scroll by.
 */
function widest(): WeldRecord[] {
  const welds = weldsInOrder()
  if (measured.welds !== welds) measured = { welds, widest: findWidest(welds) }
  return measured.widest
}

let measured: { welds: readonly WeldRecord[]; widest: WeldRecord[] } = { welds: [], widest: [] }

function findWidest(all: readonly WeldRecord[]): WeldRecord[] {
  // The first thousand tell enough.
  const welds = all.slice(0, 1000)
  const [any] = welds
  if (!any) return []
  const longest = (lengthOf: (weld: WeldRecord) => number) =>
    welds.reduce((found, weld) => (lengthOf(weld) > lengthOf(found) ? weld : found), any)
  const texts = SEARCHED.map(field => [field, longest(weld => weld[field]?.length ?? 0)[field]])
  return [
    { ...Object.fromEntries(texts), hold: welds.some(weld => weld.hold) },
    longest(weld => (weld.ndeSelected ? tierName(weld.ndeTier).length : 0)),
    longest(({ ndeResult, exams }) => (ndeResult?.length ?? 0) + 5 * (exams?.length ?? 0)),
  ]
}

/** Marks the row that the arrow keys have reached. */
export function markReached(): void {
  $('#weldTable .at')?.classList.remove('at')
  document.getElementById(`weld-${weldLog.at}`)?.classList.add('at')
}

/** `redraw` draws the table again when other rows need their cells. */
export const installWeldRows = (redraw: () => void): void => redrawOnScroll(WELD_TABLE, redraw)
