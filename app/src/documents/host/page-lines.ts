// Puts the texts of a page together to lines, and the texts of a line to cells, as the readers take them:
// a form's label, value and range stay on one line, a table's values under their column.
import type { Box } from '../../isometrics/common/drawn-page.ts'
import type { LayoutCell, LayoutLine } from '../../readers/document.ts'
import type { Cell } from './table-rows.ts'

/** Lengths are points; y grows up the upright page. */
export interface Piece {
  text: string
  x: number
  /** Of the baseline. */
  y: number
  width: number
  height: number
  /** The drawn cell around it: texts of two cells are apart, however close they stand. */
  cell?: Cell
}

export const boxOf = ({ x, y, width, height }: Piece): Box => [x, y, x + width, y + height]

/** Gaps in points. */
const COLUMN_GAP = 12
const WORD_GAP = 1
const CELL_GAP = 2.5
/** Of the height of the text. */
const CLOSE = 0.45

/** The letters of a typewriter are all as wide, of the height of the text; so is the blank between its words. */
const TYPED_LETTER = 0.6

/** From the top down. `wordGap`: how far apart words of one cell stand, of the height of the text. */
export const pageLines = (pieces: readonly Piece[], wordGap = CLOSE): LayoutLine[] =>
  rowsOf(pieces).map(row => {
    const [{ y, height }] = row as [Piece]
    row.sort((a, b) => a.x - b.x)
    const isTyped = row.every(
      ({ text, width, height }) => Math.abs(width / text.length / height - TYPED_LETTER) < 0.015,
    )
    const gap = isTyped ? 1.4 * TYPED_LETTER : wordGap
    const text = isTyped ? textOf(row, (blank, height) => blank > gap * height) : textOf(row)
    return { text, cells: cellsOf(row, gap), y: tenths(y), h: tenths(height) }
  })

/** Pieces that stand beside each other. */
export function rowsOf(pieces: readonly Piece[]): Piece[][] {
  const lines: Piece[][] = []
  for (const piece of pieces.toSorted((a, b) => b.y - a.y || a.x - b.x)) {
    // Further up a line cannot take it: pieces come from the top down.
    const line = lines.slice(-3).find(([first]) => isBeside(first!, piece))
    if (line) line.push(piece)
    else lines.push([piece])
  }
  return lines
}

const isBeside = (first: Piece, piece: Piece): boolean =>
  Math.abs(first.y - piece.y) < Math.max(3, CLOSE * Math.min(first.height, piece.height))

const tenths = (points: number) => Math.round(points * 10) / 10

export function textOf(line: readonly Piece[], isColumn = (gap: number, _height: number) => gap > COLUMN_GAP): string {
  let end = Number.POSITIVE_INFINITY
  return line
    .map(({ text, x, width, height, cell }, at) => {
      const gap = x - end
      end = x + width
      const isNextCell = at > 0 && cell !== line[at - 1]!.cell
      return `${isNextCell || isColumn(gap, height) ? '   ' : gap > WORD_GAP ? ' ' : ''}${text}`
    })
    .join('')
}

function cellsOf(line: readonly Piece[], wordGap: number): LayoutCell[] {
  const cells: LayoutCell[] = []
  for (const [at, { text, x, width, height, cell }] of line.entries()) {
    const last = cell === line[at - 1]?.cell ? cells.at(-1) : undefined
    const gap = x - (last?.x1 ?? Number.NEGATIVE_INFINITY)
    if (last && gap <= Math.max(CELL_GAP, wordGap * height)) {
      last.s += `${gap > 0.8 ? ' ' : ''}${text}`
      last.x1 = x + width
    } else cells.push({ s: text, x0: x, x1: x + width })
  }
  return cells
    .map(({ s, x0, x1 }) => ({ s: s.replace(/\s+/g, ' ').trim(), x0: tenths(x0), x1: tenths(x1) }))
    .filter(({ s }) => s !== '')
}
