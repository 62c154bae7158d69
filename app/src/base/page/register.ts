// The table of every register. A screen names its columns; the rest is the same everywhere:
// headings and the first column stay in place, long texts end early and show whole under the mouse,
// a click or Enter opens a row, the arrow keys go from row to row, and an empty register says what to do.
//
//   register({ id: 'heats', label: 'Heats', columns: HEAT_COLUMNS, rows: db.heats, open: 'edit-heat',
//     empty: { text: 'No heats yet.', buttons: [['Add heat', 'add-heat']] } })
import { $ } from './dom.ts'
import { type Html, html, type Value } from './html.ts'
import { patch } from './patch.ts'
import { redrawOnScroll, rowsInSight, scrollToRow, withGaps } from './rows-in-sight.ts'

export interface Column<Row> {
  label: string
  cell: (row: Row) => Value
  /** More than the cell says, under the mouse. */
  tip?: (row: Row) => string | undefined
  /**
   * Numbers stand right, as their heading does. A wide column shows some 40 characters instead of 18, and gives way
   * where the window is narrow; a whole one shows all that it holds, such as tags and drawing numbers.
   */
  style?: 'number' | 'wide' | 'whole'
  /** The label is only read aloud, as over buttons. */
  unseen?: boolean
  /** Stands in place of the label, such as a box that ticks all rows. */
  heading?: () => Html
  /** In pixels. A column has one when it stays in place together with the next one. */
  width?: number
  /** Stays in sight, and whole, at the right edge where the window is too narrow for it. */
  stays?: boolean
}

export interface Register<Row> {
  /** Of its box; no other element of the page has it. */
  id: string
  /** What it lists, for those who hear it. */
  label: string
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  /** The action of a click or Enter on a row. It finds the record's id in `data-id`. */
  open?: string
  /** Its cells are fields, which save as one types. */
  isGrid?: boolean
  /** The record that a row belongs to, where one has several rows. */
  recordId?: (row: Row) => string
  /** The class of a row that stands out: `open`, `picked`. */
  mark?: (row: Row) => string
  empty: Empty
}

export interface Empty {
  heading?: string
  text: string
  /** The first is the main one. The headings above do not offer them a second time. */
  buttons?: readonly (readonly [label: string, action: string])[]
}

/** The stylesheet gives every row this height. */
const ROW_HEIGHT = 30
/** The letters to which the stylesheet lets a long text give way. */
const GIVES_WAY = 12
/** So many rows, from all over the register, tell how wide its columns are. */
const MEASURED = 100

/** Each register that was on the page, and how it draws its table. */
const tables = new Map<string, { rows: readonly { id: string }[]; draw: () => Html }>()

export function register<Row extends { id: string }>(given: Register<Row>): Html {
  const { id, label, rows, empty } = given
  if (rows.length === 0) return emptyCard(empty)
  if (!tables.has(id)) redrawOnScroll({ id, rowHeight: ROW_HEIGHT }, () => redraw(id))
  tables.set(id, { rows, draw: () => table(given) })
  return html`<div class="register" id="${id}" role="region" aria-label="${label}" tabindex="0"
    style="--rows: ${rows.length}">${table(given)}</div>`
}

function redraw(id: string): void {
  const box = $(`#${id}`)
  const shown = tables.get(id)
  if (box && shown) patch(box, shown.draw())
}

/** Brings a record into sight, such as a new one, and puts the keyboard there. */
export function enterRecord(id: string, record: string): void {
  const box = $(`#${id}`)
  const at = tables.get(id)?.rows.findIndex(row => row.id === record) ?? -1
  if (!box || at < 0) return
  scrollToRow({ id, rowHeight: ROW_HEIGHT }, at)
  redraw(id)
  const row = document.getElementById(`${id}-${record}`)
  ;($('input', row ?? box) ?? row)?.focus()
}

export const emptyCard = ({ heading, text, buttons = [] }: Empty): Html =>
  html`<section class="card nothing-yet">${heading && html`<h2>${heading}</h2>`}<p>${text}</p>
    <div class="buttons">${buttons.map(
      ([label, action], at) =>
        html`<button class="button${at === 0 && ' main-action'}" data-act="${action}">${label}</button>`,
    )}</div>
    <style>${buttons.map(([, action]) => `:is(.screen-head, .section-head) [data-act=${action}] { display: none }`)}</style></section>`

function table<Row extends { id: string }>(given: Register<Row>): Html {
  const { id, columns, rows, open } = given
  const { from, to } = rowsInSight({ id, rowHeight: ROW_HEIGHT })
  const looks = columns.map((_, at) => look(columns, at))
  const focused = document.activeElement?.closest('tr')?.id
  const inUse = focused?.startsWith(id) ? rows.findIndex(row => rowId(given, row) === focused) : Number.NaN
  // The arrow keys go on from the row in use, wherever the table was scrolled.
  const hasCells = (at: number): boolean => (at >= from && at < to) || Math.abs(at - inUse) <= 1
  const drawRow = (row: Row, at: number): Html | false =>
    hasCells(at) &&
    html`<tr id="${rowId(given, row)}" class="${given.mark?.(row)}" aria-rowindex="${at + 2}"
      data-id="${given.recordId?.(row) ?? row.id}" ${open && html`data-act="${open}" tabindex="-1"`}>${columns.map(
        (column, at) =>
          html`<td ${looks[at]} ${column.tip && html`title="${column.tip(row)}"`}>${content(given, column, row)}</td>`,
      )}</tr>`
  return html`<table ${given.isGrid && html`class="grid"`} ${open && html`role="grid"`} aria-rowcount="${rows.length + 1}">
    <thead><tr>${columns.map(
      ({ label, unseen, heading }, at) =>
        html`<th ${looks[at]}>${heading?.() ?? (unseen ? html`<span class="unseen">${label}</span>` : label)}</th>`,
    )}</tr></thead>
    <tbody>${withGaps(rows.map(drawRow), { id, rowHeight: ROW_HEIGHT })}</tbody>
    ${rows.length > to - from && html`<tfoot aria-hidden="true"><tr>${longest(given).map((text, at) => html`<td ${looks[at]}>${text}</td>`)}</tr></tfoot>`}
  </table>`
}

/** Thousands are marked as everywhere else. A long text stands in one line, and gives way first in a narrow window. */
function content<Row>({ isGrid }: { isGrid?: boolean }, { cell, style }: Column<Row>, row: Row): Value {
  const value = cell(row)
  if (Number.isInteger(value)) return value!.toLocaleString('en')
  const isShort = typeof value === 'string' && value.length < GIVES_WAY
  return style === 'wide' && !isGrid && !isShort ? html`<div class="cell-text">${value}</div>` : value
}

const rowId = ({ id }: { id: string }, row: { id: string }): string => `${id}-${row.id}`

/** The first column stays in place, and so does each that follows one of a given width. */
function look(columns: readonly Column<never>[], at: number): Html {
  const before = columns.slice(0, at).map(({ width }) => width)
  const left = before.reduce<number>((sum, width) => sum + (width ?? Number.NaN), 0)
  const { style, width, stays } = columns[at]!
  const staysLeft = !Number.isNaN(left)
  const classes = [style, (staysLeft || stays) && 'stays'].filter(Boolean).join(' ')
  const place = `${staysLeft ? `left: ${left}px;` : ''}${width ? `min-width: ${width}px; max-width: ${width}px` : ''}`
  return html`class="${classes}" ${place && html`style="${place}"`}`
}

/** The longest cell of each column. Nobody sees them, but they keep the columns from moving while others scroll by. */
function longest<Row>(given: Register<Row>): Value[] {
  const { columns, rows } = given
  const step = Math.ceil(rows.length / MEASURED)
  const measured = rows.filter((_, at) => at % step === 0)
  return columns.map(column => {
    let found: { cell: Value; length: number } = { cell: '', length: -1 }
    for (const row of measured) {
      const next = html`${content(given, column, row)}`
      const { length } = next.replace(/<input[^>]* value="([^"]*)"[^>]*>/g, '$1').replace(/<[^>]*>/g, '')
      if (length > found.length) found = { cell: next, length }
    }
    return found.cell
  })
}

/** Keys and the mouse, for every register of the page. */
export function watchRegisters(): void {
  document.addEventListener('keydown', event => {
    const target = event.target as HTMLElement
    const box = target.closest<HTMLElement>('.register')
    if (!box || event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey) return
    if (event.key === 'Enter' && target.matches('tr')) target.click()
    else if (event.key === 'ArrowDown' && hasFreeArrows(target)) enter(target.closest('tr')?.nextElementSibling, target)
    else if (event.key === 'ArrowUp' && hasFreeArrows(target))
      enter(target.closest('tr')?.previousElementSibling, target)
    else return
    event.preventDefault()
  })
  document.addEventListener('mouseover', event => {
    const cell = (event.target as Element).closest<HTMLElement>(':is(.register, .table-box) td:not([title])')
    if (cell && isCut(cell)) cell.title = cell.textContent.trim()
  })
}

function isCut(cell: Element): boolean {
  const text = $('.cell-text', cell)
  return cell.scrollWidth > cell.clientWidth || (text !== null && text.scrollHeight > text.clientHeight)
}

/** In all others the arrows choose a value. A list marked `data-by-letter` changes by letters, and never unseen. */
const hasFreeArrows = (target: HTMLElement): boolean =>
  !target.matches('select:not([data-by-letter]), textarea, [type="date"], [type="number"], [list]')

/** Moves the keyboard to another row: from a cell that is typed into to the one above or below it. */
function enter(row: Element | null | undefined, from: HTMLElement): void {
  const next = from.matches('.register') ? firstInSight(from) : row?.matches('.gap') ? undefined : row
  if (!next) return
  const cell = next.children[from.closest('td')?.cellIndex ?? -1]
  // In a grid the row itself takes no keys.
  const target = (cell && $('input, select', cell)) ?? (next.matches('[tabindex]') ? next : $('input, select', next))
  ;(target as HTMLElement | null)?.focus()
}

/** The row under the headings. */
function firstInSight(box: Element): HTMLElement | undefined {
  const top = box.getBoundingClientRect().top + 2 * ROW_HEIGHT
  return [...box.querySelectorAll<HTMLElement>('tbody tr')].find(row => row.getBoundingClientRect().bottom >= top)
}
