// The tables of a workbook, as those of a printed page.
import type { LayoutPage, ReaderSheet } from '../../document.ts'
import type { LayoutTable } from '../../layout-tables.ts'
import { table } from '../../sheets/table.ts'

/** What columns of reports may be called. */
const NAMES = [
  ...['weld', 'weld no', 'weld #', 'joint', 'drawing', 'iso'],
  ...['result', 'report', 'date', 'method', 'nde', 'technician'],
]

/** `page`: the sheet, set out as one. */
export function tableOf({ aoa = [] }: ReaderSheet, { page, lines }: LayoutPage): LayoutTable | undefined {
  const { headers, rows, headerRow, above } = table(aoa, NAMES)
  if (!rows.length) return undefined
  const labels = headers.map(header => (/^Column \d+$/.test(header) ? '' : header.replace(/ \(\d+\)$/, '')))
  return {
    page,
    headers: labels,
    above,
    cols: labels.map((label, at) => ({ label, x0: at, x1: at })),
    rows: rows.map(row => headers.map(header => String(row[header] ?? '').trim())),
    lines: rows.map((_, at) => lines[headerRow + 1 + at] ?? lines.at(-1)!),
    ocr: false,
  }
}
