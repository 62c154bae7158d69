// Reads a drawn table by its lines: whatever wraps is whole, and what stands in a merged cell is said of each of its rows.
import type { LayoutCell, LayoutLine } from '../document.ts'
import { verdictOf } from './verdicts.ts'

interface DrawnRow {
  /** The first line of text in it. */
  line: LayoutLine
  /** By column of the grid. */
  cells: ReadonlyMap<number, string>
}

interface Line {
  line: LayoutLine
  cells: readonly LayoutCell[]
}

/** `welds`: the cells that name them. */
export function gridRows(lines: readonly Line[], table: number, welds: ReadonlySet<LayoutCell>): DrawnRow[] {
  const cells = lines.flatMap(({ line, cells }, at) =>
    cells.flatMap(cell => (cell.grid?.table === table ? [{ ...cell.grid, cell, line, at }] : [])),
  )
  const ofWelds = cells.filter(({ cell }) => welds.has(cell))
  // Whom of several welds it rejects, nobody can tell.
  const isVague = ({ cell, rows }: (typeof cells)[number]) =>
    verdictOf(cell.s) === 'Reject' &&
    ofWelds.filter(weld => weld.rows[0] >= rows[0] && weld.rows[0] <= rows[1]).length > 1
  const begun = Map.groupBy(cells, ({ rows }) => rows[0])
  return [...begun.keys()]
    .sort((one, other) => one - other)
    .flatMap(row => {
      const own = cells.filter(({ rows }) => rows[0] <= row && rows[1] >= row)
      // A shaded heading may hide the line between two rows.
      const starts = ofWelds.filter(({ rows }) => rows[0] === row).map(({ at }) => at)
      const parts = starts.length > 1 ? starts : [0]
      return parts.flatMap((start, part): DrawnRow[] => {
        const end = parts[part + 1] ?? Number.POSITIVE_INFINITY
        const there = own.filter(one =>
          one.rows[0] < one.rows[1] ? !isVague(one) : (one.at >= start || part === 0) && one.at < end,
        )
        const first = there.find(({ rows, at }) => rows[0] === row && at >= start)
        const byColumn = Map.groupBy(there, ({ columns }) => columns[0])
        const texts = Array.from(
          byColumn,
          ([column, all]) => [column, all.map(({ cell }) => cell.s).join(' ')] as const,
        )
        return first ? [{ line: first.line, cells: new Map(texts) }] : []
      })
    })
}
