// Reads every table of one certificate - chemistry, strengths, items - into its heats. The first value of each
// kind counts; limits printed above or below the heats belong to none of them.
import { addAnalysis } from './analysis.ts'
import { type Analysis, isAnalysisKey, type ReadContext } from './chemistry.ts'
import { type ColumnKey, keyOf } from './column-names.ts'
import { colFor, headTable, type LayoutToken, MOST_WORDS, namedColumns, type TableColumn } from './columns.ts'
import { heatsLabelledOn } from './heat-labels.ts'
import { isLimitRow, namesResult, startsWithLimit, startsWithSpec } from './limits.ts'
import { type HeatsByPiece, heatBesideItsColumn, heatUnderItsColumn, piecesOn } from './row-heat.ts'
import { type TableLine, wordsInPlace } from './row-places.ts'
import { readHeader, type TableHeader } from './table-header.ts'
import { linedUp, whereValuesStand } from './value-places.ts'
import { isHeatLike, numOf, strengthIn, unitOf } from './values.ts'

export interface HeatEntry {
  heat: string
  chem: Analysis
  chemProduct: Analysis
  /** What the item tables say: description, size and grade, once for each different row. */
  items: string[]
  notes: string[]
  ys?: number
  ts?: number
  elong?: number
  hardness?: string
}

export const emptyHeat = (heat: string): HeatEntry => ({ heat, chem: {}, chemProduct: {}, items: [], notes: [] })

export type Heats = Map<string, HeatEntry>

/** The heats by their number, in the order first met. Tables that tell of no heat belong to the `only` one. */
export function readTables(lines: TableLine[], context: ReadContext, only?: HeatEntry): Heats {
  const tables: Tables = { lines, heats: new Map(only && [[only.heat, only]]), pieces: new Map() }
  let start = 0
  let at = 0
  /** "Heat No.: 5H2207" above tables of its own. */
  let labelled = only
  while (at < lines.length) {
    const header = readHeader(tables.lines, at, start)
    if (header) {
      const above = new Set(tables.lines.slice(start, header.end).flatMap(line => heatsLabelledOn(line.text)))
      if (above.size) labelled = above.size === 1 ? heatOf(tables.heats, [...above][0]!) : only
      start = readRows(tables, header, context, labelled)
    }
    at = header ? start : at + 1
  }
  return tables.heats
}

interface Tables {
  lines: TableLine[]
  heats: Heats
  pieces: HeatsByPiece
}

/** Enough to have a value in each column. */
function firstRows(lines: TableLine[], start: number): TableLine[] {
  const rows = lines.slice(start, start + 8)
  const next = rows.findIndex(startsHeader)
  return next < 0 ? rows : rows.slice(0, next)
}

/** Answers the line at which the table ends. */
function readRows(tables: Tables, header: TableHeader, context: ReadContext, only?: HeatEntry): number {
  const { lines, heats } = tables
  const columns = whereValuesStand(header.columns, firstRows(lines, header.end))
  const hasHeats = columns.some(({ key }) => key === 'heat')
  const hasAnalysis = columns.some(({ key }) => isAnalysisKey(key))
  let current = hasHeats ? undefined : only
  let wordyLines = 0
  let linesOfHeat = 0
  /** The heading "Heat" does not stand over the heats. */
  let isSetOff = false
  for (let at = header.end; at < lines.length; at++) {
    const line = lines[at]!
    if (line.tokens.length > MOST_WORDS) return at + 1
    if (startsWithLimit(line.text)) continue
    const placed = wordsInPlace(line, header.line, columns)
    const tokens = placed ? linedUp(placed, columns) : line.tokens
    let heat = hasHeats
      ? heatUnderItsColumn(tokens, columns)
      : tokens.find(({ s }) => heats.has(s.toUpperCase()) && isHeatLike(s))
    if (!heat && (startsHeader(line) || heatsLabelledOn(line.text).length)) return at
    if (!heat && (isLimitRow(line.text) || (hasAnalysis && startsWithSpec(line.text)))) continue
    if (!heat && !tokens.some(isNumber)) {
      wordyLines++
      if (wordyLines === 2 || /^[A-Z][A-Za-z ]{6}/.test(line.text)) return at
      continue
    }
    wordyLines = 0
    const type = tokens.find(token => analysisOf(token) && !NAMES.test(colFor(columns, token)?.key ?? ''))
    if (!heat && !type && startsWithWord(tokens)) {
      // "Weld  -  79,900" is a row of its own kind, "Heat code key traceable to 12 mills" stands under the table.
      if (line.cells.length > 2) continue
      return at
    }
    if (isSentence(tokens, columns)) return at
    const pieces = piecesOn(tokens, columns)
    if (!heat && hasHeats && type && analysisOf(type) === 'heat') heat = heatBeside(lines, at, columns)
    if (!heat && hasHeats && (!current || isSetOff)) {
      heat = heatBesideItsColumn(tokens)
      isSetOff = heat !== undefined || isSetOff
    }
    if (heat) current = heatOf(heats, heat.s)
    else if (!hasHeats && pieces.length) current = heatOfPieces(tables, pieces) ?? (heats.size === 1 ? only : undefined)
    linesOfHeat = heat ? 1 : linesOfHeat + 1
    if (!current) continue
    if (heat) for (const piece of pieces) addPiece(tables.pieces, piece, current.heat)
    if (!placed) {
      if (heat) addNotes(current, [OUT_OF_PLACE])
      // What follows may go on with this row.
      current = undefined
      continue
    }
    const results = tokens.filter(token => token !== heat && token !== type)
    const isProduct = type ? analysisOf(type) === 'product' : header.isProductAnalysis
    const named = header.secondRow && linesOfHeat % 2 === 0 ? header.secondRow : columns
    addRow(current, valuesOf(results, named), isProduct, header.scale, context)
  }
  return lines.length
}

/**
 * A number merged over the lines of its heat stands beside the middle one: the heat analysis above it is its own,
 * too, when it stands beside that of the product.
 */
function heatBeside(lines: TableLine[], at: number, columns: TableColumn[]): LayoutToken | undefined {
  const below = lines.slice(at + 1, at + 3).map(({ tokens }) => tokens)
  const next = below.find(tokens => heatUnderItsColumn(tokens, columns))
  const isOfProduct = next?.some(token => analysisOf(token) === 'product')
  return isOfProduct ? heatUnderItsColumn(next!, columns) : undefined
}

/** The next table begins with two names of results or more, whether it has a column of heats or not. */
function startsHeader({ tokens }: TableLine): boolean {
  const names = namedColumns(tokens) ?? []
  return headTable(names) || names.filter(({ key }) => isAnalysisKey(key) || /^(?:ys|ts|elong)$/.test(key)).length > 1
}

function heatOfPieces({ heats, pieces }: Tables, named: string[]): HeatEntry | undefined {
  const found = new Set(named.map(piece => pieces.get(piece)).filter(heat => heat))
  const [heat = ''] = found
  return found.size === 1 ? heats.get(heat) : undefined
}

const addPiece = (pieces: HeatsByPiece, piece: string, heat: string) =>
  pieces.set(piece, (pieces.get(piece) ?? heat) === heat ? heat : '')

function addRow(
  heat: HeatEntry,
  values: Values,
  isProduct: boolean,
  scale: number | undefined,
  context: ReadContext,
): void {
  const printed = Array.from(values).flatMap(([key, { column, words }]) => {
    // A weight or a code letter can reach under an element too.
    const nearest = nearestTo(column, words.filter(isNumber))
    return nearest && isAnalysisKey(key) ? { key, printed: nearest.s, scale: column.scale } : []
  })
  const doubts = addAnalysis(isProduct ? heat.chemProduct : heat.chem, printed, scale, context)
  if (!isProduct) addNotes(heat, doubts)
  addResults(heat, values)
}

function nearestTo({ x0, x1 }: TableColumn, words: LayoutToken[]): LayoutToken | undefined {
  const distance = (word: LayoutToken) => Math.abs(word.x0 + word.x1 - x0 - x1)
  return words.toSorted((a, b) => distance(a) - distance(b))[0]
}

const OUT_OF_PLACE = 'Some values could not be matched with their columns — enter them from the certificate'

function heatOf(heats: Heats, printed: string): HeatEntry {
  const number = printed.toUpperCase()
  const known = heats.get(number) ?? emptyHeat(number)
  heats.set(number, known)
  return known
}

const isNumber = (token: LayoutToken) => numOf(token.s) !== undefined

/** Of which analysis a row is: "H", "Ladle", "Value" or "P2". */
const analysisOf = ({ s }: LayoutToken): 'heat' | 'product' | undefined =>
  ANALYSES.get(s.replace(/\.$/, '').toUpperCase()) ?? (namesResult(s) ? 'heat' : undefined)

const ANALYSES = new Map<string, 'heat' | 'product'>([
  ...['H', 'L', 'HA', 'HEAT', 'LADLE', 'IST'].map((word): [string, 'heat'] => [word, 'heat']),
  ...['P', 'P1', 'P2', 'PR', 'PA', 'PROD', 'PRODUCT'].map((word): [string, 'product'] => [word, 'product']),
])

/** A grade can be P1, too. */
const NAMES = /^(?:heat|desc|size|grade)$/

function startsWithWord([first]: LayoutToken[]): boolean {
  return first !== undefined && /^\p{L}{4,}$/u.test(first.s) && !keyOf(first.s) && !analysisOf(first)
}

function isSentence(tokens: LayoutToken[], columns: TableColumn[]): boolean {
  const words = tokens.filter(token => /^\p{L}{3,}[.,:]?$/u.test(token.s)).length
  return words >= 5 && !tokens.some(token => /^(?:desc|grade)$/.test(colFor(columns, token)?.key ?? ''))
}

interface ColumnValue {
  column: TableColumn
  words: LayoutToken[]
}
type Values = Map<ColumnKey, ColumnValue>

function valuesOf(tokens: LayoutToken[], columns: TableColumn[]): Values {
  const values: Values = new Map()
  let before: { token: LayoutToken; column?: TableColumn } | undefined
  for (const token of tokens) {
    // A description runs on to the right of its column's heading.
    const goesOn = before?.token.cell === token.cell && /^(?:desc|size|grade)$/.test(before.column?.key ?? '')
    const column = colFor(columns, token) ?? (goesOn ? before?.column : undefined)
    before = { token, column }
    if (!column || column.key === '?' || column.key === 'heat') continue
    const value = values.get(column.key) ?? { column, words: [] }
    value.words.push(token)
    values.set(column.key, value)
  }
  return values
}

function addNotes(heat: HeatEntry, notes: string[]): void {
  heat.notes = [...new Set([...heat.notes, ...notes])]
}

function addResults(heat: HeatEntry, values: Values): void {
  const textOf = (key: ColumnKey) =>
    values
      .get(key)
      ?.words.map(word => word.s)
      .join(' ') ?? ''
  const item = [textOf('desc'), textOf('size'), textOf('grade')].filter(text => text !== '').join(' ')
  if (/[\p{L}"]/u.test(item) && !heat.items.includes(item)) heat.items.push(item)
  heat.ys ??= strengthUnder(values.get('ys'))
  heat.ts ??= strengthUnder(values.get('ts'))
  heat.elong ??= nearestCell(values.get('elong'))
    .map(({ s }) => (/\p{L}/u.test(s) ? undefined : numOf(withoutFalsePoint(s))))
    .findLast(percent => percent !== undefined && percent < 100)
  heat.hardness ??= textOf('hard') || undefined
}

/** No steel yields at .355 or stretches by .33 %: there a scan took a spot for a point. */
const withoutFalsePoint = (word: string) => word.replace(/^[.,](?=\d{2,3}$)/, '')

/** A unit beside the number beats that of the column. */
function strengthUnder(value: ColumnValue | undefined): number | undefined {
  const words = nearestCell(value)
  const numbers = words.map(({ s }, at) => ({
    text: withoutFalsePoint(s),
    unit: unitOf(s) || unitOf(words[at + 1]?.s ?? '') || value!.column.unit,
  }))
  return strengthIn(numbers)
}

/** The words under a column that stand together; what else reaches under it belongs to a column without a name. */
function nearestCell(value: ColumnValue | undefined): LayoutToken[] {
  const numbers = value?.words.filter(isNumber) ?? []
  const nearest = value && nearestTo(value.column, numbers)
  return value?.words.filter(({ cell }) => cell === nearest?.cell) ?? []
}
