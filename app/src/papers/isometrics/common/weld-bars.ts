// Some offices mark a weld by a short bar across the pipe. Flanges are drawn as such bars, too: these come in pairs, or
// close the end of the pipe.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import {
  ahead,
  around,
  cross,
  direction,
  distance,
  doCross,
  lengthOf,
  middle,
  segDist,
} from '../../documents/common/geometry.ts'
import type { Spot, Stroke } from './ink.ts'
import { linesNear } from './near-lines.ts'
import { freeEnds } from './weld-crosses.ts'

const [SHORTEST, LONGEST] = [3, 20]
/** A single one may be anything. */
const LEAST = 2

/** Only for sheets on which no dot marks a weld. */
export function barsOn(pipe: Stroke[], strokes: Stroke[]): Spot[] {
  const nearPipe = linesNear(pipe.map(({ line }) => line))
  const isFree = freeEnds(strokes)
  const isBar = (stroke: Stroke) => {
    const { line } = stroke
    const length = lengthOf(line)
    if (length < SHORTEST || length > LONGEST || !line.every(end => isFree(end, stroke))) return false
    return nearPipe(middle(line), 2).some(at => isHalvedBy(line, pipe[at]!))
  }
  const bars = strokes.filter(isBar).map(({ line }) => line)
  const alike = bars.map(bar => bars.filter(other => Math.abs(lengthOf(other) - lengthOf(bar)) < 0.1 * lengthOf(bar)))
  const [most = []] = alike.sort((a, b) => b.length - a.length)
  const nearLines = linesNear(strokes.map(({ line }) => line))
  const goesOn = (bar: Segment) => {
    const own = pipe.filter(({ line }) => segDist(middle(bar), line).d < 1).map(({ line }) => line)
    return own.some(line => [-1, 1].every(side => isSeenBehind(middle(bar), line, side, strokes, nearLines, bar)))
  }
  const welds = most.filter(bar => !bars.some(other => other !== bar && isPairOf(bar, other)) && goesOn(bar))
  return welds.length < LEAST ? [] : welds.map(bar => ({ box: around(middle(bar), lengthOf(bar) / 4) }))
}

function isHalvedBy(bar: Segment, { line, width }: Stroke): boolean {
  const isAcross = Math.abs(cross(direction(...bar), direction(...line))) > 0.7
  return isAcross && lengthOf(line) > lengthOf(bar) / 2 && segDist(middle(bar), line).d < 0.3 + width / 4
}

/** The two faces of a flanged joint. */
const isPairOf = (bar: Segment, other: Segment): boolean =>
  distance(middle(bar), middle(other)) < 5 && Math.abs(cross(direction(...bar), direction(...other))) < 0.1

/** The pipe itself, or a fitting. */
function isSeenBehind(
  at: Point,
  pipe: Segment,
  side: number,
  strokes: Stroke[],
  near: (point: Point, radius: number) => number[],
  bar: Segment,
): boolean {
  const way = direction(...pipe)
  const next = ahead(at, way, 4 * side)
  const probe: Segment = [ahead(at, way, 1.5 * side), ahead(at, way, 18 * side)]
  return near(middle(probe), 9).some(other => {
    const { line } = strokes[other]!
    return line !== bar && (doCross(probe, line) || segDist(next, line).d < 0.5)
  })
}
