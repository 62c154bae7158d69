// Finds the way of a leader from a joint's circle to its tag: around texts and tags, across few lines.

import type { Box, Point } from '../../../papers/documents/common/drawn-page.ts'
import { direction } from '../../../papers/documents/common/geometry.ts'
import { CheapestFirst } from './cheapest-first.ts'
import { G } from './page-grid.ts'

/** What it costs a leader to cross each cell of the page, row by row. */
export interface Ground {
  columns: number
  rows: number
  costs: Uint8Array
}

/** No leader crosses texts, circles and tags. */
export const WALL = 255
/** A straight part may cross lines of the drawing, but neither the pipe nor another leader. */
const STRAIGHT = 4.5
/** Cells around circle and tag that a leader may use on its way. */
const ROOM = 40
/** A crowded sheet is no maze to search through to the end. */
const MOST_STEPS = 400_000

/** Its corners, from the edge of the circle to the edge of the tag; null when there is no way. */
export function routeLeader(ground: Ground, centre: Point, radius: number, box: Box): Point[] | null {
  const { columns, rows, costs } = ground
  const reach = (radius + 4) ** 2
  const costAt = (column: number, row: number): number => {
    const cost = costs[row * columns + column]!
    if (!cost) return 0
    const dx = (column + 0.5) * G - centre[0]
    const dy = (row + 0.5) * G - centre[1]
    return dx * dx + dy * dy < reach ? 0 : cost
  }
  // The tag with a cell around it: a leader ends there.
  const [left, top, right, bottom] = box.map((side, at) => Math.floor(side / G) + (at < 2 ? -1 : 1)) as Box
  const toTag = (column: number, row: number) => {
    const dx = Math.max(left - column, column - right, 0)
    const dy = Math.max(top - row, row - bottom, 0)
    return Math.sqrt(dx * dx + dy * dy) // several times as fast as Math.hypot
  }

  const [startColumn, startRow] = centre.map(place => Math.floor(place / G)) as Point
  const x0 = Math.max(0, Math.min(left, startColumn) - ROOM)
  const y0 = Math.max(0, Math.min(top, startRow) - ROOM)
  const wide = Math.min(columns, Math.max(right, startColumn) + ROOM + 1) - x0
  const high = Math.min(rows, Math.max(bottom, startRow) + ROOM + 1) - y0

  const start = (startRow - y0) * wide + startColumn - x0
  // What the way so far costs; 0 where the search has not been.
  const spent = new Float32Array(wide * high)
  const before = new Int32Array(wide * high)
  const open = new CheapestFirst()
  const closed = new Uint8Array(wide * high)
  spent[start] = 1
  open.push(0, start)
  for (let step = 0; open.size && step < MOST_STEPS; step++) {
    const cell = open.pop()
    if (closed[cell]) continue
    closed[cell] = 1
    const column = cell % wide
    const row = (cell - column) / wide
    if (toTag(column + x0, row + y0) === 0) {
      const way = [cell]
      while (way.at(-1) !== start) way.push(before[way.at(-1)!]!)
      const cells = way.reverse().map((cell): Point => [(cell % wide) + x0, Math.floor(cell / wide) + y0])
      return fromEdgeToEdge(straightened(cells, costAt), centre, radius, box)
    }
    for (let y = Math.max(0, row - 1); y <= row + 1 && y < high; y++) {
      for (let x = Math.max(0, column - 1); x <= column + 1 && x < wide; x++) {
        const cost = costAt(x + x0, y + y0)
        if (cost === WALL) continue
        const next = y * wide + x
        const sum = spent[cell]! + (x === column || y === row ? 1 : Math.SQRT2) * (1 + cost)
        if (spent[next] && sum >= spent[next]) continue
        spent[next] = sum
        before[next] = cell
        open.push(sum + toTag(x + x0, y + y0), next)
      }
    }
  }
  return null
}

const middleOf = (column: number, row: number): Point => [(column + 0.5) * G, (row + 0.5) * G]

/** Leaves out every corner that a straight line can pass by. */
function straightened(cells: Point[], costAt: (column: number, row: number) => number): Point[] {
  const corners = [cells[0]!]
  for (let at = 0; at < cells.length - 1; ) {
    let next = cells.length - 1
    while (next > at + 1 && !isOpen(cells[at]!, cells[next]!, costAt)) next--
    corners.push(cells[next]!)
    at = next
  }
  return corners
}

function isOpen(from: Point, to: Point, costAt: (column: number, row: number) => number): boolean {
  const steps = 2 * Math.max(Math.abs(to[0] - from[0]), Math.abs(to[1] - from[1]))
  for (let step = 0; step <= steps; step++) {
    const along = (at: 0 | 1) => Math.round(from[at] + ((to[at] - from[at]) * step) / steps)
    if (costAt(along(0), along(1)) > STRAIGHT) return false
  }
  return true
}

function fromEdgeToEdge(cells: Point[], centre: Point, radius: number, [x0, y0, x1, y1]: Box): Point[] {
  const points = cells.map(([column, row]) => middleOf(column, row))
  const [x, y] = points.at(-1)!
  points[points.length - 1] = [Math.min(x1, Math.max(x0, x)), Math.min(y1, Math.max(y0, y))]
  const [ux, uy] = direction(centre, points[1] ?? points[0]!)
  points[0] = [centre[0] + ux * radius, centre[1] + uy * radius]
  return points
}
