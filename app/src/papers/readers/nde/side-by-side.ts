// Narrow tables are printed two or three times across the page, under the same headings.
import { isDitto } from '../cell-kinds.ts'
import type { LayoutTable } from '../layout-tables.ts'
import { blocksOf } from './result-columns.ts'

/** Each block as a table of its own, or the table itself. */
export function sideBySide(table: LayoutTable): LayoutTable[] {
  // "Supply" and "Return" may stand over the two.
  const groups = new Set(table.cols.map(({ parent }) => parent))
  const single = table.headers.map((header, at) =>
    groups.has(header) ? '' : header.slice(table.cols[at]!.parent?.length ?? 0).trim(),
  )
  const names = [table.headers, single].find(names => blocksOf(names)(names).length > 1) ?? table.headers
  const inBlocks = blocksOf(names)
  const cols = inBlocks(table.cols)
  const rows = withoutDittos(table.rows).map(inBlocks<string>)
  return inBlocks(names).map((headers, at) => ({
    ...table,
    headers,
    cols: cols[at]!,
    rows: rows.map(blocks => blocks[at]!),
  }))
}

/** A ditto mark repeats what stands above it. */
function withoutDittos(rows: string[][]): string[][] {
  let above: string[] = []
  return rows.map(cells => {
    const whole = cells.map((cell, at) => (isDitto(cell) ? (above[at] ?? '') : withBeginning(cell, above[at] ?? '')))
    // A line of films between two welds leaves the other columns blank.
    above = whole.map((cell, at) => (SHEET_BELOW.test(cell) ? `${above[at] ?? ''} ${cell}` : cell || (above[at] ?? '')))
    return whole
  })
}

/** Of the drawing above it */
const SHEET_BELOW = /^(?:sheet|sht|sh)\b\.? ?\d{1,2}$/i

/** In front of "weld 2" a ditto mark repeats the name of the part, in "-do- Sh.2 / SJ-06" all that stands before the sheet. */
function withBeginning(cell: string, above: string): string {
  const rest = cell.replace(/^(?:["″”“„] |- ?do\.? ?-|(?:ditto|dto)\b\W*)\s*(?=\S)/i, '')
  if (rest === cell) return cell
  const [word = ''] = /^\p{L}+/u.exec(rest) ?? []
  const end = word ? above.lastIndexOf(` ${word}`) : -1
  return `${end > 0 ? above.slice(0, end) : above.split(' ')[0]} ${rest}`
}
