// Many offices mark a field weld by a cross on the pipe, without any dot.
import type { Point } from './drawn-page.ts'
import { direction, distance, dot, lengthOf, middle, segDist } from './geometry.ts'
import type { Spot, Stroke } from './ink.ts'
import { endsNear, linesNear } from './near-lines.ts'

export interface Cross {
  centre: Point
  arms: [Stroke, Stroke]
}

/** Two short lines that halve each other and whose ends are free: those of a valve's symbol meet its sides. */
export function crossesIn(strokes: Stroke[]): Cross[] {
  const touching = endsNear(strokes.map(({ line }) => line))
  const isFree = (stroke: Stroke) =>
    stroke.line.every(end =>
      touching(end, 0.3).every(at => {
        const other = strokes[at]!
        return other === stroke || other.line.every(point => distance(point, end) > 0.3)
      }),
    )
  const short = strokes.filter(stroke => lengthOf(stroke.line) > 2.5 && lengthOf(stroke.line) < 30 && isFree(stroke))
  const near = endsNear(short.map(({ line }) => [middle(line), middle(line)]))
  return short.flatMap((stroke, at) => {
    const { line } = stroke
    const [length, centre] = [lengthOf(line), middle(line)]
    const other = near(centre, 0.1 * length)
      .filter(other => other > at)
      .map(other => short[other]!)
      .find(
        other =>
          distance(middle(other.line), centre) < 0.1 * length &&
          Math.abs(lengthOf(other.line) - length) < 0.25 * length &&
          Math.abs(dot(direction(...other.line), direction(...line))) < 0.75,
      )
    return other ? { centre, arms: [stroke, other] } : []
  })
}

/** The crosses that lie over the pipe, not along it, where no dot marks the weld already. */
export function crossesOn(pipe: Stroke[], crosses: Cross[], dots: Spot[]): Spot[] {
  const near = linesNear(pipe.map(({ line }) => line))
  return crosses.flatMap(({ centre, arms }) => {
    const r = lengthOf(arms[0].line) / 2
    const under = near(centre, r)
      .map(at => pipe[at]!)
      .filter(({ line, width }) => lengthOf(line) > 0.8 * r && segDist(centre, line).d < width / 2 + 0.15 * r)
    const isOver = under.length > 0 && under.every(({ line }) => arms.every(arm => isAcross(arm, line)))
    const isMarked = dots.some(({ box }) => distance([(box[0] + box[2]) / 2, (box[1] + box[3]) / 2], centre) < r)
    const [x, y] = centre
    return isOver && !isMarked ? { box: [x - r, y - r, x + r, y + r], isCross: true } : []
  })
}

const isAcross = ({ line }: Stroke, pipe: Stroke['line']): boolean =>
  Math.abs(dot(direction(...line), direction(...pipe))) < 0.96
