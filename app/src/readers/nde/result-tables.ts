// Reads weld results from the tables of an NDE report. A row without a weld number is one more view
// of the weld above it, and a reject in any view rejects the weld.
import type { ExamResult } from '../../welding/common/records.ts'
import type { PageLayout } from '../document.ts'
import { type LayoutTable, tables } from '../layout-tables.ts'
import { type Finding, isFooter, type NdeRow, settle, type UnmatchedNdeRow } from './findings.ts'
import { type DrawingFinder, drawingFinder, type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { drawingColumn, type ResultColumns, resultColumns, resultOfRow, weldColumn } from './result-columns.ts'
import { resultOf, standing } from './results.ts'

export interface TableResults {
  /** A table had a column of welds. */
  found: boolean
  rows: NdeRow[]
  unmatched: UnmatchedNdeRow[]
}

/** "Drawing No: ISO-102" over the rows of its welds. */
const SUB_HEADING = /^(?:drawing|dwg|isometric|iso|line) ?(?:no\.?|#)? ?[:-] ?([a-z\d][\w/.-]+)/i

export function ndeFromTables(layout: PageLayout | null | undefined, known: readonly KnownWeld[]): TableResults {
  const weldTables = tables(layout).flatMap(table => {
    const weld = weldColumn(table.headers)
    if (weld === -1) return []
    const drawing = drawingColumn(table.headers, weld)
    return [{ table, columns: { weld, drawing, ...resultColumns(table.headers, weld) } }]
  })
  const findDrawing = drawingFinder(known)
  const readRow = rowReader(known, findDrawing)
  const findings: Finding[] = []
  let before: LayoutTable | undefined
  let place: Place = { drawing: '' }
  for (const { table, columns } of weldTables) {
    place = goesOn(before, table)
      ? { ...place, weld: place.lastWeld }
      : { drawing: drawingAbove(table, layout, findDrawing) }
    for (const cells of table.rows) {
      const finding = readRow(cells, columns, place)
      if (finding) findings.push(finding)
    }
    before = table
  }
  return { found: weldTables.length > 0, ...settle(findings) }
}

const HEADING_LINES = 25

/** A report on a single drawing names it in its heading, not in its table. */
function drawingAbove(table: LayoutTable, layout: PageLayout | null | undefined, findDrawing: DrawingFinder): string {
  const lines = layout?.find(page => page.page === table.page)?.lines ?? []
  const start = lines.indexOf(table.lines[0]!)
  const heading = lines.slice(Math.max(0, start - HEADING_LINES), start)
  return heading.map(line => findDrawing(line.text ?? '').drawing).findLast(Boolean) ?? ''
}

interface Columns extends ResultColumns {
  weld: number
  drawing: number
}

/** Where the reader stands in a table. */
interface Place {
  drawing: string
  /** Takes further views; none after a sub-heading or a footer. */
  weld?: Finding
  /** Takes them again when the table goes on over the page, below the footer. */
  lastWeld?: Finding
}

const goesOn = (before: LayoutTable | undefined, table: LayoutTable) =>
  before?.page === table.page - 1 && before.headers.join().toLowerCase() === table.headers.join().toLowerCase()

/** Answers a finding for the row of a weld; all other rows change the place, or the finding above them. */
function rowReader(known: readonly KnownWeld[], findDrawing: DrawingFinder) {
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)

  return (cells: string[], columns: Columns, place: Place): Finding | undefined => {
    const lead = cells.findIndex(cell => cell !== '')
    const text = cells[lead] ?? ''
    const subHeading = lead === columns.drawing ? null : SUB_HEADING.exec(text)
    if (subHeading) {
      place.drawing = findDrawing(text).drawing || subHeading[1]!.toUpperCase()
      place.weld = place.lastWeld = undefined
      return undefined
    }
    if (isFooter(text)) {
      place.weld = undefined
      return undefined
    }

    const result = hasResults(columns) ? resultOfRow(cells, columns) : resultInOthers(cells, columns)
    const token = weldToken(cells[columns.weld] ?? '', prefixes)
    if (!/\d/.test(token)) {
      if (place.weld && result) addView(place.weld, result, cells)
      return undefined
    }
    const ownDrawing = cells[columns.drawing] ?? ''
    const drawing = findDrawing(ownDrawing).drawing || ownDrawing.split(' ', 1)[0] || place.drawing
    place.weld = place.lastWeld = { token, weld: findWeld(token, drawing), result, line: joined(cells) }
    return place.weld
  }
}

const hasResults = ({ accept, reject, results }: ResultColumns) => accept !== -1 || reject !== -1 || results.length > 0

const resultInOthers = (cells: string[], { weld, drawing }: Columns) =>
  resultOf(cells.filter((_, index) => index !== weld && index !== drawing).join(' '))

/** The first word of the cell in capitals, with the parts that belong to it: "W 13", "Weld No. 13", "W-13 R1". */
function weldToken(cell: string, prefixes: Set<string>): string {
  const words = cell
    .toUpperCase()
    .replace(/^(?:WELD|WLD|JOINT|JT)\b\W*(?:NO\b)?\W*/, '')
    .split(' ')
  const number = prefixes.has(words[0]!) ? words.splice(0, 2).join('') : words.shift()!
  return /^R\d$/.test(words[0] ?? '') ? `${number}-${words[0]}` : number
}

function addView(weld: Finding, result: ExamResult, cells: string[]): void {
  weld.result = standing(weld.result, result)
  weld.line += ` | ${joined(cells)}`
}

const joined = (cells: string[]) => cells.filter(Boolean).join('  ')
