// Rows within a form, such as a welder's qualifications: cells to type into, rows to add and to remove.
// A row keeps what it holds besides its columns, whatever a colleague does to the stored ones meanwhile.
import { $ } from './dom.ts'
import { ACTIONS } from './events.ts'
import { type AsText, type Choice, inputType, options } from './fields.ts'
import { type Html, html } from './html.ts'
import { icon } from './icons.ts'

export type Row = Record<string, unknown>

interface GridColumn {
  k: string
  label: string
  type?: 'date' | 'select'
  options?: readonly Choice[]
  hint?: string
  /** Id of the datalist that it suggests from. */
  list?: string
  /** Under the mouse, from what the cell says. */
  tip?: (value?: string) => string | undefined
  asText?: AsText
  /** In place of a field: what follows from the row as it is typed, among all of them. */
  result?: (row: Row, rows: readonly Row[]) => Html | ''
}

export interface Grid {
  columns: readonly GridColumn[]
  /** The button under the rows: "Add process". */
  add: string
  /** What stands at the end of a stored row, such as a link to its paper. */
  more?: (row: Row) => Html | '' | undefined
  /** What to mind, under the rows. */
  note?: string
}

/** How each grid that was on the page draws a row: the button that adds one needs it. */
const grids = new Map<string, Grid>()

export function gridOf(name: string, label: string, grid: Grid, rows: readonly Row[]): Html {
  grids.set(name, grid)
  return html`<div class="wide grid-field" data-grid="${name}" data-whole>
    <h3>${label}</h3>
    <div class="table-box"><table class="grid">
      <thead><tr>${grid.columns.map(column => html`<th>${column.label}</th>`)}<th><span class="unseen">Removal</span></th></tr></thead>
      <tbody>${rows.map(row => gridRow(grid, row, rows))}</tbody>
    </table></div>
    <button type="button" class="button small" data-act="add-grid-row">+ ${grid.add}</button>
    ${grid.note && html`<p class="muted">${grid.note}</p>`}
  </div>`
}

const gridRow = ({ columns, more }: Grid, row: Row = {}, rows: readonly Row[] = [row]): Html =>
  html`<tr data-row="${JSON.stringify(row)}">${columns.map(column =>
    column.result
      ? html`<td class="result">${column.result(row, rows)}</td>`
      : html`<td>${cell(column, row[column.k])}</td>`,
  )}
    <td>${more?.(row)}${removeButton('remove-grid-row')}</td></tr>`

/** At the end of its row; `row` is the attribute by which the action finds it. A double click removes one row only. */
export const removeButton = (action: string, row: Html | '' = ''): Html =>
  html`<button type="button" class="button small quiet only-icon" data-act="${action}" data-once ${row}
    title="Remove" aria-label="Remove">${icon('close')}</button>`

function cell({ k, label, type, options: choices, hint, list, tip, asText }: GridColumn, value: unknown): Html {
  const text = asText ? asText.show(value) : String(value ?? '')
  if (type === 'select')
    return html`<select data-k="${k}" aria-label="${label}">${options(choices ?? [], text)}</select>`
  return html`<input data-k="${k}" ${inputType(type)} value="${text}" aria-label="${label}" autocomplete="off" spellcheck="false" ${
    hint && html`placeholder="${hint}"`
  } ${list && html`list="${list}"`} title="${tip?.(text)}">`
}

/** The rows as they stand in the form; those without any text are left out. */
export const readGrid = (form: Element, name: string): Row[] =>
  [...gridIn(form, name).querySelectorAll<HTMLElement>('tbody tr')].filter(hasText).map(readRow)

const hasText = (row: HTMLElement): boolean =>
  [...row.querySelectorAll<HTMLInputElement>('[data-k]')].some(({ value }) => value.trim())

function readRow(row: HTMLElement): Row {
  const { columns } = gridAround(row)
  const typed = [...row.querySelectorAll<HTMLInputElement>('[data-k]')].map(({ dataset, value }) => {
    const asText = columns.find(({ k }) => k === dataset.k)?.asText
    return [dataset.k, asText ? asText.read(value) : value.trim()]
  })
  return { ...JSON.parse(row.dataset.row ?? '{}'), ...Object.fromEntries(typed) }
}

const gridIn = (form: Element, name: string): HTMLElement => $(`[data-grid="${name}"]`, form)!

const gridAround = (part: Element): Grid => grids.get(part.closest<HTMLElement>('[data-grid]')?.dataset.grid ?? '')!

/** Puts other rows into a form, as if the user had typed them. */
export function typeRows(form: Element, name: string, rows: readonly Row[]): void {
  const place = gridIn(form, name)
  $('tbody', place)!.innerHTML = html`${rows.map(row => gridRow(gridAround(place), row, rows))}`.toString()
  noteChange(place)
}

/** Rows that come or go count as typed. */
const noteChange = (place: Element): boolean => place.dispatchEvent(new Event('input', { bubbles: true }))

function showResults(place: Element): void {
  const results = gridAround(place).columns.filter(({ result }) => result)
  if (results.length === 0) return
  const rows = [...place.querySelectorAll<HTMLElement>('tbody tr')]
  const typed = rows.map(readRow)
  for (const [at, row] of rows.entries())
    for (const [column, cell] of row.querySelectorAll('.result').entries())
      cell.innerHTML = html`${results[column]?.result?.(typed[at]!, typed)}`.toString()
}

export function installGrids(): void {
  ACTIONS['add-grid-row'] = button => {
    const place = button.closest<HTMLElement>('[data-grid]')!
    $('tbody', place)!.insertAdjacentHTML('beforeend', gridRow(gridAround(place)).toString())
    noteChange(place)
    $('tbody > :last-child [data-k]', place)?.focus()
  }
  ACTIONS['remove-grid-row'] = button => {
    const place = button.closest('[data-grid]')!
    button.closest('tr')?.remove()
    noteChange(place)
  }
  document.addEventListener('input', ({ target }) => {
    const place = (target as Element).closest('[data-grid]')
    if (place) showResults(place)
  })
}
