// The dots that mark welds: small spots on the pipe that stick out on both sides of it, all of one size.
import type { Box, Point, Segment } from '../../documents/common/drawn-page.ts'
import {
  centreOf,
  cross,
  direction,
  distance,
  dot,
  lengthOf,
  middle,
  segDist,
} from '../../documents/common/geometry.ts'
import { hangingTogether } from '../../documents/common/hanging-together.ts'
import type { Spot, Stroke } from './ink.ts'
import { endsNear, linesNear } from './near-lines.ts'

/** The spots that sit on these strokes and are wider than they are. Weld dots of one sheet are alike. */
export function dotsOn(strokes: Stroke[], spots: Spot[]): Spot[] {
  const long = strokes.filter(({ line }) => lengthOf(line) > 2)
  // For the few dots of most sheets, an index would take longer than it saves.
  const all = long.map((_, at) => at)
  const near = spots.length < 60 ? () => all : linesNear(long.map(({ line }) => line))
  /** On the line itself, not in a gap of it, as the ball of a valve is. */
  const onLine = new Set<Spot>()
  const on = spots.filter(spot => {
    const { box, isOpen, breadth = Infinity } = spot
    const centre = centreOf(box)
    const size = sizeOf(box)
    return near(centre, 8).some(at => {
      const { line, width } = long[at]!
      const isSticking = Math.min(size, breadth) > 1.25 * width && size < 12 * Math.max(width, 0.7)
      if (!isSticking) return false
      const reach = width / 2 + 0.15 * size
      if (segDist(centre, line).d <= reach) onLine.add(spot)
      // The pipe may stop at an open circle, and goes on behind it.
      return onLine.has(spot) || (isOpen && segDist(centre, line).d < 0.6 * size && offLine(centre, line) < reach)
    })
  })
  const solid = on.filter(({ isOpen }) => !isOpen)
  const usual = usualSize(solid.length ? solid : on)
  const dots: Spot[] = []
  for (const spot of [...solid, ...on.filter(({ isOpen }) => isOpen)]) {
    const size = sizeOf(spot.box)
    const isUsual =
      spot.isOpen && !onLine.has(spot)
        ? Math.abs(size - usual) < 0.25 * usual
        : size > 0.6 * usual && size < 1.7 * usual
    const isNew = dots.every(({ box }) => distance(centreOf(box), centreOf(spot.box)) > 0.35 * usual)
    if (isUsual && isNew) dots.push(spot)
  }
  return dots
}

/**
 * Some offices end dimensions and leaders in dots. They are told by those that lie off the pipe.
 * Answers them all, also where they point at the pipe.
 */
export function arrowDots(pipe: Stroke[], spots: Spot[], thin: Segment[]): Set<Spot> {
  const near = endsNear(thin)
  const endsLine = ({ box }: Spot) => {
    const [centre, size] = [centreOf(box), sizeOf(box)]
    return near(centre, size).some(
      at => lengthOf(thin[at]!) > 2 * size && thin[at]!.some(end => distance(end, centre) < 0.25 * size),
    )
  }
  const isOnPipe = ({ box }: Spot) => pipe.some(({ line }) => segDist(centreOf(box), line).d < sizeOf(box))
  const solid = spots.filter(({ isOpen }) => !isOpen)
  const ends = solid.filter(spot => endsLine(spot) && !isOnPipe(spot))
  return new Set(solid.filter(spot => ends.filter(({ box }) => isAlike(box, spot.box)).length > 1 && endsLine(spot)))
}

/** Distance from the line, however far it is drawn on. */
export const offLine = (point: Point, [from, to]: Segment): number =>
  Math.abs(cross(direction(from, to), [point[0] - from[0], point[1] - from[1]]))

/**
 * Where fitting is welded to fitting there is no pipe, but the weld lies in line with it and looks like the others.
 * An eccentric reducer leads it off that line, and a branch fitting off the run: there its outline joins both welds.
 * Answers the lines from the pipe to these welds.
 */
export function linksToFittings(dots: Spot[], spots: Spot[], pipe: Stroke[], thin: Segment[]): Segment[] {
  const usual = usualSize(dots)
  const places = dots.map(({ box }) => centreOf(box))
  const open = spots
    .filter(spot => dots.some(({ box, isOpen }) => isOpen === spot.isOpen && isAlike(box, spot.box)))
    .map(({ box }) => centreOf(box))
  const ends = pipe
    .filter(({ line }) => lengthOf(line) > usual)
    .flatMap(({ line: [from, to] }): Segment[] => [
      [from, to],
      [to, from],
    ])
  const areJoined = outlines(thin, usual)
  const links: Segment[] = []
  const isBehind = ([back, end]: Segment, point: Point): boolean => {
    const d = distance(end, point)
    const [way, on] = [direction(back, end), direction(end, point)]
    if (d >= 12 * usual || dot(way, on) <= 0) return false
    const off = Math.abs(cross(way, on)) * d
    return off < 0.4 * usual || (off < 1.5 * usual && d < 8 * usual && areJoined(end, point))
  }
  for (;;) {
    const isNew = (point: Point) => places.every(place => distance(place, point) > 0.35 * usual)
    const next = open
      .filter(isNew)
      .flatMap(point => [
        ...[...ends, ...links].filter(line => isBehind(line, point)).map(([, end]) => ({ point, end })),
        ...places.filter(end => distance(end, point) < 3 * usual && areJoined(end, point)).map(end => ({ point, end })),
      ])
      .filter(({ point, end }) => !isHalfWay(point, end, [...places, ...ends.map(([, other]) => other)]))
      .sort((a, b) => distance(a.end, a.point) - distance(b.end, b.point))[0]
    if (!next) return links
    links.push([next.end, next.point])
    places.push(next.point)
  }
}

/** Tells of two welds whether both sides of a fitting lead from one to the other. */
function outlines(thin: Segment[], usual: number): (one: Point, other: Point) => boolean {
  const near = linesNear(thin)
  return (one, other) => {
    const [way, apart] = [direction(one, other), distance(one, other)]
    const around = near(middle([one, other]), apart / 2 + 2 * usual)
      .map(at => thin[at]!)
      .filter(line => lengthOf(line) < 2 * apart)
    const sides = hangingTogether(
      around.length,
      () => around.keys(),
      (a, b) => around[a]!.some(end => around[b]!.some(start => distance(start, end) < 0.3)),
    ).map(group => group.flatMap(at => around[at]!))
    return [-1, 1].every(side =>
      sides.some(corners => {
        const isAt = (weld: Point, another: Point) =>
          corners.some(corner => {
            const off = side * cross(way, [corner[0] - weld[0], corner[1] - weld[1]])
            const d = distance(corner, weld)
            return off > 0.2 * usual && d < 2 * usual && d < distance(corner, another)
          })
        return isAt(one, other) && isAt(other, one)
      }),
    )
  }
}

/** The ball or plug in the middle of a valve is no weld: the pipe goes on as far behind it as it ends before it. */
function isHalfWay(point: Point, end: Point, others: Point[]): boolean {
  const behind: Point = [2 * point[0] - end[0], 2 * point[1] - end[1]]
  return others.some(other => distance(other, behind) < 0.15 * distance(end, point))
}

const isAlike = (a: Box, b: Box): boolean =>
  [0, 1].every(side => Math.abs(a[side + 2]! - a[side]! - b[side + 2]! + b[side]!) < 0.1 * sizeOf(a))

export function usualSize(spots: Spot[]): number {
  const sizes = spots.map(({ box }) => sizeOf(box)).sort((a, b) => a - b)
  return sizes[Math.floor(sizes.length / 2)] ?? 0
}

const sizeOf = ([x0, y0, x1, y1]: Box): number => Math.max(x1 - x0, y1 - y0)
