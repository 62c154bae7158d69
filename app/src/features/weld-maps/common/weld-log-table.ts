// Reads a weld log, the app's own or a client's spreadsheet, by the headings of its columns.
import { placeNamed } from '../../welding/common/made-where.ts'

const COLUMNS = {
  weldNo: /^(?:tolvex\s+)?(?:weld|joint|jt)\.?\s*(?:no\.?|number|#|id|tag)?$|\b(?:weld|joint)\s*(?:no\b|number|#)/i,
  drawing: /\b(?:drawing|dwg|iso|isometric)\b/i,
  sheet: /^(?:sht|sheet|page)/i,
  size: /\b(?:size|nps)\b|^(?:dia|od\b)/i,
  shopField: /\b(?:shop|field)\b|^location$|\bs\/f\b/i,
  spool: /\bspool/i,
  line: /^line\s*(?:no\.?|number|#)?$|\bline\s*id\b/i,
  status: /\b(?:status|visual|result)/i,
}

type Column = keyof typeof COLUMNS

/** The place of each column that was found, from 0. */
type ColumnMap = Partial<Record<Column, number>>

/** One weld of the log, with the texts of its cells. */
export interface LogRow extends Record<Column, string> {
  /** In the spreadsheet, from 1. */
  row: number
}

/** The sheet of a workbook that holds the weld log. */
export interface WeldLogFile {
  /** Of the file. */
  name: string
  sheet: string
  headerRow: number
  /** The columns that were found, in their order. */
  columns: string[]
  rows: LogRow[]
}

type ReadTable =
  { ok: true; headerRow: number; headers: string[]; map: ColumnMap; rows: LogRow[] } | { ok: false; error: string }

/** A sheet of a workbook, as rows of cells. `forced` names columns that somebody chose. */
export function readTable(sheet: readonly (readonly unknown[])[], forced: ColumnMap = {}): ReadTable {
  const found = sheet.slice(0, 25).findIndex(row => {
    const map = mapColumns(row)
    return map.weldNo !== undefined && Object.keys(map).length > 1
  })
  const headers = Array.from(sheet[Math.max(found, 0)] ?? [], textOf)
  const map = { ...(found >= 0 && mapColumns(headers)), ...forced }
  if (map.weldNo === undefined) {
    const error =
      'No weld number column was found. The log needs a column headed like "Weld No." (and ideally "Drawing").'
    return { ok: false, error }
  }
  const headerRow = Math.max(found, 0) + 1
  const rows = sheet.slice(headerRow).map((cells, at): LogRow => {
    const cell = (column: Column) => textOf(cells[map[column] ?? -1])
    const shopField = cell('shopField')
    return {
      row: headerRow + at + 1,
      weldNo: cell('weldNo'),
      drawing: cell('drawing'),
      sheet: cell('sheet'),
      size: cell('size'),
      shopField: placeNamed(shopField) || shopField,
      spool: cell('spool'),
      line: cell('line'),
      status: cell('status'),
    }
  })
  return { ok: true, headerRow, headers, map, rows: rows.filter(({ weldNo }) => weldNo) }
}

export const textOf = (cell: unknown): string => String(cell ?? '').trim()

/** A heading is what it looks like first: "Drawing / EPC Weld No." is a weld number, not a drawing. */
function mapColumns(headers: readonly unknown[]): ColumnMap {
  const map: ColumnMap = {}
  headers.forEach((header, at) => {
    const column = (Object.keys(COLUMNS) as Column[]).find(column => COLUMNS[column].test(textOf(header)))
    if (column) map[column] ??= at
  })
  return map
}
