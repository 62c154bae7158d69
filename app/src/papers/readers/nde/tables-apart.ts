// A form may stand beside the table of results, so that its lines come between the rows.
import type { LayoutLine, LayoutPage } from '../document.ts'
import { withCells } from '../layout-tables.ts'

/** With the lines of each of two drawn tables together where these stand side by side. */
export function withTablesApart(page: LayoutPage): LayoutPage {
  const lines = (page.lines ?? []).flatMap(partsOf)
  const tables = Array.from(
    Map.groupBy(
      lines.entries().filter(([, { table }]) => table !== undefined),
      ([, { table }]) => table,
    ).values(),
    placeOf,
  )
  // The lines of a box may touch those of the form above it, which is as wide as the page.
  const isBeside = (one: Place, other: Place) => {
    const [first, last] = [Math.max(one.first, other.first), Math.min(one.last, other.last)]
    const edgesOf = ({ cells }: Place) => {
      const inside = cells.filter(({ at }) => at >= first && at <= last)
      return { left: Math.min(...inside.map(({ x0 }) => x0)), right: Math.max(...inside.map(({ x1 }) => x1)) }
    }
    const [own, beside] = [edgesOf(one), edgesOf(other)]
    return first < last && (own.right < beside.left || beside.right < own.left)
  }
  const beside = tables.filter(table => tables.some(other => isBeside(table, other)))
  if (!beside.length) return page
  const startOf = new Map(beside.map(({ table, first }) => [table, first]))
  const sorted = lines
    .map((line, at) => ({ line, at: startOf.get(line.table) ?? at }))
    .sort((one, other) => one.at - other.at)
  return { ...page, lines: sorted.map(({ line }) => line) }
}

interface Place {
  table: number | undefined
  first: number
  last: number
  cells: readonly { at: number; x0: number; x1: number }[]
}

function placeOf(lines: [number, LayoutLine][]): Place {
  const { table } = lines[0]![1]
  const cells = lines.flatMap(([at, line]) =>
    (line.cells ?? []).flatMap(({ grid, x0, x1 }) => (grid?.table === table ? [{ at, x0, x1 }] : [])),
  )
  return { table, first: lines[0]![0], last: lines.at(-1)![0], cells }
}

/** Rows of the same height are one line. */
function partsOf(line: LayoutLine): LayoutLine[] {
  // A heading over the rows of a table is in none of its cells.
  const byTable = Map.groupBy(line.cells ?? [], ({ grid, table }) => grid?.table ?? table ?? line.table)
  if (byTable.size < 2) return [line]
  const { table: _, ...own } = line
  return Array.from(byTable, ([table, cells]) => ({
    ...withCells(own, cells),
    ...(table !== undefined && { table }),
  }))
}
