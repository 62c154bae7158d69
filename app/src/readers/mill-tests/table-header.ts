// Reads the head of a table of heats: its columns, also when they wrap onto further lines, with the unit of
// each strength and the scale of the analysis, for the whole table or column by column.
import { isElement } from './chemistry.ts'
import { AFTER_HEAT, colFor, headerCols, heatHeading, keyOf, type LayoutToken, type TableColumn } from './columns.ts'
import { headsBoth, namesLimit, namesResult } from './limits.ts'
import { type TableLine, wordsInPlace } from './row-places.ts'
import { scaleMarks } from './scale-marks.ts'
import { readScale } from './table-scale.ts'
import { isHeatLike, numOf, unitOf } from './values.ts'

export interface TableHeader {
  line: TableLine
  columns: TableColumn[]
  /** 1, 100 or 1000: what the printed analysis is multiplied by; none when that is unclear. */
  scale?: number
  /** Its title says so; else each row tells which analysis it gives. */
  isProductAnalysis: boolean
  /** The first line after the header. */
  end: number
}

const MOST_WRAPPED_LINES = 3

export function readHeader(lines: TableLine[], at: number, isOneHeat = false): TableHeader | undefined {
  const columns = headerCols(lines[at]!.tokens, isOneHeat)
  return columns ? completed(lines, at, columns) : readSplitHeader(lines, at)
}

/** "HEAT" stands over "NO.  C  Mn  P  S". */
function readSplitHeader(lines: TableLine[], at: number): TableHeader | undefined {
  const [top, below] = [lines[at]!, lines[at + 1]]
  const [heat] = heatHeading(top.tokens)
  if (!heat || !below || heatHeading(below.tokens).length) return undefined
  const numbers = below.tokens.filter(token => AFTER_HEAT.test(token.s))
  const keepsPlaces = !top.isRunTogether || !below.isRunTogether
  const column: TableColumn = { key: 'heat', x0: heat.x0, x1: heat.x1, unit: '' }
  const number = keepsPlaces ? numbers.find(token => colFor([column], token)) : numbers[0]
  if (!keepsPlaces && numbers.length !== 1) return undefined
  const { x0, x1 } = number ?? heat
  const others = below.tokens.filter(token => token !== number)
  const columns = headerCols([{ ...heat, x0, x1 }, ...others].sort((a, b) => a.x0 - b.x0))
  const hasResults = columns?.some(column => isElement(column.key) || isStrength(column))
  return columns && hasResults ? completed(lines, at + 1, columns) : undefined
}

/** Adds what the lines around the header say: units, further columns and the scale. */
function completed(lines: TableLine[], at: number, columns: TableColumn[]): TableHeader {
  const head = lines[at]!
  readUnits(columns, head.tokens)
  let end = at + 1
  while (end <= at + MOST_WRAPPED_LINES && lines[end] && isMoreHeader(lines[end]!, head, columns)) {
    addWrapped(columns, lines[end]!, head)
    end++
  }
  columns.sort((a, b) => a.x0 - b.x0)
  shareUnit(columns)
  const above = lines.slice(Math.max(0, at - 2), at)
  const scale = readScale(head, { above, below: lines.slice(at + 1, end) }, columns)
  return { line: head, columns, scale, isProductAnalysis: above.some(line => isProductTitle(line.text)), end }
}

/** "Product analysis (%)", but not "Heat and product analysis". */
const isProductTitle = (text: string) =>
  /\b(?:product|check) ?analysis\b|\bstückanalyse/i.test(text) && !/\b(?:heat|ladle|cast|melt|schmelz)/i.test(text)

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

function isMoreHeader(line: TableLine, head: TableLine, columns: TableColumn[]): boolean {
  if (headerCols(line.tokens)) return false
  if (scaleMarks(line.text).length) return true
  const tokens = wordsInPlace(line, head, columns) ?? line.tokens
  if (tokens.some(token => isHeatLike(token.s) && colFor(columns, token)?.key === 'heat')) return false
  const words = tokens.filter(token => /[\p{L}%([]/u.test(token.s)).length
  const numbers = tokens.filter(token => !/\p{L}/u.test(token.s) && numOf(token.s) !== undefined).length
  return words > 0 && numbers <= words
}

const WRAPPED_KEYS = /^(?:ys|ts|elong|hard|ratio)$/

function addWrapped(columns: TableColumn[], line: TableLine, head: TableLine): void {
  const tokens = wordsInPlace(line, head, columns)
  if (!tokens) {
    const units = new Set(line.tokens.map(token => unitOf(token.s)).filter(unit => unit !== ''))
    const [unit = ''] = units
    if (units.size === 1) for (const column of columns) if (isStrength(column)) column.unit ||= unit
    return
  }
  if (headsBoth(tokens.map(token => token.s))) partResults(columns, tokens)
  for (const token of tokens) {
    const unit = unitOf(token.s)
    const above = unit && colFor(columns, token)
    if (above && isStrength(above)) above.unit ||= unit
    const key = keyOf(token.s)
    if (!key || !(isElement(key) || WRAPPED_KEYS.test(key)) || columns.some(column => column.key === key)) continue
    columns.push({ key, x0: token.x0, x1: token.x1, unit })
  }
}

/** Under "Yield strength" stand "Act." and "Min.": only the first is the column of results. */
function partResults(columns: TableColumn[], tokens: LayoutToken[]): void {
  const above = tokens.map(token => colFor(columns, token))
  tokens.forEach(({ s, x0, x1 }, at) => {
    if (namesLimit(s)) columns.push({ key: '?', x0, x1, unit: '' })
    else if (namesResult(s)) Object.assign(above[at] ?? {}, { x0, x1 })
  })
}
