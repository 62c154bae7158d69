// Plain geometry on a page: distances in points.
import type { Box, Point, Segment, TextRun } from './drawn-page.ts'

/** Math.hypot takes several times as long, and reading a drawing asks for millions of distances. */
export function distance(a: Point, b: Point): number {
  const [x, y] = [b[0] - a[0], b[1] - a[1]]
  return Math.sqrt(x * x + y * y)
}

export function boxOf(points: readonly Point[]): Box {
  let [x0, y0, x1, y1] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const [x, y] of points) {
    if (x < x0) x0 = x
    if (x > x1) x1 = x
    if (y < y0) y0 = y
    if (y > y1) y1 = y
  }
  return [x0, y0, x1, y1]
}

/** Distance from a point to a segment, and where on it the nearest point lies: 0 at its first end, 1 at its second. */
export function segDist([x, y]: Point, [[ax, ay], [bx, by]]: Segment): { d: number; t: number } {
  const [dx, dy] = [bx - ax, by - ay]
  const along = ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy || 1e-9)
  const t = Math.min(1, Math.max(0, along))
  return { d: distance([x, y], [ax + t * dx, ay + t * dy]), t }
}

/** Whether a point lies in the box grown by `pad` on every side. */
export const nearBox = ([x, y]: Point, [x0, y0, x1, y1]: Box, pad = 10): boolean =>
  x >= x0 - pad && x <= x1 + pad && y >= y0 - pad && y <= y1 + pad

export const lengthOf = ([from, to]: Segment): number => distance(from, to)

export const middle = ([[ax, ay], [bx, by]]: Segment): Point => [(ax + bx) / 2, (ay + by) / 2]

/** The smallest box that holds them all. */
export const boxAround = (boxes: readonly Box[]): Box =>
  boxOf(
    boxes.flatMap(([x0, y0, x1, y1]): Point[] => [
      [x0, y0],
      [x1, y1],
    ]),
  )

/** Of a text, or of anything else with these sides. */
export const sidesOf = ({ x0, y0, x1, y1 }: Pick<TextRun, 'x0' | 'y0' | 'x1' | 'y1'>): Box => [x0, y0, x1, y1]

export const centreOf = ([x0, y0, x1, y1]: Box): Point => [(x0 + x1) / 2, (y0 + y1) / 2]

/** The square that holds a circle. */
export const around = ([x, y]: Point, radius: number): Box => [x - radius, y - radius, x + radius, y + radius]

/** Unit vector from the first point to the second. */
export function direction(from: Point, to: Point): Point {
  const length = distance(from, to) || 1
  return [(to[0] - from[0]) / length, (to[1] - from[1]) / length]
}

/** Where one comes who goes so far in a direction. */
export const ahead = ([x, y]: Point, [ux, uy]: Point, by: number): Point => [x + by * ux, y + by * uy]

export const dot = (a: Point, b: Point): number => a[0] * b[0] + a[1] * b[1]

export const cross = (a: Point, b: Point): number => a[0] * b[1] - a[1] * b[0]

/** Whether each line has its ends on both sides of the other. */
export function doCross([a, b]: Segment, [c, d]: Segment): boolean {
  const side = ([ax, ay]: Point, [bx, by]: Point, [x, y]: Point) => cross([bx - ax, by - ay], [x - ax, y - ay])
  return side(a, b, c) * side(a, b, d) < 0 && side(c, d, a) * side(c, d, b) < 0
}

export const distanceToBox = ([x, y]: Point, [x0, y0, x1, y1]: Box): number =>
  Math.hypot(Math.max(x0 - x, 0, x - x1), Math.max(y0 - y, 0, y - y1))
