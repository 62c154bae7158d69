// Reads the head of a table of results. Mills print it on one line or on several, in any order: "Heat No." may
// stand above, between or below the elements. All its lines together name the columns, by their places.
import { analysisOf } from './analysis-names.ts'
import type { LayoutToken } from './cell-words.ts'
import { isElement } from './chemistry.ts'
import { type ColumnKey, keyOf } from './column-names.ts'
import { colFor, headTable, MOST_WORDS, namedColumns, type TableColumn, unnamedColumns } from './columns.ts'
import { headsBoth, namesLimit, namesResult } from './limits.ts'
import { besideHeat, type TableLine, wordsInPlace } from './row-places.ts'
import { scaleMarks } from './scale-marks.ts'
import { readScale } from './table-scale.ts'
import { isHeatLike, numOf, unitOf } from './values.ts'

export interface TableHeader {
  /** The line that the places of the others are told by. */
  line: TableLine
  columns: TableColumn[]
  /** The elements of a second line right below the first: each heat then has two lines of values. */
  secondRow?: TableColumn[]
  /** What the printed analysis is multiplied by, 1, 100 or 1000; none when that is unclear. */
  scale?: number
  /** Its title says so; else each row tells which analysis it gives. */
  isProductAnalysis: boolean
  /** The first line after the header. */
  end: number
}

const MOST_LINES = { above: 3, below: 4 }

/** The header that a line belongs to, if it names most of its columns; what stands before `start` is another table's. */
export function readHeader(lines: TableLine[], at: number, start: number): TableHeader | undefined {
  const line = besideHeat(...(lines.slice(at, at + 3) as [TableLine]))
  const columns = namedColumns(line.tokens)
  if (!columns || !headTable(columns)) return undefined
  readUnits(columns, line.tokens)

  let secondRow: TableColumn[] | undefined
  let end = at + 1
  const goesOn = () => (end === at + 1 && line !== lines[at]) || isMoreHeader(lines[end]!, line, columns)
  while (end <= at + MOST_LINES.below && lines[end] && goesOn()) {
    secondRow ??= elementsBelow(columns, wordsInPlace(lines[end]!, line, columns))
    addBelow(columns, lines[end]!, line)
    end++
  }
  const above = lines.slice(Math.max(start, at - MOST_LINES.above), at)
  const ofOthers = above.findLastIndex(({ cells }) => cells.some(({ s }) => /\d{4}/.test(s) && isHeatLike(s)))
  for (const other of above.slice(ofOthers + 1).toReversed()) {
    addAbove(columns, wordsInPlace(other, line, columns) ?? [])
  }
  columns.sort((a, b) => a.x0 - b.x0)
  shareUnit(columns)
  nameElongation(columns)
  const scale = readScale(line, { above, below: lines.slice(at + 1, end) }, columns)
  const titles = line.cells.filter(({ s }) => ANALYSIS.test(s))
  const isProductAnalysis = (titles.length > 0 ? titles.map(({ s }) => s) : above.map(({ text }) => text)).some(
    isProductTitle,
  )
  return { line, columns, secondRow, scale, isProductAnalysis, end }
}

/** "Product analysis (%)", but not "Heat and product analysis". */
const isProductTitle = (text: string) =>
  /\b(?:product|check) ?analysis\b|\bstückanalyse/i.test(text) &&
  !/\b(?:heat|ladle|cast|melt|schmelz)(?!\w* ?(?:no\b|nr\b|number|#))/i.test(text)

/** The title of a table may stand beside the names of its columns. */
const ANALYSIS = /\b(?:heat|ladle|cast|melt|product|check) ?analysis\b|(?:stück|schmelzen)analyse/i

const isStrength = (column: TableColumn | undefined) => column?.key === 'ys' || column?.key === 'ts'

/** The unit stands behind the column's word, before the next column: "YS (MPa)  TS (MPa)"; or before it: "[MPa] ReH". */
function readUnits(columns: TableColumn[], tokens: LayoutToken[]): void {
  columns.forEach((column, index) => {
    if (!isStrength(column)) return
    const next = columns[index + 1]?.x0 ?? Number.POSITIVE_INFINITY
    const own = tokens.filter(token => token.x0 >= column.x0 && token.x0 < Math.min(next, column.x1 + 60))
    column.unit = unitOf(own.map(token => token.s).join(' ')) || unitOf(own[0]?.cell.s ?? '')
  })
}

/** One test report gives yield and tensile strength in one unit, though it may print it only once. */
function shareUnit(columns: TableColumn[]): void {
  const unit = columns.find(column => column.unit)?.unit ?? ''
  for (const column of columns) if (isStrength(column)) column.unit ||= unit
}

/** Beside ReH and Rm an A is the elongation, and an A2" another one; under "Elongation" a reduction of area has an A too. */
function nameElongation(columns: TableColumn[]): void {
  const named = columns.filter(({ key, label }) => key === '?' && /^A(?![\p{L}\d])/u.test(label))
  const column = named.find(({ label }) => SHORT_GAUGE.test(label)) ?? named[0]
  const others = columns.filter(({ key }) => key === 'elong')
  if (!column || !columns.some(isStrength) || others.some(({ label }) => !label.startsWith('A'))) return
  for (const other of others) other.key = '?'
  column.key = 'elong'
}

/** Standards of pipes and fittings ask for the elongation on 2 in. or five diameters; on 200 mm it is less. */
const SHORT_GAUGE = /^A ?(?:50|2|5[.,]65)(?!\d)/

/** Whether a line below goes on with the header: it holds names, units or scales, and neither results nor a heat. */
function isMoreHeader(line: TableLine, head: TableLine, columns: TableColumn[]): boolean {
  if (line.tokens.length > MOST_WORDS) return false
  const names = namedColumns(line.tokens)
  if (names && startsAnother(names, columns)) return false
  if (scaleMarks(line.text).length) return true
  const tokens = wordsInPlace(line, head, columns) ?? line.tokens
  const heatColumn = columns.find(({ key }) => key === 'heat')
  const startsRow = ({ s, x0, x1 }: LayoutToken) =>
    isHeatLike(s) &&
    !keyOf(s) &&
    !unitOf(s) &&
    (heatColumn ? colFor(columns, { x0, x1 }) === heatColumn : /\p{L}/u.test(s))
  if (tokens.some(startsRow) || line.cells.some(({ s }) => STRENGTH.test(s))) return false
  const words = tokens.filter(token => /[\p{L}%([]/u.test(token.s)).length
  const numbers = tokens.filter(token => !/\p{L}/u.test(token.s) && numOf(token.s) !== undefined).length
  return words > 0 && numbers <= words
}

const STRENGTH = /^\d[\d.,]+ ?(?:[kp]si|mpa|n\/mm)/i

/** The next table has a column of heats again, or names the same elements; "Heat No." can also translate "Schmelze". */
function startsAnother(names: TableColumn[], columns: TableColumn[]): boolean {
  const repeated = names.filter(({ key }) => key !== '?' && columns.some(column => column.key === key))
  const isHeaded =
    repeated.some(({ key }) => key === 'heat') &&
    names.some(({ key }) => key !== 'heat' && key !== '?') &&
    !names.every(name => translates(name, columns))
  return isHeaded || repeated.filter(({ key }) => isElement(key)).length > 1
}

/** "DESCRIPTION   CHARGE NO." below "品名   溶鋼番号" */
function translates({ key, x0, x1 }: TableColumn, columns: TableColumn[]): boolean {
  const over = columnAt(columns, { x0, x1 })
  return over?.key === key || over?.key === '?' || (key === '?' && over !== undefined)
}

/** "Ni Cr Mo V" right below "C Mn P S": elements at the places of others. */
function elementsBelow(columns: TableColumn[], tokens: LayoutToken[] | undefined): TableColumn[] | undefined {
  const names = tokens && namedColumns(tokens)
  const isBelow = names?.filter(
    ({ key, x0, x1 }) => isElement(key) && isElement(columnAt(columns, { x0, x1 })?.key ?? ''),
  )
  return isBelow && isBelow.length > 2 ? names : undefined
}

/** The column over or under a word of the header. */
function columnAt(columns: TableColumn[], { x0, x1 }: { x0: number; x1: number }): TableColumn | undefined {
  const overlap = (column: TableColumn) => Math.min(column.x1, x1) - Math.max(column.x0, x0)
  const nearest = columns.reduce<TableColumn | undefined>(
    (best, next) => (best && overlap(best) >= overlap(next) ? best : next),
    undefined,
  )
  return nearest && overlap(nearest) > 0 ? nearest : undefined
}

/** "Item" and "Description" are two. */
const MORE_THAN_ONE = /^(?:[?]|desc|size|qty)$/

/** The lower a name stands, the more it says: under "Tensile" can stand "YS  TS  EL". */
function addBelow(columns: TableColumn[], line: TableLine, head: TableLine): void {
  const tokens = wordsInPlace(line, head, columns)
  if (!tokens) {
    const units = new Set(line.tokens.map(token => unitOf(token.s)).filter(unit => unit !== ''))
    const [unit = ''] = units
    if (units.size === 1) for (const column of columns) if (isStrength(column)) column.unit ||= unit
    return
  }
  if (headsBoth(tokens.map(token => token.s))) partResults(columns, tokens)
  if (headsBothAnalyses(tokens) && columns.some(({ key }) => isElement(key))) {
    partAnalyses(columns, tokens)
    return
  }
  const names = namedColumns(tokens) ?? unnamedColumns(tokens)
  for (const { key, x0, x1 } of names) {
    const over = columnAt(columns, { x0, x1 })
    if (over?.key === key) Object.assign(over, { x0, x1 })
  }
  for (const name of names) {
    const over = columnAt(columns, name)
    if (over && name.key !== '?' && (over.key === '?' || isStrength(over))) Object.assign(over, name)
    else if (over?.key === '?') over.label += ` ${name.label}`
    else if (
      !over &&
      (MORE_THAN_ONE.test(name.key) || isElement(name.key) || !columns.some(({ key }) => key === name.key))
    ) {
      columns.push(name)
    }
  }
  for (const token of tokens) {
    const unit = unitOf(token.s)
    const above = unit && colFor(columns.filter(isStrength), token)
    if (above) above.unit ||= unit
  }
}

/** Under "Yield strength" stand "Act." and "Min.": only the first is the column of results. */
function partResults(columns: TableColumn[], tokens: LayoutToken[]): void {
  const above = tokens.map(token => colFor(columns, token))
  tokens.forEach(({ s, x0, x1, cell }, at) => {
    if (namesLimit(s)) columns.push({ key: '?', label: cell.s, x0, x1, unit: '' })
    else if (namesResult(s)) Object.assign(above[at] ?? {}, { x0, x1 })
  })
}

/** "Ladle  Prod.  Ladle  Prod." below "C  Mn" */
const headsBothAnalyses = (tokens: LayoutToken[]): boolean => {
  const analyses = tokens.map(analysisOf)
  return (['heat', 'product'] as const).every(name => analyses.filter(analysis => analysis === name).length > 1)
}

function partAnalyses(columns: TableColumn[], tokens: LayoutToken[]): void {
  const elements = columns.filter(({ key }) => isElement(key)).sort((a, b) => a.x0 - b.x0)
  const names = tokens.filter(analysisOf)
  const each = names.length / elements.length
  names.forEach((token, at) => {
    const { x0, x1 } = token
    const column = elements[Math.floor(at / each)]!
    if (analysisOf(token) === 'product') columns.push({ ...column, x0, x1, isOfProduct: true })
    else Object.assign(column, { x0, x1 })
  })
  // An element without both would take the value of its neighbour.
  if (!Number.isInteger(each)) for (const column of columns) if (isElement(column.key)) column.key = '?'
}

const RESULTS: readonly ColumnKey[] = ['heat', 'ys', 'ts', 'elong', 'hard']
const ITEM = /^(?:description|size|dimensions?)$/i

/** "HEAT" over "NO.", "YIELD" over "STRENGTH"; a title over named columns says nothing new. */
function addAbove(columns: TableColumn[], tokens: LayoutToken[]): void {
  if (tokens.some(({ s }) => s.endsWith(':'))) return
  for (const name of namedColumns(tokens) ?? []) {
    const isNew = (RESULTS.includes(name.key) || ITEM.test(name.label)) && !columns.some(({ key }) => key === name.key)
    const below = columnAt(columns, name)
    if (below?.key === '?') below.label = `${name.label} ${below.label}`
    if (!isNew) continue
    if (!below) columns.push({ ...name, unit: unitOf(name.label) })
    else if (below.key === '?') Object.assign(below, { key: name.key, unit: unitOf(below.label) })
  }
}
