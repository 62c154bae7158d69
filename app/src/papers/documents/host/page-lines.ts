// Puts the texts of a page together to lines, and the texts of a line to cells, as the readers take them:
// a form's label, value and range stay on one line, a table's values under their column.
import type { LayoutCell, LayoutLine } from '../../readers/document.ts'
import { withCentredRows } from './centred-rows.ts'
import { CLOSE, isJustified, JUSTIFIED_GAP, type Piece, rowsOf, textOf } from './pieces.ts'

/** The letters of a typewriter are all as wide, of the height of the text; so is the blank between its words. */
const TYPED_LETTER = 0.6
const TYPED_GAP = 1.4 * TYPED_LETTER
const isTyped = ({ text, width, height }: Piece): boolean =>
  Math.abs(width / text.length / height - TYPED_LETTER) < 0.015

/** From the top down. `wordGap`: how far apart words of one cell stand, of the height of the text. */
export const pageLines = (pieces: readonly Piece[], wordGap = CLOSE): LayoutLine[] =>
  withCentredRows(
    rowsOf(pieces).map(row => row.sort((a, b) => a.x - b.x)),
    wordGap,
  ).map(row => {
    const [{ y, height, table }] = row as [Piece]
    const typed = new Set(row.filter(isTyped))
    const own = isRunningText(row) ? JUSTIFIED_GAP : wordGap
    const gapBefore = (piece: Piece, last: Piece) => (typed.has(piece) && typed.has(last) ? TYPED_GAP : own)
    const text = typed.size === row.length ? textOf(row, (blank, height) => blank > TYPED_GAP * height) : textOf(row)
    return {
      text,
      cells: cellsOf(row, gapBefore),
      y: tenths(y),
      h: tenths(height),
      ...(table !== undefined && { table }),
    }
  })

/** A justified line; the numbers of a table may stand as evenly. */
const isRunningText = (row: readonly Piece[]): boolean =>
  row.length > FEWEST_WORDS &&
  row.filter(({ text }) => /^\p{Ll}+[.,;]?$/u.test(text)).length > row.length / 2 &&
  isJustified(row)
const FEWEST_WORDS = 5

const tenths = (points: number) => Math.round(points * 10) / 10

/** Points. */
const CELL_GAP = 2.5

function cellsOf(line: readonly Piece[], gapBefore: (piece: Piece, last: Piece) => number): LayoutCell[] {
  const cells: LayoutCell[] = []
  for (const [at, piece] of line.entries()) {
    const { text, x, width, height, cell, table } = piece
    const last = cell === line[at - 1]?.cell && table === line[at - 1]?.table ? cells.at(-1) : undefined
    const gap = x - (last?.x1 ?? Number.NEGATIVE_INFINITY)
    if (last && gap <= Math.max(CELL_GAP, gapBefore(piece, line[at - 1]!) * height)) {
      last.s += `${gap > 0.8 ? ' ' : ''}${text}`
      last.x1 = x + width
    } else
      cells.push({
        s: text,
        x0: x,
        x1: x + width,
        ...(table !== undefined && (cell ? { grid: { table, columns: cell.columns, rows: cell.rows } } : { table })),
      })
  }
  return cells
    .map(({ s, x0, x1, ...grid }) => ({ s: s.replace(/\s+/g, ' ').trim(), x0: tenths(x0), x1: tenths(x1), ...grid }))
    .filter(({ s }) => s !== '')
}
