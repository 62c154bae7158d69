// Finds texts that are drawn as lines, letter by letter, as many drawing programs plot them.
import type { Box, DrawnPath, Segment } from '../../documents/common/drawn-page.ts'
import { boxAround, boxOf, direction, lengthOf } from '../../documents/common/geometry.ts'
import { hangingTogether } from '../../documents/common/hanging-together.ts'
import { endsNear } from './near-lines.ts'

/** A level line of text that nobody has read yet. */
export interface StrokeText {
  box: Box
  lines: Segment[]
}

/** More small figures are no text of a drawing, and would take minutes to read. */
const MOST_LETTERS = 8000
const MOST_TEXTS = 500

/** Points. Smaller is dirt, larger is a symbol or the drawing itself. */
const SMALLEST = 1.5
const LARGEST = 22

interface Letter {
  box: Box
  lines: Segment[]
}

export function strokeTexts(paths: DrawnPath[]): StrokeText[] {
  const short = paths
    .filter(({ fill, bbox }) => !fill && bbox[2] - bbox[0] < LARGEST && bbox[3] - bbox[1] < LARGEST)
    .flatMap(({ segs }) => segs)
  const figures = lettersOf(short)
  if (figures.length > MOST_LETTERS) return []
  const letters = withoutSymbols(figures)
  // Letters of one text are as high as each other, or lower: points, dashes and quotes.
  const rows: Letter[][] = []
  for (const letter of letters.sort((a, b) => a.box[0] - b.box[0])) {
    const row = rows.findLast(one => follows(one, letter))
    if (row) row.push(letter)
    else rows.push([letter])
    if (rows.length > MOST_TEXTS) return []
  }
  return rows
    .map(row => ({ box: boxAround(row.map(({ box }) => box)), lines: row.flatMap(({ lines }) => lines) }))
    .filter(({ box }) => box[3] - box[1] > SMALLEST)
}

/** No title is higher, in letters of the usual height; crosses of field welds are. */
const HIGHEST = 2.5

/** Letters are as high as many others, or lower. Short leaders, arrows and the frames around numbers are not. */
function withoutSymbols(figures: Letter[]): Letter[] {
  const heights = figures.map(({ box }) => box[3] - box[1])
  const countAlike = (height: number) => heights.filter(other => Math.abs(other - height) < 0.06 * height).length
  const alike = heights.map(height => (height > SMALLEST ? countAlike(height) : 0))
  const usual = heights[alike.indexOf(Math.max(...alike))] ?? 0
  // The bar of an A is a figure of its own, but no letter holds another.
  const whole = figures.filter((_, at) => heights[at]! > 0.6 * usual)
  const holdsLetter = ({ box: [x0, y0, x1, y1] }: Letter) =>
    whole.some(({ box: [a, b, c, d] }) => a > x0 && b > y0 && c < x1 && d < y1)
  /** The leg of an R is a figure of its own, too. */
  const isAlone = (figure: Letter) =>
    whole.every(other => other === figure || !isWithin(figure.box, other.box, 0.15 * usual))
  return figures.filter((figure, at) => {
    const height = heights[at]!
    const isHigh = height > usual && (alike[at]! < 8 || height > HIGHEST * usual)
    return !isHigh && !holdsLetter(figure) && !(isSloping(figure, usual) && isAlone(figure))
  })
}

const isWithin = ([x0, y0, x1, y1]: Box, [a, b, c, d]: Box, room: number): boolean =>
  x0 > a - room && y0 > b - room && x1 < c + room && y1 < d + room

/** A single line, which is a letter only as the slash, or when it is as short as a comma: else it is a leader. */
function isSloping({ lines }: Letter, usual: number): boolean {
  if (lines.length > 1 || lengthOf(lines[0]!) < 0.4 * usual) return false
  const [ux, uy] = direction(...lines[0]!)
  const isSlash = ux * uy < 0 && Math.abs(uy) > 0.7 && lengthOf(lines[0]!) > 0.8 * usual
  return Math.min(Math.abs(ux), Math.abs(uy)) > 0.05 && !isSlash
}

function follows(row: Letter[], { box }: Letter): boolean {
  const [, y0, x1, y1] = boxAround(row.slice(-12).map(letter => letter.box))
  const height = Math.max(y1 - y0, box[3] - box[1])
  const gap = box[0] - x1
  const isLevel =
    Math.min(y1, box[3]) - Math.max(y0, box[1]) > -0.1 * height &&
    Math.max(y1, box[3]) - Math.min(y0, box[1]) < 1.25 * height
  return isLevel && gap < 1.7 * height && gap > -1.2 * height
}

/** Lines that touch each other. */
function lettersOf(lines: Segment[]): Letter[] {
  const near = endsNear(lines)
  const groups = hangingTogether(
    lines.length,
    at => lines[at]!.flatMap(end => near(end, 0.1)),
    (at, other) =>
      lines[at]!.some(([x, y]) => lines[other]!.some(([a, b]) => Math.abs(a - x) + Math.abs(b - y) < 0.15)),
  )
  return groups.flatMap((group): Letter[] => {
    const own = group.map(at => lines[at]!)
    const box = boxOf(own.flat())
    return box[2] - box[0] < LARGEST && box[3] - box[1] < LARGEST ? [{ box, lines: own }] : []
  })
}
