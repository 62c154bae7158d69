// What is seen on a page, however the drawing program wrote it: a wide line can be a stroke, a filled outline,
// a row of triangles or many thin strokes side by side, and so can a dot.
import type { Box, DrawnPage, DrawnPath, Point, Segment } from './drawn-page.ts'
import { filledShapes } from './filled-shapes.ts'
import { boxOf, centreOf, distance } from './geometry.ts'
import { hatching } from './hatching.ts'

/** A straight line with the width in which it is seen. */
export interface Stroke {
  line: Segment
  width: number
  /** Drawn as an area, not with the pen. */
  area: boolean
}

/** A small spot, as high as it is wide or nearly so: solid, or an empty circle. */
export interface Spot {
  box: Box
  isOpen?: boolean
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
  for (const path of joined(paths.filter(({ fill, stroke }) => stroke && !fill))) {
    const ring = ringOf(path)
    // A ring whose pen is as wide as its hole is a dot.
    if (ring && path.lw > 1.2 * ring.radius) spots.push({ box: around(ring.centre, ring.radius + path.lw / 2) })
    else if (ring) {
      rings.push(ring)
      const isEmpty = runs.every(
        ({ x0, y0, x1, y1 }) => distance([(x0 + x1) / 2, (y0 + y1) / 2], ring.centre) > ring.radius,
      )
      if (ring.radius < 8 && isEmpty) spots.push({ box: around(ring.centre, ring.radius), isOpen: true })
    }
    if (path.segs.length <= 1 && path.lw > 2 && distance(path.pts[0]!, path.pts.at(-1)!) < path.lw / 4)
      spots.push({ box: around(path.pts[0]!, path.lw / 2) }) // a pen that was only set down
    else if (!ring || path.lw <= 1.2 * ring.radius)
      for (const line of path.segs) strokes.push({ line, width: path.lw, area: false })
  }
  const hatched = hatching(strokes)
  const filled = filledShapes(paths.filter(({ fill }) => fill))
  return {
    strokes: [...hatched.strokes, ...filled.strokes],
    spots: [...spots, ...hatched.spots, ...filled.spots],
    rings,
  }
}

const around = ([x, y]: Point, r: number): Box => [x - r, y - r, x + r, y + r]

/** Some programs break a circle or an outline into arcs that follow each other. */
function joined(paths: DrawnPath[]): DrawnPath[] {
  const whole: DrawnPath[] = []
  for (const path of paths) {
    const last = whole.at(-1)
    const goesOn =
      last && path.curves > 0 && last.curves > 0 && !last.closed && distance(last.pts.at(-1)!, path.pts[0]!) < 0.05
    if (!goesOn) whole.push(path)
    else {
      const pts = [...last.pts, ...path.pts.slice(1)]
      const curves = last.curves + path.curves
      whole[whole.length - 1] = { ...last, pts, segs: [...last.segs, ...path.segs], curves, bbox: boxOf(pts) }
    }
  }
  return whole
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
