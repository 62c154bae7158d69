// Reads the header of a drawn table whose labels stand on several lines: merged cells tell how far it reaches and
// what stands above what. "Weld No." is beside all lines of it, "Discontinuities" over several columns.
import type { LayoutCell, LayoutLine } from './document.ts'
import type { LayoutColumn } from './header-columns.ts'

export type DrawnCell = LayoutCell & Required<Pick<LayoutCell, 'grid'>>

const isDrawn = (cell: LayoutCell): cell is DrawnCell => cell.grid !== undefined

/** Nothing for a header of a single line, or where a line has cells of no table. */
export function drawnHeader(
  lines: readonly { line: LayoutLine; cells: LayoutCell[] }[],
  at: number,
): { cols: LayoutColumn[]; cells: DrawnCell[]; used: number } | undefined {
  const { table } = lines[at]!.line
  if (table === undefined) return undefined
  const header: DrawnCell[] = []
  let last = Number.POSITIVE_INFINITY
  let end = at
  for (; lines[end]?.line.table === table; end++) {
    const { cells } = lines[end]!
    // A heading over the rows below it.
    if (end > at && cells.every(cell => !isDrawn(cell))) break
    // Another table may stand beside it.
    if (!cells.every(cell => isDrawn(cell) && cell.grid.table === table)) return undefined
    const drawn = cells.filter(isDrawn)
    if (!drawn.some(({ grid }) => grid.rows[0] <= last)) break
    const foot = Math.max(...drawn.map(({ grid }) => grid.rows[1]))
    last = header.length > 0 ? Math.max(last, foot) : foot
    header.push(...drawn)
  }
  return end - at > 1 && areOwnColumns(lines.slice(at, end))
    ? { cols: columnsUnder(header, table), cells: header, used: end - at }
    : undefined
}

/** Those of a header whose lines all stand in one drawn table. */
export function drawnColumns(header: readonly { line: LayoutLine; cells: LayoutCell[] }[]): LayoutColumn[] | undefined {
  const table = header[0]?.line.table
  const cells = header.flatMap(line => line.cells)
  if (table === undefined || !cells.every(isDrawn) || cells.some(({ grid }) => grid.table !== table)) return undefined
  return areOwnColumns(header) ? columnsUnder(cells, table) : undefined
}

/** The lines of a form above may go on into a table that has none between its columns. */
const areOwnColumns = (header: readonly { cells: readonly LayoutCell[] }[]): boolean =>
  header.every(({ cells }) => cells.length - new Set(cells.map(({ grid }) => grid?.columns.join())).size < 2)

export function columnsUnder(header: readonly DrawnCell[], table: number): LayoutColumn[] {
  const cols: LayoutColumn[] = []
  const width = Math.max(...header.map(({ grid }) => grid.columns[1]))
  let before: DrawnCell | undefined
  for (let column = 0; column <= width; column++) {
    const over = header
      .filter(({ grid: { columns } }) => columns[0] <= column && columns[1] >= column)
      .sort((a, b) => a.grid.rows[0] - b.grid.rows[0])
    const lowest = over.at(-1)
    if (!lowest || lowest === before) continue
    before = lowest
    // The number of the row has no label of its own below that of its group.
    const left = cols.at(-1)?.drawn
    if (left && left.columns[1] >= column) left.columns[1] = column - 1
    const [top] = over as [DrawnCell]
    cols.push({
      label: over.map(cell => cell.s).join(' '),
      x0: lowest.x0,
      x1: lowest.x1,
      ...(top !== lowest && { parent: top.s }),
      drawn: { table, columns: [column, lowest.grid.columns[1]] },
    })
  }
  return cols
}
