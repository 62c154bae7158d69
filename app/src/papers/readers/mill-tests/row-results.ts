// Puts the values of a table's row into its heat: the analysis, the strengths and what the row says of the product.
// The first value of each kind counts.
import { addAnalysis, type PrintedValue } from './analysis.ts'
import type { LayoutToken } from './cell-words.ts'
import { type Analysis, isAnalysisKey, type ReadContext } from './chemistry.ts'
import type { ColumnKey } from './column-names.ts'
import { colFor, type TableColumn } from './columns.ts'
import { sizeCell } from './sizes.ts'
import { numOf, type Strength, strengthIn, unitOf } from './values.ts'

export interface TensileTest {
  ys: Strength
  ts: Strength
}

export interface HeatEntry {
  heat: string
  chem: Analysis
  chemProduct: Analysis
  /** What the item tables say: description, size and grade, once for each different row. */
  items: string[]
  notes: string[]
  tests: TensileTest[]
  ys?: Strength
  ts?: Strength
  elong?: number
  hardness?: string
}

export const emptyHeat = (heat: string): HeatEntry => ({
  heat,
  chem: {},
  chemProduct: {},
  items: [],
  notes: [],
  tests: [],
})

/** `scale` is that of the table's analysis. */
export function addRow(
  heat: HeatEntry,
  tokens: LayoutToken[],
  columns: TableColumn[],
  { isProduct, scale }: { isProduct: boolean; scale?: number },
  context: ReadContext,
): void {
  const ofProduct = tokens.filter(token => colFor(columns, token)?.isOfProduct)
  if (ofProduct.length > 0) addAnalysis(heat.chemProduct, analysisIn(valuesOf(ofProduct, columns)), scale, context)
  const values = valuesOf(
    tokens.filter(token => !ofProduct.includes(token)),
    columns,
  )
  const doubts = addAnalysis(isProduct ? heat.chemProduct : heat.chem, analysisIn(values), scale, context)
  if (!isProduct) addNotes(heat, doubts)
  addResults(heat, values)
}

const analysisIn = (values: Values): PrintedValue[] =>
  Array.from(values).flatMap(([key, { column, words }]) => {
    // A weight or a code letter can reach under an element too.
    const nearest = nearestTo(column, words.filter(isNumber))
    return nearest && isAnalysisKey(key) ? { key, printed: nearest.s, scale: column.scale } : []
  })

export function addNotes(heat: HeatEntry, notes: string[]): void {
  heat.notes = [...new Set([...heat.notes, ...notes])]
}

function nearestTo({ x0, x1 }: TableColumn, words: LayoutToken[]): LayoutToken | undefined {
  const distance = (word: LayoutToken) => Math.abs(word.x0 + word.x1 - x0 - x1)
  return words.toSorted((a, b) => distance(a) - distance(b))[0]
}

interface PlacedWord extends LayoutToken {
  column: TableColumn
}

interface ColumnValue {
  column: TableColumn
  words: PlacedWord[]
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
    if (!column || column.key === '?' || column.key === 'heat' || isItemNumber(token, column, columns)) continue
    const value = values.get(column.key) ?? { column, words: [] }
    value.words.push({ ...token, column })
    values.set(column.key, value)
  }
  return values
}

function addResults(heat: HeatEntry, values: Values): void {
  const textOf = (key: ColumnKey) =>
    values
      .get(key)
      ?.words.map(word => word.s)
      .join(' ') ?? ''
  const size = sizesIn(values.get('size')?.words ?? [])
  const schedule = textOf('sch').replace(/^(?=\d{1,3}S?$)/, 'SCH ')
  const item = [textOf('desc'), size, schedule, textOf('grade')].filter(text => text !== '').join(' ')
  if (/[\p{L}"]/u.test(item) && !heat.items.includes(item)) heat.items.push(item)
  const [ys, ts] = [strengthUnder(values.get('ys')), strengthUnder(values.get('ts'))]
  if (ys && ts) heat.tests.push({ ys, ts })
  heat.ys ??= ys
  heat.ts ??= ts
  heat.elong ??= nearestCell(values.get('elong'))
    .map(({ s }) => (/\p{L}/u.test(s) ? undefined : numOf(withoutFalsePoint(s))))
    .findLast(percent => percent !== undefined && percent < 100)
  heat.hardness ??= textOf('hard') || undefined
}

/** "Size O.D." and "NPS" can stand beside each other. */
function sizesIn(words: PlacedWord[]): string {
  const columns = [...new Set(words.map(({ column }) => column))]
  const under = (column: TableColumn) => words.filter(word => word.column === column).map(({ s }) => s)
  return columns.map(column => sizeCell(under(column).join(' '), column.label)).join(' ')
}

/** "Item" beside "Description" counts the rows. */
const isItemNumber = ({ s }: LayoutToken, { key, label }: TableColumn, columns: TableColumn[]) =>
  key === 'desc' &&
  /^\d{1,3}$/.test(s) &&
  /^item\b/i.test(label) &&
  columns.some(other => other.key === key && other.label !== label)

/** No steel yields at .355 or stretches by .33 %: there a scan took a spot for a point. */
const withoutFalsePoint = (word: string) => word.replace(/^[.,](?=\d{2,3}$)/, '')

/** A unit beside the number beats that of the column. */
function strengthUnder(value: ColumnValue | undefined): Strength | undefined {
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

export const isNumber = (token: LayoutToken): boolean => numOf(token.s) !== undefined
