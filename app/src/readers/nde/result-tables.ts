// Reads weld results from the tables of an NDE report.
import type { PageLayout } from '../document.ts'
import { type LayoutTable, tables } from '../layout-tables.ts'
import { type Finding, type NdeRow, settle, type UnmatchedNdeRow } from './findings.ts'
import { type DrawingFinder, drawingFinder, type KnownWeld } from './known-welds.ts'
import { blocksOf } from './result-columns.ts'
import { columnsOf, type Place, rowReader } from './result-rows.ts'

export interface TableResults {
  /** A table had a column of welds. */
  found: boolean
  rows: NdeRow[]
  unmatched: UnmatchedNdeRow[]
}

/**
 * Tables are read in the order of the layout, since each row may write the drawing of a heading
 * into `place` for the rows below it.
 */
export function ndeFromTables(layout: PageLayout | null | undefined, known: readonly KnownWeld[]): TableResults {
  const weldTables = tables(layout)
    .flatMap(sideBySide)
    .flatMap(table => {
      const columns = columnsOf(table.headers)
      return columns ? [{ table, columns }] : []
    })
  const findDrawing = drawingFinder(known)
  const readRow = rowReader(known, findDrawing)
  let before: LayoutTable | undefined
  let place: Place = { drawing: '', welds: [], lastWelds: [] }
  const findings = weldTables.flatMap(({ table, columns }): Finding[] => {
    place = goesOn(before, table)
      ? { ...place, welds: place.lastWelds }
      : { drawing: drawingAbove(table, layout, findDrawing), welds: [], lastWelds: [] }
    // Tables without a column of welds were dropped above, so one standing in between does not
    // part a weld table from its next page.
    before = table
    return table.rows.flatMap(cells => readRow(cells, columns, place))
  })
  // `found` stays true when the weld tables gave no findings, which tells them from a report
  // without such tables.
  return { found: weldTables.length > 0, ...settle(findings) }
}

/**
 * One splitter cuts headers, cols and rows alike, so `at` means the same block in each. The copies
 * share one `lines` array, by which `goesOn` knows them as blocks of one table.
 */
function sideBySide(table: LayoutTable): LayoutTable[] {
  const inBlocks = blocksOf(table.headers)
  const cols = inBlocks(table.cols)
  const rows = table.rows.map(inBlocks<string>)
  return inBlocks(table.headers).map((headers, at) => ({
    ...table,
    headers,
    cols: cols[at]!,
    rows: rows.map(blocks => blocks[at]!),
  }))
}

const HEADING_LINES = 25

/** A report on a single drawing names it in its heading, not in its table. */
function drawingAbove(table: LayoutTable, layout: PageLayout | null | undefined, findDrawing: DrawingFinder): string {
  const lines = layout?.find(page => page.page === table.page)?.lines ?? []
  const start = lines.indexOf(table.lines[0]!)
  // A table starting at index 40 has 15 to 39 searched, one at index 10 only 0 to 9.
  const heading = lines.slice(Math.max(0, start - HEADING_LINES), start)
  // The drawing nearest above the table wins.
  return heading.map(line => findDrawing(line.text ?? '').drawing).findLast(Boolean) ?? ''
}

/** On the next page, or in the next block of the same one. */
const goesOn = (before: LayoutTable | undefined, table: LayoutTable) =>
  before?.lines === table.lines ||
  (before?.page === table.page - 1 && before.headers.join().toLowerCase() === table.headers.join().toLowerCase())
