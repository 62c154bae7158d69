// Running text that is set in two columns: the left one is read before the right one.
import { type Piece, rowsOf } from './pieces.ts'
import { type Line, linesOf } from './text-lines.ts'

/** From the top down; where there are two columns, the lines of the right one follow those of the left one. */
export function linesInColumns(pieces: readonly Piece[]): Line[] {
  const gutter = gutterOf(pieces)
  if (gutter === undefined) return linesOf(pieces)
  const lines: Line[] = []
  let [left, right]: [Piece[], Piece[]] = [[], []]
  const flush = () => {
    const inOrder = [...linesOf(left), ...linesOf(right)]
    // Each gets the place that its turn has, so that what else stands on the page finds its own.
    const places = inOrder.map(({ y }) => y).sort((a, b) => b - a)
    lines.push(...inOrder.map(({ text }, at) => ({ text, y: places[at]! })))
    ;[left, right] = [[], []]
  }
  for (const row of rowsOf(pieces)) {
    if (row.some(({ x, width }) => x < gutter && x + width > gutter)) {
      flush()
      lines.push(...linesOf(row))
    } else for (const piece of row) (piece.x < gutter ? left : right).push(piece)
  }
  flush()
  return lines
}

/** Half of its width, in points. Words stand closer. */
const HALF = 5
/** Fewer signs beside it are no column of text. */
const LEAST_TEXT = 400

const isAcross = ({ x, width }: Piece, gutter: number): boolean => x < gutter + HALF && x + width > gutter - HALF

/** The strip near the middle of the page that hardly a line reaches over. */
function gutterOf(pieces: readonly Piece[]): number | undefined {
  const rows = rowsOf(pieces)
  const start = Math.min(...pieces.map(({ x }) => x))
  const width = Math.max(...pieces.map(({ x, width }) => x + width)) - start
  const across = (gutter: number) => rows.filter(row => row.some(piece => isAcross(piece, gutter))).length
  // A footer may stand across the gutter, and none across the gap between the letters and texts of one column.
  const [gutter = 0, count = 0] = Array.from({ length: 101 }, (_, at) => {
    const share = 0.35 + at * 0.003
    const strip = start + width * share
    const count = across(strip)
    return [strip, count, count + Math.abs(share - 0.5) * 0.5 * rows.length] as const
  }).reduce((best, one) => (one[2] < best[2] ? one : best))
  const signs = (isLeft: boolean) =>
    pieces.filter(({ x }) => x < gutter === isLeft).reduce((sum, { text }) => sum + text.length, 0)
  return count * 4 < rows.length && signs(true) > LEAST_TEXT && signs(false) > LEAST_TEXT ? gutter : undefined
}
