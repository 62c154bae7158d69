// Reads weld results from the tables of an NDE report.
import type { LayoutLine, PageLayout } from '../document.ts'
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import type { Measured, MeasurementReader } from '../measurements/measured.ts'
import { columnsByCells } from './columns-by-cells.ts'
import { withDrawingColumn } from './drawing-column.ts'
import { withDrawnRows } from './drawn-rows.ts'
import type { Finding } from './findings.ts'
import { type KnownWeld, weldPrefixes } from './known-welds.ts'
import { legendOf } from './legend.ts'
import { verdictOfTitle } from './lists-of-welds.ts'
import { mendedRows } from './merged-cells.ts'
import { drawingNamed } from './other-drawing.ts'
import { type DrawingFinder, placeReader } from './places.ts'
import { hasResults } from './result-columns.ts'
import { type Columns, columnsOf, type Place, type ResultRow, rowReader, type TableRow } from './result-rows.ts'
import { firstFarLine } from './row-gaps.ts'
import { sideBySide } from './side-by-side.ts'
import { unnamedRows } from './unread-rows.ts'
import { valuesBelow } from './values-below.ts'
import { standing } from './verdicts.ts'
import { findingsOf } from './weld-groups.ts'

/** Nothing when no table has a column of welds. */
export function findingsInTables(
  all: LayoutTable[],
  layout: PageLayout | null | undefined,
  known: readonly KnownWeld[],
  measurements?: MeasurementReader,
): Finding[] | undefined {
  const namedAbove = (table: LayoutTable) =>
    drawingNamed(
      headingOf(table, layout)
        .map(line => line.text)
        .join('\n'),
    )
  const { findDrawing, placesAmong, isNamedBelow } = placeReader(known)
  const single = all.flatMap(sideBySide)
  const lines = new Set(single.flatMap(table => (columnsOf(table.headers) ? table.lines : [])))
  const isRow = (line: LayoutLine) => lines.has(line)
  const runs = runsOf(single, table => drawingsAbove(table, layout, findDrawing, isRow)[0] ?? namedAbove(table))
  if (!runs.length) return undefined
  const legend = legendOf(textOf(layout))
  const prefixes = weldPrefixes(known)
  const readRow = rowReader(known, legend)
  return runs.flatMap(({ parts, columns: named }): Finding[] => {
    const onPage = drawingsAbove(parts[0]!, layout, findDrawing, isRow)
    const isOther = namedAbove(parts[0]!) !== ''
    const above = onPage.length > 0 ? onPage : drawingsOnFront(parts[0]!, layout, findDrawing, isRow, isOther)
    const isDrawing = (cell: string) => {
      const { drawing, rest } = findDrawing(cell)
      // "2202" below "Drawings 2202 and 2203"
      const isNamed = drawing !== '' && isNamedBelow(drawing, above)
      return (isNamed && !/\d/.test(rest)) || (/\d{3}/.test(cell) && placesAmong(cell, above) !== undefined)
    }
    const columns = columnsByCells(parts, withDrawingColumn(parts, named, isDrawing), legend)
    const isOneOfSeveral = new Set(runs.flatMap(run => namedAbove(run.parts[0]!) || [])).size > 1
    const unknown = isOneOfSeveral ? namedAbove(parts[0]!).toUpperCase() : ''
    const place: Place = { drawings: above.length > 0 || !unknown ? above : [unknown] }
    const measuredIn = measurements?.inRow(parts[0]!.headers, columns.weld)
    const isApart = standsApart(parts, columns)
    const read = (table: LayoutTable) => {
      const unnamed = unnamedRows(table, columns)
      const ofAll = hasResults(columns) ? '' : verdictOfTitle(titleOf(table, layout))
      return mendedRows(withDrawnRows(table, columns), columns, prefixes).map((cells, at): TableRow => {
        const row = readRow(cells, columns, place)
        if (typeof row === 'string') return row
        if (!row.welds.length && isApart(cells)) return { ...row, verdict: '' }
        // It may be of another weld than the one above.
        const isUnsure = unnamed.has(at) && row.verdict === 'Reject'
        if (isUnsure) return { ...row, verdict: 'Unclear' }
        const measured = measuredIn ? withMeasured(row, measuredIn(cells)) : row
        if (!ofAll) return measured
        return { ...measured, welds: measured.welds.map(weld => ({ ...weld, verdict: standing(ofAll, weld.verdict) })) }
      })
    }
    return findingsOf(parts.flatMap(table => withoutFoot(withoutFarRows(read(table), table.lines))))
  })
}

const withMeasured = (row: ResultRow, measured: Measured): ResultRow => ({
  ...row,
  measured,
  welds: row.welds.map(weld => ({ ...weld, measured })),
})

/** The line over the header of a table, if it is alone there. */
function titleOf(table: LayoutTable, layout: PageLayout | null | undefined): string {
  const lines = layout?.find(page => page.page === table.page)?.lines ?? []
  const above = lines.slice(0, Math.max(0, lines.indexOf(table.lines[0]!))).map(cellsOf)
  const title = above.slice(-MOST_IN_HEADER).findLast(cells => cells.length === 1)
  return title?.[0]?.s ?? ''
}

const MOST_IN_HEADER = 3

export const textOf = (layout: PageLayout | null | undefined): string =>
  (layout ?? []).flatMap(page => (page.lines ?? []).map(textOfLine)).join('\n')

/** Its cells apart, however near they stand: "S satisfactory   U unsatisfactory" */
const textOfLine = (line: LayoutLine): string =>
  cellsOf(line)
    .map(cell => cell.s)
    .join('   ')

/**
 * Where each film has its place in a column, a row without one is no film of the weld above, but the legend, or the
 * total.
 */
function standsApart(parts: readonly LayoutTable[], columns: Columns): (cells: string[]) => boolean {
  const { weld, view } = columns
  const ofWelds = parts.flatMap(({ rows }) => rows.filter(row => /^\S*\d\S*(?: \S+)?$/.test(row[weld] ?? '')))
  const views = ofWelds.flatMap(row => row[view] || [])
  if (view === weld || views.length < 0.8 * ofWelds.length || ofWelds.length < 2) return () => false
  const longest = Math.max(...views.map(text => text.length))
  return cells => cells.some(cell => OF_NO_FILM.test(cell)) && !(cells[view] && cells[view].length < 2 * longest + 3)
}

/** "A = accepted", "PO – Poro", "ACCEPTED 8", "Repair: 1", and "Remarks" of a heading with more lines */
const OF_NO_FILM =
  /= ?\p{L}{2}|^\p{L}{1,3}\.? [–-] \p{L}{3}|^\p{L}+\.? .*\p{L} [–-] \p{L}.* [–-] \p{L}|^\D{0,12}\d+ (?:welds?|joints?|films?)\b|^(?:total|accept\w*|reject\w*|repairs?|films?|welds?|joints?)\b\D{0,20}\d{1,3}$|^(?:remarks?|notes?|comments?)$/iu

/** Whoever signs below the table may stand under its columns. */
function withoutFarRows(rows: TableRow[], lines: readonly LayoutLine[]): TableRow[] {
  const last = rows.findLastIndex(row => typeof row !== 'string' && row.welds.length > 0)
  const far = firstFarLine(lines, last + 1)
  return rows.map((row, at) => (at >= far && typeof row !== 'string' && row.verdict !== 'Reject' ? 'footer' : row))
}

/** What stands below a footer is no view of the weld above it, unless it rejects a film. */
function withoutFoot(rows: TableRow[]): TableRow[] {
  let isFoot = false
  return rows.map(row => {
    if (typeof row === 'string') isFoot = row === 'footer'
    else if (row.welds.length) isFoot = false
    else if (isFoot && !(row.view && row.verdict === 'Reject')) return 'footer'
    return row
  })
}

/** A table of welds with its further blocks and pages. */
interface Run {
  parts: LayoutTable[]
  columns: Columns
}

/** A page on another drawing begins another report. */
function runsOf(all: LayoutTable[], drawingOf: (table: LayoutTable) => string): Run[] {
  const runs: Run[] = []
  let before: LayoutTable | undefined
  for (const table of all) {
    const columns = columnsOf(table.headers)
    if (!columns) continue
    const isOther = () => {
      const [first, own] = [runs.at(-1)!.parts[0]!, table].map(drawingOf)
      return own !== '' && own !== first
    }
    if (goesOn(before, table) && !isOther()) runs.at(-1)!.parts.push(table)
    else runs.push({ parts: [table], columns })
    before = table
  }
  return runs
}

const HEADING_LINES = 60

export function headingOf(table: LayoutTable, layout: PageLayout | null | undefined): LayoutLine[] {
  const lines = layout?.find(page => page.page === table.page)?.lines ?? []
  const start = lines.indexOf(table.lines[0]!)
  return lines.slice(Math.max(0, start - HEADING_LINES), start)
}

/**
 * A report on a single drawing names it in its heading, not in its table: the nearest first. `isRow`: of another table,
 * which tells no more of this one once a heading stands between them.
 */
export function drawingsAbove(
  table: LayoutTable,
  layout: PageLayout | null | undefined,
  findDrawing: DrawingFinder,
  isRow: (line: LayoutLine) => boolean = () => false,
): string[] {
  const [left, right] = [table.cols[0]!.x0, table.cols.at(-1)!.x1]
  // Two tables side by side have their headings side by side.
  const over = (line: LayoutLine) =>
    cellsOf(line)
      .filter(cell => cell.x0 < right && cell.x1 > left)
      .map(cell => cell.s)
      .join('   ')
  const named = headingOf(table, layout)
    .map(line => ({
      drawing: findDrawing(over(line)).drawing || findDrawing(line.text ?? '').drawing,
      isRow: isRow(line),
    }))
    .filter(({ drawing }) => drawing)
    .reverse()
  // "Drawing" over "1005" in the form above
  if (!named.length && table.page === layout?.[0]?.page)
    return valuesBelow(layout)
      .split('\n')
      .flatMap(line => (/^(?:drawing|dwg|iso(?:metric)?|line)\b/i.test(line) && findDrawing(line).drawing) || [])
  const end = named.findIndex(({ isRow }) => isRow)
  const above = named.slice(0, end === -1 ? undefined : Math.max(1, end)).map(({ drawing }) => drawing)
  const heading = headingOf(table, layout)
    .map(line => line.text)
    .join('\n')
  const below = table.page === layout?.[0]?.page ? SHEET_BELOW.exec(valuesBelow(layout))?.[1] : undefined
  const sheet = below ?? SHEET_OF_DRAWING.exec(heading)?.[1]
  const onSheet = above.length === 1 && sheet ? findDrawing(`${above[0]} sheet ${sheet}`).drawing : ''
  return onSheet.endsWith(`sheet ${sheet}`) ? [onSheet] : above
}

/** The first page may have the heading alone, and the results follow on the next one. */
function drawingsOnFront(
  { page }: LayoutTable,
  layout: PageLayout | null | undefined,
  findDrawing: DrawingFinder,
  isRow: (line: LayoutLine) => boolean,
  namesOther: boolean,
): string[] {
  const [front] = layout ?? []
  const lines = front && front.page < page ? (front.lines ?? []) : []
  const named = lines.flatMap(line => (isRow(line) ? [] : findDrawing(line.text ?? '').drawing || []))
  // With results of its own, it is a report of its own, unless the next page leaves the drawing to it.
  return lines.some(isRow) && (namesOther || new Set(named).size > 1) ? [] : named
}

/** "Line No.   Sheet" over "6"-GL-2011   2", but "Sheet" elsewhere counts the pages. */
const SHEET_BELOW = /^(?:line|drawing|dwg|drg|iso\w*)\b.*\n(?:sheet|sht)\b[^:\n]*: ?0*(\d{1,2})$/im

/** "ISO SHEET   SH-2", "Isometric sheet: 01" */
const SHEET_OF_DRAWING =
  /\b(?:iso(?:metric)?|drawing|dwg|line)\b\.? sheet\b\.?(?: ?no\b\.?)?[ :]*(?:sh(?:ee)?t?[ .-]?)?0*(\d{1,2})(?=$| {2})/im

/** On the next page, or in the next block of the same one. */
const goesOn = (before: LayoutTable | undefined, table: LayoutTable) =>
  before?.lines === table.lines ||
  (before?.page === table.page - 1 && before.headers.join().toLowerCase() === table.headers.join().toLowerCase())
