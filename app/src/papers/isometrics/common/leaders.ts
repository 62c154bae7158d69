// Follows the thin lines that lead from a text, or from the frame around it, to what it names.
import type { Box, DrawnPage, DrawnPath, Point, Segment, TextRun } from '../../documents/common/drawn-page.ts'
import {
  boxAround,
  centreOf,
  direction,
  distance,
  distanceToBox,
  dot,
  lengthOf,
  nearBox,
  sidesOf,
} from '../../documents/common/geometry.ts'
import { endsNear } from './near-lines.ts'

export interface Leaders {
  /** Where the leaders of a text end, the likeliest first. Its box may cover more than the text. */
  tipsOf(run: TextRun, box?: Box): Point[]
  /** The text's box, or that of the frame around it. */
  labelBox(run: TextRun): Box
  /** Where the leader ends that begins with this line, which leaves what it names at its first end. */
  follow(line: Segment): Point
  /** Thin lines with an end near a point, turned so that they start there. */
  linesFrom(point: Point, radius: number): Segment[]
}

/** Ends closer than this touch. */
const TOUCH = 1.6
/** A leader is sometimes broken where it crosses another line. */
const BREAK = 16
const HOPS = 6

/** `marks` are weld dots and others: what leads to one ends there. */
export function leadersOf(thin: Segment[], paths: DrawnPage['paths'], marks: Box[]): Leaders {
  const near = endsNear(thin)
  const tips = endsNear(arrowTips(paths).map((tip): Segment => [tip, tip]))
  const dots = marks.map(centreOf)
  const nearDots = endsNear(dots.map((dot): Segment => [dot, dot]))
  const isOnDot = (point: Point) =>
    nearDots(point, 4).some(at => distance(dots[at]!, point) < Math.min(4, (marks[at]![2] - marks[at]![0]) / 2 + 0.5))
  const frames = paths.filter(isFrame).map(({ bbox }) => bbox)

  const touching = (point: Point, radius: number): { line: Segment; at: number }[] =>
    near(point, radius).flatMap(at =>
      [thin[at]!, turned(thin[at]!)].filter(([from]) => distance(from, point) <= radius).map(line => ({ line, at })),
    )

  function follow(line: Segment): Point {
    const seen = new Set(near(line[1], 0.5).filter(at => isSame(thin[at]!, line)))
    let at = line[1]
    let way = direction(...line)
    for (let hop = 0; hop < HOPS && !hasArrow(at) && !isOnDot(at); hop++) {
      const open = touching(at, BREAK).filter(one => !seen.has(one.at))
      const next = open.filter(one => distance(one.line[0], at) < TOUCH && lengthOf(one.line) > 2)
      // Two lines at once belong to something else.
      if (next.length > 1) break
      const on = next[0] ?? beyondBreak(open, at, way)
      if (!on) break
      seen.add(on.at)
      way = direction(next.length ? on.line[0] : at, on.line[1])
      at = on.line[1]
    }
    return at
  }

  /** A filled triangle, or two short lines alike that meet in the tip. */
  function hasArrow(tip: Point): boolean {
    if (tips(tip, TOUCH).length) return true
    const barbs = touching(tip, TOUCH).filter(({ line }) => lengthOf(line) > 1.5 && lengthOf(line) < 14)
    return barbs.some(({ line: one }, at) =>
      barbs.slice(at + 1).some(({ line: two }) => {
        const [a, b] = [lengthOf(one), lengthOf(two)]
        return Math.abs(a - b) < 0.2 * a && dot(direction(...one), direction(...two)) > 0.2
      }),
    )
  }

  function labelBox(run: TextRun): Box {
    const text = sidesOf(run)
    const centre = centreOf(text)
    const room = 2.5 * run.size
    const around = frames.filter(
      frame => nearBox(centre, frame, 0) && frame.every((side, at) => Math.abs(side - text[at]!) < room),
    )
    return boxAround([text, ...around])
  }

  /** A short shelf beside the text, from which the leader slopes down. */
  const goesOn = (line: Segment): boolean =>
    lengthOf(line) > 2 && touching(line[1], 0.3).some(next => !isSame(next.line, line) && lengthOf(next.line) > 8)

  /** A line that starts on the frame of another text is the leader of that one. */
  const isForeign = (start: Point, centre: Point): boolean =>
    frames.some(frame => nearBox(start, frame, 0.5) && !nearBox(start, frame, -0.5) && !nearBox(centre, frame, 0))

  return {
    follow,
    labelBox,
    linesFrom: (point, radius) => touching(point, radius).map(({ line }) => line),
    tipsOf(run, box = labelBox(run)) {
      const gap = 1.3 * run.size
      const reach = Math.hypot(box[2] - box[0], box[3] - box[1]) / 2 + 1.5 * gap
      const found = touching(centreOf(box), reach).flatMap(({ line }) => {
        const start = distanceToBox(line[0], box)
        if (
          start > gap ||
          nearBox(line[1], box, gap / 2) ||
          (lengthOf(line) < run.size && !goesOn(line)) ||
          !pointsAt(line, box, run.size) ||
          isForeign(line[0], centreOf(box))
        )
          return []
        const tip = follow(line)
        if (nearBox(tip, box, gap / 2)) return []
        return { tip, doubt: start / run.size + (hasArrow(tip) ? 0 : 1) }
      })
      const best = Math.min(...found.map(({ doubt }) => doubt))
      return found
        .filter(({ doubt }) => doubt < best + 0.5)
        .sort((a, b) => a.doubt - b.doubt)
        .map(({ tip }) => tip)
    },
  }
}

const turned = ([from, to]: Segment): Segment => [to, from]

const isSame = (a: Segment, b: Segment): boolean =>
  (distance(a[0], b[0]) < 0.01 && distance(a[1], b[1]) < 0.01) ||
  (distance(a[0], b[1]) < 0.01 && distance(a[1], b[0]) < 0.01)

/** Drawn on beyond its start, a leader meets its text. */
function pointsAt([from, to]: Segment, box: Box, size: number): boolean {
  const [ux, uy] = direction(to, from)
  const steps = [0, 0.5, 1, 1.5, 2, 2.5].map((step): Point => [from[0] + ux * step * size, from[1] + uy * step * size])
  return steps.some(point => nearBox(point, box, 0.5 * size))
}

/** The nearest line that goes on straight ahead. */
function beyondBreak(open: { line: Segment; at: number }[], at: Point, way: Point) {
  const ahead = open.filter(
    ({ line: [from, to] }) =>
      distance(from, to) >= 3 &&
      distance(from, at) >= TOUCH &&
      dot(direction(at, from), way) > 0.97 &&
      dot(direction(from, to), way) > 0.97,
  )
  return ahead.sort((a, b) => distance(a.line[0], at) - distance(b.line[0], at))[0]
}

/** The corner of a slim filled triangle. */
const arrowTips = (paths: DrawnPath[]): Point[] =>
  filledTriangles(paths).flatMap(sides => {
    const [shortest, next] = sides.toSorted((one, two) => lengthOf(one.base) - lengthOf(two.base))
    return lengthOf(shortest!.base) < 0.8 * lengthOf(next!.base) ? [shortest!.tip] : []
  })

/** Each side of each, with the corner across. */
export const filledTriangles = (paths: DrawnPath[]): { tip: Point; base: Segment }[][] =>
  paths.flatMap(({ fill, curves, pts }) => {
    const corners = pts.length === 4 && distance(pts[0]!, pts[3]!) < 0.01 ? pts.slice(0, 3) : pts
    if (!fill || curves || corners.length !== 3) return []
    const [a, b, c] = corners as [Point, Point, Point]
    const sides: { tip: Point; base: Segment }[] = [
      { tip: a, base: [b, c] },
      { tip: b, base: [c, a] },
      { tip: c, base: [a, b] },
    ]
    return [sides]
  })

/** A small closed outline: the box, diamond, capsule or circle around a number. */
export function isFrame({ fill, stroke, pts, closed, bbox }: DrawnPath): boolean {
  const [width, height] = [bbox[2] - bbox[0], bbox[3] - bbox[1]]
  const isClosed = closed || distance(pts[0]!, pts.at(-1)!) < 0.1
  return stroke && !fill && isClosed && pts.length >= 4 && width > 4 && height > 4 && width < 200 && height < 60
}
