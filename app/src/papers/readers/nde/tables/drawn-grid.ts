// The cells between the drawn lines of a page, each with the text of all its lines.
import type { LayoutLine, LayoutPage } from '../../document.ts'
import type { DrawnCell } from '../../drawn-header.ts'
import { beginsIn, cellsOf, type LayoutColumn } from '../../layout-tables.ts'
import type { Log } from '../weld-log.ts'
import { namesPlacedWeld, namesWelds } from '../welds-in-cell.ts'

/** With the text of all its lines */
export interface GridCell extends DrawnCell {
  lines: LayoutLine[]
}

export type Grid = readonly GridCell[]

export interface GridTable {
  cols: LayoutColumn[]
  /** The column of the welds */
  weld: number
  header: Grid
  /** Its rows in the grid */
  first: number
  last: number
}

export const FEWEST_COLUMNS = 3

export function gridsOf({ lines }: LayoutPage): Grid[] {
  const cells = new Map<string, GridCell>()
  for (const line of lines)
    for (const cell of cellsOf(line)) {
      if (!cell.grid) continue
      const { table, columns, rows } = cell.grid
      const key = [table, ...columns, ...rows].join()
      const before = cells.get(key)
      if (before) {
        before.s += ` ${cell.s}`
        before.lines.push(line)
      } else cells.set(key, { ...cell, grid: cell.grid, lines: [line] })
    }
  // A cell of two lines may begin above the label beside it.
  const sorted = cells
    .values()
    .toArray()
    .sort((one, other) => one.grid.columns[0] - other.grid.columns[0])
  return [...Map.groupBy(sorted, ({ grid }) => grid.table).values()]
}

export type Span = readonly [first: number, last: number]

/** Two lines that should be one may stand a little apart: one edge is enough. */
export const isAlong = ([first, last]: Span, spans: readonly Span[]): boolean =>
  spans.some(([start, end]) => start === first || end === last)

export const touch = (one: Span, other: Span): boolean => one[0] <= other[1] && other[0] <= one[1]

export const spanOf = (cols: readonly LayoutColumn[]): Span => [
  cols[0]!.drawn!.columns[0],
  cols.at(-1)!.drawn!.columns[1],
]

export const isIn = (col: LayoutColumn, { grid }: DrawnCell): boolean => beginsIn(col, grid)

export const textIn = (col: LayoutColumn, cells: readonly DrawnCell[]): string =>
  cells
    .filter(cell => isIn(col, cell))
    .map(({ s }) => s)
    .join(' ')

export const isWeldOf =
  (log: Log) =>
  ({ s }: Pick<GridCell, 's'>): boolean =>
    namesWelds(s, log) || namesPlacedWeld(s, log)
