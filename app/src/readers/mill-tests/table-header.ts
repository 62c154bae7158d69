// Reads the head of a table of heats: its columns, also when they wrap onto further lines, with the unit of
// each strength and the scale of the analysis, for the whole table or column by column.
import { isElement, scaleMarks } from './chemistry.ts'
import { colFor, headerCols, keyOf, type LayoutToken, type TableColumn } from './columns.ts'
import { isHeatLike, numOf, unitOf } from './values.ts'

export interface TableLine {
  text: string
  tokens: LayoutToken[]
}

export interface TableHeader {
  columns: TableColumn[]
  /** 1, 100 or 1000: what the printed analysis is multiplied by. */
  scale: number
  /** The first line after the header. */
  end: number
}

const MOST_WRAPPED_LINES = 3

export function readHeader(lines: TableLine[], at: number): TableHeader | undefined {
  const head = lines[at]!
  const columns = headerCols(head.tokens)
  if (!columns) return undefined
  readUnits(columns, head.tokens)

  let end = at + 1
  while (end <= at + MOST_WRAPPED_LINES && lines[end] && isMoreHeader(lines[end]!, columns)) {
    addWrapped(columns, lines[end]!.tokens)
    end++
  }
  columns.sort((a, b) => a.x0 - b.x0)
  shareUnit(columns)
  const scale = Math.max(
    readScale(lines[at - 2], columns, 'above'),
    readScale(lines[at - 1], columns, 'above'),
    readScale(head, columns, 'beside'),
    ...lines.slice(at + 1, end).map(line => readScale(line, columns, 'below')),
  )
  return { columns, scale, end }
}

const isStrength = (column: TableColumn | undefined) => column?.key === 'ys' || column?.key === 'ts'

/** The unit stands behind the column's word, before the next column: "YS (MPa)  TS (MPa)"; or before it: "[MPa] ReH". */
function readUnits(columns: TableColumn[], tokens: LayoutToken[]): void {
  columns.forEach((column, index) => {
    if (!isStrength(column)) return
    const next = columns[index + 1]?.x0 ?? Number.POSITIVE_INFINITY
    const own = tokens.filter(token => token.x0 >= column.x0 && token.x0 < Math.min(next, column.x1 + 60))
    column.unit = unitOf(own.map(token => token.s).join(' ')) || unitOf(own[0]?.cell ?? '')
  })
}

/** One test report gives yield and tensile strength in one unit, though it may print it only once. */
function shareUnit(columns: TableColumn[]): void {
  const unit = columns.find(column => column.unit)?.unit ?? ''
  for (const column of columns) if (isStrength(column)) column.unit ||= unit
}

function isMoreHeader({ text, tokens }: TableLine, columns: TableColumn[]): boolean {
  const startsHeat = tokens.some(token => isHeatLike(token.s) && colFor(columns, token)?.key === 'heat')
  if (startsHeat || headerCols(tokens)) return false
  if (scaleMarks(text).length) return true
  const words = tokens.filter(token => /[\p{L}%([]/u.test(token.s)).length
  const numbers = tokens.filter(token => !/\p{L}/u.test(token.s) && numOf(token.s) !== undefined).length
  return words > 0 && numbers <= words
}

const WRAPPED_KEYS = /^(?:ys|ts|elong|hard|ratio)$/

function addWrapped(columns: TableColumn[], tokens: LayoutToken[]): void {
  for (const token of tokens) {
    const unit = unitOf(token.s)
    const above = unit && colFor(columns, token)
    if (above && isStrength(above)) above.unit ||= unit
    const key = keyOf(token.s)
    if (!key || !(isElement(key) || WRAPPED_KEYS.test(key)) || columns.some(column => column.key === key)) continue
    columns.push({ key, x0: token.x0, x1: token.x1, unit })
  }
}

/**
 * The scale that a line gives for the whole table. Several marks on a line, or one amid the elements,
 * hold for their own columns: "x100" under C, "x1000" under P.
 */
function readScale(line: TableLine | undefined, columns: TableColumn[], place: 'above' | 'beside' | 'below'): number {
  const elements = columns.filter(column => isElement(column.key))
  const marks = line ? marksOn(line.tokens) : []
  let scale = 1
  for (const mark of marks) {
    const isBefore = elements.filter(column => column.x0 < mark.x0)
    const isUnder = elements.filter(column => column.x0 < mark.x1 && column.x1 > mark.x0)
    const isAmid = isBefore.length > 0 && elements.some(column => column.x0 > mark.x1) && isUnder.length < 2
    const isOwn = marks.length > 1 || mark.scale > 1000 || (isAmid && place !== 'above')
    const column = place === 'beside' ? isBefore.at(-1) : colFor(elements, mark)
    if (!isOwn) scale = Math.max(scale, mark.scale)
    else if (column) column.scale = mark.scale
  }
  return scale
}

/** The scale marks of a line, each with the edges of its words. */
function marksOn(tokens: LayoutToken[]): { scale: number; x0: number; x1: number }[] {
  let offset = 0
  const words = tokens.map(token => {
    const start = offset
    offset += token.s.length + 1
    return { ...token, start, end: start + token.s.length }
  })
  return scaleMarks(words.map(word => word.s).join(' ')).map(({ scale, index, length }) => {
    const own = words.filter(word => word.start < index + length && word.end > index)
    return { scale, x0: own[0]!.x0, x1: own.at(-1)!.x1 }
  })
}
