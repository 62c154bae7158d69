// Checklists have a column for each weld, between drawn lines: turned, they read like the other tables.
import type { LayoutPage } from '../../document.ts'
import type { LayoutTable } from '../../layout-tables.ts'
import { headingInEnglish } from '../other-languages.ts'
import { drawingColumn, spoolColumn, weldColumn } from '../result-columns.ts'
import type { Log } from '../weld-log.ts'
import { headingOf } from './column-kinds.ts'
import {
  FEWEST_COLUMNS,
  type Grid,
  type GridCell,
  type GridTable,
  isAlong,
  isIn,
  isWeldOf,
  textIn,
  touch,
} from './drawn-grid.ts'

/** Turned, with the last column of its labels */
interface Checklist {
  grid: Grid
  labels: number
}

export const checklistsOn = (grid: Grid, log: Log): Checklist[] =>
  withoutNeighbours(grid, log)
    .flatMap(part => checklistsIn(part, log))
    .map(({ grid, labels }) => ({ grid: turnedGrid(grid), labels }))

const turnedGrid = (grid: Grid): Grid =>
  grid.map(cell => ({ ...cell, grid: { ...cell.grid, columns: cell.grid.rows, rows: cell.grid.columns } }))

/** "Weld   W1   W2   W3   Weld   W4   W5   W6" heads two checklists beside each other. */
function withoutNeighbours(grid: Grid, log: Log): Grid[] {
  const rows = Map.groupBy(grid, ({ grid }) => grid.rows[0])
  const isLabel = ({ s }: GridCell) => !/\d/.test(s) && weldColumn([headingInEnglish(s)]) === 0
  const starts = [...rows.values()].flatMap(cells => {
    const [first, ...others] = cells.filter(
      (cell, at) => cells[at + 1] && isWeldOf(log)(cells[at + 1]!) && isLabel(cell),
    )
    return others.flatMap(({ s, grid }) => (s === first!.s ? [grid.columns[0]] : []))
  })
  const edges = [...new Set(starts)].sort((a, b) => a - b)
  return [0, ...edges].map((start, at) =>
    grid.filter(({ grid: { columns } }) => columns[0] >= start && columns[1] < (edges[at] ?? Infinity)),
  )
}

/** The rows that have a cell below each weld, or above it, and a label before them */
function checklistsIn(allCells: Grid, log: Log): Checklist[] {
  const rows = [...Map.groupBy(allCells, ({ grid }) => grid.rows[0])]
    .sort(([one], [other]) => one - other)
    .map(([, cells]) => cells)
  const heads = rows.flatMap((cells, at) => (weldsBehindLabel(cells, log) ? [at] : []))
  let end = 0
  return heads.map((head, at) => {
    const spans = weldsBehindLabel(rows[head]!, log)!.map(({ grid }) => grid.columns)
    const [first, last] = [spans[0]![0], spans.at(-1)![1]]
    // A box beside it may have rows of other heights.
    const parts = rows.map(cells => cells.filter(({ grid }) => grid.columns[0] <= last))
    // "Points to check" may stand beside several rows.
    const isLabelled = (cells: Grid) =>
      allCells.some(cell => cell.grid.columns[0] < first && touch(cell.grid.rows, cells[0]!.grid.rows))
    const isOther = (cells: Grid) =>
      cells.length > 0 &&
      (!isLabelled(cells) || cells.some(({ grid: { columns } }) => columns[0] >= first && !isAlong(columns, spans)))
    const start = Math.max(end, parts.slice(0, head).findLastIndex(isOther) + 1)
    const foot = parts.findIndex((cells, row) => row > head && isOther(cells))
    end = Math.min(foot === -1 ? rows.length : foot, heads[at + 1] ?? rows.length)
    while (end > head + 1 && heads[at + 1] !== undefined && tellsPlace(rows[end - 1]!)) end--
    const own = parts.slice(start, end).flat()
    const beside = allCells.filter(
      cell =>
        cell.grid.columns[1] < first && !own.includes(cell) && own.some(({ grid }) => touch(grid.rows, cell.grid.rows)),
    )
    return { grid: [...beside, ...own], labels: first - 1 }
  })
}

const tellsPlace = ([label]: Grid): boolean =>
  label !== undefined && [drawingColumn, spoolColumn].some(column => column([headingInEnglish(label.s)], -1) === 0)

/** "Weld No.   W1   W2   W3", or the welds alone beside a label of several rows; nothing for other rows */
function weldsBehindLabel(cells: Grid, log: Log): GridCell[] | undefined {
  const first = cells.findIndex(isWeldOf(log))
  const length = cells.slice(first).findIndex(cell => !isWeldOf(log)(cell))
  const welds = first === -1 ? [] : cells.slice(first, length === -1 ? undefined : first + length)
  if (welds.length < FEWEST_COLUMNS || first > 2) return undefined
  const areWritten = welds.every(({ s }) => /^\p{L}/u.test(s) && log.writes(s, []))
  const label = first > 0 ? headingInEnglish(cells[first - 1]!.s) : ''
  // Welders have stamps like weld numbers.
  const areOthers = label !== '' && headingOf(label).kind === 'never'
  return (areWritten && !areOthers) || weldColumn([label]) !== -1 ? welds : undefined
}

/** "12. Re-exam after repair" of a checklist */
const withoutPoint = (label: string): string => label.replace(/^\d{1,2}[.)] (?=\p{L})/u, '')

export function turnedTable(
  { page, ocr = false }: LayoutPage,
  grid: Grid,
  { cols, weld, first }: GridTable,
  log: Log,
): LayoutTable {
  const own = grid.filter(cell => cell.grid.rows[0] >= first)
  const rows = own
    .filter(cell => isIn(cols[weld]!, cell))
    .map(({ grid: { rows } }) => own.filter(({ grid }) => grid.rows[0] <= rows[0] && grid.rows[1] >= rows[0]))
  // "ISO 112-2203   Weld No.", or "ISO: CIP-4-018" over its welds and beside no label of its own
  const placesIn = (text: string) => log.index.mentions(text).map(mention => mention.text)
  const ofAll = placesIn(cols[weld]!.label)
  const places = rows.map(cells => {
    const own = cells.flatMap(cell => (cell.grid.columns[1] < cols[weld]!.drawn!.columns[0] ? placesIn(cell.s) : []))
    return (own.length > 0 ? own : ofAll).join(', ')
  })
  const isNamed = drawingColumn(
    cols.map(({ label }) => headingInEnglish(label)),
    weld,
  )
  const drawing = isNamed === -1 && places.some(Boolean) ? [{ label: 'Drawing', x0: 0, x1: 0 }] : []
  const all = [...cols.map(({ drawn: _, ...col }) => col), ...drawing]
  return {
    ...{ page, headers: all.map(({ label }) => withoutPoint(label)), above: [], ocr },
    cols: all.map(col => ({ ...col, label: withoutPoint(col.label) })),
    rows: rows.map((cells, at) => [...cols.map(col => textIn(col, cells)), ...drawing.map(() => places[at]!)]),
    lines: rows.map(cells => cells[0]!.lines[0]!),
    more: [...new Set(grid.flatMap(cell => cell.lines))],
  }
}
