// Brings in a log or register that is a table: from a workbook, a text file, or printed in a document. The user sees
// which column feeds what, and what becomes of the welds that are there, before anything is stored.
import { plural } from '../../kernel/common/text.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { commit, go } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { cancelButton, closeModal, modal, redrawDialog } from '../../page/dialogs.ts'
import { field, options } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { showFailure, showUndo } from '../../page/toast.ts'
import type { ReaderSheet } from '../../readers/document.ts'
import { withUnit } from '../../readers/forms/lines.ts'
import { tables, toAoa } from '../../readers/layout-tables.ts'
import { expandWide, wideColumns } from '../../readers/sheets/continuity-columns.ts'
import { extraWelderColumns, guessColumns, joinStamps, lineColumn } from '../../readers/sheets/import-columns.ts'
import { yearAbove } from '../../readers/sheets/table.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { SortedDocument } from '../common/channels.ts'
import { type ImportedRow, weldsOf } from '../common/weld-rows.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import { untilNoDialog } from './in-turn.ts'
import { type SheetRows, sheetRows } from './sheet-rows.ts'

/**
 * One sheet, ready to import. The dialog edits `columns` in place, so each sheet keeps its own
 * matches when the user switches to another and back.
 */
interface Table extends SheetRows {
  name: string
  /** From a field's key to the heading of its column. */
  columns: Record<string, string>
}

/**
 * `sheet` has to be one of the objects in `sheets`, not a copy: the dialog finds the selected
 * option with `indexOf`.
 */
interface Import {
  kind: ImportKind
  file: string
  sheets: Table[]
  /** The one that is imported. */
  sheet: Table
  /** Tells the button from that of the next import, for double clicks. */
  number: number
}

/**
 * The import on screen, shared by the dialog, the input handlers and `run`. Only `importLog` sets
 * it.
 */
let pending: Import | undefined
let imports = 0

/** Ends when the rows are in, or the user has cancelled. */
export async function importLog(
  of: keyof typeof IMPORT_KINDS,
  { file, sheets, layout }: Pick<SortedDocument, 'file' | 'sheets' | 'layout'>,
): Promise<void> {
  const kind = IMPORT_KINDS[of]
  const names = kind.fields.flatMap(({ label, synonyms }) => [label, ...synonyms])
  // Printed tables are used only if the document has no `sheets` at all; an empty list does not
  // fall back to them.
  const found = (sheets ?? printedTables(layout)).map((sheet): Table => {
    const rows = sheetRows(sheet, names)
    return { ...rows, name: sheet.name, columns: columnsOf(kind, rows.headers) }
  })
  // A matched column weighs ten and rows add nine at most, so rows only decide between sheets with
  // equally many columns. Five columns with 2 rows score 52 and beat four columns with 300 rows,
  // at 49.
  const score = ({ columns, rows }: Table) => 10 * Object.keys(columns).length + Math.min(rows.length, 9)
  const filled = found.filter(({ rows }) => rows.length > 0)
  // The sort is stable, so of equal scores the earlier sheet wins. If no sheet has rows, `best` is
  // undefined and the import ends with a message.
  const [best] = filled.toSorted((a, b) => score(b) - score(a))
  if (!best) return showFailure(`${file}: no table could be read`)
  // The wait comes before `pending` is set. An open import dialog reads that variable, and would
  // otherwise act on this file instead of its own.
  await untilNoDialog()
  pending = { kind, file, sheets: filled, sheet: best, number: ++imports }
  await modal(dialog)
}

/** Where months or processes stand across, each date is in a column of theirs. */
function columnsOf(kind: ImportKind, headers: string[]): Record<string, string> {
  const guessed = guessColumns(kind.fields, headers)
  const { months, procs } = wideOf(kind, headers)
  const wide = new Set([...months.map(({ h }) => h), ...procs])
  if (wide.size > 0) delete guessed.date
  // A heading that stands for a month or a process feeds no single field, so a guess that landed
  // on one is dropped.
  return Object.fromEntries(Object.entries(guessed).filter(([, heading]) => !wide.has(heading)))
}

/**
 * Empty tables are removed before numbering, and the number runs through the document: the first
 * table on page 3 may be "Page 3 table 2".
 */
const printedTables = (layout: SortedDocument['layout']): ReaderSheet[] =>
  tables(layout)
    .filter(({ rows }) => rows.length > 0)
    .map((table, at) => ({ name: `Page ${table.page} table ${at + 1}`, aoa: toAoa(table) }))

/**
 * Builds everything from `pending` each time it is drawn, so a handler only has to change that and
 * redraw.
 */
function dialog() {
  if (!pending) return null
  const { kind, file, sheets, sheet, number } = pending
  const { fields, title, target, note } = kind
  const columnOf = (key: string) =>
    html`<select data-input="import-column" data-k="${key}">${options(
      [['', '— skip —'], ...sheet.headers],
      sheet.columns[key] ?? '',
    )}</select>`
  return {
    wide: true,
    title: `Upload ${title}: ${file}`,
    body: html`<div class="fields">
        ${
          sheets.length > 1 &&
          field(
            'Sheet',
            html`<select data-input="import-sheet">${options(
              sheets.map(({ name }, at) => [String(at), name] as const),
              String(sheets.indexOf(sheet)),
            )}</select>`,
          )
        }
        <p class="wide">Rows found: <b>${sheet.rows.length.toLocaleString('en')}</b> ${becomes(pending)}</p>
      </div>
      ${notes(pending).map(line => html`<p class="muted">${line}</p>`)}
      ${preview(pending)}
      <h3>Match columns</h3>
      <form id="importForm" class="fields" data-draft data-submit="import-go">${fields.map(({ key, label }) => field(label, columnOf(key)))}</form>
      <p class="muted">${note}</p>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="import-go" data-id="${number}" form="importForm">Upload into ${target()}</button>`,
  }
}

/** What is there already is updated: the user should know before. */
function becomes({ kind, sheet }: Import): string {
  if (kind !== IMPORT_KINDS.welds) return ''
  // Rows without a weld number are left out of both counts.
  const rows = recordsOf(kind, sheet).filter(row => row.weldNo)
  return `${ofTheLog(rows)} ${repeated(rows, sheet)}`.trim()
}

/** Welds of several drawings have the same numbers: without that column the last one would stand for all. */
function repeated(rows: ImportedRow[], { columns }: Table): string {
  // The lookup starts without welds and takes in each new one as the rows go by, so a row is found
  // only if an equal one stands above it. Three rows of one weld count as two repeats.
  const seen = weldsOf([], rows)
  const again = rows.filter(row => {
    const isAgain = seen(row) !== undefined
    if (!isAgain) seen.add({ id: '', projectId: '', weldNo: row.weldNo, drawing: row.drawing })
    return isAgain
  }).length
  if (again === 0) return ''
  const advice = columns.drawing ? '' : ' Match the column of the drawings if there is one.'
  return `· ${plural(again, 'row')} repeat${again === 1 ? 's' : ''} a weld that stands above: the last row of each holds.${advice}`
}

function ofTheLog(rows: ImportedRow[]): string {
  // Counts rows, not welds: two rows of one known weld make two.
  const find = weldsOf(pWelds(), rows)
  const known = rows.filter(find).length
  if (known === 0) return ''
  const are = known === 1 ? 'is' : 'are'
  return `· ${known.toLocaleString('en')} of them ${are} in the log now: every matched column replaces what stands there, blank cells too`
}

function notes({ kind, sheet }: Import): string[] {
  const { headerRow, twoRowHeader, above, columns, headers } = sheet
  const { months, procs } = wideOf(kind, sheet.headers)
  // If a sheet has both, the months are named and the processes are not.
  const wide = months.length > 0 ? months.map(({ h }) => h) : procs
  const others = kind === IMPORT_KINDS.welds ? extraWelderColumns(headers, columns.welders) : []
  const year = yearAbove(above)
  // A condition that does not hold leaves false, which the filter removes. `headerRow` counts from
  // zero: 1 is told as row 2, and 0 needs no note.
  return [
    headerRow > 0 &&
      `Header found on row ${headerRow + 1}${twoRowHeader ? ' (two header rows joined)' : ''} — the title rows above it are ignored.`,
    wide.length > 0 &&
      `${plural(wide.length, `${months.length > 0 ? 'month' : 'process'} column`)} found: ${wide.slice(0, 12).join(', ')}. Each date in them is recorded as a day the welder used the process.${
        months.length > 0
          ? ` An X or check mark counts as the last day of that month${year ? ` of ${year}` : ''}; a tilde or blank is skipped.`
          : ''
      } Leave "Date used" on skip.`,
    others.length > 0 && `Stamps from ${others.join(', ')} are added to the welder stamps too.`,
  ].filter(line => line !== false)
}

/** Months or processes across the columns of a continuity log; nothing for any other. */
function wideOf(kind: ImportKind, headers: readonly string[]): ReturnType<typeof wideColumns> {
  const found = wideColumns(headers)
  // Two month headings are needed, but one process heading is enough. Otherwise both lists are
  // empty, so callers can test lengths without asking for the kind.
  const isWide = kind === IMPORT_KINDS.continuity && (found.months.length >= 2 || found.procs.length >= 1)
  return isWide ? found : { months: [], procs: [] }
}

const MOST_SHOWN = 5

/** The first rows as they go in. */
function preview({ kind, sheet }: Import): Html {
  // Skipped fields get no column. The cells are shown as the sheet has them; units from the
  // headings are added in `recordsOf`.
  const shown = kind.fields.filter(({ key }) => sheet.columns[key])
  return html`<div class="table-box"><table><thead><tr>${shown.map(({ label }) => html`<th>${label}</th>`)}</tr></thead>
      <tbody>${sheet.rows
        .slice(0, MOST_SHOWN)
        .map(
          row => html`<tr>${shown.map(({ key }) => html`<td>${row[sheet.columns[key]!]}</td>`)}</tr>`,
        )}</tbody></table></div>`
}

const LENGTHS = ['size', 'od', 'thk', 'thkMin', 'thkMax', 'maxThk']

/** "Thk. (mm)" and "DN" say in the heading what the cells leave out: 7.1 is no wall in inches. */
function withItsUnit(key: string, heading: string, cell = ''): string {
  if (!LENGTHS.includes(key)) return cell
  // Under a heading with "Sch", 40 becomes "SCH 40" and XS becomes "SCH XS". A cell such as 7.1
  // does not fit the pattern and goes on to `withUnit`.
  if (key === 'thk' && /\bsch/i.test(heading) && /^(?:\d+S?|STD|X{1,2}S)$/i.test(cell)) return `SCH ${cell}`
  // Under "DN" a size of 50 becomes "DN 50". A cell that does not begin with a digit, such as "DN
  // 50" itself or a blank, is not prefixed again.
  return key === 'size' && /\bDN\b/.test(heading) && /^\d/.test(cell) ? `DN ${cell}` : withUnit(cell, heading)
}

/**
 * Turns the sheet into records by field key. The forecast in `becomes` and the import in `run`
 * both use it, so they speak of the same rows.
 */
function recordsOf(kind: ImportKind, sheet: Table): ImportedRow[] {
  const { columns, rows, headers } = sheet
  const others = kind === IMPORT_KINDS.welds ? extraWelderColumns(headers, columns.welders) : []
  const line = kind === IMPORT_KINDS.welds && lineColumn(headers)
  // A field set to skip has an empty heading and is left out of the record altogether, unlike a
  // matched column with a blank cell, which does yield a value.
  const mapped = Object.entries(columns).filter(([, heading]) => heading)
  const read = (row: Record<string, string>): Record<string, string> => {
    const record = Object.fromEntries(mapped.map(([key, heading]) => [key, withItsUnit(key, heading, row[heading])]))
    // The matched column's stamps come first, then those of the further welder columns in their
    // order.
    if (others.length > 0) record.welders = joinStamps([record.welders, ...others.map(heading => row[heading])])
    if (line) record.x_line = row[line] ?? ''
    return record
  }
  const { months, procs } = wideOf(kind, sheet.headers)
  // An ordinary table gives one record per row; only wide logs are spread out below.
  if (months.length + procs.length === 0) return rows.map(read)
  // The title rows may name the year; failing that, the current one is assumed.
  const year = yearAbove(sheet.above) ?? new Date().getFullYear()
  const { records } = expandWide(rows, headers, read, { year })
  // Tells which rows already gave a dated record. With processes across, the process comes from
  // the heading and not from the row, so the stamp alone must do; otherwise it is a pair such as
  // "D101|GTAW".
  const nameOf = ({ stamp, process }: Record<string, string>) => (procs.length > 0 ? stamp : `${stamp}|${process}`)
  const dated = new Set(records.map(nameOf))
  // The register still learns of who has no date in the log.
  return [...records, ...rows.map(read).filter(row => !dated.has(nameOf(row)))]
}

function run(): void {
  if (!pending) return
  const { kind, file, sheet } = pending
  // Taken before `apply` runs, so that one undo covers the whole file.
  takeUndo(`Import of ${file}`)
  const { summary, changed } = kind.apply(recordsOf(kind, sheet), file)
  // Closing the dialog is also what lets the waiting `importLog` end.
  closeModal()
  commit(...changed)
  go(kind.screen)
  showUndo(summary)
}

export function installImport(): void {
  EXT.actions['import-go'] = run
  // An empty `value` means skip. The redraw brings the counts, notes and preview in line with the
  // new match.
  EXT.inputs['import-column'] = ({ dataset, value }) => {
    if (pending) pending.sheet.columns[dataset.k ?? ''] = value
    redrawDialog()
  }
  // `value` is the position in `sheets`; one that does not exist leaves the present sheet
  // selected.
  EXT.inputs['import-sheet'] = ({ value }) => {
    if (pending) pending.sheet = pending.sheets[Number(value)] ?? pending.sheet
    redrawDialog()
  }
}
