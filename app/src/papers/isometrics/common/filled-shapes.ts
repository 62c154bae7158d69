// Filled shapes as what they show: wide lines and dots. Many exports cut them into triangles.
import type { DrawnPath, Point, Segment } from '../../documents/common/drawn-page.ts'
import { boxOf, cross, direction, distance, dot, lengthOf } from '../../documents/common/geometry.ts'
import type { Spot, Stroke } from './ink.ts'

export function filledShapes(paths: DrawnPath[]): { strokes: Stroke[]; spots: Spot[] } {
  const result: { strokes: Stroke[]; spots: Spot[] } = { strokes: [], spots: [] }
  for (const shape of wholeShapes(paths).flatMap(withoutArrows)) {
    const spot = spotOf(shape)
    if (spot) result.spots.push(spot)
    else result.strokes.push(...bandsOf(outline(shape)))
  }
  return result
}

/** An arrow may touch a dot with its tip: then the dot is a shape of its own. */
function withoutArrows(shape: DrawnPath[]): DrawnPath[][] {
  if (shape.length < 2 || spotOf(shape)) return [shape]
  const parts = joinedBy(shape, sidesOf)
  return parts.some(spotOf) ? parts : [shape]
}

/** What touches at a corner belongs together. Programs fill a shape and then draw over it: each counts once. */
function wholeShapes(paths: DrawnPath[]): DrawnPath[][] {
  const seen = new Set<string>()
  const whole: DrawnPath[][] = []
  const parts: DrawnPath[] = []
  for (const path of paths) {
    const name = `${path.pts.length} ${path.bbox.map(side => Math.round(side * 20)).join(' ')} ${corner(path.pts[1] ?? [0, 0])}`
    if (seen.has(name)) continue
    seen.add(name)
    // A shape with many corners is whole already, and touches others only by chance.
    if (path.pts.length > 5) whole.push([path])
    else parts.push(path)
  }
  return [...whole, ...joinedBy(parts, cornersOf)]
}

/** Groups the parts that share any of their marks with each other. */
function joinedBy<Mark>(parts: DrawnPath[], marksOf: (part: DrawnPath) => Mark[]): DrawnPath[][] {
  const owner = new Map<Mark, Mark>()
  const root = (name: Mark): Mark => {
    let at = name
    while (owner.get(at)! !== at) at = owner.get(at)!
    owner.set(name, at)
    return at
  }
  const first = parts.map(part => {
    const marks = marksOf(part)
    for (const mark of marks) if (!owner.has(mark)) owner.set(mark, mark)
    for (const mark of marks.slice(1)) owner.set(root(mark), root(marks[0]!))
    return marks[0]!
  })
  return [...Map.groupBy(parts, (_, at) => root(first[at]!)).values()]
}

const cornersOf = ({ pts }: DrawnPath): number[] => pts.map(corner)

/** A shape may end where it began: that is no side. */
function sidesOf({ pts }: DrawnPath): string[] {
  const corners = pts.map(corner)
  const sides = corners.map((one, at) => [one, corners[(at + 1) % corners.length]!] as const)
  return sides.flatMap(([one, other]) => (one === other ? [] : one < other ? `${one} ${other}` : `${other} ${one}`))
}

/** One number for all points within a twentieth of a point. */
const corner = ([x, y]: Point): number => Math.round(x * 20) * 1_000_003 + Math.round(y * 20)

/** Round or nearly so: more than a triangle or a box, and full. */
function spotOf(shape: DrawnPath[]): Spot | undefined {
  const box = boxOf(shape.flatMap(({ segs }) => segs.map(([from]) => from)))
  const [width, height] = [box[2] - box[0], box[3] - box[1]]
  if (!Number.isFinite(width) || Math.max(width, height) > 20 || Math.min(width, height) < 1) return
  if (Math.max(width, height) > 2.6 * Math.min(width, height)) return
  const corners = new Set(shape.flatMap(({ segs }) => segs.map(([, to]) => corner(to))))
  if (shape.length === 1 && isSquare(shape[0]!.segs))
    return { box, hasCorners: true, breadth: Math.max(...shape[0]!.segs.map(lengthOf)) }
  const area = shape.reduce((sum, { segs }) => sum + (segs.length ? Math.abs(areaIn(segs)) : 0), 0)
  const share = area / (width * height)
  return corners.size >= 6 && share > 0.6 && share < 0.97 ? { box } : undefined
}

/** Standing on a side or on a corner. */
export function isSquare(segs: Segment[]): boolean {
  const sides = segs.filter(side => lengthOf(side) > 0.05)
  const [one, two, three] = sides.map(([, to]) => to) as [Point, Point, Point]
  const longest = Math.max(...sides.map(lengthOf))
  return (
    sides.length === 4 &&
    sides.every(side => lengthOf(side) > 0.92 * longest) &&
    Math.abs(dot(direction(one, two), direction(two, three))) < 0.1
  )
}

function areaIn(segs: Segment[]): number {
  const ends = segs.map(([, to]) => to)
  return [...segs, [ends.at(-1)!, segs[0]![0]] as Segment].reduce((sum, [a, b]) => sum + cross(a, b), 0) / 2
}

/** The edges that only one part of the shape has. */
function outline(shape: DrawnPath[]): Segment[] {
  const edges = new Map<string, Segment | null>()
  for (const { pts, segs, curves } of shape) {
    const lines = curves ? segs : pts.map((point, at): Segment => [point, pts[(at + 1) % pts.length]!])
    for (const line of lines) {
      const [from, to] = line.map(corner) as [number, number]
      if (from === to) continue
      const name = from < to ? `${from} ${to}` : `${to} ${from}`
      edges.set(name, edges.has(name) ? null : line)
    }
  }
  return [...edges.values()].filter(edge => edge !== null)
}

const WIDEST = 14
/** Text as outlines has hundreds of edges, none of them long. */
const SHORTEST = 1.5

/** Centre lines between edges that run beside each other. */
function bandsOf(edges: Segment[]): Stroke[] {
  const long = edges.filter(edge => lengthOf(edge) >= SHORTEST)
  if (long.length > 2000) return []
  const bands: Stroke[] = []
  const taken = new Set<Segment>()
  for (const edge of long.toSorted((a, b) => lengthOf(b) - lengthOf(a))) {
    if (taken.has(edge)) continue
    const opposite = long
      .filter(other => other !== edge)
      .flatMap(other => bandBetween(edge, other) ?? [])
      .sort((a, b) => a.band.width - b.band.width)
    for (const { other, band } of opposite.slice(0, 1)) {
      bands.push(band)
      taken.add(other)
    }
  }
  return bands
}

function bandBetween(edge: Segment, other: Segment): { other: Segment; band: Stroke } | undefined {
  const [from, to] = edge
  const length = distance(from, to)
  const u = direction(from, to)
  const v = direction(...other)
  // Short edges are drawn on a coarse grid, and lean.
  if (Math.abs(cross(u, v)) > 0.02 + 0.2 / length) return
  const offsets = other.map(([x, y]): Point => [x - from[0], y - from[1]])
  const away = (cross(u, offsets[0]!) + cross(u, offsets[1]!)) / 2
  const [one, two] = offsets.map(offset => dot(u, offset)) as [number, number]
  const [start, end] = [Math.max(0, Math.min(one, two)), Math.min(length, Math.max(one, two))]
  const width = Math.abs(away)
  if (width < 0.1 || width > WIDEST || end - start < Math.max(SHORTEST, 1.2 * width)) return
  const at = (along: number): Point => [
    from[0] + u[0] * along - (u[1] * away) / 2,
    from[1] + u[1] * along + (u[0] * away) / 2,
  ]
  return { other, band: { line: [at(start), at(end)], width, area: true } }
}
