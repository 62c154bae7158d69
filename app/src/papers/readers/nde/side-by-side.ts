// Narrow tables are printed two or three times across the page, under the same headings.
import { isDitto } from '../cell-kinds.ts'
import type { LayoutTable } from '../layout-tables.ts'
import { blocksOf } from './result-columns.ts'

/** Each block as a table of its own, or the table itself. */
export function sideBySide(table: LayoutTable): LayoutTable[] {
  // "Supply" and "Return" may stand over the two.
  const single = table.headers.map((header, at) => header.slice(table.cols[at]!.parent?.length ?? 0).trim())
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

/** A ditto mark repeats what stands above it; in front of "weld 2" the name of the part. */
function withoutDittos(rows: string[][]): string[][] {
  let above: string[] = []
  return rows.map(cells => {
    const whole = cells.map((cell, at) => {
      const [first = ''] = (above[at] ?? '').split(' ')
      return isDitto(cell) ? (above[at] ?? '') : cell.replace(/^["″”“„] (?=\S)/, `${first} `)
    })
    // A line of films between two welds leaves the other columns blank.
    above = whole.map((cell, at) => cell || (above[at] ?? ''))
    return whole
  })
}
