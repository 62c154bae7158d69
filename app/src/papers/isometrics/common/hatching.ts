// Plots made with one pen draw a wide line as thin strokes side by side, and a dot as a small hatched patch.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { boxOf, direction, dot, lengthOf } from '../../documents/common/geometry.ts'
import type { Spot, Stroke } from './ink.ts'

interface Placed {
  stroke: Stroke
  degrees: number
  /** Of its direction and of the way across. */
  u: Point
  n: Point
  across: number
  from: number
  to: number
}

/** Strokes that touch along their length become one wide line, or a spot when they cover a small patch. */
export function hatching(strokes: Stroke[]): { strokes: Stroke[]; spots: Spot[] } {
  const placed = strokes.map(place).sort((a, b) => a.degrees - b.degrees || a.across - b.across)
  const groupOf = placed.map((_, at) => at)
  const root = (at: number): number => {
    while (groupOf[at] !== at) {
      groupOf[at] = groupOf[groupOf[at]!]!
      at = groupOf[at]!
    }
    return at
  }
  placed.forEach((one, at) => {
    const reach = touching(one)
    for (let next = at + 1; next < placed.length; next++) {
      const other = placed[next]!
      if (other.degrees !== one.degrees || other.across - one.across > reach) break
      if (other.across - one.across > 0.05 && areAbreast(one, other)) groupOf[root(next)] = root(at)
    }
  })
  const groups = Map.groupBy(placed, (_, at) => root(at))
  const result: { strokes: Stroke[]; spots: Spot[] } = { strokes: [], spots: [] }
  for (const group of groups.values()) {
    const patch = group.length > 1 ? patchOf(group) : undefined
    if (!patch) result.strokes.push(...group.map(({ stroke }) => stroke))
    else if ('box' in patch) result.spots.push(patch)
    else result.strokes.push(patch)
  }
  return result
}

/** Strokes of a plotter lie as close as its pen is wide. */
const touching = ({ stroke }: Placed): number => 1.15 * stroke.width

function place(stroke: Stroke): Placed {
  const [from, to] = stroke.line
  const along = direction(from, to)
  const turned = along[0] < -1e-6 || (Math.abs(along[0]) <= 1e-6 && along[1] < 0)
  const degrees = Math.round((Math.atan2(turned ? -along[1] : along[1], Math.abs(along[0])) * 180) / Math.PI)
  const angle = ((degrees === -90 ? 90 : degrees) * Math.PI) / 180
  const u: Point = [Math.cos(angle), Math.sin(angle)]
  const n: Point = [-u[1], u[0]]
  const [a, b] = [dot(u, from), dot(u, to)]
  return {
    stroke,
    degrees: degrees === -90 ? 90 : degrees,
    u,
    n,
    across: (dot(n, from) + dot(n, to)) / 2,
    from: Math.min(a, b),
    to: Math.max(a, b),
  }
}

/** Side by side over most of their length, by one pen. */
function areAbreast(a: Placed, b: Placed): boolean {
  if (Math.abs(a.stroke.width - b.stroke.width) > 0.1 * a.stroke.width) return false
  const common = Math.min(a.to, b.to) - Math.max(a.from, b.from)
  return common > 0.6 * Math.max(a.to - a.from, b.to - b.from) && common > 0
}

/** Its longest strokes lie in the middle. */
function isRound(group: Placed[]): boolean {
  const lengths = group.map(({ from, to }) => to - from)
  return lengths[group.length >> 1]! > 1.1 * Math.max(lengths[0]!, lengths.at(-1)!)
}

function patchOf(group: Placed[]): Stroke | Spot | undefined {
  const [{ u, n, stroke }] = group as [Placed]
  const pen = stroke.width
  const width = group.at(-1)!.across - group[0]!.across
  const [from, to] = [Math.min(...group.map(one => one.from)), Math.max(...group.map(one => one.to))]
  const length = to - from
  if (length < 3 * (width + pen)) {
    // A pair of short strokes is a symbol; what is hatched has many.
    if (group.length < 4) return
    const box = boxOf(group.flatMap(one => one.stroke.line))
    return isRound(group) ? { box } : { box, breadth: Math.min(length, width) + pen }
  }
  const across = group[0]!.across + width / 2
  const at = (along: number): Point => [u[0] * along + n[0] * across, u[1] * along + n[1] * across]
  const line: Segment = [at(from), at(to)]
  return lengthOf(line) > 0 ? { line, width: width + pen, area: true, pen } : undefined
}
