// Some offices draw pipe as its two sides, with or without a centre line. Two parallel lines with weld dots in the
// middle between them, or closed by cross lines, are one pipe: it is read as if it were drawn as one line.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import {
  ahead,
  around,
  centreOf,
  cross,
  direction,
  distance,
  doCross,
  dot,
  lengthOf,
  middle,
  segDist,
} from '../../documents/common/geometry.ts'
import type { Ink, Spot, Stroke } from './ink.ts'
import { linesNear } from './near-lines.ts'
import { bendBetween, isOnAxis, isSlanted } from './pipe-ways.ts'
import { offLine, usualSize } from './weld-dots.ts'

interface TwoLines {
  sides: [Stroke, Stroke]
  centre: Segment
  /** From side to side. */
  width: number
}

/** Points from side to side. */
const WIDEST = 24

/** Where weld dots lie between the two lines. */
export function withDottedPairs(ink: Ink): Ink {
  const pairsAround = pairsIn(ink.strokes)
  const pairs = ink.spots.flatMap(({ box }) => pairsAround(centreOf(box), (box[2] - box[0]) / 2 + 1))
  return asOneLine(ink, pairs, pairsAround) ?? ink
}

/** Where no weld has a dot, cross lines from side to side may mark them. */
export function withClosedPairs(ink: Ink): Ink | undefined {
  const pairsAround = pairsIn(ink.strokes)
  const bars = ink.strokes
    .filter(({ line }) => lengthOf(line) > 2 && lengthOf(line) < 1.5 * WIDEST)
    .map(({ line }) => ({ line, pairs: pairsAround(middle(line), 1).filter(pair => isClosedBy(line, pair)) }))
    .filter(({ pairs }) => pairs.length > 0)
  // Frames of texts and tables are closed pairs too, of other widths.
  const widths = bars.flatMap(({ pairs }) => pairs.filter(({ centre }) => isSlanted(centre)).map(({ width }) => width))
  const isAlike = ({ width }: TwoLines) => widths.some(other => Math.abs(other - width) < 0.1 * width)
  const welds = bars.filter(({ line, pairs }) => pairs.some(isAlike) && goesOn(middle(line), pairs, ink.strokes))
  const spots = welds.map(({ line, pairs }): Spot => ({ box: around(middle(line), pairs[0]!.width / 2) }))
  const pairs = welds.flatMap(weld => weld.pairs)
  return asOneLine({ ...ink, spots }, pairs, pairsAround)
}

/** Answers the pairs of lines that have a point in the middle between them. They may end there. */
type PairsAround = (point: Point, room: number) => TwoLines[]

function pairsIn(strokes: Stroke[]): PairsAround {
  const sides = strokes.filter(stroke => !stroke.area && isOnAxis(stroke))
  const near = linesNear(sides.map(({ line }) => line))
  return (point, room) => {
    const places = near(point, WIDEST / 2 + room).sort((a, b) => a - b)
    const close = places.map(at => ({ side: sides[at]!, away: offLine(point, sides[at]!.line) }))
    const pairs = close.flatMap(({ side, away }, at) =>
      close.slice(at + 1).flatMap(other => (Math.abs(other.away - away) < 0.3 ? (pairOf(side, other.side) ?? []) : [])),
    )
    const around = pairs.filter(({ centre }) => segDist(point, centre).d < room && offLine(point, centre) < 0.2)
    if (!around.length) return []
    // Pipe that is one line has its dots on itself, whatever runs beside it.
    const pen = Math.max(...around.map(({ sides }) => sides[0].width))
    const isOneLine = close.some(({ side: { line, width } }) => width > 1.3 * pen && segDist(point, line).d < 0.5)
    return isOneLine ? [] : around.filter(pair => !around.some(other => isWithin(other, pair)))
  }
}

/** What runs along pipe on both sides is insulation. */
const isWithin = (inner: TwoLines, outer: TwoLines): boolean =>
  1.1 * inner.width < outer.width && areParallel(inner.centre, outer.centre)

/** Short lines that a plotter rounds to its dots lean a little. */
const areParallel = (one: Segment, two: Segment): boolean =>
  Math.abs(cross(direction(...one), direction(...two))) < 0.01 + 0.2 / Math.min(lengthOf(one), lengthOf(two))

function pairOf(one: Stroke, two: Stroke): TwoLines | undefined {
  const [from, to] = one.line
  const u = direction(from, to)
  if (!areParallel(one.line, two.line)) return
  const offsets = two.line.map(([x, y]): Point => [x - from[0], y - from[1]])
  const away = cross(u, offsets[0]!)
  const width = Math.abs(away)
  if (width < 1.5 || width > WIDEST) return
  const length = lengthOf(one.line)
  const [start, end] = offsets.map(offset => dot(u, offset)).sort((a, b) => a - b) as [number, number]
  if (Math.min(length, end) - Math.max(0, start) < 0.3 * Math.max(length, end - start)) return
  // At a corner the inner side is shorter, and the pipe ends half-way; where a branch leaves, one side has a gap.
  const isCorner = (a: number, b: number) => Math.abs(a - b) < 1.8 * width
  const first = isCorner(0, start) ? start / 2 : Math.max(0, start)
  const last = isCorner(length, end) ? (length + end) / 2 : Math.min(length, end)
  const at = (along: number): Point => [
    from[0] + u[0] * along - (u[1] * away) / 2,
    from[1] + u[1] * along + (u[0] * away) / 2,
  ]
  return { sides: [one, two], centre: [at(first), at(last)], width }
}

function isClosedBy(bar: Segment, { centre, width }: TwoLines): boolean {
  const across = Math.abs(cross(direction(...bar), direction(...centre)))
  const reach = across * lengthOf(bar)
  return across > 0.7 && reach > 0.9 * width && reach < 2.5 * width
}

/** A cross line at the end of the pipe is a weld only where a fitting follows. */
function goesOn(bar: Point, pairs: TwoLines[], strokes: Stroke[]): boolean {
  const [{ centre, width, sides }] = pairs as [TwoLines]
  const way = direction(...centre)
  const along = ([x, y]: Point) => dot(way, [x - bar[0], y - bar[1]])
  const ends = pairs.flatMap(pair => pair.centre.map(along))
  return [-1, 1].every(side => {
    if (ends.some(end => side * end > 1.5)) return true
    const next: Segment = [ahead(bar, way, side * 0.5), ahead(bar, way, side * 2.5 * width)]
    const corners = sides.flatMap(({ line }) => line.filter(end => Math.abs(along(end)) < 1))
    return strokes.some(({ line }) => {
      const starts = corners.some(corner => line.some(end => distance(end, corner) < 0.5))
      return doCross(next, line) || (starts && line.some(end => side * along(end) > 0.8 * lengthOf(line)))
    })
  })
}

function asOneLine(ink: Ink, marked: TwoLines[], pairsAround: PairsAround): Ink | undefined {
  const pairs = new Map(marked.map(pair => [String(pair.centre), pair]))
  if (pairs.size < 2 || !marked.some(({ centre }) => isSlanted(centre))) return
  // Pipe goes on behind its ends, also where nothing marks a weld.
  for (const { centre, width } of pairs.values())
    for (const next of centre.flatMap(end => pairsAround(end, 1)))
      if (Math.abs(next.width - width) < 0.1 * width) pairs.set(String(next.centre), next)
  const pipe = [...pairs.values()]
  const near = linesNear(pipe.map(({ centre }) => centre))
  const isPartOf = ({ line }: Stroke) =>
    near(middle(line), WIDEST).some(at => {
      const { centre, width } = pipe[at]!
      return areParallel(line, centre) && line.every(end => segDist(end, centre).d < width / 2 + 0.3)
    })
  // Dots stick out of pipe that is one line, but need not stick out of its two sides.
  const width = 0.7 * usualSize(ink.spots)
  const centres = [...pipe.map(({ centre }) => toItsRun(centre, pipe)), ...bendsOf(pipe)]
  const lines = centres.map((line): Stroke => ({ line, width, area: false }))
  return { ...ink, strokes: [...ink.strokes.filter(stroke => !isPartOf(stroke)), ...lines] }
}

/** A branch ends at the side of its run: it is led on to the middle. */
function toItsRun(branch: Segment, pipe: TwoLines[]): Segment {
  const [from, to] = branch
  const led = (end: Point, way: Point): Point => {
    const run = pipe.find(({ centre, width }) => {
      const { d, t } = segDist(end, centre)
      return d > 0.3 && d < width / 2 + 1 && t > 0 && t < 1 && Math.abs(cross(way, direction(...centre))) > 0.3
    })
    if (!run) return end
    return ahead(end, way, segDist(end, run.centre).d / Math.abs(cross(way, direction(...run.centre))))
  }
  return [led(from, direction(to, from)), led(to, direction(from, to))]
}

/** The sides of a round bend are no parallel lines. It joins two ends that look at one corner, as far from it. */
function bendsOf(pipe: TwoLines[]): Segment[] {
  const all = pipe.flatMap(({ centre: [a, b], width }) => [
    { end: a, way: direction(b, a), width },
    { end: b, way: direction(a, b), width },
  ])
  const open = all.filter(one => all.every(other => other === one || distance(other.end, one.end) > 1))
  return open.flatMap((one, at) =>
    open.slice(at + 1).flatMap((other): Segment[] => {
      const corner = bendBetween(one, other)
      if (!corner || Math.abs(one.width - other.width) > 0.1 * one.width) return []
      return [
        [one.end, corner],
        [corner, other.end],
      ]
    }),
  )
}
