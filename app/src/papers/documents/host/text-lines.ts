// Lines of running text, with the columns of a table apart.
import { isJustified, JUSTIFIED_GAP, type Piece, rowsOf, textOf } from './pieces.ts'

export interface Line {
  text: string
  /** Of its baseline, up the page. */
  y: number
}

/** Parts the columns of a table. */
export const GAP = '   '

/** Of the height of the text. */
const COLUMN_GAP = 0.9

/** From the top down. */
export const linesOf = (pieces: readonly Piece[]): Line[] =>
  rowsOf(pieces).map(row => {
    const { y } = row[0]!
    row.sort((a, b) => a.x - b.x)
    const least = isJustified(row) ? JUSTIFIED_GAP : COLUMN_GAP
    return { text: textOf(row, (gap, height) => gap > least * height), y }
  })
