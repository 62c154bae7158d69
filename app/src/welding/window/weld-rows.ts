// The rows of the weld log. Only those in sight have cells, so that a redraw costs the same
// however far the user has scrolled.
import { memoData } from '../../kernel/window/flags.ts'
import { $ } from '../../page/dom.ts'
import { type Html, html } from '../../page/html.ts'
import { redrawOnScroll, rowsInSight } from '../../page/rows-in-sight.ts'
import { tierName } from '../common/progressive.ts'
import type { WeldRecord } from '../common/records.ts'
import { SEARCHED, weldsInOrder } from './weld-list.ts'
import { weldRow } from './weld-row.ts'

/** The stylesheet gives every row this height. */
const TABLE = { id: 'weldTable', rowHeight: 27 }
/** New rows that are laid out in the time that a key press may wait. */
const AT_ONCE = 10

/** Rows that have cells so far, while another list builds up. */
let built = Number.POSITIVE_INFINITY

/** Another list is read from its first weld. To compare its rows with the old ones would only take time. */
export function startRows(): void {
  $('#weldTable tbody')?.remove()
  built = AT_ONCE
}

export function weldRows(welds: WeldRecord[]): Html {
  const { from, to } = rowsInSight(TABLE)
  const end = Math.min(to, built)
  if (built < to) buildOn()
  else built = Number.POSITIVE_INFINITY
  return html`<tbody>${welds.map((weld, at) => (at >= from && at < end ? weldRow(weld) : emptyRow(weld)))}</tbody>
    <tfoot aria-hidden="true">${widest().map((weld, at) => weldRow({ ...weld, id: `widest${at}` }))}</tfoot>`
}

const emptyRow = ({ id }: WeldRecord): Html => html`<tr id="weld-${id}" data-id="${id}"></tr>`

/**
 * Welds with the longest text of each column. Nobody sees their rows, which keep the columns
 * from moving while others scroll by.
 */
const widest = (): WeldRecord[] => memoData('widest welds', findWidest)

function findWidest(): WeldRecord[] {
  // The first thousand tell enough.
  const welds = weldsInOrder().slice(0, 1000)
  const [any] = welds
  if (!any) return []
  const longest = (lengthOf: (weld: WeldRecord) => number) =>
    welds.reduce((found, weld) => (lengthOf(weld) > lengthOf(found) ? weld : found), any)
  const texts = SEARCHED.map(field => [field, longest(weld => weld[field]?.length ?? 0)[field]])
  return [
    { ...Object.fromEntries(texts), hold: welds.some(weld => weld.hold) },
    longest(weld => (weld.ndeSelected ? tierName(weld.ndeTier).length : 0)),
    longest(({ ndeResult = '', exams = [] }) => ndeResult.length + 5 * exams.length),
  ]
}

function buildOn(): void {
  built += AT_ONCE
  requestAnimationFrame(() => setTimeout(() => $('#weldTable') && redraw()))
}

let redraw = (): void => {}

/** What draws the table again when rows need their cells. */
export function installWeldRows(redrawTable: () => void): void {
  redraw = redrawTable
  redrawOnScroll(TABLE, redraw)
}
