// What is seen on a page, however the drawing program wrote it: a wide line can be a stroke, a filled outline,
// a row of triangles or many thin strokes side by side, and so can a dot.
import type { Box, DrawnPage, DrawnPath, Point, Segment, TextRun } from '../../documents/common/drawn-page.ts'
import { around, boxOf, centreOf, distance, sidesOf } from '../../documents/common/geometry.ts'
import { filledShapes, isSquare } from './filled-shapes.ts'
import { hatching } from './hatching.ts'
import { withDottedPairs } from './two-line-pipe.ts'
import { heartsOfValves } from './weld-crosses.ts'

/** A straight line with the width in which it is seen. */
export interface Stroke {
  line: Segment
  width: number
  /** Drawn as an area, not with the pen. */
  area: boolean
  /** Width of the pen that filled it with strokes. */
  pen?: number
}

/** A small spot, as high as it is wide or nearly so: solid, an empty circle, or a cross. */
export interface Spot {
  box: Box
  isOpen?: boolean
  isCross?: boolean
  /** A square or a diamond. */
  hasCorners?: boolean
  /** From side to side, where it may lie askew in its box: the pieces of a round bend are as wide as the pipe. */
  breadth?: number
}

/** An empty circle. */
export interface Ring {
  centre: Point
  radius: number
}

export interface Ink {
  strokes: Stroke[]
  spots: Spot[]
  rings: Ring[]
}

export function inkOf({ paths, runs }: Pick<DrawnPage, 'paths' | 'runs'>): Ink {
  const rings: Ring[] = []
  const spots: Spot[] = []
  const strokes: Stroke[] = []
  for (const path of paths.filter(({ fill, stroke }) => stroke && !fill)) {
    const dot = penDot(path)
    if (dot) {
      spots.push({ box: dot })
      continue
    }
    for (const line of path.segs) strokes.push({ line, width: path.lw, area: false })
    const ring = ringOf(path)
    if (ring) rings.push(ring)
    const mark = ring ?? squareOf(path)
    if (!mark || mark.radius > 8) continue
    const isEmpty = runs.every(run => !isWithin(run, mark))
    if (isEmpty) spots.push({ box: around(mark.centre, mark.radius), isOpen: true, hasCorners: !ring })
  }
  const hatched = hatching(strokes)
  const filled = filledShapes(paths.filter(({ fill }) => fill))
  const all = [...hatched.strokes, ...filled.strokes]
  const hearts = heartsOfValves(all)
  const isHeart = ({ box }: Spot) => hearts.some(heart => distance(heart, centreOf(box)) < 0.15 * (box[2] - box[0]))
  return withDottedPairs({
    strokes: all,
    spots: [...spots, ...hatched.spots, ...filled.spots].filter(spot => !isHeart(spot)),
    rings,
  })
}

/** Texts that do not fit into it lie over it by chance. */
const isWithin = (run: TextRun, { centre, radius }: Ring): boolean =>
  LEAST_FRAME * run.size < 2 * radius &&
  run.x1 - run.x0 < 3 * radius &&
  distance(centreOf(sidesOf(run)), centre) < radius

/** Of a frame around capital letters, in type sizes: they are 0.72 high. */
const LEAST_FRAME = 0.85

/** A dot that the pen makes: where it is only set down, or goes round a hole that is smaller than itself. */
function penDot(path: DrawnPath): Box | undefined {
  const { pts, segs, lw } = path
  if (segs.length <= 1 && lw > 2 && distance(pts[0]!, pts.at(-1)!) < lw / 4) return around(pts[0]!, lw / 2)
  const ring = lw > 0.5 ? ringOf(path) : undefined
  return ring && lw > 1.2 * ring.radius ? around(ring.centre, ring.radius + lw / 2) : undefined
}

/** Empty, as a diamond on the pipe. */
function squareOf({ segs, closed, bbox }: DrawnPath): Ring | undefined {
  if (!closed || !isSquare(segs)) return
  const [x0, y0, x1, y1] = bbox
  return { centre: centreOf(bbox), radius: (x1 - x0 + y1 - y0) / 4 }
}

function ringOf({ segs }: DrawnPath): Ring | undefined {
  if (segs.length < 8) return
  const ends = segs.map(([, to]) => to)
  const box = boxOf(ends)
  const centre = centreOf(box)
  const radius = (box[2] - box[0] + box[3] - box[1]) / 4
  const isRound = radius > 0.5 && ends.every(end => Math.abs(distance(end, centre) - radius) < 0.08 * radius + 0.1)
  const isClosed = distance(segs[0]![0], ends.at(-1)!) < 0.3 * radius
  return isRound && isClosed ? { centre, radius } : undefined
}
