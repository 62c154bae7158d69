// Upright headings of a table without drawn lines. What stands below them tells that they head columns: each is set
// level over its own, as if there were room.

import type { Piece } from './pieces.ts'
import { LONGEST, wholeText } from './turned-headings.ts'
import { middleIn, type UprightTexts } from './upright-texts.ts'

/** A text written upwards or downwards, by its place on the page as it is turned for the others. */
interface Upright {
  piece: Piece
  x: number
  top: number
  foot: number
}

/** Points: so far below the headings the first rows stand, and a short heading above the foot of a long one. */
const FIRST_ROWS = 45
const TALLEST = 150
/** Two lines of one heading stand so close, of the height of the text. */
const LINE = 1.5

/** The headings among the turned texts, and what stands elsewhere. */
export function headingsOverValues(
  { view, pieces: level }: UprightTexts,
  turned: readonly UprightTexts[],
): { headings: Piece[]; others: Piece[][] } {
  const headings: Piece[] = []
  const others = turned.map(({ view: own, pieces }) => {
    const uprights = pieces
      .filter(({ text, isSlanted }) => text.trim().length <= LONGEST && !isSlanted)
      .map((piece): Upright => {
        const [x, y] = middleIn(piece, own, view)
        return { piece, x, top: y + piece.width / 2, foot: y - piece.width / 2 }
      })
      .filter(text => isOver(text, level, text.foot - TALLEST))
    const used = new Set<Piece>()
    for (const band of besideEachOther(uprights)) {
      const heads = overValues(band, level)
      headings.push(...levelled(heads))
      for (const { piece } of heads) used.add(piece)
    }
    return pieces.filter(piece => !used.has(piece))
  })
  return { headings, others }
}

const footOf = (texts: readonly Upright[]): number => Math.min(...texts.map(({ foot }) => foot))

/** The texts of each height of the page. */
function besideEachOther(texts: readonly Upright[]): Upright[][] {
  const bands: Upright[][] = []
  for (const text of texts.toSorted((a, b) => b.top - a.top)) {
    const last = bands.at(-1)
    if (last && text.top > footOf(last)) last.push(text)
    else bands.push([text])
  }
  return bands
}

/** Whether something stands below a text, down to some height of the page. */
const isOver = ({ x, foot, piece: { height } }: Upright, level: readonly Piece[], lowest: number): boolean =>
  level.some(one => one.y < foot && one.y > lowest && one.x - height < x && one.x + one.width + height > x)

/** Those from the first with a value below it to the last; one alone may name the rows beside it. */
function overValues(band: readonly Upright[], level: readonly Piece[]): Upright[] {
  const foot = footOf(band)
  const heads = band.filter(text => isOver({ ...text, foot }, level, foot - FIRST_ROWS))
  const places = heads.map(({ x }) => x)
  const [first, last] = [Math.min(...places), Math.max(...places)]
  const isTable = heads.length > 1 && heads.length * 2 > band.length && last - first > LINE * heads[0]!.piece.height
  return isTable ? band.filter(({ x }) => x >= first && x <= last) : []
}

/** On one line at the foot of all. */
function levelled(heads: readonly Upright[]): Piece[] {
  const foot = footOf(heads)
  const columns: Upright[][] = []
  for (const head of heads.toSorted((a, b) => a.x - b.x)) {
    const last = columns.at(-1)
    if (last && head.x - last.at(-1)!.x < LINE * head.piece.height) last.push(head)
    else columns.push([head])
  }
  return columns.map(lines => {
    const pieces = lines.map(({ piece }) => piece)
    const [{ height }] = pieces as [Piece]
    const [left, right] = [lines[0]!.x - height / 2, lines.at(-1)!.x + height / 2]
    return { ...pieces[0]!, text: wholeText(pieces), x: left, y: foot, width: right - left }
  })
}
