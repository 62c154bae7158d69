// Reads every table of one certificate - chemistry, strengths, items - into its heats. The first value of each
// kind counts; limits printed above or below the heats belong to none of them.
import type { LayoutLine } from '../document.ts'
import {
  type Analysis,
  type AnalysisKey,
  chemValue,
  impliedScale,
  impliedScaleNote,
  isElement,
  isWhole,
  type ReadContext,
} from './chemistry.ts'
import { type ColumnKey, colFor, headerCols, keyOf, type LayoutToken, type TableColumn } from './columns.ts'
import { isLimitRow } from './limits.ts'
import { type TableLine, tableLine, wordsInPlace } from './row-places.ts'
import { readHeader, type TableHeader } from './table-header.ts'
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
  let current = only
  let wordyLines = 0
  for (let at = header.end; at < lines.length; at++) {
    const line = lines[at]!
    if (headerCols(line.tokens, only !== undefined)) return at
    const placed = wordsInPlace(line, header.line, columns)
    const tokens = placed ?? line.tokens
    let heat = tokens.find(token => isHeatLike(token.s) && colFor(columns, token)?.key === 'heat')
    if (!heat && isLimitRow(line.text)) continue
    if (!tokens.some(isNumber)) {
      wordyLines++
      if (wordyLines === 2 || /^[A-Z][A-Za-z ]{6}/.test(line.text)) return at
      continue
    }
    wordyLines = 0
    const type = tokens.find(token => ANALYSES.has(wordOf(token)) && colFor(columns, token)?.key !== 'heat')
    if (isRemark(tokens, columns, heat ?? type)) return at
    if (!current) heat ??= heatBesideItsColumn(tokens)
    if (heat) current = heatOf(heats, heat.s)
    if (!current) continue
    if (!placed) {
      if (heat && !current.notes.includes(OUT_OF_PLACE)) current.notes.push(OUT_OF_PLACE)
      continue
    }
    const values = valuesOf(
      tokens.filter(token => token !== heat && token !== type),
      columns,
    )
    const isProduct = type !== undefined && ANALYSES.get(wordOf(type)) === 'product'
    addAnalysis(current, values, isProduct, header.scale, context)
    addResults(current, values)
  }
  return lines.length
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
  ...['P', 'PR', 'PA', 'PROD', 'PRODUCT'].map((word): [string, 'product'] => [word, 'product']),
])

/** A sentence under the table, such as "Heat code key traceable to 12 mills". */
function isRemark(tokens: LayoutToken[], columns: TableColumn[], startsRow: LayoutToken | undefined): boolean {
  const first = tokens[0]?.s ?? ''
  if (!startsRow && /^\p{L}{4,}$/u.test(first) && !keyOf(first)) return true
  const words = tokens.filter(token => /^\p{L}{3,}[.,:]?$/u.test(token.s)).length
  return words >= 5 && !tokens.some(token => /^(?:desc|grade)$/.test(colFor(columns, token)?.key ?? ''))
}

/** Where the header is set off from its column, a code with letters before at least two values is the heat. */
function heatBesideItsColumn(tokens: LayoutToken[]): LayoutToken | undefined {
  const heat = tokens.find(token => isHeatLike(token.s) && !/^\d+$/.test(token.s))
  return heat && tokens.filter(isNumber).length > 2 ? heat : undefined
}

type Values = Map<ColumnKey, { column: TableColumn; words: string[] }>

function valuesOf(tokens: LayoutToken[], columns: TableColumn[]): Values {
  const values: Values = new Map()
  for (const token of tokens) {
    const column = colFor(columns, token)
    if (!column || column.key === '?' || column.key === 'heat') continue
    const value = values.get(column.key) ?? { column, words: [] }
    value.words.push(token.s)
    values.set(column.key, value)
  }
  return values
}

function addAnalysis(
  heat: HeatEntry,
  values: Values,
  isProduct: boolean,
  tableScale: number,
  context: ReadContext,
): void {
  const analysis = isProduct ? heat.chemProduct : heat.chem
  const carbon = values.get('C')
  const implied = tableScale > 1 || context.ocr ? 1 : impliedScale(carbon?.words[0])
  const notes: string[] = []
  if (implied > 1 && !carbon?.column.scale) notes.push(impliedScaleNote(implied))
  for (const [key, { column, words }] of values) {
    if (!isAnalysisKey(key) || analysis[key] !== undefined) continue
    const [printed = ''] = words
    const scale = column.scale ?? (isWhole(printed) ? Math.max(tableScale, implied) : tableScale)
    const read = chemValue(key, printed, scale, context)
    if (read) analysis[key] = read.value
    if (read?.note) notes.push(read.note)
  }
  if (!isProduct) heat.notes.push(...notes.filter(note => !heat.notes.includes(note)))
}

const isAnalysisKey = (key: ColumnKey): key is AnalysisKey => isElement(key) || key === 'CE' || key === 'Pcm'

function addResults(heat: HeatEntry, values: Values): void {
  const textOf = (key: ColumnKey) => values.get(key)?.words.join(' ') ?? ''
  const item = [textOf('desc'), textOf('size'), textOf('grade')].filter(text => text !== '').join(' ')
  if (/[\p{L}"]/u.test(item) && !heat.items.includes(item)) heat.items.push(item)
  heat.ys ??= strengthUnder(values.get('ys'))
  heat.ts ??= strengthUnder(values.get('ts'))
  heat.elong ??= values
    .get('elong')
    ?.words.map(word => numOf(word))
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
