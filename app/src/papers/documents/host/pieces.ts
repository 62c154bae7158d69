// The texts of a page as a PDF gives them, or a scan: single words or parts of a line. They are put together here.
import type { Box } from '../common/drawn-page.ts'
import type { Cell } from './table-rows.ts'

/** Lengths are points; y grows up the upright page. */
export interface Piece {
  text: string
  x: number
  /** Of the baseline. */
  y: number
  width: number
  height: number
  /** Written neither level nor upright, as the headings of narrow columns are. */
  isSlanted?: boolean
  /** The drawn cell around it: texts of two cells are apart, however close they stand. */
  cell?: Cell
  /** The place of its drawn table among those of the page. */
  table?: number
}

export const boxOf = ({ x, y, width, height }: Piece): Box => [x, y, x + width, y + height]

/** Of the height of the text. */
export const CLOSE = 0.45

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

/** Gaps in points. */
const COLUMN_GAP = 12
const WORD_GAP = 1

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

/** The words of a justified line stand up to so far apart, of the height of the text, but all of them alike. */
export const JUSTIFIED_GAP = 2

export function isJustified(row: readonly Piece[]): boolean {
  const gaps = row
    .slice(1)
    .map(({ x }, at) => x - row[at]!.x - row[at]!.width)
    // The letters "ff" may be a text of their own.
    .filter(gap => gap > WORD_GAP)
  return gaps.length > 2 && Math.max(...gaps) - Math.min(...gaps) < 0.3 * row[0]!.height
}
