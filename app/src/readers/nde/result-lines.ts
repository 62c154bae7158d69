// Reads weld results from the text of an NDE report that came without its page layout. Gaps still part the cells
// of a row, but where one is blank nobody can tell whose columns the others are: then only what is sure counts.
import type { ExamResult } from '../../welding/common/records.ts'
import { isAnswer, labelish } from '../cell-kinds.ts'
import { lines } from '../labelled-values.ts'
import { cellsOf, isHeaderLine } from '../layout-tables.ts'
import { type Finding, isFooter, settle } from './findings.ts'
import { type DrawingFinder, drawingFinder, type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { blocksOf } from './result-columns.ts'
import { addView, type Columns, columnsOf, type Place, rejectOfOne, rowReader, withoutAccept } from './result-rows.ts'
import { resultInWords, resultOf } from './results.ts'
import { weldsNamed } from './running-text.ts'
import { weldsOfCell } from './weld-cell.ts'

export function ndeFromLines(text: unknown, known: readonly KnownWeld[]) {
  const findDrawing = drawingFinder(known)
  const readRow = rowReader(known, findDrawing)
  const readPart = partReader(known, findDrawing)
  const prefixes = weldPrefixes(known)
  const place: Place = { drawing: '', welds: [], lastWelds: [] }
  let table: Table | undefined
  const findings = lines(text).flatMap((line): Finding[] => {
    const cells = cellsOf({ text: line })
    const texts = cells.map(cell => cell.s)
    if (isHeaderLine(cells) || isPairOfHeaders(texts)) {
      const below = tableUnder(texts, prefixes)
      // "B-C   Porosity   Reject" has the look of a header too, but is shorter than the table's.
      if (below || (table?.width === texts.length && !texts.some(resultOf))) {
        table = below
        return []
      }
    }
    const { columns, fullRows } = table ?? {}
    const rows = fullRows?.(texts) ?? []
    return columns && rows.length
      ? rows.flatMap(row => readRow(row, columns, place))
      : readPart(line, texts, place, table)
  })
  return settle(findings)
}

/** What the last header above a line tells of it. */
interface Table {
  width: number
  columns: Columns
  /** Its last column holds results. */
  endsWithResult: boolean
  /** The rows side by side on a line on which no cell is blank, so that each stands in its column. */
  fullRows: (cells: string[]) => string[][]
}

function tableUnder(headers: string[], prefixes: ReadonlySet<string>): Table | undefined {
  const inBlocks = blocksOf(headers)
  const block = inBlocks(headers)[0]!
  const columns = columnsOf(block)
  if (!columns) return undefined
  return {
    width: headers.length,
    columns,
    endsWithResult: columns.results.includes(block.length - 1),
    fullRows(cells) {
      const rows = cells.length === headers.length ? inBlocks(cells) : []
      // A line of the report's heading may have as many cells, but names no weld.
      return rows.some(row => weldsOfCell(row[columns.weld]!, prefixes).length > 0) ? rows : []
    },
  }
}

/** "Weld ID   Evaluation" */
const isPairOfHeaders = (texts: string[]) =>
  texts.length === 2 && texts.every(labelish) && (columnsOf(texts)?.results.length ?? 0) > 0

/** Reads prose, and rows of a table that have blank cells. */
function partReader(known: readonly KnownWeld[], findDrawing: DrawingFinder) {
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)
  /** The welds behind which another one may have begun unnoticed. */
  let doubted: Finding[] | undefined

  return (line: string, cells: string[], place: Place, table: Table | undefined): Finding[] => {
    const { drawing, rest } = findDrawing(line)
    place.drawing = drawing || place.drawing
    const named = weldsNamed(rest, prefixes, table !== undefined)
    if (named.length) {
      const only = named.length === 1 && table ? resultOfPart(cells, table) : ''
      const findings = named.map(({ token, result }): Finding => {
        return { token, weld: findWeld(token, place.drawing), result: result || only, line: line.trim() }
      })
      place.welds = findings.slice(-1)
      return findings
    }

    if (isFooter(cells[0]!) || (!table && cells.length < 3)) return []
    const result = resultOfPart(cells, table)
    // "2   13   Reject" may be the second view of the weld above, or weld 13.
    const usesPlainNumbers = !place.welds.some(({ token }) => /^[A-Z]/.test(token))
    const isWeld = (cell: string) => /^\d{1,5}[A-Z]?$/i.test(cell) && findWeld(cell, place.drawing) !== undefined
    if (usesPlainNumbers && cells.some(isWeld)) doubted = place.welds
    if (table && result === '' && cells.some(isAnswer)) withoutAccept(place.welds)
    if (result !== 'Reject') return []
    const isUnsure = doubted === place.welds || (table && !place.welds.length)
    return isUnsure ? [rejectOfOne(place.welds, cells)] : addView(place.welds, result, cells)
  }
}

/** Words tell a result wherever they stand, a letter only at the end of a table that ends with its results. */
function resultOfPart(cells: string[], table: Table | undefined): ExamResult {
  // "R = Reject" explains a letter.
  const words = new Set(cells.map(cell => (/^\S+ ?=/.test(cell) ? '' : resultInWords(cell))).filter(Boolean))
  if (words.size) return words.size === 1 ? [...words][0]! : ''
  return !table || table.endsWithResult ? resultOf(cells.at(-1)) : ''
}
