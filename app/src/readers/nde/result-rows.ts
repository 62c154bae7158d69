// Reads one row of a table of results: the welds that it names, their drawing, and what it says of them.
import type { ExamResult } from '../../welding/common/records.ts'
import { weldKey } from '../weld-key.ts'
import { type Finding, isFooter } from './findings.ts'
import { type DrawingFinder, type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import {
  drawingColumn,
  hasResults,
  type ResultColumns,
  resultColumns,
  verdictOfRow,
  weldColumn,
} from './result-columns.ts'
import { isBlank, resultInWords, standing, type Verdict } from './results.ts'
import { weldsNamed } from './running-text.ts'
import { weldsOfCell } from './weld-cell.ts'

export interface Columns extends ResultColumns {
  weld: number
  drawing: number
  /** Only its item numbers can be those of welds. */
  isOfItems: boolean
}

/** None when no header names welds. */
export function columnsOf(headers: readonly string[]): Columns | undefined {
  const weld = weldColumn(headers)
  if (weld === -1) return undefined
  const isOfItems = /^item\b/i.test(headers[weld]!)
  return { weld, isOfItems, drawing: drawingColumn(headers, weld), ...resultColumns(headers, weld) }
}

/** A row without welds is one more view of a weld beside it. */
export interface ResultRow {
  welds: Finding[]
  verdict: Verdict
  view: string
  line: string
}

/** A heading names the drawing of the rows below it; a footer says nothing of any weld. */
export type TableRow = ResultRow | 'heading' | 'footer'

/** Where the report stands. */
export interface Place {
  /** Named by a heading above the table or between its rows. */
  drawing: string
  /** The last cell of the drawing column: those below it are blank, or merged with it. */
  column?: string
  /** Its welds have letters, so a small number beside a film is the film's. */
  isLettered?: boolean
}

export type RowReader = (cells: string[], columns: Columns, place: Place) => TableRow

/** Each weld carries the row that it was read from; a page read as one row would fill the memory. */
const LONGEST_LINE = 1000

/** "Drawing No: ISO-102" over the rows of its welds. */
const SUB_HEADING = /^(?:drawing|dwg|isometric|iso|line) ?(?:no\.?|#)? ?[:-] ?([a-z\d][\w/.-]+)/i

export function rowReader(
  known: readonly KnownWeld[],
  findDrawing: DrawingFinder,
  legend: ReadonlyMap<string, Verdict>,
): RowReader {
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)

  return (cells, columns, place) => {
    const text = cells.find(cell => cell !== '') ?? ''
    const line = cells.filter(Boolean).join('  ')
    const weldCell = cells[columns.weld] ?? ''
    // "Weld / Drawing" heads both: the drawing stands under the weld's number.
    const isDrawing = /\d/.test(weldCell) && !/\d/.test(findDrawing(weldCell).rest)
    const named = isDrawing ? [] : weldsOfCell(weldCell, prefixes)
    place.isLettered ||= named.some(token => /^[A-Z]/.test(token))
    const isFilm = place.isLettered && /^\d{1,2}$/.test(weldCell) && !findWeld(weldCell, place.drawing)
    const tokens = isFilm ? [] : named
    const isAlone = cells.filter(Boolean).length === 1
    const isWeld = tokens.length > 0 && !(isAlone && !findWeld(tokens[0]!, place.drawing))
    const subHeading = isWeld || text === cells[columns.drawing] ? null : SUB_HEADING.exec(text)
    if (subHeading) {
      place.drawing = findDrawing(text).drawing || subHeading[1]!.toUpperCase()
      return 'heading'
    }
    if (!isWeld && isFooter(text)) return 'footer'

    // "W-4 thru W-6   Accept   W-5 crack, rejected"
    const remarks = tokens.length > 1 ? columns.remarks.map(index => cells[index]).join('; ') : ''
    const remarked = new Map<string, ExamResult>(
      weldsNamed(remarks, prefixes).map(weld => [weldKey(weld.token), weld.result]),
    )
    const ofAll = remarked.size ? cells.map((cell, index) => (columns.remarks.includes(index) ? '' : cell)) : cells
    const verdict = hasResults(columns) ? verdictOfRow(ofAll, columns, legend) : resultInOthers(ofAll, columns)
    const view = cells[columns.view] ?? ''
    if (!tokens.length) return { welds: [], verdict, view, line }

    const inColumn = cells[columns.drawing] ?? ''
    // Where the first cell is blank, each drawing may stand beside the middle of its welds.
    place.column = isBlank(inColumn) ? (place.column ?? '') : place.column === '' ? '' : inColumn
    const ownDrawing = isBlank(inColumn) ? place.column : inColumn
    const drawing = findDrawing(ownDrawing || line).drawing || ownDrawing.split(' ', 1)[0] || place.drawing
    // "1, 2, 3, 4" with "1, 2, 4" under Accepted and "3" under Rejected
    const listed = (places: number[]) =>
      new Set(places.flatMap(place => weldsOfCell(cells[place] ?? '', prefixes)).map(weldKey))
    const [accepted, rejected] = [listed(columns.accepts), listed(columns.rejects)]
    const isShared =
      tokens.length > 1 && tokens.some(token => rejected.has(weldKey(token)) || accepted.has(weldKey(token)))
    const listedVerdict = (token: string): Verdict | undefined => {
      if (!isShared) return undefined
      return rejected.has(weldKey(token)) ? 'Reject' : accepted.has(weldKey(token)) ? 'Accept' : 'Unclear'
    }
    // Without results, a table of numbered items may list anything.
    const isListed = hasResults(columns) || !columns.isOfItems
    // "SP-11 / W1" names the spool too.
    const parts = weldCell.split(/\s*\/\s*/)
    const inPart = tokens.length === 1 && parts.length > 1 && !findWeld(tokens[0]!, drawing)
    const own = inPart ? parts.filter(part => findWeld(part, drawing)) : []
    const welds = (own.length ? own : tokens).map((token): Finding => {
      const own = listedVerdict(token) ?? standing(verdict, remarked.get(weldKey(token)) ?? '')
      return { token, weld: findWeld(token, drawing), verdict: own, view, isListed, line: line.slice(0, LONGEST_LINE) }
    })
    return { welds, verdict, view, line }
  }
}

/** Without a column of results any cell may hold one, but what was seen accepts no weld, and a tick may say anything. */
function resultInOthers(cells: string[], { weld, drawing, remarks }: Columns): Verdict {
  const others = cells.filter((_, index) => index !== weld && index !== drawing)
  if (others.some(cell => /^[x✓✔√☒☑]$/i.test(cell))) return 'Unclear'
  const result = resultInWords(others.join(' '))
  if (result !== 'Accept') return result
  return resultInWords(others.filter(cell => !remarks.some(index => cells[index] === cell)).join(' '))
}
