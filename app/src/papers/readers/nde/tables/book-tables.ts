// The tables of a workbook, as those of a printed page.
import type { LayoutPage, ReaderSheet } from '../../document.ts'
import type { LayoutTable } from '../../layout-tables.ts'
import { table } from '../../sheets/table.ts'

/** What columns of reports may be called. */
export const COLUMN_NAMES = [
  ...['weld', 'weld no', 'weld #', 'joint', 'drawing', 'iso'],
  ...['result', 'report', 'date', 'method', 'nde', 'technician'],
]

/** `page`: the sheet, set out as one. */
export function tableOf({ aoa = [] }: ReaderSheet, { page, lines }: LayoutPage): LayoutTable | undefined {
  const { headers, rows, headerRow, above } = table(aoa, COLUMN_NAMES)
  if (!rows.length) return undefined
  const labels = headers.map(header => (/^Column \d+$/.test(header) ? '' : header.replace(/ \(\d+\)$/, '')))
  const cells = rows.map(row => headers.map(header => String(row[header] ?? '').trim()))
  const below = partsOf(labels, cells[0]!)
  const first = below ? 1 : 0
  return {
    page,
    headers: below?.map(({ parent, label }) => `${parent} ${label}`.trim()) ?? labels,
    above,
    cols: (below ?? labels.map(label => ({ label }))).map((column, at) => ({ ...column, x0: at, x1: at })),
    rows: cells.slice(first),
    lines: cells.slice(first).map((_, at) => lines[headerRow + 1 + first + at] ?? lines.at(-1)!),
    ocr: false,
  }
}

/** "Result" over "Acc.   Rej.": the columns of a heading stand in the row below it. */
function partsOf(labels: readonly string[], row: readonly string[]): { parent: string; label: string }[] | undefined {
  const blank = labels.flatMap((label, at) => (label ? [] : [at]))
  if (blank.length < 2 || row[0] || row[1] || blank.filter(at => row[at]).length < 0.8 * blank.length) return undefined
  let parent = ''
  return labels.map((label, at) => {
    const isGroup = label !== '' && labels[at + 1] === ''
    if (label) parent = isGroup ? label : ''
    return { parent, label: isGroup ? row[at]! : label || row[at]! }
  })
}
