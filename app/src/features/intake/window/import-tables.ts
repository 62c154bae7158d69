// The tables of a document that can be imported, each with the columns that feed the fields.

import { pause } from '../../../base/kernel/window/steps.ts'
import { type LayoutTable, tables } from '../../../papers/readers/layout-tables.ts'
import { wideColumns, withYear } from '../../../papers/readers/sheets/continuity-columns.ts'
import { monthOf } from '../../../papers/readers/sheets/dates.ts'
import { nameWelds } from '../../../papers/readers/sheets/drawing-rows.ts'
import { extraWelderColumns, guessColumns, visualColumns } from '../../../papers/readers/sheets/import-columns.ts'
import { byProcess } from '../../../papers/readers/sheets/process-groups.ts'
import { yearAbove } from '../../../papers/readers/sheets/table.ts'
import { nominalSize } from '../../../trade/pipe-sizes.ts'
import type { SortedDocument } from '../common/channels.ts'
import { hasMetricSizes } from './column-units.ts'
import { byCells, fillerLotColumns, isOfVisual, withOpenFields } from './columns-by-cells.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import { lastMatched } from './matched-columns.ts'
import { eachInTurn } from './pauses.ts'
import { legendIn, resultsInWords } from './result-letters.ts'
import { type SheetRows, sheetRows } from './sheet-rows.ts'

export interface ImportTable extends SheetRows {
  name: string
  /** From a field's key to the heading of its column; empty for none. SHORT_TYPES has no column. */
  columns: Record<string, string>
  /** Of several sheets, each with records of its own. Where they share some, one may be the last month's. */
  isWhole?: boolean
}

/** What SW and FW stand for among the joint types, one of TYPE_MEANINGS: empty while the user has to tell. */
export const SHORT_TYPES = 'x_types'

export const TYPE_MEANINGS = [
  ['', '— choose —'],
  ['place', 'Shop and field welds'],
  ['joint', 'Socket and fillet welds'],
] as const

/** Those with rows, and the one that looks most like what is imported. */
export async function importTables(
  kind: ImportKind,
  { sheets, layout, text }: SortedDocument,
): Promise<{ all: ImportTable[]; best?: ImportTable }> {
  const names = kind.fields.flatMap(({ label, synonyms }) => [label, ...synonyms])
  const found = await eachInTurn(sheets ?? printedTables(layout), async (sheet): Promise<ImportTable> => {
    await pause()
    const read = sheetRows(sheet, names)
    const rows = {
      ...read,
      ...(kind === IMPORT_KINDS.wpq && byProcess(read)),
      ...(kind === IMPORT_KINDS.continuity &&
        withYear(read.headers, read.rows, yearAbove([...read.above, sheet.name]))),
    }
    await pause()
    const columns = columnsOf(kind, rows.headers)
    return { ...rows, name: sheet.name, columns }
  })
  const single = found.filter(({ rows }) => rows.length > 0)
  // A printed log is one over all its pages, and a continuity log over its years or welders.
  const isOne = layout || kind === IMPORT_KINDS.continuity
  const together = joined(kind, single)
  const whole = together.filter(({ isWhole }) => isOne || isWhole)
  const all = [...new Set([...whole, ...single, ...together])]
  const legend = legendIn({ text, sheets })
  for (const table of all) {
    const columns = lastMatched(kind, table.headers) ?? byCells(table)
    table.rows = resultsInWords(table.rows, columns, legend)
    table.columns = withMeaning(table.rows, withOpenFields(kind, table, columns))
  }
  const score = ({ columns, rows }: ImportTable) => 10 * Object.keys(columns).length + Math.min(rows.length, 9)
  return { all, best: [...whole, ...single].sort((a, b) => score(b) - score(a))[0] }
}

/** SW and FW, which may be shop and field welds, or sockets and fillets: those skip the checks of wall and diameter. */
export const isShortType = (type = ''): boolean => /^\s*(?:[SF]W?|FFW)\s*$/i.test(type)

/**
 * Asks what SW and FW stand for where a log knows no other type, or has them on pipe that is too large for sockets. What
 * the log itself tells is chosen already.
 */
export function withMeaning(rows: ImportTable['rows'], columns: ImportTable['columns']): ImportTable['columns'] {
  const { [SHORT_TYPES]: chosen, ...others } = columns
  const { jointType = '', size = '' } = columns
  const typed = rows.filter(row => row[jointType]?.trim())
  const short = typed.filter(row => isShortType(row[jointType]))
  const inDn = hasMetricSizes(columns, rows) ? 'DN ' : ''
  const isLarge = short.some(row => LARGE.has(nominalSize(inDn + (row[size] ?? '')) ?? 0))
  const isAlone = short.length === typed.length
  if (short.length === 0 || !(isAlone || isLarge)) return others
  const isOfPlace = isLarge || short.some(row => !/^\s*[SF]W\s*$/i.test(row[jointType]!))
  return { ...others, [SHORT_TYPES]: chosen || (!isAlone ? 'joint' : isOfPlace ? 'place' : '') }
}

/** Over NPS 4. A bare 20 may be millimetres. */
const LARGE = new Set([5, 6, 8, 10, 12, 14, 16, 18, 24])

const printedTables = (layout: SortedDocument['layout']) =>
  tables(layout).map((table, at, all) => ({
    name: `Page ${table.page} table ${at + 1}`,
    aoa: [
      ...titlesOf(table, all[at - 1])
        .slice(-MOST_TITLES)
        .map(text => [text]),
      table.headers,
      ...table.rows,
    ],
  }))

/** The fields on top of a form, such as the drawing of its welds, can look like a table of their own. */
function titlesOf({ page, above, headers }: LayoutTable, before?: LayoutTable): string[] {
  const isForm = before?.page === page && above.length === 0 && nameWelds(headers) && !nameWelds(before.headers)
  return isForm ? [...before.above, ...before.headers, ...before.rows.flat()] : above
}

/** The header is looked for in the first rows. */
const MOST_TITLES = 20

/** Logs go on over many pages, or have a sheet for each area. */
function joined(kind: ImportKind, all: readonly ImportTable[]): ImportTable[] {
  const alike = Map.groupBy(all, ({ headers, above }) => {
    const months = new Set(wideOf(kind, headers).months.map(({ h }) => h))
    return JSON.stringify([headers.filter(header => !months.has(header)), months.size > 0 || yearAbove(above)])
  })
  return [...alike.values()].flatMap(tables => {
    const [first, ...others] = kind === IMPORT_KINDS.welds ? withSheetNames(tables) : tables
    if (!first || others.length === 0 || Object.keys(first.columns).length === 0) return []
    const { name, columns } = first
    const headers = [...new Set([first, ...others].flatMap(table => table.headers))]
    const blank = Object.fromEntries(headers.map(header => [header, '']))
    const rows = [first, ...others].flatMap(table => table.rows.map(row => ({ ...blank, ...row })))
    const isWhole = haveOwnRecords(kind, [first, ...others])
    return {
      ...first,
      name: `${name} and ${others.length} more like it`,
      headers,
      columns: { ...columns },
      rows,
      isWhole,
    }
  })
}

/** Whether no weld, welder or procedure stands on two of them. */
function haveOwnRecords({ names }: ImportKind, tables: readonly ImportTable[]): boolean {
  const all = tables.flatMap(({ rows, columns }) => {
    const keys = columns.spool === SHEET ? [...names, 'spool'] : names
    const headings = keys.flatMap(key => columns[key] || [])
    const records = rows.map(row => headings.map(heading => row[heading] ?? ''))
    return [
      ...new Set(records.flatMap(name => (name.length === keys.length && name.every(Boolean) ? name.join('|') : []))),
    ]
  })
  return all.length > 0 && new Set(all).size === all.length
}

/** Where only the tabs tell the isometric or spool, weld 1 of one sheet must not take the place of weld 1 of another. */
function withSheetNames(tables: ImportTable[]): ImportTable[] {
  const isDrawing = ({ name, columns }: ImportTable) =>
    !columns.drawing && /^\S*\d\S*$/.test(name) && !/^(?:sheet|page|table)/i.test(name) && !monthOf(name)
  const isSpool = ({ name, columns }: ImportTable) => !columns.spool && /(?<![a-z])sp(?:ool)?[-_ ]?\d/i.test(name)
  const named = tables.every(isDrawing) ? 'drawing' : tables.every(isSpool) ? 'spool' : undefined
  if (!named) return tables
  return tables.map(({ name, headers, columns, rows, ...table }) => ({
    ...table,
    name,
    headers: [...headers, SHEET],
    columns: { ...columns, [named]: SHEET },
    rows: rows.map(row => ({ ...row, [SHEET]: name })),
  }))
}

const SHEET = 'Name of the sheet'

/** Where months or processes stand across, each date is in a column of theirs. */
function columnsOf(kind: ImportKind, headers: string[]): Record<string, string> {
  const guessed = guessColumns(kind.fields, headers)
  const { months, procs } = wideOf(kind, headers)
  const wide = new Set([...months.map(({ h }) => h), ...procs])
  if (wide.size > 0) delete guessed.date
  return Object.fromEntries(Object.entries(guessed).filter(([, heading]) => !wide.has(heading)))
}

/** Months or processes across the columns of a continuity log; nothing for any other. */
export function wideOf(kind: ImportKind, headers: readonly string[]): ReturnType<typeof wideColumns> {
  const found = wideColumns(headers)
  const isWide = kind === IMPORT_KINDS.continuity && (found.months.length >= 2 || found.procs.length >= 1)
  return isWide ? found : { months: [], procs: [] }
}

/** Columns that name the welders of further passes. */
export const otherWelders = (kind: ImportKind, { headers, columns }: ImportTable): string[] =>
  kind === IMPORT_KINDS.welds ? extraWelderColumns(headers, columns.welders) : []

/** Columns of the lots in further passes. */
export function otherLots(kind: ImportKind, { headers, columns }: ImportTable): string[] {
  if (kind !== IMPORT_KINDS.welds || !columns.fillerLots) return []
  const used = Object.values(columns)
  return fillerLotColumns(headers).filter(heading => !used.includes(heading))
}

/** Columns of further visual inspections, and the result of all of them. */
export function otherVisuals(kind: ImportKind, { headers, columns }: ImportTable): string[] {
  if (kind !== IMPORT_KINDS.welds || !columns.visual) return []
  const used = Object.values(columns)
  return visualColumns(headers, isOfVisual(headers, columns)).filter(heading => !used.includes(heading))
}

/** The fields that name what a row is about, and have no column. */
export const namelessFields = (kind: ImportKind, { headers, columns }: ImportTable): string[] =>
  kind.names.filter(key => !columns[key] && !(key === 'process' && wideOf(kind, headers).procs.length > 0))
