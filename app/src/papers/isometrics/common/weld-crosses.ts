// Many offices mark a field weld by a cross on the pipe, without any dot.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import {
  around,
  centreOf,
  direction,
  distance,
  dot,
  lengthOf,
  middle,
  segDist,
} from '../../documents/common/geometry.ts'
import type { Spot, Stroke } from './ink.ts'
import { endsNear, linesNear } from './near-lines.ts'

export interface Cross {
  centre: Point
  arms: [Stroke, Stroke]
}

/** Two short lines that halve each other and whose ends are free: those of a valve's symbol meet its sides. */
export const crossesIn = (strokes: Stroke[]): Cross[] => {
  const isFree = freeEnds(strokes)
  return halvingEachOther(strokes).filter(({ arms }) => {
    const [one, two] = arms.map(({ line }) => lengthOf(line)) as [number, number]
    const isSquare = Math.abs(dot(direction(...arms[0].line), direction(...arms[1].line))) < 0.75
    return isSquare && Math.abs(one - two) < 0.25 * one && arms.every(arm => arm.line.every(end => isFree(end, arm)))
  })
}

/** Where the two halves of a valve's symbol meet, drawn as two triangles or in one line. A dot there is no weld. */
export function heartsOfValves(strokes: Stroke[]): Point[] {
  const short = strokes.filter(isShort).map(({ line }) => line)
  const near = endsNear(short)
  const from = (point: Point) =>
    near(point, TOUCH).flatMap(at => {
      const [a, b] = short[at]!
      return distance(a, point) < TOUCH ? [b] : distance(b, point) < TOUCH ? [a] : []
    })
  // In one line, a side leads from each end of one diagonal to an end of the other, at once or by way of the pipe.
  const crossed = halvingEachOther(strokes).filter(({ arms: [one, two] }) => {
    const isCorner = (point: Point) => two.line.some(corner => distance(corner, point) < TOUCH)
    return one.line.every(end => from(end).some(other => isCorner(other) || from(other).some(isCorner)))
  })
  // The tips of triangles, each with the middle of the side across.
  const tips = short.flatMap(([a, b]) => {
    const others = from(b)
    return from(a)
      .filter(tip => distance(tip, b) > TOUCH && others.some(other => distance(other, tip) < TOUCH))
      .map((tip): Segment => [tip, middle([a, b])])
  })
  const nearTips = endsNear(tips.map(([tip]) => [tip, tip]))
  const met = tips.filter(([tip, side]) =>
    nearTips(tip, TOUCH).some(
      at => distance(tips[at]![0], tip) < TOUCH && dot(direction(tip, side), direction(tip, tips[at]![1])) < -0.9,
    ),
  )
  return [...crossed.map(({ centre }) => centre), ...met.map(([tip]) => tip)]
}

const TOUCH = 0.3

const isShort = ({ line }: Stroke): boolean => lengthOf(line) > 2.5 && lengthOf(line) < 30

export function freeEnds(strokes: Stroke[]): (end: Point, own: Stroke) => boolean {
  const touching = endsNear(strokes.map(({ line }) => line))
  return (end, own) =>
    touching(end, TOUCH).every(at => {
      const other = strokes[at]!
      return other === own || other.line.every(point => distance(point, end) > TOUCH)
    })
}

function halvingEachOther(strokes: Stroke[]): Cross[] {
  const short = strokes.filter(isShort)
  const near = endsNear(short.map(({ line }) => [middle(line), middle(line)]))
  return short.flatMap((stroke, at) => {
    const { line } = stroke
    const [length, centre] = [lengthOf(line), middle(line)]
    return near(centre, 0.1 * length)
      .filter(other => other > at)
      .map(other => short[other]!)
      .filter(
        other =>
          distance(middle(other.line), centre) < 0.1 * length &&
          Math.abs(dot(direction(...other.line), direction(...line))) < 0.95,
      )
      .map(other => ({ centre, arms: [stroke, other] as [Stroke, Stroke] }))
  })
}

/** Tells of an empty circle whether it has a cross in it. */
export const withCross = (spot: Spot, crosses: Cross[]): Spot => {
  const [x0, , x1] = spot.box
  const isInside = ({ centre }: Cross) => distance(centre, centreOf(spot.box)) < 0.15 * (x1 - x0)
  return spot.isOpen && crosses.some(isInside) ? { ...spot, isCross: true } : spot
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
    const isMarked = dots.some(({ box }) => distance(centreOf(box), centre) < 0.3 * r)
    return isOver && !isMarked ? { box: around(centre, r), isCross: true } : []
  })
}

const isAcross = ({ line }: Stroke, pipe: Stroke['line']): boolean =>
  Math.abs(dot(direction(...line), direction(...pipe))) < 0.985
