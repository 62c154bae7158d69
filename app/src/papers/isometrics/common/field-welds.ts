// A field weld is drawn as a dot with a cross over it, with a ring or a square around it, or with a flag on it.
import type { DrawnPath, Point, Segment } from '../../documents/common/drawn-page.ts'
import { centreOf, direction, distance, dot, lengthOf, middle, segDist } from '../../documents/common/geometry.ts'
import type { Ink } from './ink.ts'
import { filledTriangles } from './leaders.ts'
import { linesNear } from './near-lines.ts'
import type { Pipe } from './pipe.ts'
import type { DetectedJoint } from './records.ts'

/** Answers whether a joint is drawn as a field weld. */
export function fieldWeldSymbols(
  { segs, thin, dots }: Pick<Pipe, 'segs' | 'thin' | 'dots'>,
  { rings, spots }: Ink,
  paths: DrawnPath[],
): (joint: DetectedJoint) => boolean {
  const short = thin.filter(line => lengthOf(line) < 40)
  const near = linesNear(short)
  const flags = filledTriangles(paths).flatMap(sides => sides.map(({ base }) => base))
  const squares = spots
    .filter(({ isOpen, hasCorners }) => isOpen && hasCorners)
    .map(({ box }) => ({ centre: centreOf(box), radius: (box[2] - box[0]) / 2 }))
  const frames = [...rings, ...squares]
  const places = dots.map(({ box }) => centreOf(box))
  return joint => {
    const pt = joint.at ?? joint.pt
    const r = joint.at ? 2 : joint.r
    /** The cross of a weld nearby reaches over this one, but is halved by its own dot. */
    const isForeign = (line: Segment) =>
      places.some(place => distance(place, middle(line)) < Math.min(0.3 * r, distance(place, pt)))
    const isRinged =
      joint.source === 'dot' &&
      frames.some(({ centre, radius }) => distance(centre, pt) < 0.5 * r && radius > 1.3 * r && radius < 8 * r)
    // Plates of flanges and valves stand square on the pipe; a cross lies over it.
    const pipe = segs.filter(line => segDist(pt, line).d < r).map(line => direction(...line))
    const lines = near(pt, r)
      .map(at => short[at]!)
      .filter(line => !isForeign(line))
    const arms = lines.flatMap(line => armsOf(line, pt, r))
    // Its pole stands in the dot, and one side of the flag is fast to its upper end.
    const isFlagged = lines.some(pole => {
      const [foot, top] = pole.map(end => distance(end, pt)).sort((a, b) => a - b) as [number, number]
      const holds = (side: Segment) =>
        side.every(end => segDist(end, pole).d < 0.3) && distance(middle(side), pt) > 0.6 * top
      return foot < 1.1 * r && top > 2 * r && flags.some(holds)
    })
    const halved = lines.filter(line => distance(middle(line), pt) < 0.3 * r && lengthOf(line) > 2.4 * r)
    return (
      isRinged ||
      isFlagged ||
      hasAlikeAndSquare(halved) ||
      isCrossed(arms.filter(arm => pipe.every(way => Math.abs(dot(arm, way)) < 0.99)))
    )
  }
}

/** A cross is one even where one of its lines happens to lie along the pipe. */
const hasAlikeAndSquare = (lines: Segment[]): boolean =>
  lines.some(one =>
    lines.some(
      other =>
        Math.abs(dot(direction(...one), direction(...other))) < 0.1 &&
        Math.abs(lengthOf(one) - lengthOf(other)) < 0.1 * lengthOf(one),
    ),
  )

/** What sticks out of the dot: both halves of a line through it, or a line that starts in it. */
function armsOf(line: Segment, pt: Point, r: number): Point[] {
  const [a, b] = line.map(end => distance(end, pt)) as [number, number]
  const [reach, start] = [Math.max(a, b), Math.min(a, b)]
  if (reach < 1.2 * r || reach > 7 * r + 2) return []
  const [ux, uy] = direction(...line)
  const passes = Math.abs((pt[0] - line[0][0]) * uy - (pt[1] - line[0][1]) * ux) < 0.35 * r + 0.2
  if (!passes) return []
  // A leader also runs into the dot, but its two parts are not alike.
  if (Math.abs(a - b) < 0.3 * reach && lengthOf(line) > 1.5 * start)
    return [
      [ux, uy],
      [-ux, -uy],
    ]
  return start < 1.1 * r ? [direction(pt, a > b ? line[0] : line[1])] : []
}

/** Four arms, two by two opposite each other and square. */
function isCrossed(arms: Point[]): boolean {
  const has = ([x, y]: Point) => arms.some(arm => dot(arm, [x, y]) > 0.97)
  return arms.some(([x, y]) => has([-x, -y]) && has([-y, x]) && has([y, -x]))
}
