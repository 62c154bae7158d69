// Where the rows of a table are drawn, they tell whose a line of text is: "Crack in root. Cut out" may stand a little
// higher than the weld that it is about, and is no remark on the one above.
import type { LayoutCell, LayoutLine } from '../document.ts'
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import { type ResultColumns, statedColumns } from './result-columns.ts'
import { verdictOf } from './verdicts.ts'

type Columns = ResultColumns & { weld: number }

export function withDrawnRows(table: LayoutTable, columns: Columns): LayoutTable {
  const own = cellsOf(table.lines[0]!).find(({ grid }) => grid)?.grid?.table
  const drawn = table.lines.map(line => drawnRowOf(line, own))
  return { ...table, rows: withMerged(withWrapped(table.rows, drawn, columns), table, drawn, columns) }
}

/** The row of the grid that a line of text stands in; nothing for one that has merged cells alone, or is of another table. */
const drawnRowOf = (line: LayoutLine, table: number | undefined): number | undefined =>
  cellsOf(line).find(({ grid }) => grid?.table === table && grid && !isMerged(grid))?.grid?.rows[0]

const isMerged = ({ rows: [first, last] }: NonNullable<LayoutCell['grid']>): boolean => first < last

const isWithin = (row: number | undefined, [first, last]: readonly [number, number]): boolean =>
  row !== undefined && row >= first && row <= last

/** With what stands above or below a weld's number in its own row beside that number: all but its films and their results. */
function withWrapped(
  written: readonly string[][],
  drawn: readonly (number | undefined)[],
  columns: Columns,
): string[][] {
  const rows = written.map(cells => [...cells])
  const ofFilms = [columns.view, ...statedColumns(columns)]
  written.forEach((cells, at) => {
    if (cells[columns.weld] || drawn[at] === undefined) return
    const [own, other] = written.flatMap((row, place) =>
      row[columns.weld] && drawn[place] === drawn[at] ? [place] : [],
    )
    if (own === undefined || other !== undefined) return
    // "ACCEPTED" over "after repair" is one result.
    const isWrapped = cells.every((text, column) => !text || written[own]![column])
    if (!isWrapped && ofFilms.some(column => cells[column])) return
    rows[own] = rows[own]!.map((text, column) =>
      (own > at ? [cells[column], text] : [text, cells[column]]).filter(Boolean).join(' '),
    )
    rows[at] = cells.map(() => '')
  })
  return rows
}

/** A cell beside several rows of the grid. */
interface Merged {
  /** Where its text was printed. */
  at: number
  column: number
  text: string
  span: readonly [number, number]
}

const mergedCells = (rows: readonly string[][], { lines, cols }: LayoutTable): Merged[] =>
  lines.flatMap((line, at) =>
    cellsOf(line).flatMap(({ grid }) => {
      if (!grid || !isMerged(grid)) return []
      const column = cols.findIndex(({ drawn }) => drawn?.table === grid.table && drawn.columns[0] === grid.columns[0])
      const text = rows[at]?.[column]
      return text ? [{ at, column, text, span: grid.rows }] : []
    }),
  )

/**
 * What is printed in the middle of a merged cell belongs to the first of its rows, as a weld above all of its films.
 * "Accepted" beside several welds holds for each that has no result of its own.
 */
function withMerged(
  rows: readonly string[][],
  table: LayoutTable,
  drawn: readonly (number | undefined)[],
  columns: Columns,
): string[][] {
  const mended = rows.map(cells => [...cells])
  const stated = statedColumns(columns)
  const merged = mergedCells(rows, table)
  const accepts = merged.filter(({ column, text }) => stated.includes(column) && verdictOf(text) === 'Accept')
  const isOfSeveral = ({ span }: Merged) =>
    rows.filter((cells, at) => cells[columns.weld] && isWithin(drawn[at], span)).length > 1
  for (const cell of merged) {
    const { at, column, text, span } = cell
    // Whom of several welds it rejects, nobody can tell.
    if (stated.includes(column) && !accepts.includes(cell) && isOfSeveral(cell)) continue
    const first = drawn.indexOf(span[0])
    if (first === -1 || first === at || mended[first]![column]) continue
    mended[first]![column] = text
    mended[at]![column] = ''
  }
  for (const { column, text, span } of accepts)
    mended.forEach((cells, at) => {
      const isOpen = cells[columns.weld] && stated.every(column => !cells[column])
      if (isOpen && isWithin(drawn[at], span)) cells[column] = text
    })
  return mended
}
