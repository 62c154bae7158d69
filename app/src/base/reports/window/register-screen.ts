// A whole register from what it is made of: its screen with filters, table, editor and workbook.
// features/quality/window/actions.ts is one to start from.
import type { Sheet, SheetRow } from '../../kernel/common/records.ts'
import { db, mine } from '../../kernel/window/database.ts'
import { EXT, type ListKey, type RecordOf, type Screen } from '../../kernel/window/registry.ts'
import { render, screenHead } from '../../kernel/window/screen.ts'
import { chips } from '../../page/chips.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import { type Column, type Empty, register } from '../../page/register.ts'
import { exportX } from './export.ts'

interface RegisterScreen<Key extends ListKey> extends Omit<Screen, 'draw'> {
  /** Its key among the screens. */
  screen: string
  list: Key
  heading: string
  text: string | (() => string)
  columns: readonly Column<RecordOf<Key>>[]
  /** The records in the order shown; without it those of the open project, or of the company, in the order in which they were added. */
  rows?: () => RecordOf<Key>[]
  /** Chips above the table. The first is chosen at first. */
  filters?: readonly Filter<RecordOf<Key>>[]
  /** Beside the chips. */
  summary?: () => Value
  /** Edits a record, or a new one without an id. */
  edit: (id?: string) => unknown
  /** The main button: "New action". */
  add: string
  /** Further buttons of the heading. */
  buttons?: () => Html
  empty: Empty
  /** The workbook, and its sheet in the full QC workbook. */
  sheet: {
    what: string
    name: string
    row: (record: RecordOf<Key>) => SheetRow
    /** Those that the full QC workbook shows; all without it. */
    columns?: readonly string[]
    /** Sheets that stand in this workbook only. */
    more?: () => Sheet[]
  }
  /** What stands above and below the table. */
  above?: () => Value
  below?: () => Value
}

export interface Filter<Item> {
  label: string
  test: (record: Item) => boolean
}

/** Answers the rows that it shows. */
export function registerScreen<Key extends ListKey>(given: RegisterScreen<Key>): () => RecordOf<Key>[] {
  const { screen, list, edit, sheet, filters, heading, text, add, empty } = given
  const records = () => (EXT.lists[list]?.ofProject ? mine(list) : (db[list] as RecordOf<Key>[]))
  const rows = given.rows ?? records
  let chosen = 0
  const shown = () => (filters ? rows().filter(filters[chosen]!.test) : rows())
  const draw = (): Html => {
    const all = rows()
    const choices = filters?.map(({ label, test }, at) => [String(at), label, all.filter(test).length] as const)
    return html`${screenHead(
      heading,
      typeof text === 'function' ? text() : text,
      html`${all.length > 0 && html`<button class="button" data-act="${screen}-export">Export</button>`}${given.buttons?.()}
        <button class="button main-action" data-act="${screen}-new">${add}</button>`,
    )}
    ${given.above?.()}
    ${choices && all.length > 0 && html`<div class="toolbar">${chips(`${screen}-filter`, String(chosen), choices)}<span class="muted apart">${given.summary?.()}</span></div>`}
    ${register({
      id: `${screen}-register`,
      label: heading,
      columns: given.columns,
      rows: shown(),
      open: `${screen}-edit`,
      empty: all.length > 0 ? { text: 'Nothing here.' } : { buttons: [[add, `${screen}-new`]], ...empty },
    })}
    ${given.below?.()}`
  }
  EXT.views[screen] = { ...given, draw }
  EXT.actions[`${screen}-new`] = () => edit()
  EXT.actions[`${screen}-edit`] = row => edit(row.dataset.id)
  EXT.actions[`${screen}-filter`] = button => {
    chosen = Number(button.dataset.v)
    render()
  }
  const written = () => ({ name: sheet.name, rows: records().map(sheet.row) })
  EXT.actions[`${screen}-export`] = () => exportX(sheet.what, [written(), ...(sheet.more?.() ?? [])])
  EXT.sheets.push(() => {
    const { name, rows } = written()
    return [{ name, rows: sheet.columns ? rows.map(row => only(row, sheet.columns!)) : rows }]
  })
  return shown
}

const only = (row: SheetRow, columns: readonly string[]): SheetRow =>
  Object.fromEntries(columns.map(column => [column, row[column]]))
