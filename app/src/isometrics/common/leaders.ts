// Follows the thin lines that lead from a text to what it names.
import type { Box, Point, Segment, TextRun } from './drawn-page.ts'
import { centreOf, direction, distance, dot, lengthOf, nearBox } from './geometry.ts'
import { endsNear } from './near-lines.ts'

export interface Leaders {
  /** The far ends of all leaders that start at a box. */
  endsFrom(box: Box, pad?: number): Point[]
  /** The text's box, grown over a frame drawn around it. */
  labelBox(run: TextRun): Box
  /** Where the leader ends that begins with this line. */
  follow(from: Point, line: Segment, hops?: number, strict?: boolean): Point
  /** Thin lines with an end near a point, turned so that they start there. */
  linesFrom(point: Point, radius: number): Segment[]
}

/** Ends closer than this touch. */
const TOUCH = 1.6
/** A leader is sometimes broken where it crosses another line. */
const BREAK = 16

export function leadersOf(thin: Segment[]): Leaders {
  const near = endsNear(thin)
  const touching = (point: Point, radius: number): { line: Segment; at: number }[] =>
    near(point, radius).flatMap(at =>
      [thin[at]!, turned(thin[at]!)].filter(([from]) => distance(from, point) <= radius).map(line => ({ line, at })),
    )

  function follow(from: Point, line: Segment, hops = 10, strict = false): Point {
    const start = distance(line[0], from) <= distance(line[1], from) ? line[1] : line[0]
    const seen = new Set(near(from, 0.5).filter(at => isSame(thin[at]!, line)))
    let [at, way] = [from, direction(start, from)]
    for (let hop = 0; hop < hops; hop++) {
      const open = touching(at, BREAK).filter(one => !seen.has(one.at))
      const next = open.filter(one => distance(one.line[0], at) < TOUCH && lengthOf(one.line) > 2)
      if (next.length > 1 && strict) break
      const on = next.length
        ? next.reduce((a, b) => (lengthOf(b.line) > lengthOf(a.line) ? b : a))
        : beyondBreak(open, at, way)
      if (!on) break
      seen.add(on.at)
      way = direction(next.length ? on.line[0] : at, on.line[1])
      at = on.line[1]
    }
    return at
  }

  return {
    follow,
    linesFrom: (point, radius) => touching(point, radius).map(({ line }) => line),
    endsFrom(box, pad = 5) {
      const reach = Math.hypot(box[2] - box[0], box[3] - box[1]) / 2 + 1.5 * pad
      return touching(centreOf(box), reach)
        .filter(({ line: [from, to] }) => nearBox(from, box, pad) && !nearBox(to, box, 2) && distance(from, to) > 8)
        .map(({ line }) => follow(line[1], line, 6, true))
        .filter(end => !nearBox(end, box, 4))
    },
    labelBox: run => grownOver(run, (point, radius) => touching(point, radius).map(({ line }) => line)),
  }
}

const turned = ([from, to]: Segment): Segment => [to, from]

const isSame = (a: Segment, b: Segment): boolean =>
  (distance(a[0], b[0]) < 0.01 && distance(a[1], b[1]) < 0.01) ||
  (distance(a[0], b[1]) < 0.01 && distance(a[1], b[0]) < 0.01)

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

function grownOver(run: TextRun, linesNear: (point: Point, radius: number) => Segment[]): Box {
  const text: Box = [run.x0, run.y0, run.x1, run.y1]
  let box = text
  for (let round = 0; round < 3; round++) {
    const [x0, y0, x1, y1] = box
    const reach = Math.max(x1 - x0, y1 - y0) / 2 + 24
    const grown = linesNear(centreOf(box), reach)
      .filter(line => {
        const isFrame = lengthOf(line) <= 6 || Math.abs(dot(direction(...line), run.dir)) > 0.985
        return (
          isFrame && lengthOf(line) < 40 + x1 - x0 && line.every(end => nearBox(end, box, 20) && nearBox(end, text, 30))
        )
      })
      .flat()
      .reduce<Box>(([a, b, c, d], [x, y]) => [Math.min(a, x), Math.min(b, y), Math.max(c, x), Math.max(d, y)], box)
    const isGrown = grown.some((side, at) => Math.abs(side - box[at]!) > 0.01)
    box = grown
    if (!isGrown) break
  }
  return box
}
