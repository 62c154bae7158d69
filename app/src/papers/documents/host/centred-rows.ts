// Puts together the rows of a table without lines whose cells are centred: where one of them wraps, half of its text
// stands a little above the others, and half below them.
import { type Piece, textOf } from './pieces.ts'

/** From one line of a cell to the next, in heights of the text. The rows of a table are further apart. */
const LINE = [0.9, 1.35] as const

/** `rows` from the top down, each from left to right; `wordGap` as in `pageLines`. */
export function withCentredRows(rows: readonly Piece[][], wordGap: number): Piece[][] {
  const found: Piece[][] = []
  for (let at = 0; at < rows.length; at++) {
    const [above, row, below] = rows.slice(at, at + 3)
    const whole = above && row && below && together(above, row, below, wordGap)
    found.push(whole || rows[at]!)
    if (whole) at += 2
  }
  return found
}

function together(above: Piece[], row: Piece[], below: Piece[], wordGap: number): Piece[] | undefined {
  if (!standBetween(above, row, below)) return undefined
  const [upper, middle, lower] = [above, row, below].map(line => cellsOf(line, wordGap)) as [Piece[], Piece[], Piece[]]
  // Of a number that stands beside two rows, the rows have more cells than its line: "0-1  2.4  Accept".
  if (upper.length > middle.length && !upper.every(({ text }) => text.includes(' '))) return undefined
  const under = upper.map(cell => lower.filter(other => overlap(cell, other)))
  // Two headings that nearly touch are one cell below, and what stands beside them would be lost.
  const isEachOnce = new Set(under.flat()).size === lower.length
  const areWrapped = under.every(({ length }) => length === 1) && upper.length === lower.length && isEachOnce
  if (!areWrapped || [...upper, ...lower].some(cell => middle.some(other => overlap(cell, other)))) return undefined
  const joined = upper.map((cell, at) => join(cell, under[at]![0]!))
  return [...row, ...joined.map(piece => ({ ...piece, y: row[0]!.y }))].sort((a, b) => a.x - b.x)
}

function standBetween([above]: Piece[], [row]: Piece[], [below]: Piece[]): boolean {
  const [first, second] = [above!.y - row!.y, row!.y - below!.y]
  const lines = (first + second) / Math.min(above!.height, below!.height)
  return lines > LINE[0] && lines < LINE[1] && Math.min(first, second) > 0.3 * (first + second)
}

const overlap = (a: Piece, b: Piece): boolean => a.x < b.x + b.width && b.x < a.x + a.width

/** The words that stand close, as one. */
function cellsOf(row: readonly Piece[], wordGap: number): Piece[] {
  const cells: Piece[][] = []
  for (const piece of row) {
    const last = cells.at(-1)?.at(-1)
    if (last && piece.x - last.x - last.width < wordGap * piece.height) cells.at(-1)!.push(piece)
    else cells.push([piece])
  }
  return cells.map(cell => ({
    ...cell[0]!,
    text: textOf(cell),
    width: cell.at(-1)!.x + cell.at(-1)!.width - cell[0]!.x,
  }))
}

function join(upper: Piece, lower: Piece): Piece {
  const x = Math.min(upper.x, lower.x)
  const width = Math.max(upper.x + upper.width, lower.x + lower.width) - x
  const text = /\w[-/]$/.test(upper.text) ? upper.text + lower.text : `${upper.text} ${lower.text}`
  return { ...upper, text, x, width }
}
