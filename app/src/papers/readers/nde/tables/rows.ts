// The rows of a table as a person reads them: what is merged over several stands in each, a ditto mark repeats what is
// above it.

import { fold } from '../../cell-kinds.ts'
import type { LayoutLine } from '../../document.ts'
import { beginsIn, cellsOf, type LayoutTable } from '../../layout-tables.ts'

export interface Row {
  cells: string[]
  /** The first row of each that is merged over several */
  mergedFrom: (number | undefined)[]
  line: LayoutLine
}

export function rowsOf(table: LayoutTable): Row[] {
  const grid = table.cols[0]?.drawn?.table
  const rows = grid === undefined ? plainRows(table) : (drawnRows(table, grid) ?? plainRows(table))
  return withoutDittos(rows.filter(row => !numbersColumns(row)))
}

/** "1   2   3   4   5   6" below the headings */
function numbersColumns({ cells }: Row): boolean {
  const written = cells.filter(Boolean)
  return written.length > 5 && written.every((cell, at) => Number(cell) === Number(written[0]) + at)
}

const plainRows = ({ rows, lines }: LayoutTable): Row[] =>
  rows.map((cells, at) => ({ cells: [...cells], mergedFrom: cells.map(() => undefined), line: lines[at]! }))

/** By the lines between them; nothing where these do not tell all rows apart. */
function drawnRows(table: LayoutTable, grid: number): Row[] | undefined {
  const [first, last] = [table.cols[0]!.drawn!.columns[0], table.cols.at(-1)?.drawn?.columns[1] ?? 0]
  // Another table may stand beside it.
  const isWithin = ({ columns }: { columns: readonly number[] }) => columns[0]! <= last && columns[1]! >= first
  const all = table.lines.flatMap(line =>
    cellsOf(line).flatMap(cell =>
      cell.grid?.table === grid && isWithin(cell.grid)
        ? [{ cell, line, at: table.cols.findIndex(col => beginsIn(col, cell.grid!)), rows: cell.grid.rows }]
        : [],
    ),
  )
  if (all.some(({ at }) => at === -1)) return undefined
  // Headings and notes between the rows may stand in no cell.
  const inGrid = new Set(all.map(({ line }) => line))
  const between = table.lines.flatMap((line, at) => {
    if (inGrid.has(line)) return []
    const below = new Set(table.lines.slice(at + 1))
    const first = Math.min(...all.flatMap(cell => (below.has(cell.line) ? cell.rows[0] : [])))
    return [
      { first: first - 0.5, row: { cells: [...table.rows[at]!], mergedFrom: table.cols.map(() => undefined), line } },
    ]
  })
  // A box beside the table may part its rows once more.
  const isMerged = (one: Span) => all.some(({ rows }) => covers(one, rows) && !covers(rows, one))
  const spans = new Map(all.flatMap(({ rows }) => (isMerged(rows) ? [] : [[rows.join(), rows] as const])))
  // Some forms have no lines between their rows.
  if (spans.size === 1 && table.lines.length > MOST_IN_ROW) return undefined
  const drawn = [...spans.values()].map(span => {
    const own = all.filter(({ rows }) => covers(rows, span))
    // Of two merged cells that touch, the lower one begins here.
    const inColumn = (at: number) => {
      const all = own.filter(one => one.at === at)
      const last = Math.max(...all.map(({ rows }) => rows[0]))
      return all.filter(({ rows }) => rows[0] === last)
    }
    return {
      first: span[0],
      row: {
        cells: table.cols.map((_, at) =>
          inColumn(at)
            .map(({ cell }) => cell.s)
            .join(' '),
        ),
        mergedFrom: table.cols.map((_, at) => inColumn(at).find(({ rows }) => !covers(span, rows))?.rows[0]),
        line: own.find(({ rows }) => covers(span, rows))!.line,
      },
    }
  })
  return [...drawn, ...between].sort((one, other) => one.first - other.first).map(({ row }) => row)
}

/** Lines of text */
const MOST_IN_ROW = 5

type Span = readonly [first: number, last: number]
const covers = (one: Span, other: Span): boolean => one[0] <= other[0] && one[1] >= other[1]

/** Also "–"–", "—„—", "-II-" and "-do- Sh. 2" */
const DITTO =
  /^(?:[-–—] ?(?:II|11|\|\|) ?[-–—]|[-–—. ]*(?:["”″“„〃々»«↓]|''|,,|\/\/)[-–—. ]*|[-–— ]*(?:do|ditto|dito|[ií]dem|id|ibid|dto|jw|j\.w|s\.o|samma|same|as above|同上)\b\.?[-–— ]*)$/i
const BEGINS_SO = /^(?:["”″“„〃] ?|[-–—] ?do\.? ?[-–—]|(?:ditto|dto)\b\W*)\s*(?=\S)/i

function withoutDittos(rows: readonly Row[]): Row[] {
  let above: string[] = []
  return rows.map(row => {
    const cells = row.cells.map((cell, at) => {
      const [text, before] = [fold(cell), above[at] ?? '']
      if (DITTO.test(text)) return before
      // "-002" below "1-MS-1012-001"
      if (/^-\d{2,3}$/.test(text) && /-\d+$/.test(before)) return before.replace(/-\d+$/, text)
      const rest = text.replace(BEGINS_SO, '')
      return rest === text || !before ? text : `${before.split(' ')[0]} ${rest}`
    })
    above = cells.map((cell, at) => cell || (above[at] ?? ''))
    return { ...row, cells }
  })
}
