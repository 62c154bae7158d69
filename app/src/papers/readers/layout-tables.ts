// Finds the tables printed in a document from its page layout. A header is a line of short labels;
// each value goes under the label that it stands beneath, so a blank cell stays blank.
import { areNumbered, fold, isAnswer, isName, isNum, withoutItem } from './cell-kinds.ts'
import { boxesOf } from './column-boxes.ts'
import type { LayoutCell, LayoutLine, LayoutPage, PageLayout } from './document.ts'
import { isAligned, isPair, type LayoutColumn } from './header-columns.ts'
import { areLabels, headWords, isForm, labelScore, namesItsSubject } from './header-labels.ts'
import { withLikeDigits } from './scan-errors.ts'
import { isAcross, isOtherTable, type Line, readDrawnHeader, readHeader } from './table-header.ts'

export type { LayoutColumn }

export interface LayoutTable {
  page: number
  headers: string[]
  /** What stands between it and the table above; on a page that it goes on over, also what stood above it before. */
  above: string[]
  /** In the cell over a drawn table: "PART B: PMI" */
  title?: string
  cols: LayoutColumn[]
  rows: string[][]
  /** The source line of each row. */
  lines: LayoutLine[]
  /** Others that it takes: its headings, the points of a checklist. */
  more?: LayoutLine[]
  ocr: boolean
}

/** Answers true to take a line as a header, false to refuse it, nothing to leave it to its labels. */
type HeaderTest = (cells: LayoutCell[], line: LayoutLine) => boolean | undefined

/** How far, in points, a cell may stand beside its column: data, and a row that may be a new header. */
const BESIDE = { data: 30, lineUp: 6 }

export function tables(layout?: PageLayout | null, options: { isHeader?: HeaderTest } = {}): LayoutTable[] {
  let before: LayoutTable | undefined
  return (layout ?? []).flatMap(page => {
    const found = tablesOfPage(page, before, options.isHeader)
    before = found.at(-1) ?? before
    return found
  })
}

export const toAoa = (table: LayoutTable): string[][] => [table.headers, ...table.rows]

function tablesOfPage(page: LayoutPage, before?: LayoutTable, isHeader?: HeaderTest): LayoutTable[] {
  const lines = (page.lines ?? []).map(line => ({ line, cells: withoutRules(cellsOf(line)) }))
  const found: LayoutTable[] = []
  let at = 0
  let end = 0
  while (at < lines.length) {
    const isNext = !found.length && before?.page === page.page - 1 && !beginsTable(lines, at)
    const continued = isNext ? columnsGoingOn(before!, lines[at]!.cells) : null
    const header = continued
      ? { cols: continued, used: 0 }
      : readHeader(lines, at, isHeader?.(lines[at]!.cells, lines[at]!.line))
    if (!header) {
      at++
      continue
    }
    const start = at + header.used
    if (beginsTable(lines, start)) {
      at = start
      continue
    }
    const { cols } = header
    const table = readRows(lines, start, cols, boxesOf(cols, rowsBelow(lines, start)))
    if (!table.rows.length) {
      at++
      continue
    }
    const ocr = page.ocr === true
    found.push({
      page: page.page,
      headers: withoutItems(cols.map(col => withoutWrap(col.label))),
      above: [...textsOf(lines.slice(end, at)), ...(continued ? before!.above : [])],
      cols,
      rows: ocr ? withLikeDigits(table.rows) : table.rows,
      lines: table.sources,
      ocr,
    })
    at = end = table.end
  }
  return found
}

/** Whether a table with a header of its own begins there: what stands above it is the foot of a form. */
function beginsTable(lines: Line[], at: number): boolean {
  const [above, table] = [lines[at - 1]?.line.table, lines[at]?.line.table]
  const isDrawnApart = table !== undefined && table !== above
  return (isDrawnApart || isSurelyHeader(lines[at]?.cells ?? [])) && readHeader(lines, at) !== undefined
}

/** "BEDØM- MELSE" of a narrow column is one word, but "Pre- and post-heat" are several. */
const withoutWrap = (label: string): string =>
  label.replace(/(?<=\p{L}{3})- (?!(?:and|or|und|oder|et|ou|y|o|e|en|of|och|og|i)\b)(?=\p{L})/giu, '')

const withoutItems = (labels: string[]): string[] =>
  labels.map(label => (areNumbered(labels) ? label.replace(/^\d{1,2} /, '') : withoutItem(label)))

const textsOf = (lines: Line[]): string[] => lines.flatMap(({ cells }) => cells.map(cell => cell.s))

const MOST_TRIED = 40

/** The cells of the next rows, as far as these are not the header of another table. */
function rowsBelow(lines: Line[], start: number): LayoutCell[][] {
  const rows = lines.slice(start, start + MOST_TRIED).map(line => line.cells)
  const end = rows.findIndex((cells, at) => at > 0 && headWords(cells) > 2 && labelScore(cells) > 0)
  return (end === -1 ? rows : rows.slice(0, end)).filter(cells => !isSentence(cells))
}

/** Scans and typed tables give the lines between cells as signs. */
export const withoutRules = (cells: LayoutCell[]) =>
  cells
    .map(cell => (/[|¦]/.test(cell.s) ? { ...cell, s: fold(cell.s.replace(/^[|¦]+|(?<![|¦])[|¦]+$/g, '')) } : cell))
    .filter(cell => !/^(?:[|¦_=~]*|[-+]{3,})$/.test(cell.s))

/** Those of a table that goes on over the page without its header. */
function columnsGoingOn(before: LayoutTable, cells: LayoutCell[]): LayoutColumn[] | null {
  if (goesOn(before, cells)) return before.cols
  return isFullRow(before, cells) ? before.cols.map((col, at) => ({ ...col, ...edgesOf(cells[at]!) })) : null
}

const edgesOf = ({ x0, x1 }: LayoutCell) => ({ x0, x1 })

/** The new page may have other widths, but a row with a cell for each column reads like those before. */
function isFullRow({ cols, rows }: LayoutTable, cells: LayoutCell[]): boolean {
  if (cells.length < 4 || cells.length !== cols.length || !namesItsSubject(cells) || isForm(cells)) return false
  const alike = cells.filter((cell, at) => rows.some(row => shapeOf(row[at]!) === shapeOf(cell.s)))
  return alike.length >= 0.7 * cells.length
}

/** "W-12" and "FW-7" are alike, as are two dates. */
const shapeOf = (text: string): string => text.replace(/\d+/g, '0').replace(/\p{L}+/gu, 'a')

/** A table that goes on over the page may not repeat its header: its rows are known by standing as the others did. */
function goesOn({ cols, lines }: LayoutTable, cells: LayoutCell[]): boolean {
  const isNamed = cells.length >= 3 && namesItsSubject(cells)
  // The first row may tell more of the last subject on the page before.
  const isFurther = cells.length >= 2 && cells.length < cols.length && cells.some(cell => isAnswer(cell.s))
  return (isNamed || isFurther) && !isForm(cells) && (linesUp(cols, cells) || standsAs(lines.map(cellsOf), cells))
}

/** Whether each cell stands under one of the rows above, edge to edge. */
function standsAs(rows: LayoutCell[][], cells: LayoutCell[]): boolean {
  const above = rows.slice(-20).flat()
  return cells.every(cell => above.some(other => isAligned(cell, other, 2)))
}

function linesUp(cols: LayoutColumn[], cells: LayoutCell[], tolerance = BESIDE.lineUp): boolean {
  const places = new Set(cells.map(cell => colFor(cols, cell, tolerance)))
  return places.size === cells.length && !places.has(-1)
}

/** The line with these cells alone */
export const withCells = (line: LayoutLine, cells: LayoutCell[]): LayoutLine => ({
  ...line,
  text: cells.map(({ s }) => s).join('   '),
  cells,
})

/** A line without cells is cut at every run of two blanks or more; a character then counts as 5 points. */
export function cellsOf(line: LayoutLine): LayoutCell[] {
  if (line.cells?.length) {
    return line.cells.map(cell => ({ ...cell, s: fold(cell.s) })).filter(cell => READABLE.test(cell.s))
  }
  return Array.from(String(line.text ?? '').matchAll(/\S+(?: \S+)*/g), run => ({
    s: run[0],
    x0: run.index * 5,
    x1: (run.index + run[0].length) * 5,
  }))
}

/** Some fonts do not tell their letters. */
const READABLE = /[^\p{C}\s]/u

/** Whether a line, taken by itself, may be the header of a table. */
export const isHeaderLine = (cells: LayoutCell[]): boolean => labelScore(cells) > 0

/** `labels`: the columns as far as their labels reach, which tell a new header from a row. */
function readRows(lines: Line[], start: number, labels: LayoutColumn[], cols: LayoutColumn[]) {
  const rows: string[][] = []
  const sources: Line[] = []
  let missed = false
  let at = start
  for (; at < lines.length; at++) {
    const { cells, line } = lines[at]!
    if (!cells.length) continue
    // What stands below the last line of a drawn table is no row of it.
    const own = cols[0]?.drawn?.table
    if (own !== undefined && sources.at(-1)?.line.table === own && line.table !== own) break
    const drawn = sources.findLast(({ line }) => line.table !== undefined)
    // Also where a drawn table begins below a form without lines.
    const isOther = drawn ? isOtherTable(drawn.line, line) : sources.length > 0 && line.table !== undefined
    if (
      rows.length &&
      (isNewHeader(labels, cells) || (isOther && (areAllLabels(cells) || readDrawnHeader(lines, at))))
    ) {
      // The names of groups above it had the look of one more row.
      if (!headsTable(lines, at - 1, at)) break
      at--
      if (sources.at(-1) === lines[at] && sources.pop()) rows.pop()
      break
    }
    const heading = headingOfRows(cols, cells)
    const isOverRows = cols[0]?.drawn !== undefined && cells.every(cell => isAcross(line, cell))
    const row = isSentence(cells) ? null : (((isOverRows && heading) || placeInColumns(cols, cells)) ?? heading)
    if (row) {
      rows.push(row)
      sources.push(lines[at]!)
    } else if ((missed || isSentence(cells)) && !goesOnBelow(lines.slice(at + 1, at + 4), sources)) break
    missed = !row
  }
  return { rows, sources: sources.map(({ line }) => line), end: at }
}

/** "Drawing HC-3301-2   3 inch" across several columns tells where the rows below it are. */
const headingOfRows = (cols: LayoutColumn[], cells: LayoutCell[]): string[] | null =>
  /^(?:drawing|dwg|isometric|iso|line|spool)\b.*\d/i.test(cells[0]!.s) && cells.length < 4
    ? cols.map((_, at) => (at === 0 ? cells.map(cell => cell.s).join('  ') : ''))
    : null

/** "Reject" may be an answer, unless "Accept" stands beside it. */
const areAllLabels = (cells: LayoutCell[]): boolean =>
  labelScore(cells) === cells.length &&
  (cells.some((cell, at) => isPair(cell, cells[at + 1])) || !cells.some(cell => isAnswer(cell.s)))

/** Whether the header that has a line `at` begins further above, at `from`. A name alone is a title, unless the grid has it. */
const headsTable = (lines: Line[], from: number, at: number): boolean => {
  const [{ line, cells }, { line: below }] = [lines[from]!, lines[at]!]
  const isInGrid = line.table !== undefined && line.table === below.table
  return (cells.length > 1 || isInGrid) && from + (readHeader(lines, from)?.used ?? 0) > at
}

/** A remark may stand between two rows: the next one stands as those before. */
const goesOnBelow = (next: Line[], rows: Line[]): boolean =>
  next.some(
    ({ cells }) =>
      cells.length > 1 &&
      standsAs(
        rows.map(row => row.cells),
        cells,
      ),
  )

const isSentence = (cells: LayoutCell[]) => cells.length === 1 && cells[0]!.s.length > 50

/** A row of words alone ("None", "Satisfactory") is data when it is not full and lines up with the columns. */
function isNewHeader(cols: LayoutColumn[], cells: LayoutCell[]): boolean {
  if (labelScore(cells) < 3 || cells.some(cell => isNum(cell.s))) return false
  if (isSurelyHeader(cells)) return true
  // "B-C   Slag   Does not comply"
  if (!headWords(cells) && (cells.some(cell => isAnswer(cell.s)) || linesUp(cols, cells, BESIDE.data))) return false
  const isRepeated = cells.every(cell => cols.some(col => col.label.startsWith(cell.s)))
  if (!isRepeated && cells.some(cell => isName(cell.s) || isAnswer(cell.s)) && linesUp(cols, cells)) return false
  const linedUp = cells.filter(cell => colFor(cols, cell, BESIDE.lineUp) !== -1).length
  return linedUp < 0.6 * cells.length || cells.length >= cols.length
}

/** "Weld ID   Accept   Reject   Notes" heads a table, however its cells stand below the form above. */
const isSurelyHeader = (cells: LayoutCell[]): boolean => {
  if (cells.length > 5 && headWords(cells) > 2 && areLabels(cells)) return true
  const isTicked = cells.some((cell, at) => isPair(cell, cells[at + 1]))
  const others = isTicked ? cells : cells.filter(cell => !isAnswer(cell.s))
  return (
    headWords(cells.slice(0, 1)) > 0 &&
    others.length === cells.length &&
    (isTicked || headWords(cells) + cells.filter(cell => OF_RESULT.test(cell.s)).length > 2)
  )
}

const OF_RESULT = /^(?:disposition|interpretation|evaluation)$/i

/** One text for each column; null when fewer than two cells of the line (or its only one) stand under a column. */
function placeInColumns(cols: LayoutColumn[], cells: LayoutCell[]): string[] | null {
  const row = cols.map(() => '')
  let placed = 0
  let end = Number.NEGATIVE_INFINITY
  for (const cell of cells) {
    const drawn = drawnColumn(cols, cell)
    if (drawn !== undefined) {
      row[drawn] = row[drawn] ? `${row[drawn]} ${cell.s}` : cell.s
      placed++
      continue
    }
    let col = colFor(cols, cell)
    // "[ ] Accept   [X] Reject" may run on beyond its label.
    if (col === -1 && row.at(-1) && cell.x0 - end <= BESIDE.data) col = cols.length - 1
    end = cell.x1
    if (col === -1) continue
    // Left of a centred label, a value stands nearer to the column before, which has its own value already.
    if (row[col] && row[col + 1] === '' && cell.x0 > cols[col]!.x1) col++
    row[col] = row[col] ? `${row[col]} ${cell.s}` : cell.s
    placed++
  }
  return placed >= Math.min(2, cells.length) ? row : null
}

/** Where both stand in one drawn table, its lines tell. */
function drawnColumn(cols: readonly LayoutColumn[], { grid }: LayoutCell): number | undefined {
  if (!grid || cols[0]?.drawn?.table !== grid.table) return undefined
  const at = cols.findIndex(col => beginsIn(col, grid))
  return at === -1 ? undefined : at
}

/** Whether a cell of the same drawn table begins in this column. */
export const beginsIn = ({ drawn }: LayoutColumn, { columns }: Required<LayoutCell>['grid']): boolean =>
  drawn !== undefined && drawn.columns[0] <= columns[0] && drawn.columns[1] >= columns[0]

/**
 * The column that a cell belongs to, or -1. A cell that starts where a label starts belongs to it, however far
 * it runs on to the right; any other goes to the column nearest to its centre.
 */
export function colFor(cols: readonly LayoutColumn[], cell: LayoutCell, tolerance = BESIDE.data): number {
  const leftAligned = cols.findIndex(col => Math.abs(col.x0 - cell.x0) <= 2)
  if (leftAligned !== -1) return leftAligned
  const centre = (cell.x0 + cell.x1) / 2
  let nearest = -1
  let least = Infinity
  cols.forEach((col, index) => {
    const distance = Math.max(col.x0 - centre, centre - col.x1, 0)
    if (distance <= tolerance && distance < least) {
      nearest = index
      least = distance
    }
  })
  return nearest
}
