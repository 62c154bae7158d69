// Some offices draw valves and reducers with the pen of the pipe.
import { centreOf, distance, lengthOf } from '../../documents/common/geometry.ts'
import { hangingTogether } from '../../documents/common/hanging-together.ts'
import type { Spot, Stroke } from './ink.ts'
import { endsNear } from './near-lines.ts'
import { isOnAxis } from './pipe-ways.ts'

/** Of the lines of a fitting, in points. */
export const LONGEST_SYMBOL = 30

/** Short lines off the axes are pipe where they go on from it, as those of a bend do. The outline of a fitting only crosses it. */
export function withoutFittings(strokes: Stroke[], dots: Spot[]): Stroke[] {
  const isShort = (stroke: Stroke) => lengthOf(stroke.line) < LONGEST_SYMBOL && !isOnAxis(stroke)
  const short = strokes.filter(isShort)
  const pipe = strokes.filter(stroke => !isShort(stroke))
  const near = endsNear(short.map(({ line }) => line))
  const nearPipe = endsNear(pipe.map(({ line }) => line))
  const nearDots = endsNear(dots.map(({ box }) => [centreOf(box), centreOf(box)]))
  const groups = hangingTogether(
    short.length,
    at => short[at]!.line.flatMap(end => near(end, 0.5)),
    (at, other) => short[at]!.line.some(end => short[other]!.line.some(start => distance(start, end) < 0.5)),
  )
  const goesOn = (stroke: Stroke) =>
    stroke.line.some(
      end =>
        nearPipe(end, 1.5).some(at => pipe[at]!.line.some(start => distance(start, end) < 1.5)) ||
        nearDots(end, 1).some(at => distance(centreOf(dots[at]!.box), end) < 1),
    )
  return [
    ...pipe,
    ...groups
      .map(group => group.map(at => short[at]!))
      .filter(group => group.some(goesOn))
      .flat(),
  ]
}
