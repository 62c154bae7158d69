// Tables that are printed without any lines: cells that wrap are told by the columns that stand above them.
import { type Piece, rowsOf } from './pieces.ts'
import { GAP, linesOf } from './text-lines.ts'

export interface TableRow {
  text: string
  y: number
  pieces: Piece[]
}

/** What stands together in one line. */
interface Part {
  from: number
  to: number
  text: string
  pieces: Piece[]
}

interface TextLine {
  y: number
  height: number
  parts: Part[]
}

type Column = [from: number, to: number]

/** Only tables in which a cell wraps: the others are read as they stand. */
export function plainTables(pieces: readonly Piece[]): TableRow[] {
  const lines = rowsOf(pieces).map(lineOf)
  const found: TableRow[] = []
  for (let at = 0; at < lines.length; at++) {
    if (lines[at]!.parts.length < LEAST_COLUMNS) continue
    const { table, columns } = tableFrom(lines, at)
    const rows = wrapped(table, columns)
    if (table.length > 2 && rows.length < table.length && !areClauses(table, columns))
      found.push(...rows.map(row => written(row, columns)))
    at += table.length - 1
  }
  return found
}

/** A number and its text are a clause. */
const LEAST_COLUMNS = 3
/** The next line of a table, in heights of its text. */
const FARTHEST = 2.4

const CLAUSE_NUMBER = /^(?:[A-Z]|\d{1,2}(?:\.\d{1,2})*)[.)]$|^\([a-z\d]\)$|^\d{1,2}(?:\.\d{1,2}){1,3}$/
/** Signs that tell its text from the cell of a table. */
const PROSE = 15

/** Beside each other in a text of two columns: "B. | Lay pipe … | P. | Deliver pipe …", not always on one line. */
function areClauses(table: readonly TextLine[], columns: readonly Column[]): boolean {
  const below = columns.map(column =>
    table.flatMap(({ parts }) => parts.filter(part => isBelow(part, column)).map(({ text }) => text)),
  )
  const isNumbered = (texts: readonly string[], at: number) =>
    texts.some(text => CLAUSE_NUMBER.test(text)) &&
    [...texts, ...(below[at + 1] ?? [])].some(text => text.length > PROSE)
  return below.filter(isNumbered).length > 1
}

function lineOf(row: readonly Piece[]): TextLine {
  const parts: Piece[][] = []
  for (const piece of row.toSorted((a, b) => a.x - b.x)) {
    const last = parts.at(-1)
    if (last && !linesOf([...last, piece])[0]!.text.includes(GAP)) last.push(piece)
    else parts.push([piece])
  }
  return { y: row[0]!.y, height: row[0]!.height, parts: parts.map(partOf) }
}

const partOf = (pieces: Piece[]): Part => ({
  from: pieces[0]!.x,
  to: Math.max(...pieces.map(({ x, width }) => x + width)),
  text: linesOf(pieces)[0]!.text.trim(),
  pieces,
})

/** As far down as every part stands below one column, or opens a new one. */
function tableFrom(lines: readonly TextLine[], start: number): { table: TextLine[]; columns: Column[] } {
  let columns: Column[] = []
  const table: TextLine[] = []
  for (const line of lines.slice(start)) {
    const above = table.at(-1)
    const parts = line.parts.flatMap(part => apart(part, columns))
    const next = parts.reduce<Column[] | undefined>((all, part) => all && withPart(all, part), columns)
    const isNew = above !== undefined && next !== undefined && next.length > columns.length + 1
    // A title or a paragraph.
    const isAlone = parts.length === 1 && !/^[a-z(]/.test(parts[0]!.text) && isBelow(parts[0]!, columns[0])
    if (!next || isNew || (above && (isAlone || above.y - line.y > FARTHEST * above.height))) break
    columns = next.toSorted(([a], [b]) => a - b)
    table.push({ ...line, parts })
  }
  return { table, columns }
}

const isBelow = ({ from, to }: Part, [start, end]: Column = [0, 0]): boolean => start < to && end > from

/** A text that fills its column nearly touches the next one. */
function apart(part: Part, columns: readonly Column[]): Part[] {
  const over = columns.filter(column => isBelow(part, column))
  const pieces = over.map(column => part.pieces.filter(piece => isBelow(partOf([piece]), column)))
  const fits =
    over.length > 1 && pieces.every(({ length }) => length > 0) && pieces.flat().length === part.pieces.length
  return fits ? pieces.map(partOf) : [part]
}

/** Nothing when it stands below two of them. */
function withPart(columns: readonly Column[], part: Part): Column[] | undefined {
  const over = columns.filter(column => isBelow(part, column))
  if (over.length > 1) return undefined
  const [column = [part.from, part.to]] = over
  return [...columns.filter(other => other !== column), [Math.min(column[0], part.from), Math.max(column[1], part.to)]]
}

/** The lines of each row: a line belongs to the row above where its texts go on with those of that row. */
function wrapped(table: readonly TextLine[], columns: readonly Column[]): TextLine[][] {
  const rows: TextLine[][] = []
  const steps = table.slice(1).map(({ y }, at) => table[at]!.y - y)
  const closest = Math.min(...steps) + 1.5
  for (const [at, line] of table.entries()) {
    const row = steps[at - 1]! <= closest && rows.at(-1)
    const isFirstFree = !line.parts.some(part => isBelow(part, columns[0]))
    const small = line.parts.filter(({ text }) => /^(?:\d+\s)?[a-z(]/.test(text)).length
    const mayGoOn = small === line.parts.length || (isFirstFree && small > 0)
    if (row && mayGoOn && line.parts.every(part => goesOn(part, row, columns))) row.push(line)
    else rows.push([line])
  }
  return rows
}

/** In points: a blank, and the words that are as wide as their signs on average. */
const TOLERANCE = 8

/** Its first word had no room at the end of the text above. */
function goesOn(part: Part, row: readonly TextLine[], columns: readonly Column[]): boolean {
  const column = columns.find(column => isBelow(part, column))!
  const above = row.flatMap(({ parts }) => parts.filter(other => isBelow(other, column))).at(-1)
  const word = (part.to - part.from) * (part.text.search(/\s|$/) / part.text.length)
  return above !== undefined && above.to + word > column[1] - TOLERANCE
}

function written(row: readonly TextLine[], columns: readonly Column[]): TableRow {
  const parts = row.flatMap(line => line.parts)
  const cells = columns.map(column =>
    parts
      .filter(part => isBelow(part, column))
      .map(({ text }) => text)
      .join(' '),
  )
  return { text: cells.map(cell => cell || '-').join(GAP), y: row[0]!.y, pieces: parts.flatMap(part => part.pieces) }
}
