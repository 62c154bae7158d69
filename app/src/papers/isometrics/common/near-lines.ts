// Finds the lines near a point without looking at all of them.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { distance } from '../../documents/common/geometry.ts'

/** Answers the positions of the lines that may lie within `radius` of a point, each once. It misses none. */
type NearLines = (point: Point, radius: number) => number[]

/** By any part of the line. */
export function linesNear(lines: readonly Segment[], cell = 16): NearLines {
  return index(lines, cell, ([from, to]) => {
    const steps = Math.ceil((2 * distance(from, to)) / cell)
    return Array.from({ length: steps + 1 }, (_, step): Point => {
      const t = steps ? step / steps : 0
      return [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]
    })
  })
}

/** By its two ends alone. */
export const endsNear = (lines: readonly Segment[], cell = 4): NearLines => index(lines, cell, line => line)

function index(lines: readonly Segment[], cell: number, pointsOf: (line: Segment) => Point[]): NearLines {
  const cells = new Map<number, number[]>()
  const key = (column: number, row: number) => column * 100_003 + row
  lines.forEach((line, at) => {
    for (const [x, y] of pointsOf(line)) {
      const place = key(Math.floor(x / cell), Math.floor(y / cell))
      const there = cells.get(place)
      if (!there) cells.set(place, [at])
      else if (there.at(-1) !== at) there.push(at)
    }
  })
  return ([x, y], radius) => {
    const found = new Set<number>()
    // The points of one line lie at most half a cell apart.
    const reach = radius + cell / 4
    for (let column = Math.floor((x - reach) / cell); column <= Math.floor((x + reach) / cell); column++) {
      for (let row = Math.floor((y - reach) / cell); row <= Math.floor((y + reach) / cell); row++) {
        for (const at of cells.get(key(column, row)) ?? []) found.add(at)
      }
    }
    return [...found]
  }
}
