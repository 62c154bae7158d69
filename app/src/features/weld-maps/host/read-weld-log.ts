// Finds the weld log in a workbook or CSV file, for the check against the weld maps.
import { basename } from 'node:path'
import { readAllCells } from '../../../papers/documents/host/read-book.ts'
import { readTable, type WeldLogFile } from '../common/weld-log-table.ts'

/** The sheet with the most welds. */
export function readWeldLog(file: string): WeldLogFile {
  const tables = cellsIn(file).flatMap(({ name, aoa }) => {
    const table = readTable(aoa)
    return table.ok ? { ...table, sheet: name } : []
  })
  if (tables.length === 0) throw new Error('No sheet in that file has a weld number column (a header like "Weld No.").')
  const { sheet, headerRow, map, rows } = tables.reduce((a, b) => (b.rows.length > a.rows.length ? b : a))
  const columns = Object.entries(map).sort(([, a], [, b]) => a - b)
  return { name: basename(file), sheet, headerRow, columns: columns.map(([column]) => column), rows }
}

function cellsIn(file: string): ReturnType<typeof readAllCells> {
  try {
    return readAllCells(file)
  } catch (cause) {
    throw new Error(`Could not read that file: ${(cause as Error).message}`, { cause })
  }
}
