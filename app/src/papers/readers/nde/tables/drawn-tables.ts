// Reads tables by the lines between their cells. Forms that were made in a spreadsheet are one grid from the letterhead
// to the signatures: there only the columns below the headings tell which rows are the table's.
import { isDitto, isName } from '../../cell-kinds.ts'
import type { LayoutCell, LayoutPage, PageLayout } from '../../document.ts'
import { columnsUnder, type DrawnCell } from '../../drawn-header.ts'
import { cellsOf, type LayoutColumn, type LayoutTable } from '../../layout-tables.ts'
import { headingInEnglish } from '../other-languages.ts'
import { weldColumn } from '../result-columns.ts'
import type { Log } from '../weld-log.ts'
import { textOf } from './above.ts'
import { headingOf } from './column-kinds.ts'
import { checklistsOn, turnedTable } from './drawn-checklists.ts'
import {
  FEWEST_COLUMNS,
  type Grid,
  type GridCell,
  type GridTable,
  gridsOf,
  isAlong,
  isIn,
  isWeldOf,
  type Span,
  spanOf,
  textIn,
  touch,
} from './drawn-grid.ts'
import { ownLabel, weldsListedIn, withWeldsInFull } from './drawn-welds.ts'

export function drawnTables(layout: PageLayout, log: Log): LayoutTable[] {
  return layout.flatMap(page =>
    gridsOf(page).flatMap(grid => {
      const upright = tablesIn(grid, log).map(table => uprightTable(page, grid, table))
      const turned = checklistsOn(grid, log).flatMap(({ grid, labels }) =>
        tablesIn(grid, log, labels).map(table => turnedTable(page, grid, table, log)),
      )
      return [...upright, ...turned]
    }),
  )
}

/** "○   Accept" in a box beside the rows of a table */
export function pairsBeside(drawn: readonly LayoutTable[]): string[] {
  return drawn.flatMap(({ cols, lines }) => {
    const own = cols[0]!.drawn && { table: cols[0]!.drawn.table, span: spanOf(cols) }
    return lines.flatMap(line => {
      const cells = own ? cellsOf(line) : []
      const last = cells.findLastIndex(({ grid }) => grid?.table === own!.table && touch(grid.columns, own!.span))
      const [code, meaning, other] = cells.slice(last + 1)
      return code && meaning && !other ? [`${code.s} ${meaning.s}`] : []
    })
  })
}

/** `labels`: the last column of the labels in a checklist, which no other table stands beside. */
function tablesIn(grid: Grid, log: Log, labels?: number): GridTable[] {
  const isAlone = labels !== undefined
  const height = Math.max(...grid.map(({ grid }) => grid.rows[1]))
  const found: GridTable[] = []
  for (let foot = labels ?? 0; foot < (isAlone ? labels + 1 : height); foot++)
    for (const header of headersAt(grid, foot, isAlone)) {
      for (const table of tableBelow(grid, foot, header, log, isAlone))
        if (!found.some(other => overlap(other, table))) found.push(table)
    }
  return found
}

const overlap = (one: GridTable, other: GridTable): boolean =>
  other.first <= one.last && one.first <= other.last && touch(spanOf(one.cols), spanOf(other.cols))

/** `foot`: the last row of the headings. */
function tableBelow(grid: Grid, foot: number, header: GridCell[], log: Log, isAlone: boolean): GridTable[] {
  const first = foot + 1
  const whole = withUnnamed(withWeldsInFull(columnsUnder(header, grid[0]!.grid.table)), grid, first)
  const all = isAlone ? withParts(whole, grid, first) : whole
  if (all.length < FEWEST_COLUMNS) return []
  const last = lastRow(grid, first, all)
  const rows = grid.filter(cell => cell.grid.rows[0] >= first && cell.grid.rows[1] <= last && !isDitto(cell.s))
  const listed = weldsListedIn(all, rows, log)
  if (!listed) return []
  const { cols, weld } = listed
  const isApart = (at: number) => !isAlone && isAcross(grid, foot, cols, at)
  const welds = rows.filter(cell => isIn(cols[weld]!, cell))
  const isOther = (col: LayoutColumn) =>
    isOfOtherRows(
      rows.filter(cell => isIn(col, cell)),
      welds,
    )
  const start = Math.max(
    0,
    cols.findLastIndex((_, at) => at <= weld && (isApart(at) || (at > 0 && isOther(cols[at - 1]!)))),
  )
  const end = cols.findIndex(
    (col, at) =>
      at > weld && (isApart(at) || isOther(col) || levelsOver(col, header) > MOST_LEVELS || /[☐☒]/.test(ownLabel(col))),
  )
  const own = cols.slice(start, end === -1 ? undefined : end)
  const second = nextTable(own, weld - start, listed.holdsWelds)
  const parts = [
    { cols: own.slice(0, second), weld: weld - start },
    { cols: own.slice(second), weld: own.findIndex((col, at) => at >= second && isOfWelds(col)) - second },
  ].filter(({ cols }) => cols.length >= FEWEST_COLUMNS)
  const behind = end === -1 ? [] : header.filter(({ grid }) => grid.columns[0] >= cols[end]!.drawn!.columns[0])
  return [
    ...parts.map(({ cols, weld }) => {
      const col = cols[weld]
      const welds = col ? grid.filter(cell => isIn(col, cell) && isWeldOf(log)(cell)) : []
      return { cols, weld, first, last: lastRow(grid, first, cols, welds), header }
    }),
    ...(behind.length < FEWEST_COLUMNS ? [] : tableBelow(grid, foot, behind, log, isAlone)),
  ]
}

/** The headings of another table go on below these, between this column and the one before. */
const isAcross = (grid: Grid, foot: number, cols: readonly LayoutColumn[], at: number): boolean =>
  at > 0 &&
  grid.some(
    ({ grid: { rows, columns } }) =>
      rows[0] <= foot &&
      rows[1] > foot &&
      columns[0] > cols[at - 1]!.drawn!.columns[1] &&
      columns[1] < cols[at]!.drawn!.columns[0],
  )

const isOfWelds = (col: LayoutColumn): boolean => {
  const own = headingInEnglish(ownLabel(col))
  return /\b(?:weld|joint|seam)\b/i.test(own) && weldColumn([own]) === 0
}

/** Where the columns of another table begin, which lists its own welds; their number where there is none. */
function nextTable(cols: readonly LayoutColumn[], weld: number, holdsWelds: (col: LayoutColumn) => boolean): number {
  const second = cols.findIndex((col, at) => at > weld + 2 && isOfWelds(col) && holdsWelds(col))
  if (second === -1) return cols.length
  // Stamps of welders may look like welds: then nothing before them tells of any.
  const tells = ({ label }: LayoutColumn) => headingOf(headingInEnglish(label)).kind !== 'never'
  if (!cols.slice(weld + 1, second).some(tells)) return cols.length
  // "Drawing   Weld   Result   Weld   Result" is one table in two columns.
  const isAgain = [1, 2].every(beside => cols[weld + beside]?.label === cols[second + beside]?.label)
  const isWhole = cols.slice(0, weld).every(({ label }, at) => label === cols[second - weld + at]?.label)
  if (isAgain) return isWhole ? second - weld : cols.length
  let start = second
  while (start > weld + 2 && BEFORE_WELDS.test(headingInEnglish(cols[start - 1]!.label))) start--
  return start
}

const BEFORE_WELDS = /^(?:no|item|#|s\/?n|(?:drawing|dwg|iso(?:metric)?|line|sheet|sht|spool)\b.*)\.?$/i

/** "Drawing 2210-HS-107" in a cell as wide as the table */
function titleOver({ lines }: LayoutPage, header: Grid, cols: readonly LayoutColumn[]): string {
  const [from, to] = spanOf(cols)
  const own = header.filter(({ grid }) => touch(grid.columns, [from, to]))
  const top = Math.max(...own.flatMap(cell => cell.lines.map(({ y = 0 }) => y)))
  const [left, right] = [Math.min(...own.map(cell => cell.x0)), Math.max(...own.map(cell => cell.x1))]
  const over = lines
    .filter(({ y = 0 }) => y > top && y < top + MOST_ABOVE)
    .map(line =>
      cellsOf(line).filter(({ grid, x0, x1 }) =>
        grid
          ? grid.table === own[0]!.grid.table && grid.columns[0] <= from + 1 && grid.columns[1] >= to - 1
          : x0 > left - WIDER && x1 < right + WIDER,
      ),
    )
  return (over.findLast(cells => cells.length > 0) ?? []).map(({ s }) => s).join('   ')
}

/** Points */
const MOST_ABOVE = 25

/** Points that a title may reach beyond the headings */
const WIDER = 15

/** Beside a table may stand another one, whose rows are of other heights. */
const isOfOtherRows = (cells: Grid, welds: Grid): boolean =>
  cells.some(({ grid: { rows } }) =>
    welds.some(({ grid: { rows: other } }) => touch(rows, other) && (rows[0] - other[0]) * (rows[1] - other[1]) > 0),
  )

/** Or a form, whose lines are no headings. */
const levelsOver = (col: LayoutColumn, header: Grid): number => header.filter(cell => isIn(col, cell)).length
const MOST_LEVELS = 4

/** "Points to check" may stand over the drawings and the welds. */
function withParts(cols: readonly LayoutColumn[], grid: Grid, first: number): LayoutColumn[] {
  return cols.flatMap(col => {
    const { table, columns } = col.drawn!
    if (columns[0] === columns[1]) return [col]
    const below = grid.filter(cell => cell.grid.rows[0] >= first && isIn(col, cell))
    const starts = [...new Set(below.map(({ grid }) => grid.columns[0]))].sort((a, b) => a - b)
    const areBeside = below.some(one =>
      below.some(({ grid }) => grid.columns[0] > one.grid.columns[1] && touch(grid.rows, one.grid.rows)),
    )
    if (!areBeside) return [col]
    return starts.map(
      (start, at): LayoutColumn => ({
        ...col,
        drawn: { table, columns: [start, (starts[at + 1] ?? columns[1] + 1) - 1] },
      }),
    )
  })
}

/** Columns without a heading have cells all the same. */
function withUnnamed(cols: readonly LayoutColumn[], grid: Grid, first: number): LayoutColumn[] {
  if (!cols.length) return []
  const all = [...cols]
  const whole = spanOf(cols)
  for (const { x0, x1, grid: own } of grid)
    if (
      own.rows[0] === first &&
      touch(own.columns, whole) &&
      !all.some(({ drawn }) => touch(drawn!.columns, own.columns))
    )
      all.push({ label: '', x0, x1, drawn: { table: own.table, columns: [...own.columns] } })
  return all.sort((a, b) => a.drawn!.columns[0] - b.drawn!.columns[0])
}

/** Several where tables and boxes stand beside each other: nothing is written between them. */
function headersAt(grid: Grid, foot: number, isAlone: boolean): GridCell[][] {
  const lowest = grid.filter(({ grid: { rows } }) => rows[1] === foot)
  // "A   B   C" over "a   b" and blank cells
  const above = grid.filter(({ grid: { rows } }) => rows[1] === foot - 1 && rows[0] === rows[1])
  if (lowest.length < FEWEST_COLUMNS) return []
  const below = grid.filter(({ grid: { rows } }) => rows[0] > foot && rows[0] <= foot + MOST_TRIED)
  const parts: Part[] = []
  for (const cell of [...lowest, ...above, ...below].sort((a, b) => a.grid.columns[0] - b.grid.columns[0])) {
    const { columns } = cell.grid
    const part = parts.at(-1)
    if (part && (isAlone || columns[0] <= part.span[1] + 1)) {
      part.cells.push(cell)
      part.span[1] = Math.max(part.span[1], columns[1])
    } else parts.push({ span: [...columns], cells: [cell] })
  }
  return joinedParts(parts).flatMap(({ span, cells }) => {
    const own = cells.filter(({ grid }) => grid.rows[1] === foot)
    if (own.length < FEWEST_COLUMNS || (!isAlone && own.filter(isLabel).length < FEWEST_COLUMNS)) return []
    if (isAlone) return [labelsOf(grid, foot)]
    const top = topOf(grid, own, span)
    return [grid.filter(({ grid: { rows, columns } }) => rows[0] >= top && rows[1] <= foot && touch(columns, span))]
  })
}

/** Of a checklist; "Criteria" beside all of its points names none of them. */
function labelsOf(grid: Grid, foot: number): GridCell[] {
  const all = grid.filter(({ grid: { rows } }) => rows[0] <= foot)
  const isWider = ({ grid: one }: GridCell, { grid: other }: GridCell) =>
    one.rows[0] > other.rows[0] &&
    touch(one.columns, other.columns) &&
    one.columns[1] - one.columns[0] > other.columns[1] - other.columns[0]
  return all.filter(cell => !all.some(other => isWider(cell, other)))
}

/** "VT" and "RT" over "Report   Date   Result" */
function topOf(grid: Grid, lowest: Grid, span: Span): number {
  let top = Math.min(...lowest.map(({ grid }) => grid.rows[0]))
  const starts = new Set(lowest.map(({ grid }) => grid.columns[0]))
  const ends = new Set(lowest.map(({ grid }) => grid.columns[1]))
  for (;;) {
    const above = grid.filter(({ grid: { rows, columns } }) => rows[1] === top - 1 && touch(columns, span))
    const areGroups =
      above.length > 1 &&
      above.some(({ grid: { columns } }) => columns[0] < columns[1]) &&
      above.every(cell => starts.has(cell.grid.columns[0]) && ends.has(cell.grid.columns[1]) && isLabel(cell))
    if (!areGroups) return top
    top = Math.min(...above.map(({ grid }) => grid.rows[0]))
  }
}

interface Part {
  span: [number, number]
  cells: GridCell[]
}

/** A column without any text parts no table from its results. */
function joinedParts(parts: readonly Part[]): Part[] {
  const tellsResults = ({ cells }: Part) =>
    cells.some(({ s }) => /^(?:result|status|accept|reject)$/.test(headingOf(headingInEnglish(s)).kind))
  const joined: Part[] = []
  for (const { span, cells } of parts) {
    const before = joined.at(-1)
    if (!before || tellsResults(before)) joined.push({ span, cells })
    else joined.push({ span: [before.span[0], span[1]], cells: [...joined.pop()!.cells, ...cells] })
  }
  return joined
}

/** Rows below the headings that tell whether a column without one holds anything */
const MOST_TRIED = 3

/** Checklists ask whole questions. */
const isLabel = ({ s }: GridCell): boolean => /\p{L}{2}/u.test(s) && !isName(s) && !/: \S/.test(s)

/** Cells that begin within a column are of another table, or of the foot of the form. */
function lastRow(grid: Grid, first: number, cols: readonly LayoutColumn[], welds: Grid = []): number {
  const spans = cols.map(({ drawn }) => drawn!.columns)
  const whole = spanOf(cols)
  const others = grid.filter(
    ({ grid: { rows, columns } }) =>
      rows[0] >= first &&
      touch(columns, whole) &&
      !isAlong(columns, spans) &&
      // "On hold" over several columns
      !welds.some(({ grid }) => touch(rows, grid.rows)),
  )
  return Math.min(...others.map(({ grid }) => grid.rows[0]), 1 + Math.max(...grid.map(({ grid }) => grid.rows[1]))) - 1
}

function uprightTable(onPage: LayoutPage, grid: Grid, { cols, first, last, header }: GridTable): LayoutTable {
  const { page, lines, ocr = false } = onPage
  const { table } = grid[0]!.grid
  const whole = spanOf(cols)
  const isOwn = ({ grid }: LayoutCell) =>
    grid?.table === table && grid.rows[0] >= first && grid.rows[1] <= last && touch(grid.columns, whole)
  // That of the table beside it may stand further below.
  const own = header.filter(({ grid }) => touch(grid.columns, whole))
  const all = lines.map(line => ({ line, cells: cellsOf(line).filter(isOwn) as DrawnCell[] }))
  const isRow = ({ cells }: (typeof all)[number]) => cells.length > 0
  // "ISO 4407-D2A   Rev 1" across the table heads the rows below it.
  const below = all
    .slice(
      all.findLastIndex(({ line }) => own.some(cell => cell.lines.includes(line))) + 1,
      all.findLastIndex(isRow) + 1,
    )
    .filter(row => isRow(row) || (row.line.table === table && cellsOf(row.line).every(({ grid }) => !grid)))
  return {
    ...{ page, headers: cols.map(({ label }) => label), above: [], title: titleOver(onPage, header, cols), cols, ocr },
    rows: below.map(({ line, cells }) =>
      cells.length > 0 ? cols.map(col => textIn(col, cells)) : cols.map((_, at) => (at ? '' : textOf(line))),
    ),
    lines: below.map(({ line }) => line),
    more: header.flatMap(cell => cell.lines),
  }
}
