// Lines of running text, with the columns of a table apart.
import { type Piece, rowsOf, textOf } from './page-lines.ts'

export interface Line {
  text: string
  /** Of its baseline, up the page. */
  y: number
}

/** Parts the columns of a table. */
export const GAP = '   '

/** Of the height of the text; in justified lines words stand nearly so far apart. */
const COLUMN_GAP = 0.9

/** From the top down. */
export const linesOf = (pieces: readonly Piece[]): Line[] =>
  rowsOf(pieces).map(row => {
    const { y } = row[0]!
    row.sort((a, b) => a.x - b.x)
    return { text: textOf(row, (gap, height) => gap > COLUMN_GAP * height), y }
  })
