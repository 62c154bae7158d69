// Rows within a form, such as a welder's qualifications: cells to type into, rows to add and to remove.
// A row keeps what it holds besides its columns, whatever a colleague does to the stored ones meanwhile.
import { $ } from './dom.ts'
import { ACTIONS } from './events.ts'
import { type Choice, inputType, options } from './fields.ts'
import { type Html, html } from './html.ts'
import { icon } from './icons.ts'
import { noteTyping } from './patch.ts'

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
}

export interface Grid {
  columns: readonly GridColumn[]
  /** The button under the rows: "Add process". */
  add: string
  /** What stands at the end of a stored row, such as a link to its paper. */
  more?: (row: Row) => Html | '' | undefined
}

/** How each grid that was on the page draws a row: the button that adds one needs it. */
const grids = new Map<string, Grid>()

export function gridOf(name: string, label: string, grid: Grid, rows: readonly Row[]): Html {
  grids.set(name, grid)
  return html`<div class="wide grid-field" data-grid="${name}" data-whole>
    <h3>${label}</h3>
    <div class="table-box"><table class="grid">
      <thead><tr>${grid.columns.map(column => html`<th>${column.label}</th>`)}<th><span class="unseen">Removal</span></th></tr></thead>
      <tbody>${rows.map(row => gridRow(grid, row))}</tbody>
    </table></div>
    <button type="button" class="button small" data-act="add-grid-row">+ ${grid.add}</button>
  </div>`
}

const gridRow = ({ columns, more }: Grid, row: Row = {}): Html =>
  html`<tr data-row="${JSON.stringify(row)}">${columns.map(column => html`<td>${cell(column, row[column.k])}</td>`)}
    <td>${more?.(row)}${removeButton('remove-grid-row')}</td></tr>`

/** At the end of its row; `row` is the attribute by which the action finds it. A double click removes one row only. */
export const removeButton = (action: string, row: Html | '' = ''): Html =>
  html`<button type="button" class="button small quiet only-icon" data-act="${action}" data-once ${row}
    title="Remove" aria-label="Remove">${icon('close')}</button>`

function cell({ k, label, type, options: choices, hint, list, tip }: GridColumn, value: unknown): Html {
  const text = String(value ?? '')
  if (type === 'select')
    return html`<select data-k="${k}" aria-label="${label}">${options(choices ?? [], text)}</select>`
  return html`<input data-k="${k}" ${inputType(type)} value="${text}" aria-label="${label}" autocomplete="off" spellcheck="false" ${
    hint && html`placeholder="${hint}"`
  } ${list && html`list="${list}"`} title="${tip?.(text)}">`
}

/** The rows as they stand in the form; those without any text are left out. */
export function readGrid(form: Element, name: string): Row[] {
  return [...form.querySelectorAll<HTMLElement>(`[data-grid="${name}"] tbody tr`)].flatMap(row => {
    const cells = [...row.querySelectorAll<HTMLInputElement>('[data-k]')]
    const typed = Object.fromEntries(cells.map(({ dataset, value }) => [dataset.k, value.trim()]))
    const isEmpty = Object.values(typed).every(text => !text)
    return isEmpty ? [] : { ...JSON.parse(row.dataset.row ?? '{}'), ...typed }
  })
}

export function installGrids(): void {
  ACTIONS['add-grid-row'] = button => {
    const place = button.closest<HTMLElement>('[data-grid]')!
    $('tbody', place)!.insertAdjacentHTML('beforeend', gridRow(grids.get(place.dataset.grid ?? '')!).toString())
    noteTyping(place)
    $('tbody > :last-child [data-k]', place)?.focus()
  }
  ACTIONS['remove-grid-row'] = button => {
    const place = button.closest('[data-grid]')!
    button.closest('tr')?.remove()
    noteTyping(place)
  }
}
