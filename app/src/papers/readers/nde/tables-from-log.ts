// Finds the tables of a report from the side of the weld log: the column that names the log's welds, what stands beside
// them, and the labels above. So it needs no heading that it knows, and names those columns itself which their cells
// explain. What it finds is read like any other table.
import { isAnswer } from '../cell-kinds.ts'
import type { LayoutCell, LayoutLine, PageLayout } from '../document.ts'
import { columnsOf, isPair, type LayoutColumn, overlap } from '../header-columns.ts'
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import { isFooter, isLegend } from './findings.ts'
import { gridRows } from './grid-rows.ts'
import { type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { headingInEnglish } from './other-languages.ts'
import { drawingsOfLines } from './page-verdicts.ts'
import { placeReader } from './places.ts'
import { weldColumn } from './result-columns.ts'
import { type Verdict, verdictOf } from './verdicts.ts'
import { weldsOfCell } from './weld-cell.ts'
import { weldsAmongWords } from './welds-among-words.ts'

/**
 * The column of welds is a Set of these cell objects, so the same objects must be handed on from
 * `cellsOf` to the end of a page; a copy of a cell would not be found in it.
 */
interface Row {
  line: LayoutLine
  cells: LayoutCell[]
}

/** Those of each page; none where it does not name two welds of the log below each other. */
export function tablesFromLog(
  layout: PageLayout | null | undefined,
  known: readonly KnownWeld[],
  legend: ReadonlyMap<string, Verdict>,
): LayoutTable[] {
  const { findDrawing, placesIn } = placeReader(known)
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)
  const pages = (layout ?? []).map(page => page.lines ?? [])
  // Read over the pages together before any page is searched; the result is looked up below by the
  // line object itself.
  const drawings = drawingsOfLines(pages, text => findDrawing(text).drawing)
  return (layout ?? []).flatMap((page): LayoutTable[] => {
    const lines = (page.lines ?? []).map((line): Row => ({ line, cells: cellsOf(line) }))
    const weldsIn = ({ s }: LayoutCell, line: LayoutLine) => {
      // A cell that begins with a decimal, "12.5" or "3,2", is a measure and names no weld. "1, 2"
      // with its blank goes on as a list.
      if (/^\W*\d*[.,]\d/.test(s)) return []
      const find = (token: string) => findWeld(token, drawings.get(line))
      const welds = weldsOfCell(s, prefixes).flatMap(token => find(token) ?? [])
      if (welds.length > 0 || !/\S \S/.test(s)) return welds
      return weldsAmongWords(findDrawing(s).rest, token => find(token) !== undefined).map(token => find(token)!)
    }
    // Picks the cells first, since the rows, the columns and the headers below are all worked out
    // from where these stand.
    const welds = columnNaming(lines, weldsIn)
    if (!welds) return []
    const isNamed = ({ cells }: Row) => cells.some(cell => welds.has(cell))
    const [first, to] = [lines.findIndex(isNamed), lines.findLastIndex(isNamed)]
    // The first weld may stand beside the middle of its films.
    const header = lines.slice(Math.max(0, first - MOST_ABOVE), first).findLastIndex(({ cells }) => areLabels(cells))
    const from = header === -1 ? first : Math.max(0, first - MOST_ABOVE) + header + 1
    // Lines after the last weld still belong to the table until a footer or legend, or else the
    // end of the page.
    const end = lines.findIndex((row, at) => at > to && endsTable(row))
    // Cells outside any drawn table count here as undefined. Where they are the most, `rowsIn`
    // works from positions instead of drawn lines.
    const drawn = mostCommon([...welds].map(({ grid }) => grid?.table))
    const { cols, rows } = rowsIn(lines.slice(from, end === -1 ? undefined : end), welds, drawn)
    const labels = labelsAbove(lines.slice(0, from))
    const ofWelds = mostCommon([...welds].map(cell => colOf(cell, cols)))
    const headers = cols.map((col, at) => {
      const label = col.drawn
        ? labelOver(col.drawn, lines.slice(0, from))
        : labels.flatMap(other => (overlap(other, col) ? other.label : [])).join(' ')
      const written = rows.flatMap(({ cells }) => cells[at] || [])
      // A column with nothing written gives 0 / 0, which is NaN and fails every comparison, so it
      // keeps its label. Of ten cells nine must fit, as 8 / 10 is not above 0.8.
      const share = (fits: (cell: string) => boolean) => written.filter(fits).length / written.length
      if (col === ofWelds) return 'Weld No.'
      if (share(cell => /\d{3}/.test(cell) && (placesIn(cell)?.size ?? 0) > 0) > 0.8) return 'Drawing'
      const judges =
        share(cell => /Accept|Reject|Retake/.test(verdictOf(cell, legend))) > 0.8 && /\p{L}/u.test(written.join(''))
      // "Joint status"
      const isOfWelds = weldColumn([label]) !== -1
      // A second header that speaks of welds would compete with "Weld No.", so it becomes "Result"
      // or blank. Other labels stay as printed, even over verdicts.
      return judges && (isOfWelds || !label) ? 'Result' : isOfWelds ? '' : label
    })
    return [
      {
        page: page.page,
        headers,
        above: [],
        cols,
        rows: rows.map(({ cells }) => cells),
        lines: rows.map(({ line }) => line),
        ocr: page.ocr === true,
      },
    ]
  })
}

/**
 * A blank line does not end the table, and the check on its length also guards `cells[0]`.
 */
const endsTable = ({ cells }: Row): boolean =>
  cells.length > 0 && (isFooter(cells[0]!.s) || isLegend(cells.map(cell => cell.s)))

/** Plain numbers may count anything, unless their label says that they are of welds, or each of them is one. */
const weightOf = (cells: ReadonlySet<LayoutCell>, welds: ReadonlySet<KnownWeld>, label: string): number => {
  // The weight is multiplied by the number of different welds: 5 welds under such a label score 20
  // and beat 15 lettered ones without it, which score 15.
  if (weldColumn([headingInEnglish(label)]) === 0 && !/^item\b/i.test(label)) return 4
  const isLettered = cells.values().every(({ s }) => /[A-Z]/i.test(s))
  // Four cells with 2, 2, 3, 4 name three welds at most, so they look like a count and not like a
  // list of welds.
  const isOfEach = label !== '' && cells.size > 3 && cells.size === welds.size
  const isOfItems = !/\p{L}/u.test(label.replace(OF_ITEMS, ''))
  // "Film identification" over "NG-10412-SH1-S03" and the like
  const areWithDrawing = cells.values().every(({ s }) => /\d{3}\S*[-/][A-Z]{1,3}-?\d/i.test(s))
  // Comes before the letters are weighed: "W12" under "Welder stamp" is lettered, but has no three
  // digits in a row and so weighs 0.
  if (OF_OTHERS.test(label)) return areWithDrawing ? 1 : 0
  return isLettered ? 1 : isOfEach && !isOfItems ? 0.5 : 0
}

/** "S. No.", "Lfd. Nr.", "序号 S/N" */
const OF_ITEMS = /(?<!\p{L})(?:no|nr|s|sr|sl|n|item|pos|lp|lfd|qty|№|序号|番号)(?!\p{L})/giu
const OF_OTHERS = /\b(?:welders?|stamp|heat|spool|wps|films?|iqi|wire|sheet|sht|dn|nps|size)\b/iu

/**
 * Within one drawn table the first grid column decides, however far the text reaches; otherwise
 * the cells must overlap across the page.
 */
const isBelow = (one: Pick<LayoutCell, 'x0' | 'x1' | 'grid'>, other: LayoutCell): boolean =>
  one.grid && other.grid?.table === one.grid.table ? one.grid.columns[0] === other.grid.columns[0] : overlap(one, other)

/**
 * The sort is stable, so of equally frequent values the first met wins. Undefined is counted like
 * any other value, and is also the answer for an empty list.
 */
function mostCommon<Value>(values: readonly Value[]): Value | undefined {
  const counts = Map.groupBy(values, value => value)
  return [...counts].toSorted(([, one], [, other]) => other.length - one.length)[0]?.[0]
}

/** The cells of the column that names the most welds. */
function columnNaming(
  lines: readonly Row[],
  weldsIn: (cell: LayoutCell, line: LayoutLine) => KnownWeld[],
): ReadonlySet<LayoutCell> | undefined {
  const columns: (Pick<LayoutCell, 'x0' | 'x1' | 'grid'> & { cells: Set<LayoutCell>; welds: Set<KnownWeld> })[] = []
  for (const { line, cells } of lines)
    for (const cell of cells) {
      const welds = weldsIn(cell, line)
      if (!welds.length) continue
      // A column keeps the edges and grid of its first cell; later cells are compared with that
      // one and do not widen it.
      const column = columns.find(column => isBelow(column, cell)) ?? { ...cell, cells: new Set(), welds: new Set() }
      if (!column.cells.size) columns.push(column)
      column.cells.add(cell)
      for (const weld of welds) column.welds.add(weld)
    }
  const [best] = columns
    .filter(({ welds }) => welds.size > 1)
    .map(column => {
      // The label is sought above the first cell of this very column, as another column may begin
      // higher or lower on the page.
      const first = lines.findIndex(({ cells }) => cells.some(cell => column.cells.has(cell)))
      const label = labelsAbove(lines.slice(0, first)).find(other => overlap(other, column))?.label ?? ''
      return { ...column, score: column.welds.size * weightOf(column.cells, column.welds, label) }
    })
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score)
  return best?.cells
}

function rowsIn(
  lines: readonly Row[],
  welds: ReadonlySet<LayoutCell>,
  table: number | undefined,
): { cols: LayoutColumn[]; rows: { line: LayoutLine; cells: string[] }[] } {
  const all = lines.flatMap(({ cells }) => cells)
  if (table !== undefined) {
    const cols = drawnColumns(all, table)
    // A column without a cell in the row gives a blank, so that each row stays as long as `cols`
    // and the two can be read by the same index.
    const cellsOf = (cells: ReadonlyMap<number, string>) => cols.map(({ drawn }) => cells.get(drawn.columns[0]) ?? '')
    return { cols, rows: gridRows(lines, table, welds).map(({ line, cells }) => ({ line, cells: cellsOf(cells) })) }
  }
  const cols = columnsIn(all)
  const filled = lines.filter(({ cells }) => cells.length > 0)
  return { cols, rows: filled.map(({ line, cells }) => ({ line, cells: cols.map(col => inColumn(cells, col, cols)) })) }
}

/** The narrowest cells tell where the columns are. */
function columnsIn(cells: readonly LayoutCell[]): LayoutColumn[] {
  const cols: LayoutColumn[] = []
  // Narrow cells come first and set up the columns. A wider one over a single column moves just
  // its left edge: 5–40 over 10–30 makes 5–30. One that overlaps several, such as a long remark,
  // changes nothing, or it would melt them together.
  for (const cell of cells.toSorted((one, other) => one.x1 - one.x0 - (other.x1 - other.x0))) {
    const own = cols.filter(col => overlap(col, cell))
    if (!own.length) cols.push({ label: '', x0: cell.x0, x1: cell.x1 })
    else if (own.length === 1) Object.assign(own[0]!, { x0: Math.min(own[0]!.x0, cell.x0) })
  }
  return cols.sort((one, other) => one.x0 - other.x0)
}

/** Between drawn lines nobody need guess. */
function drawnColumns(cells: readonly LayoutCell[], table: number) {
  const inTable = cells.flatMap(cell => (cell.grid?.table === table ? { ...cell, column: cell.grid.columns[0] } : []))
  return Array.from(
    Map.groupBy(inTable, ({ column }) => column),
    ([column, own]) => ({
      label: '',
      x0: Math.min(...own.map(({ x0 }) => x0)),
      x1: Math.max(...own.map(({ x1 }) => x1)),
      drawn: { table, columns: [column, column] as [number, number] },
    }),
  ).sort((one, other) => one.drawn.columns[0] - other.drawn.columns[0])
}

/**
 * A heading that spans grid columns 2 to 4 stands over column 3 too, so a group's name reaches
 * every column below it.
 */
const isOver = ({ grid }: LayoutCell, { table, columns: [column] }: NonNullable<LayoutColumn['drawn']>): boolean =>
  grid?.table === table && grid.columns[0] <= column && grid.columns[1] >= column

/** Of a header of several lines, with the names of its groups */
function labelOver(column: NonNullable<LayoutColumn['drawn']>, above: readonly Row[]): string {
  const isGroup = ({ s, grid }: LayoutCell) => !/\d/.test(s) && grid !== undefined && grid.columns[0] < grid.columns[1]
  const end = above.findLastIndex(({ cells }) => !areLabels(cells) && !cells.every(isGroup))
  return above
    .slice(Math.max(end + 1, above.length - MOST_IN_HEADER))
    .flatMap(({ cells }) => cells.filter(cell => isOver(cell, column)))
    .map(cell => cell.s)
    .join(' ')
}

/**
 * Tries the drawn columns, then an overlap, then the nearest left edge, so a cell gets no column
 * only when `cols` is empty. It returns the object out of `cols`, which callers compare by
 * identity.
 */
const colOf = (cell: LayoutCell, cols: readonly LayoutColumn[]): LayoutColumn | undefined =>
  cols.find(({ drawn }) => drawn && isOver(cell, drawn)) ??
  cols.find(col => overlap(col, cell)) ??
  cols.toSorted((one, other) => Math.abs(one.x0 - cell.x0) - Math.abs(other.x0 - cell.x0))[0]

/**
 * Each cell has one column by `colOf`, so a wide cell is not repeated in the columns it crosses.
 */
const inColumn = (cells: readonly LayoutCell[], col: LayoutColumn, cols: readonly LayoutColumn[]): string =>
  cells
    .filter(cell => colOf(cell, cols) === col)
    .map(cell => cell.s)
    .join(' ')

const MOST_IN_HEADER = 4
/** Lines of films above the first weld */
const MOST_ABOVE = 6

/**
 * Of two or three cells every one must be a label, of four cells three (0.7 × 4 = 2.8). A single
 * cell is more likely a title and does not count.
 */
const areLabels = (cells: readonly LayoutCell[]): boolean => {
  const areTicked = cells.some((cell, at) => isPair(cell, cells[at + 1]))
  // "90°" and "Film 100" pass despite their digits, while "Date: May" is a label with its value
  // and fails. A word that could be an answer passes only in a line where `isPair` holds for some
  // cell.
  const isLabel = ({ s }: LayoutCell) =>
    /^\d+°$|^\p{L}[\p{L}. ]+ \d{3,4}$/u.test(s) || (!/\d|: ?\S/.test(s) && (areTicked || !isAnswer(s)))
  return cells.length > 1 && cells.filter(isLabel).length >= 0.7 * cells.length
}

/** The lines right above the rows, as far as they have several cells without numbers. */
function labelsAbove(lines: readonly Row[]): LayoutColumn[] {
  const header: LayoutCell[][] = []
  // Goes upwards from the rows and stops at the first line that is not of labels, blank ones
  // included; `unshift` restores the printed order.
  for (const { cells } of lines.toReversed()) {
    if (header.length === MOST_IN_HEADER || !areLabels(cells)) break
    header.unshift(cells)
  }
  return header.length > 0 ? columnsOf(header) : []
}
