// Puts together what wraps within the drawn cells of a table: "Report No: PA-" and "0118" below it are one number,
// and the cells beside it stand on the same line again.
import { type Piece, rowsOf, textOf } from './pieces.ts'
import type { RuledTable } from './ruled-tables.ts'
import type { Cell } from './table-rows.ts'

/** Texts that stand in no table stay as they are. */
export function withWholeCells(pieces: readonly Piece[], tables: readonly RuledTable[]): Piece[] {
  let left = new Set(pieces)
  const inTables = tables.flatMap((table, number) => {
    left = new Set(Array.from(left).flatMap(piece => partsIn(table, piece)))
    const inside = Map.groupBy(left, piece => cellOf(table, piece, piece.x + piece.width / 2))
    inside.delete(undefined)
    for (const piece of [...inside.values()].flat()) left.delete(piece)
    const rows = table.rows.map(({ cells }, row) => {
      const own = cells.filter(cell => cell.rows[0] === row && inside.has(cell))
      // A box of running text keeps its lines.
      if (cells.length === 1) return own.flatMap(cell => inside.get(cell)!)
      const below = table.rows[row + 1]?.cells ?? []
      const lines = own.map(cell => paragraphs(inside.get(cell)!, cell, table.sidesOf(cell)))
      const areHeadings = headColumns(own, lines, below)
      const texts = own.map((cell, at) =>
        headsGroup(cell, lines[at]!, below)
          ? [[overAll(lines[at]![0]!, table.sidesOf(cell))]]
          : areHeadings
            ? [[joined(lines[at]!)]]
            : lines[at]!,
      )
      // In a form labels stand below each other, with their values.
      return (texts.every(({ length }) => length === 1) ? onOneLine(texts.flat()) : texts.flat()).flat()
    })
    return rows.flat().map(piece => ({ ...piece, table: number }))
  })
  return [...left, ...inTables]
}

/** "Last date used" over "GTAW", "SMAW" and "FCAW": wherever it stands in its cell, it reaches over all of them. */
const headsGroup = ({ columns: [first, last] }: Cell, lines: readonly Piece[][], below: readonly Cell[]): boolean =>
  lines.length === 1 &&
  !/\d|:/.test(textOf(lines[0]!)) &&
  below.filter(({ columns: [from, to] }) => from >= first && to <= last).length > 1

/** Each in two languages, "Spoina" over "Weld", or on lines of its own: "Ergebnis" over "Result". */
const headColumns = (own: readonly Cell[], texts: readonly Piece[][][], below: readonly Cell[]): boolean =>
  own.length > 3 &&
  own.every(({ columns }, at) => columns.join() === below[at]?.columns.join()) &&
  texts.flat().every(line => !/[\d:]/.test(textOf(line)) && !hasGap(line))

/** "Item   Weld   Cr %" in a shade that has no lines between its columns */
const hasGap = (line: readonly Piece[]): boolean =>
  line.some(({ x, height }, at) => at > 0 && x - line[at - 1]!.x - line[at - 1]!.width > height)

const overAll = (line: readonly Piece[], [left, right]: [left: number, right: number]): Piece => ({
  ...line[0]!,
  text: textOf(line),
  x: left + 1,
  width: right - left - 2,
})

const cellOf = (table: RuledTable, { y, height }: Piece, x: number) => table.cellAt([x, y + height / 4])

/** Texts that stand close are handed over as one, also across a line between them: there the blank is that parts them. */
function partsIn(table: RuledTable, piece: Piece): Piece[] {
  const { text, x, width } = piece
  const first = cellOf(table, piece, x + 1)
  const edge = first && table.sidesOf(first)[1]
  if (!edge || edge > x + width - 1 || !text.trim().includes(' ')) return [piece]
  const placeOf = (at: number) => x + (width * (at + 0.5)) / text.length
  const blanks = Array.from(text.matchAll(/ /g), ({ index }) => index)
  const at = blanks.reduce((best, one) => (Math.abs(placeOf(one) - edge) < Math.abs(placeOf(best) - edge) ? one : best))
  // A text that runs over the line stays whole.
  if (Math.abs(placeOf(at) - edge) > piece.height) return [piece]
  const start = Math.max(edge, placeOf(at)) + 1
  const rest = { ...piece, text: text.slice(at + 1), x: start, width: Math.max(1, x + width - start) }
  return [{ ...piece, text: text.slice(0, at), width: Math.min(edge, placeOf(at)) - x }, ...partsIn(table, rest)]
}

const isInRow = ([first]: readonly Piece[]): boolean => first!.cell!.rows[0] === first!.cell!.rows[1]

/**
 * A heading that stands beside several rows keeps its place. The number of a heat or a weld goes with the first row of
 * its own, or the rows above it would be those of the one before.
 */
function onOneLine(texts: readonly Piece[][]): Piece[][] {
  const [own, merged] = [texts.filter(isInRow), texts.filter(text => !isInRow(text))]
  const y = Math.max(...own.map(([first]) => first!.y))
  const areValues = [own, merged].every(some => some.some(text => /\d/.test(textOf(text))))
  return texts.map(text => (isInRow(text) || areValues ? text.map(piece => ({ ...piece, y })) : text))
}

/** Lines of a cell, each of one piece where it was wrapped. */
function paragraphs(pieces: readonly Piece[], cell: Cell, sides: [left: number, right: number]): Piece[][] {
  const lines = rowsOf(pieces).map(row => row.map(piece => ({ ...piece, cell })).sort((a, b) => a.x - b.x))
  const room = roomIn(lines, sides)
  const found: Piece[][][] = []
  for (const [at, line] of lines.entries()) {
    const above = lines[at - 1]
    if (above && isFull(above, line, room)) found.at(-1)!.push(line)
    else found.push([line])
  }
  return found.map(wrapped => (wrapped.length === 1 ? wrapped[0]! : [joined(wrapped)]))
}

const MOST_PADDING = 6

/** Between the paddings of the cell. Text at its left edge shows them. */
function roomIn(lines: readonly Piece[][], [left, right]: [left: number, right: number]): number {
  const starts = lines.map(([first]) => first!.x - left)
  const isAtLeft = Math.max(...starts) - Math.min(...starts) < 1
  const padding = Math.max(0, isAtLeft ? Math.min(starts[0]!, 2 * MOST_PADDING) : Math.min(...starts, MOST_PADDING))
  return right - left - 2 * padding
}

const widthOf = (line: readonly Piece[]): number => line.at(-1)!.x + line.at(-1)!.width - line[0]!.x

/** Whether the first word of the next line had no room on this one. */
function isFull(line: readonly Piece[], next: readonly Piece[], room: number): boolean {
  const [{ height, y }] = next as [Piece]
  const text = textOf(next)
  const [word] = /^\s*\S+?(?:-(?=\w)|(?=\s|$))/.exec(text) ?? [text]
  // A small label above its value is no wrapped text.
  const isOther = Math.abs(line[0]!.height - height) > 0.2 * height
  const isApart = isOther || line[0]!.y - y > 2 * height
  return !isApart && widthOf(line) + (widthOf(next) * word.length) / text.length + 0.4 * height > room
}

/** On the first of its lines, or in the middle of them when the cell stands beside several rows. */
function joined(lines: readonly Piece[][]): Piece {
  const [first] = lines as [Piece[]]
  const text = lines
    .map(line => textOf(line).trim())
    .reduce((text, line) => (/\w[-/]$/.test(text) ? text + line : `${text} ${line}`))
  const [start] = first as [Piece]
  const x = Math.min(...lines.map(([first]) => first!.x))
  const y = isInRow(first) ? start.y : (start.y + lines.at(-1)![0]!.y) / 2
  return { ...start, text, x, y, width: Math.max(...lines.map(widthOf)) }
}
