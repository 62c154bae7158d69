// Reads weld results from the text of an NDE report that came without its page layout.
import { lines } from '../labelled-values.ts'
import { cellsOf, isHeaderLine } from '../layout-tables.ts'
import { type Finding, isFooter, settle } from './findings.ts'
import { drawingFinder, type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { blocksOf } from './result-columns.ts'
import { addView, type Columns, columnsOf, type Place, rejectOfOne, rowReader } from './result-rows.ts'
import { resultInWords, resultOf } from './results.ts'
import { weldsNamed } from './running-text.ts'

export function ndeFromLines(text: unknown, known: readonly KnownWeld[]) {
  const findWeld = weldFinder(known)
  const findDrawing = drawingFinder(known)
  const readRow = rowReader(known, findDrawing)
  const prefixes = weldPrefixes(known)
  const place: Place = { drawing: '', welds: [], lastWelds: [] }
  let table: { width: number; inBlocks: ReturnType<typeof blocksOf>; columns: Columns } | undefined

  const readLine = (line: string): Finding[] => {
    const cells = cellsOf({ text: line })
    const texts = cells.map(cell => cell.s)
    if (isHeaderLine(cells)) {
      const inBlocks = blocksOf(texts)
      const columns = columnsOf(inBlocks(texts)[0]!)
      // "B-C   Porosity   Reject" has the look of a header.
      if (columns || !texts.some(resultOf)) {
        table = columns && { width: cells.length, inBlocks, columns }
        return []
      }
    }
    // Only a full row tells which column each cell stands in.
    if (table?.width === cells.length) {
      const { inBlocks, columns } = table
      return inBlocks(texts).flatMap(row => readRow(row, columns, place))
    }

    const { drawing, rest } = findDrawing(line)
    place.drawing = drawing || place.drawing
    const findings = weldsNamed(rest, prefixes).map(({ token, result }): Finding => {
      return { token, weld: findWeld(token, place.drawing), result, line: line.trim() }
    })
    if (!findings.length) return isRejected(texts) ? rejectedView(texts) : []
    place.welds = findings.slice(-1)
    return findings
  }

  /** One more view of the weld above, unless a plain number in the row may be a weld itself. */
  const rejectedView = (cells: string[]): Finding[] => {
    const [weld] = place.welds
    const hasPlainNumbers = !weld || /^\d/.test(weld.token)
    if (hasPlainNumbers && cells.some(cell => /^\d{1,5}[A-Z]?$/i.test(cell) && findWeld(cell, place.drawing))) {
      return [rejectOfOne(place.welds, cells)]
    }
    return addView(place.welds, 'Reject', cells)
  }

  return settle(lines(text).flatMap(readLine))
}

/** The row of a table whose one result is a reject. */
function isRejected(cells: string[]): boolean {
  if (cells.length < 3 || isFooter(cells[0]!)) return false
  // "R = Reject" explains a letter.
  const words = cells.map(cell => (/^\S+ ?=/.test(cell) ? '' : resultInWords(cell))).filter(Boolean)
  return words.length ? words.every(word => word === 'Reject') : resultOf(cells.at(-1)) === 'Reject'
}
