/*
 * Builds lines from plain numbers, has them made into tables, and asks each table which rows or
 * columns a point falls in. One test passes level lines and text boxes directly, the other small
 * filled boxes as drawn.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Box, DrawnPath } from '../common/drawn-page.ts'
import { ruledTables, tablesBetween } from './ruled-tables.ts'

test('lines between the rows beside merged cells and the longer ones between these make one table', () => {
  // Lines from 100 stop short of the left column, so its cells reach between the full lines at
  // 120, 60 and 0.
  const level = (at: number, from = 0) => ({ isLevel: true, at, from, to: 300 })
  const text = (x: number, y: number): Box => [x, y - 4, x + 20, y + 4]
  const rows = [110, 90, 70, 50, 30, 10]
  const [table, other] = tablesBetween(
    [level(120), level(100, 100), level(80, 100), level(60), level(40, 100), level(20, 100), level(0)],
    [text(30, 90), text(30, 30), ...rows.flatMap(y => [text(150, y), text(250, y)])],
  )
  assert.equal(other, undefined)
  // Rows count down from the largest y: at 70, row 2, the left cell covers [0, 2], the right one
  // [2, 2].
  assert.deepEqual(
    rows.map(y => [table?.cellAt([40, y])?.rows, table?.cellAt([260, y])?.rows]),
    [0, 1, 2, 3, 4, 5].map(row => [row < 3 ? [0, 2] : [3, 5], [row, row]]),
  )
})

test('a dotted line between two rows leaves the lines between their columns whole', () => {
  const box = (x0: number, y0: number, x1: number, y1: number): DrawnPath => ({
    ...{ pts: [], closed: true, curves: 0, lw: 1, fill: true, stroke: false, bbox: [x0, y0, x1, y1] },
    segs: [],
  })
  const rows = Array.from({ length: 8 }, (_, row) => 15.75 * row)
  const dots = rows.flatMap(y => Array.from({ length: 200 }, (_, at) => box(1.5 * at, y, 1.5 * at + 0.75, y + 0.75)))
  // Each cell has its own borders, and each row two lines of them.
  const halves = rows.slice(0, -1).flatMap(y => [[y, y + 8.25] as const, [y + 8.25, y + 15.75] as const])
  // Each upright is 14 pieces, 8.25 and 7.5 high by turns, which must join up for three columns to
  // result.
  const uprights = [0, 99.75, 200.25, 299.25].flatMap(x => halves.map(([from, to]) => box(x, from, x + 0.75, to)))
  const [table] = ruledTables([...dots, ...uprights], [])
  assert.deepEqual(
    rows.slice(1).map(y => [50, 150, 250].map(x => table?.cellAt([x, y - 5])?.columns[0])),
    rows.slice(1).map(() => [0, 1, 2]),
  )
})
