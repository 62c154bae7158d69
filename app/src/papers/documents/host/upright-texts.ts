// The texts of a PDF page by the direction that they are written in. Tables are often printed sideways: each
// direction is turned upright, and the one with most texts comes first.
import type { Point } from '../common/drawn-page.ts'
import { type Matrix, mapped } from './matrix.ts'
import type { PageText } from './page-texts.ts'
import type { Piece } from './pieces.ts'
import { withSymbols } from './symbol-fonts.ts'

/** Turn texts upright that read to the right, up, upside down and down. */
const TURNS: readonly Matrix[] = [
  [1, 0, 0, 1, 0, 0],
  [0, -1, 1, 0, 0, 0],
  [-1, 0, 0, -1, 0, 0],
  [0, 1, -1, 0, 0, 0],
]

export interface UprightTexts {
  /** How the page was turned for them. */
  view: Matrix
  pieces: Piece[]
}

export function uprightTexts(texts: readonly PageText[]): UprightTexts[] {
  const written = texts.filter(({ str }) => str.trim())
  const turns = Map.groupBy(written, ({ transform: [a, b] }) => (Math.round(Math.atan2(b, a) / (Math.PI / 2)) + 4) % 4)
  return Array.from(turns)
    .sort(([turn, a], [other, b]) => b.length - a.length || turn - other)
    .map(([turn, group]) => ({ view: TURNS[turn]!, pieces: group.map(text => upright(text, TURNS[turn]!)) }))
}

function upright({ str, transform, width }: PageText, view: Matrix): Piece {
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = transform as number[]
  const [x, y] = mapped(view, e, f)
  const height = Math.hypot(c, d) || Math.hypot(a, b) || 8
  const isSlanted = Math.min(Math.abs(a), Math.abs(b)) > 0.1 * Math.hypot(a, b)
  return { text: withSymbols(str), x, y, width, height, ...(isSlanted && { isSlanted }) }
}

/** Where the middle of a text stands when the page is turned for others. */
export function middleIn({ x, y, width, height }: Piece, own: Matrix, view: Matrix): Point {
  // Turned back, a matrix of a turn has its rows and columns exchanged.
  const [a, b, c, d] = own
  return mapped(view, ...mapped([a, c, b, d, 0, 0], x + width / 2, y + height / 4))
}
