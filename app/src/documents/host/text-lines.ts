// Puts the pieces of text of a page together to lines.

/** Lengths are points, y grows up the page. */
export interface Piece {
  text: string
  x: number
  y: number
  width: number
  height: number
}

export interface Line {
  text: string
  y: number
}

/** Parts the columns of a table. */
export const GAP = '   '

/** Of the height of the text; in justified lines words stand nearly so far apart. */
const COLUMN_GAP = 0.9
const WORD_GAP = 1

/** From the top down. */
export const linesOf = (pieces: readonly Piece[]): Line[] =>
  rowsOf(pieces).map(row => ({ text: textOf(row), y: row[0]!.y }))

/** The pieces that stand beside each other, from left to right. */
export function rowsOf(pieces: readonly Piece[]): Piece[][] {
  const rows: Piece[][] = []
  for (const piece of pieces.toSorted((a, b) => b.y - a.y || a.x - b.x)) {
    // Further up a row cannot take it: pieces come from the top down.
    const row = rows.slice(-3).find(([first]) => isBeside(first!, piece))
    if (row) row.push(piece)
    else rows.push([piece])
  }
  return rows.map(row => row.sort((a, b) => a.x - b.x))
}

const isBeside = (first: Piece, piece: Piece): boolean =>
  Math.abs(first.y - piece.y) < Math.max(3, 0.45 * Math.min(first.height, piece.height))

function textOf(row: readonly Piece[]): string {
  let end = Number.POSITIVE_INFINITY
  return row
    .map(({ text, x, width, height }) => {
      const gap = x - end
      end = x + width
      return `${gap > COLUMN_GAP * height ? GAP : gap > WORD_GAP ? ' ' : ''}${text}`
    })
    .join('')
}
