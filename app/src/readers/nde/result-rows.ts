// Reads one row of a table of results. A row without a weld number is one more view of the weld above it,
// and a reject in any view rejects the weld.
import type { ExamResult } from '../../welding/common/records.ts'
import { weldKey } from '../weld-key.ts'
import { type Finding, isFooter } from './findings.ts'
import { type DrawingFinder, type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { drawingColumn, type ResultColumns, resultColumns, resultOfRow, weldColumn } from './result-columns.ts'
import { resultOf, standing } from './results.ts'
import { weldsNamed } from './running-text.ts'
import { weldsOfCell } from './weld-cell.ts'

export interface Columns extends ResultColumns {
  weld: number
  drawing: number
}

/** None when no header names welds. */
export function columnsOf(headers: readonly string[]): Columns | undefined {
  const weld = weldColumn(headers)
  return weld === -1 ? undefined : { weld, drawing: drawingColumn(headers, weld), ...resultColumns(headers, weld) }
}

/** Where the reader stands in a table. */
export interface Place {
  drawing: string
  /** Those of the last row that named any: they take further views. None after a sub-heading or a footer. */
  welds: Finding[]
  /** They take them again when the table goes on over the page, below the footer. */
  lastWelds: Finding[]
}

export type RowReader = (cells: string[], columns: Columns, place: Place) => Finding[]

/** "Drawing No: ISO-102" over the rows of its welds. */
const SUB_HEADING = /^(?:drawing|dwg|isometric|iso|line) ?(?:no\.?|#)? ?[:-] ?([a-z\d][\w/.-]+)/i

/** Answers a finding for each weld that the row names; all other rows change the place, or the findings above them. */
export function rowReader(known: readonly KnownWeld[], findDrawing: DrawingFinder): RowReader {
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)

  return (cells, columns, place) => {
    const lead = cells.findIndex(cell => cell !== '')
    const text = cells[lead] ?? ''
    const subHeading = lead === columns.drawing ? null : SUB_HEADING.exec(text)
    if (subHeading) {
      place.drawing = findDrawing(text).drawing || subHeading[1]!.toUpperCase()
      place.welds = place.lastWelds = []
      return []
    }
    if (isFooter(text)) {
      place.welds = []
      return []
    }

    const result = hasResults(columns) ? resultOfRow(cells, columns) : resultInOthers(cells, columns)
    const tokens = weldsOfCell(cells[columns.weld] ?? '', prefixes)
    if (!tokens.length) return result ? addView(place.welds, result, cells) : []

    const ownDrawing = cells[columns.drawing] ?? ''
    const drawing = findDrawing(ownDrawing || joined(cells)).drawing || ownDrawing.split(' ', 1)[0] || place.drawing
    // "W-4 thru W-6   Accept   W-5 crack, rejected"
    const remarks = tokens.length > 1 ? columns.remarks.map(index => cells[index]).join('; ') : ''
    const named = new Map(weldsNamed(remarks, prefixes).map(weld => [weldKey(weld.token), weld.result]))
    place.welds = place.lastWelds = tokens.map(token => {
      const own = standing(result, named.get(weldKey(token)) ?? '')
      return { token, weld: findWeld(token, drawing), result: own, line: joined(cells) }
    })
    return place.welds
  }
}

const hasResults = ({ accept, reject, results }: ResultColumns) => accept !== -1 || reject !== -1 || results.length > 0

const resultInOthers = (cells: string[], { weld, drawing }: Columns) =>
  resultOf(cells.filter((_, index) => index !== weld && index !== drawing).join(' '))

export function addView(welds: Finding[], result: ExamResult, cells: string[]): Finding[] {
  const [weld, ...others] = welds
  if (!weld) return []
  if (others.length) return result === 'Accept' ? [] : [rejectOfOne(welds, cells)]
  weld.result = standing(weld.result, result)
  weld.line += ` | ${joined(cells)}`
  return []
}

/** One of these welds is rejected and nothing tells which: none is known to be accepted, and a person must look. */
export function rejectOfOne(welds: Finding[], cells: string[]): Finding {
  withoutAccept(welds)
  return { token: cells.filter(Boolean).slice(0, 3).join(' '), weld: undefined, result: 'Reject', line: joined(cells) }
}

export function withoutAccept(welds: Finding[]): void {
  for (const weld of welds) if (weld.result === 'Accept') weld.result = ''
}

const joined = (cells: string[]) => cells.filter(Boolean).join('  ')
