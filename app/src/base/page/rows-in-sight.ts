// Long tables: rows out of sight have no cells, so that a redraw or a key press takes the same time
// however many records there are. The table scrolls in a box of its own, and its rows are equally high.
import { $ } from './dom.ts'
import { type Html, html } from './html.ts'

interface LongTable {
  /** Of the box. */
  id: string
  rowHeight: number
}

/** The rows with cells move on by so many at a time, with as many more above and below those in sight. */
const STEP = 10

/** The first row in sight, in whole steps, when each table was drawn. */
const drawn = new Map<string, number>()

/** The rows that need cells. */
export function rowsInSight(table: LongTable): { from: number; to: number } {
  const first = firstInSight(table)
  drawn.set(table.id, first)
  // The box grows with its rows, and with the window.
  const screenful = Math.ceil(Math.max(innerHeight, screen.height) / table.rowHeight)
  return { from: first - STEP, to: first + screenful + 2 * STEP }
}

const firstInSight = ({ id, rowHeight }: LongTable): number =>
  Math.floor(($(`#${id}`)?.scrollTop ?? 0) / (rowHeight * STEP)) * STEP

/** Rows that are left out stand as empty room. */
export function withGaps(rows: readonly (Html | false)[], { rowHeight }: LongTable): Html[] {
  const drawn: Html[] = []
  let missing = 0
  for (const row of [...rows, html``]) {
    if (!row) {
      missing++
      continue
    }
    if (missing > 0) drawn.push(html`<tr class="gap" style="height: ${missing * rowHeight}px"></tr>`)
    missing = 0
    drawn.push(row)
  }
  return drawn
}

/** Scrolls as little as it takes; the headings are as high as a row. */
export function scrollToRow({ id, rowHeight }: LongTable, at: number): void {
  const box = $(`#${id}`)
  if (!box) return
  const top = at * rowHeight
  box.scrollTop = Math.min(top, Math.max(box.scrollTop, top + 2 * rowHeight - box.clientHeight))
}

/** Draws the table again when the user has scrolled to rows that have no cells yet. */
export function redrawOnScroll(table: LongTable, redraw: () => void): void {
  document.addEventListener(
    'scroll',
    event => {
      if ((event.target as Element).id === table.id && firstInSight(table) !== drawn.get(table.id)) redraw()
    },
    { capture: true },
  )
}
