// The rows of the weld log. Only those in sight have cells, so that a redraw costs the same
// however far the user has scrolled.
import { $ } from '../../page/dom.ts'
import { type Html, html } from '../../page/html.ts'
import type { WeldRecord } from '../common/records.ts'
import { SEARCHED } from './weld-list.ts'
import { tierName, weldRow } from './weld-row.ts'

/** The stylesheet gives every row this height. */
const ROW_HEIGHT = 27
/** The rows in sight move on by so many at a time, with as many again above and below. */
const STEP = 15

let first = 0

export function weldRows(welds: WeldRecord[]): Html {
  first = firstInSight()
  const last = first + Math.ceil(innerHeight / ROW_HEIGHT) + 2 * STEP
  return html`<tbody>${welds.map((weld, at) => (at >= first - STEP && at < last ? weldRow(weld) : emptyRow(weld)))}</tbody>
    <tfoot aria-hidden="true">${widest(welds).map((weld, at) => weldRow({ ...weld, id: `widest${at}` }))}</tfoot>`
}

const firstInSight = (): number => Math.floor(($('#weldTable')?.scrollTop ?? 0) / (ROW_HEIGHT * STEP)) * STEP

const emptyRow = ({ id }: WeldRecord): Html => html`<tr id="weld-${id}" data-id="${id}"><td></td></tr>`

/**
 * For each column the weld with the longest text there. Nobody sees their rows, which keep
 * the columns from moving while others scroll by.
 */
function widest(welds: WeldRecord[]): WeldRecord[] {
  const longest = LENGTHS.map(lengthOf =>
    welds.reduce((longest, weld) => (lengthOf(weld) > lengthOf(longest) ? weld : longest), welds[0]!),
  )
  return [...new Set(longest)]
}

const LENGTHS: ((weld: WeldRecord) => number)[] = [
  ...SEARCHED.map(field => (weld: WeldRecord) => weld[field]?.length ?? 0),
  ({ hold }) => Number(hold ?? false),
  ({ ndeSelected, ndeTier }) => (ndeSelected ? tierName(ndeTier).length : 0),
  ({ ndeResult = '', exams = [] }) => ndeResult.length + 5 * exams.length,
]

/** Calls when the user has scrolled to rows that have no cells yet. */
export function onOtherRows(redraw: () => void): void {
  document.addEventListener(
    'scroll',
    event => {
      if ((event.target as Element).id === 'weldTable' && firstInSight() !== first) redraw()
    },
    { capture: true },
  )
}
