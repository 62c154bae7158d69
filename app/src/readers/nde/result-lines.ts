// Reads weld results from the text of an NDE report that came without its page layout. Gaps still part the cells
// of a row, but where one is blank nobody can tell whose columns the others are: then only what is sure counts.
import type { ExamResult } from '../../welding/common/records.ts'
import { isAnswer } from '../cell-kinds.ts'
import { lines } from '../labelled-values.ts'
import { cellsOf, isHeaderLine } from '../layout-tables.ts'
import { type Finding, isFooter, settle } from './findings.ts'
import { type DrawingFinder, drawingFinder, type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { blocksOf } from './result-columns.ts'
import { addView, type Columns, columnsOf, type Place, rejectOfOne, rowReader, withoutAccept } from './result-rows.ts'
import { resultInWords, resultOf } from './results.ts'
import { weldsNamed } from './running-text.ts'

/** The last header above the line. */
interface Table {
  width: number
  inBlocks: ReturnType<typeof blocksOf>
  columns: Columns
  /** Its last column holds results. */
  endsWithResult: boolean
}

export function ndeFromLines(text: unknown, known: readonly KnownWeld[]) {
  const findDrawing = drawingFinder(known)
  const readRow = rowReader(known, findDrawing)
  const readPart = partReader(known, findDrawing)
  const place: Place = { drawing: '', welds: [], lastWelds: [] }
  let table: Table | undefined
  const findings = lines(text).flatMap((line): Finding[] => {
    const cells = cellsOf({ text: line })
    const texts = cells.map(cell => cell.s)
    if (isHeaderLine(cells)) {
      const inBlocks = blocksOf(texts)
      const headers = inBlocks(texts)[0]!
      const columns = columnsOf(headers)
      // "B-C   Porosity   Reject" has the look of a header too, but is shorter than the table's.
      if (columns || (table?.width === cells.length && !texts.some(resultOf))) {
        const endsWithResult = columns?.results.includes(headers.length - 1) === true
        table = columns && { width: cells.length, inBlocks, columns, endsWithResult }
        return []
      }
    }
    if (table?.width !== cells.length) return readPart(line, texts, place, table)
    const { inBlocks, columns } = table
    return inBlocks(texts).flatMap(row => readRow(row, columns, place))
  })
  return settle(findings)
}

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
