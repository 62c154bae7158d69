// Tells under which column each word of a row stands. A page layout and fixed-width text keep the places;
// the text of a long PDF keeps only the order, with three blanks between any two cells.
import { fold } from '../cell-kinds.ts'
import type { LayoutCell, LayoutLine } from '../document.ts'
import { cellsOf, colFor as columnUnder } from '../layout-tables.ts'
import { type LayoutToken, wordsOf } from './cell-words.ts'
import { isAnalysisKey } from './chemistry.ts'
import type { TableColumn } from './columns.ts'
import { heatHeading } from './heat-heading.ts'
import { isHeatLike, unitOf } from './values.ts'

export interface TableLine {
  text: string
  cells: LayoutCell[]
  tokens: LayoutToken[]
  /** Its cells follow each other without keeping their places. */
  isRunTogether: boolean
}

export function tableLine(line: LayoutLine): TableLine {
  const printed = cellsOf(line).map(cell => ({ ...cell, s: withWholeUnits(cell.s) }))
  const cells = withoutFieldCodes(withNumberSigns(printed).flatMap(betweenRules).flatMap(apart))
  const isRunTogether = line.cells?.length
    ? line.cells.length === 1
    : !/\S(?: {2}| {4,})(?=\S)/.test(String(line.text ?? ''))
  return { text: withWholeUnits(fold(line.text)), cells, tokens: cells.flatMap(wordsOf), isRunTogether }
}

/** The N of "N / mm 2" is no nitrogen. */
const withWholeUnits = (text: string): string => text.replace(/\b(N|kgf?) ?\/ ?mm(?: ?[2²]|\b)/gi, '$1/mm2')

/** A scan can set "No." apart from the label that it belongs to. */
function withNumberSigns(cells: LayoutCell[]): LayoutCell[] {
  const whole: LayoutCell[] = []
  for (const cell of cells) {
    const last = whole.at(-1)
    const isSign = /^(?:no|nr|number|#)(?![a-z])/i.test(cell.s)
    if (last && isSign && cell.x0 - last.x1 < A_BLANK && !/\d/.test(last.s)) {
      whole.splice(-1, 1, { s: `${last.s} ${cell.s}`, x0: last.x0, x1: cell.x1 })
    } else whole.push(cell)
  }
  return whole
}
/** Points, in large print. */
const A_BLANK = 8

/** Some programs print the rules of a table, and scans take them for signs: "| Heat | C |", "|0.18(0.24{0.55". */
function betweenRules(cell: LayoutCell): LayoutCell[] {
  const hasRules = /[|{}]/.test(cell.s) || /\d[([]\d/.test(cell.s)
  if (!hasRules) return [cell]
  const width = (cell.x1 - cell.x0) / cell.s.length
  return Array.from(cell.s.matchAll(/[^|{}\s]+(?: [^|{}\s]+)*/g), ({ 0: s, index }) => ({
    s,
    x0: cell.x0 + width * index,
    x1: cell.x0 + width * (index + s.length),
  }))
}

/** Where columns stand close together, their values come as one cell: "0.18 0.24 0.55 0.013". */
function apart(cell: LayoutCell): LayoutCell[] {
  const words = cell.s.split(' ')
  const areValues = words.length > 2 && words.every(word => /\d|^[-–—]+$/.test(word))
  return areValues ? wordsOf(cell).map(({ s, x0, x1 }) => ({ s, x0, x1 })) : [cell]
}

/**
 * European certificates number their fields: a line "B07  C11  C12" below the header holds no heat and no values, and
 * "B07 Schmelze  C11 ReH" are the heat and the yield strength. A36 and A53 are steels.
 */
function withoutFieldCodes(cells: LayoutCell[]): LayoutCell[] {
  const others = cells.flatMap(cell => {
    const s = cell.s.replace(FIELD_CODE, '').replace(CODE_BEHIND, '')
    return s === '' ? [] : s === cell.s ? cell : { ...cell, s }
  })
  return cells.filter(cell => !others.includes(cell)).length > 1 ? others : cells
}
const FIELD_CODE = /^(?!A(?:36|53)\b)[A-DZ]\d\d(?:[-–][A-DZ]?\d\d)?(?:$| (?=\p{L}))/u
/** "Schmelze / Heat B07" */
const CODE_BEHIND = /(?<=^\P{N}*\p{L}{3}\P{N}*) (?!A(?:36|53)\b)[A-DZ]\d\d(?:[-–][A-DZ]?\d\d)?$/u

/**
 * Where lines keep only the order of their cells, the names above "Heat No.  %  %  (MPa)" stand over what follows
 * the heats: over all of it, or over as many units as there are names.
 */
export function besideHeat(line: TableLine, below?: TableLine, row?: TableLine): TableLine {
  if (!below || !row || ![line, below, row].every(({ isRunTogether }) => isRunTogether)) return line
  const [heat] = below.cells
  if (!heat || !heatHeading(wordsOf(heat)).length) return line
  const units = below.cells.filter(({ s }) => /^\W*%\W*$/.test(s) || unitOf(s))
  const isOverUnits = units.length === line.cells.length && below.cells.length === row.cells.length
  const isBesideHeat = line.cells.length === row.cells.length - 1
  if (!isOverUnits && !isBesideHeat) return line
  const names = line.cells.map(({ s }) => s)
  const cells = row.cells.map((place, at) => {
    const own = below.cells[at]
    const name =
      at === 0 ? heat.s : isBesideHeat ? names[at - 1]! : own && units.includes(own) ? names.shift()! : own!.s
    return { ...place, s: name }
  })
  return { ...line, cells, tokens: cells.flatMap(wordsOf) }
}

/** The words of the row at the places of their columns; none when its order does not tell them. */
export function wordsInPlace(row: TableLine, head: TableLine, columns: TableColumn[]): LayoutToken[] | undefined {
  if (!row.isRunTogether || !head.isRunTogether) return row.tokens
  const isCut = head.cells.length > 1
  const places = isCut ? head.cells.map(cell => columnIn(cell, columns)) : columns
  const all: LayoutCell[] = isCut ? row.cells : row.tokens
  const areResults = columns.every(({ key }) => key === 'heat' || isResultKey(key))
  const remark = areResults && all.length === places.length + 1 ? all.find(isRemark) : undefined
  const cells = all.filter(cell => cell !== remark)
  // A further row of a heat does not repeat its number.
  const isFurtherRow = cells.length < places.length && columns[0]?.key === 'heat' && !isHeatLike(cells[0]?.s)
  const skipped = isFurtherRow ? 1 : 0
  if (cells.length !== places.length - skipped) return undefined
  if (isCut && cells.some((cell, index) => sharesCell(cell, head.cells[index + skipped]!, columns))) return undefined
  const words = cells.flatMap((cell, index) => {
    const { x0, x1 } = places[index + skipped]!
    return wordsOf({ s: cell.s, x0, x1 })
  })
  return remark ? [...wordsOf({ ...remark, ...NOWHERE }), ...words] : words
}

const isResultKey = (key: string) => isAnalysisKey(key) || /^(?:ys|ts|elong)$/.test(key)

/** "Ladle", "Value" or a stray sign: the one cell too many that can be no result. */
const isRemark = ({ s }: LayoutCell) => !/\d/.test(s) && !/^[-–—.]+$/.test(s)
const NOWHERE = { x0: -1000, x1: -1000 }

/**
 * Under which cell of its heading each cell of a list's row stands, -1 for none; nothing when the row keeps
 * only the order of its cells, and one of them is missing.
 */
export function placesUnder(head: TableLine, row: TableLine): number[] | undefined {
  if (row.isRunTogether && head.isRunTogether) {
    return row.cells.length === head.cells.length ? row.cells.map((_, index) => index) : undefined
  }
  const columns = head.cells.map(({ s: label, x0, x1 }) => ({ label, x0, x1 }))
  return row.cells.map(cell => columnUnder(columns, cell))
}

/** ".012 .006" is the content of two columns, though it counts as one cell. */
function sharesCell({ s }: LayoutCell, { x0, x1 }: LayoutCell, columns: TableColumn[]): boolean {
  const results = columns.filter(
    column => column.x0 >= x0 && column.x0 < x1 && !/^(?:heat|desc|size|grade|[?])$/.test(column.key),
  )
  const numbers = s.split(' ').filter(word => /^[<≤]?\d*[.,]?\d+$/.test(word)).length
  return numbers > 1 && results.some(({ key }) => isAnalysisKey(key)) && numbers !== results.length
}

function columnIn(cell: LayoutCell, columns: TableColumn[]): { x0: number; x1: number } {
  const [column, second] = columns.filter(({ x0 }) => x0 >= cell.x0 && x0 < cell.x1)
  return column && !second ? column : cell
}
