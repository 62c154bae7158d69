// The table of a sheet below its titles, with every value as text.
import type { ReaderSheet } from '../../../papers/readers/document.ts'
import { table } from '../../../papers/readers/sheets/table.ts'

export interface SheetRows {
  headers: string[]
  rows: Record<string, string>[]
  /** Of the row with the headings, from 0. */
  headerRow: number
  twoRowHeader: boolean
  /** The texts above it. */
  above: string[]
}

/** `names` that the wanted columns may have. */
export function sheetRows({ aoa = [] }: ReaderSheet, names: readonly string[]): SheetRows {
  const { rows, ...found } = table(aoa, names)
  const asText = (row: Record<string, unknown>) =>
    Object.fromEntries(Object.entries(row).map(([heading, value]) => [heading, String(value ?? '').trim()]))
  return { ...found, rows: rows.map(asText) }
}
