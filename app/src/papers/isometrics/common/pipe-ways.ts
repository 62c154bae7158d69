// How pipe runs on an isometric: on the three axes of the drawing, or off them but straight on through its welds.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import {
  ahead,
  centreOf,
  cross,
  direction,
  distance,
  dot,
  lengthOf,
  middle,
  segDist,
} from '../../documents/common/geometry.ts'
import type { Spot, Stroke } from './ink.ts'
import { endsNear, linesNear } from './near-lines.ts'

/** Longest gap that a valve leaves in the pipe. */
export const VALVE = 75

export const isOnAxis = ({ line }: Stroke): boolean =>
  lengthOf(line) > 5 && (isSlanted(line) || Math.abs(direction(...line)[0]) < 0.01)

/** 30 degrees up or down, as both slanted axes run. */
export function isSlanted([from, to]: Segment): boolean {
  const [ux, uy] = direction(from, to)
  return Math.abs(Math.abs(uy) - 0.5) < 0.035 && Math.abs(ux) > 0.8
}

/** As tables and frames do, and pipe that is turned by 45 degrees on the ground. */
export const isLevel = (line: Segment): boolean => Math.abs(direction(...line)[1]) < 0.01

/** What may be pipe by the way it runs. Leaders and crosses touch the dots too, but run otherwise. */
export const likePipe = (strokes: Stroke[], spots: Spot[]): Stroke[] => [
  ...strokes.filter(isOnAxis),
  ...throughDots(
    strokes.filter(stroke => lengthOf(stroke.line) > 5 && !isOnAxis(stroke)),
    spots,
  ),
]

/** A line that leaves a dot. */
interface Way {
  stroke: Stroke
  from: Point
  way: Point
}

/** Leaders end in a dot; pipe goes straight on behind it, or behind the valve that is welded there. */
function throughDots(strokes: Stroke[], spots: Spot[]): Stroke[] {
  const near = linesNear(strokes.map(({ line }) => line))
  const ways = spots.flatMap(({ box }) => {
    const centre = centreOf(box)
    return near(centre, 1).flatMap(at => waysFrom(centre, strokes[at]!))
  })
  const nearDots = endsNear(
    ways.map(({ from }) => [from, from]),
    VALVE,
  )
  const through = ways.filter(one => nearDots(one.from, VALVE).some(at => goesOnIn(one, ways[at]!)))
  return [...new Set(through.map(({ stroke }) => stroke))]
}

/** One, or two when the line passes through the dot. Plates and crosses have the dot in their middle. */
function waysFrom(from: Point, stroke: Stroke): Way[] {
  const { line } = stroke
  if (segDist(from, line).d >= 0.5 || distance(from, middle(line)) <= 1) return []
  return line.filter(end => distance(end, from) > 3).map(end => ({ stroke, from, way: direction(from, end) }))
}

function goesOnIn({ from, way }: Way, other: Way): boolean {
  const gap = distance(from, other.from)
  const isAhead = gap < 1 || (gap < VALVE && dot(direction(from, other.from), other.way) > 0.999)
  return isAhead && dot(way, other.way) < -0.999
}

export interface End {
  end: Point
  /** In which the pipe would go on. */
  way: Point
}

/** From its ends to the corner. */
const WIDEST_BEND = 60

/** The corner at which two ends of pipe look, when it lies as far from both: there the pipe bends. */
export function bendBetween(one: End, other: End): Point | undefined {
  const between: Point = [other.end[0] - one.end[0], other.end[1] - one.end[1]]
  const turn = cross(one.way, other.way)
  const [far, otherFar] = [cross(between, other.way) / turn, cross(between, one.way) / turn]
  const isBend = Math.abs(turn) > 0.2 && far > 1 && far < WIDEST_BEND && Math.abs(far - otherFar) < 0.1 * far
  return isBend ? ahead(one.end, one.way, far) : undefined
}
