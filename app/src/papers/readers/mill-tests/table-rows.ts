// Finds the rows of a table below its header, and where it ends. Limits printed above, between or below the heats
// are none of them.
import { analysisOf, namesAnalysis } from './analysis-names.ts'
import type { LayoutToken } from './cell-words.ts'
import { isAnalysisKey } from './chemistry.ts'
import { keyOf } from './column-names.ts'
import { colFor, headTable, MOST_WORDS, namedColumns, type TableColumn } from './columns.ts'
import { heatsLabelledOn } from './heat-labels.ts'
import { headsHeats } from './heats-across.ts'
import { isLimitOfHeat, isLimitRow, startsWithLimit, startsWithSpec } from './limits.ts'
import { heatUnderItsColumn, piecesOn } from './row-heat.ts'
import { type TableLine, wordsInPlace } from './row-places.ts'
import { isNumber } from './row-results.ts'
import type { TableHeader } from './table-header.ts'
import { linedUp, whereValuesStand } from './value-places.ts'

export interface TableRow {
  tokens: LayoutToken[]
  /** The words stand at the places of their columns. */
  isPlaced: boolean
  heat?: LayoutToken
  /** "Heat No.: 5H2207" on a line of its own, above the rows of that heat. */
  labelled?: string
  /** "H", "Ladle" or "Product", which tells of what the analysis is. */
  type?: LayoutToken
  /** It holds no results of its heat, but what the standard asks. */
  isLimit: boolean
  /** The plate, lot or coil that the row is of. */
  pieces: string[]
}

interface TableRows {
  /** Where the values stand. */
  columns: TableColumn[]
  rows: TableRow[]
  /** The line at which the table ends. */
  end: number
}

export function rowsBelow(lines: TableLine[], header: TableHeader): TableRows {
  const columns = whereValuesStand(header.columns, firstRows(lines, header.end))
  const rows: TableRow[] = []
  let wordyLines = 0
  for (let at = header.end; at < lines.length; at++) {
    const line = lines[at]!
    if (line.tokens.length > MOST_WORDS) return { columns, rows, end: at }
    const row = rowOn(line, header, columns)
    const kind = kindOf(line, row, columns, lines.slice(at + 1, at + 3))
    // Words right above the end can begin the next heading.
    if (kind === 'end' || (kind === 'words' && wordyLines === 1)) return { columns, rows, end: at - wordyLines }
    wordyLines = kind === 'words' ? 1 : 0
    if (kind === 'row') rows.push(row)
  }
  return { columns, rows, end: lines.length }
}

/** What a line below the header is; "other" are limits and rows of their own kind. */
function kindOf(
  line: TableLine,
  row: TableRow,
  columns: TableColumn[],
  next: readonly TableLine[],
): 'row' | 'words' | 'other' | 'end' {
  const { text, cells, tokens } = line
  if (startsWithLimit(text)) return 'other'
  if (headsHeats(line)) return 'end'
  if (row.isLimit) return 'row'
  if (!row.heat) {
    const has = (test: (key: string) => boolean) => columns.some(({ key }) => test(key))
    if (startsHeader(tokens)) return 'end'
    if (row.labelled)
      return has(key => key === 'heat') || next.some(({ tokens }) => startsHeader(tokens)) ? 'end' : 'row'
    if (isLimitRow(line) || (has(isAnalysisKey) && startsWithSpec(text))) return 'other'
    if (!row.tokens.some(isNumber)) return /^[A-Z][A-Za-z ]{6}/.test(text) ? 'end' : 'words'
    // "Weld  -  79,900" is a row of its own kind, "Heat code key traceable to 12 mills" stands under the table.
    if (REMARK.test(text)) return 'end'
    if (!row.type && startsWithWord(row.tokens)) return cells.length > 2 ? 'other' : 'end'
    if (cells.length < 3 && isTitle(tokens) && !has(key => /^(?:desc|grade)$/.test(key))) return 'end'
  }
  return isSentence(row.tokens, columns) ? 'end' : 'row'
}

/** Enough to have a value in each column. */
function firstRows(lines: TableLine[], start: number): TableLine[] {
  const rows = lines.slice(start, start + 8)
  const next = rows.findIndex(({ tokens }) => startsHeader(tokens))
  return next < 0 ? rows : rows.slice(0, next)
}

/** The next table begins with two names of results or more, whether it has a column of heats or not. */
function startsHeader(tokens: LayoutToken[] = []): boolean {
  const names = namedColumns(tokens) ?? []
  return headTable(names) || names.filter(({ key }) => isAnalysisKey(key) || /^(?:ys|ts|elong)$/.test(key)).length > 1
}

function rowOn(line: TableLine, header: TableHeader, columns: TableColumn[]): TableRow {
  const placed = wordsInPlace(line, header.line, columns)
  const tokens = placed ? linedUp(placed, columns) : line.tokens
  const heat = heatUnderItsColumn(tokens, columns)
  return {
    tokens,
    isPlaced: placed !== undefined,
    heat,
    labelled: heat ? undefined : heatsLabelledOn([line.text])[0],
    type: tokens.find(
      token => analysisOf(token) && (namesAnalysis(token.cell.s) || !NAMES.test(colFor(columns, token)?.key ?? '')),
    ),
    isLimit: heat !== undefined && isLimitOfHeat(line.cells),
    pieces: piecesOn(tokens, columns),
  }
}

/** A grade can be P1, too. */
const NAMES = /^(?:heat|desc|size|grade)$/

/** "HEAT TREATMENT : NORMALIZED AT 910°C" */
const REMARK = /^(?:heat treat\w*|remarks?|notes?|visual|marking|delivery|supply)\b.{0,30}:/i

/** "Impact test at -40 °C": what follows are other values. */
function isTitle(tokens: LayoutToken[]): boolean {
  const words = tokens.filter(({ s }) => /^\p{L}{4,}[.,:]?$/u.test(s)).length
  return words > 1 && words > tokens.filter(isNumber).length
}

const startsWithWord = ([first]: LayoutToken[]) =>
  first !== undefined && /^\p{L}{4,}$/u.test(first.s) && !keyOf(first.s)

function isSentence(tokens: LayoutToken[], columns: TableColumn[]): boolean {
  const words = tokens.filter(token => /^\p{L}{3,}[.,:]?$/u.test(token.s)).length
  return words >= 5 && !tokens.some(token => /^(?:desc|grade)$/.test(colFor(columns, token)?.key ?? ''))
}
