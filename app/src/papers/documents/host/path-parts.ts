// Reads a path as the PDF library writes it: its points, and the straight lines that it looks like.
import type { DrawnPath, Point } from '../common/drawn-page.ts'
import { type Matrix, mapped } from './matrix.ts'

// How the library writes a path: these numbers, each followed by its points.
const MOVE = 0
const LINE = 1
const CURVE = 2
const QUADRATIC = 3
export const CLOSE = 4

const CHORDS = 6

type Part = Pick<DrawnPath, 'pts' | 'segs' | 'closed' | 'curves'>

/** The parts of a path, each begun by a move. */
export function partsOf(data: Float32Array, end: number, matrix: Matrix): Part[] {
  const parts: Part[] = []
  let part: Part | undefined
  let at: Point = [0, 0]
  const begin = (point: Point): Part => {
    const begun = { pts: [point], segs: [], closed: false, curves: 0 }
    parts.push(begun)
    return begun
  }
  const lineTo = (point: Point) => {
    part!.segs.push([at, point])
    at = point
  }
  for (let i = 0; i < end; ) {
    const operator = data[i++]
    const point = (): Point => {
      i += 2
      return mapped(matrix, data[i - 2]!, data[i - 1]!)
    }
    if (operator === MOVE) {
      at = point()
      part = begin(at)
    } else if (operator === LINE) {
      const to = point()
      if (part) {
        lineTo(to)
        part.pts.push(to)
      } else {
        part = begin(to)
        at = to
      }
    } else if (operator === CURVE || operator === QUADRATIC) {
      const from = at
      const one = point()
      const two = operator === CURVE ? point() : one
      const to = point()
      part ??= begin(from)
      for (let chord = 1; chord <= CHORDS; chord++) lineTo(onCurve([from, one, two, to], chord / CHORDS))
      part.pts.push(one, two, to)
      part.curves++
    } else if (operator === CLOSE && part) {
      const [start] = part.pts
      if (at[0] !== start![0] || at[1] !== start![1]) lineTo(start!)
      part.closed = true
    }
  }
  return parts
}

function onCurve([a, b, c, d]: [Point, Point, Point, Point], t: number): Point {
  const s = 1 - t
  const [i, j, k, l] = [s * s * s, 3 * s * s * t, 3 * s * t * t, t * t * t]
  return [i * a[0] + j * b[0] + k * c[0] + l * d[0], i * a[1] + j * b[1] + k * c[1] + l * d[1]]
}
