// Reads every table of one certificate - chemistry, strengths, items - into its heats. The first value of each
// kind counts; limits printed above or below the heats belong to none of them.
import type { LayoutLine } from '../document.ts'
import { addAnalysis } from './analysis.ts'
import { type Analysis, isAnalysisKey, type ReadContext } from './chemistry.ts'
import { type ColumnKey, colFor, headerCols, keyOf, type LayoutToken, type TableColumn } from './columns.ts'
import { isLimitRow, startsWithSpec } from './limits.ts'
import { heatBesideItsColumn, heatUnderItsColumn } from './row-heat.ts'
import { type TableLine, tableLine, wordsInPlace } from './row-places.ts'
import { readHeader, type TableHeader } from './table-header.ts'
import { numOf, strengthIn, unitOf } from './values.ts'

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

/** The heats by their number, in the order first met. Tables without a heat column belong to the `only` heat. */
export function readTables(lines: LayoutLine[], context: ReadContext, only?: HeatEntry): Heats {
  const heats: Heats = new Map(only && [[only.heat, only]])
  const tableLines = lines.map(tableLine)
  let at = 0
  while (at < tableLines.length) {
    const header = readHeader(tableLines, at, only !== undefined)
    at = header ? readRows(tableLines, header, heats, context, only) : at + 1
  }
  return heats
}

/** Answers the line at which the table ends. */
function readRows(
  lines: TableLine[],
  header: TableHeader,
  heats: Heats,
  context: ReadContext,
  only?: HeatEntry,
): number {
  const { columns } = header
  const hasAnalysis = columns.some(column => isAnalysisKey(column.key))
  let current = only
  let wordyLines = 0
  /** The heading "Heat" does not stand over the heats. */
  let isSetOff = false
  for (let at = header.end; at < lines.length; at++) {
    const line = lines[at]!
    if (headerCols(line.tokens, only !== undefined)) return at
    const placed = wordsInPlace(line, header.line, columns)
    const tokens = placed ?? line.tokens
    let heat = heatUnderItsColumn(tokens, columns)
    if (!heat && (isLimitRow(line.text) || (hasAnalysis && startsWithSpec(line.text)))) continue
    if (!heat && !tokens.some(isNumber)) {
      wordyLines++
      if (wordyLines === 2 || /^[A-Z][A-Za-z ]{6}/.test(line.text)) return at
      continue
    }
    wordyLines = 0
    const type = tokens.find(token => ANALYSES.has(wordOf(token)) && !NAMES.test(colFor(columns, token)?.key ?? ''))
    if (isRemark(tokens, columns, heat ?? type)) return at
    if (!heat && (!current || isSetOff)) {
      heat = heatBesideItsColumn(tokens)
      isSetOff = heat !== undefined || isSetOff
    }
    if (heat) current = heatOf(heats, heat.s)
    if (!current) continue
    if (!placed) {
      if (heat) addNotes(current, [OUT_OF_PLACE])
      continue
    }
    const results = tokens.filter(token => token !== heat && token !== type)
    const isProduct = type ? ANALYSES.get(wordOf(type)) === 'product' : header.isProductAnalysis
    addRow(current, valuesOf(results, columns), isProduct, header.scale, context)
  }
  return lines.length
}

function addRow(
  heat: HeatEntry,
  values: Values,
  isProduct: boolean,
  scale: number | undefined,
  context: ReadContext,
): void {
  const printed = Array.from(values).flatMap(([key, { column, words }]) =>
    isAnalysisKey(key) ? { key, printed: words[0]!, scale: column.scale } : [],
  )
  const doubts = addAnalysis(isProduct ? heat.chemProduct : heat.chem, printed, scale, context)
  if (!isProduct) addNotes(heat, doubts)
  addResults(heat, values)
}

const OUT_OF_PLACE = 'Some values could not be matched with their columns — enter them from the certificate'

function heatOf(heats: Heats, printed: string): HeatEntry {
  const number = printed.toUpperCase()
  const known = heats.get(number) ?? emptyHeat(number)
  heats.set(number, known)
  return known
}

const isNumber = (token: LayoutToken) => numOf(token.s) !== undefined

const wordOf = (token: LayoutToken) => token.s.replace(/\.$/, '').toUpperCase()

const ANALYSES = new Map<string, 'heat' | 'product'>([
  ...['H', 'L', 'HA', 'HEAT', 'LADLE', 'ACTUAL', 'RESULT', 'RESULTS', 'IST'].map((word): [string, 'heat'] => [
    word,
    'heat',
  ]),
  ...['P', 'P1', 'P2', 'PR', 'PA', 'PROD', 'PRODUCT'].map((word): [string, 'product'] => [word, 'product']),
])

/** A grade can be P1, too. */
const NAMES = /^(?:heat|desc|size|grade)$/

/** A sentence under the table, such as "Heat code key traceable to 12 mills". */
function isRemark(tokens: LayoutToken[], columns: TableColumn[], startsRow: LayoutToken | undefined): boolean {
  const [first] = tokens
  const isWord = first !== undefined && /^\p{L}{4,}$/u.test(first.s) && !keyOf(first.s) && !ANALYSES.has(wordOf(first))
  if (isWord && !startsRow) return true
  const words = tokens.filter(token => /^\p{L}{3,}[.,:]?$/u.test(token.s)).length
  return words >= 5 && !tokens.some(token => /^(?:desc|grade)$/.test(colFor(columns, token)?.key ?? ''))
}

type Values = Map<ColumnKey, { column: TableColumn; words: string[] }>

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
    value.words.push(token.s)
    values.set(column.key, value)
  }
  return values
}

function addNotes(heat: HeatEntry, notes: string[]): void {
  heat.notes = [...new Set([...heat.notes, ...notes])]
}

function addResults(heat: HeatEntry, values: Values): void {
  const textOf = (key: ColumnKey) => values.get(key)?.words.join(' ') ?? ''
  const item = [textOf('desc'), textOf('size'), textOf('grade')].filter(text => text !== '').join(' ')
  if (/[\p{L}"]/u.test(item) && !heat.items.includes(item)) heat.items.push(item)
  heat.ys ??= strengthUnder(values.get('ys'))
  heat.ts ??= strengthUnder(values.get('ts'))
  heat.elong ??= values
    .get('elong')
    ?.words.map(word => (/\p{L}/u.test(word) ? undefined : numOf(word)))
    .findLast(percent => percent !== undefined && percent < 100)
  heat.hardness ??= textOf('hard') || undefined
}

/** A unit beside the number beats that of the column. */
const strengthUnder = (value: { column: TableColumn; words: string[] } | undefined): number | undefined =>
  value &&
  strengthIn(
    value.words.map((word, at) => ({
      text: word,
      unit: unitOf(word) || unitOf(value.words[at + 1] ?? '') || value.column.unit,
    })),
  )
