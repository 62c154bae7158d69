import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Box } from '../common/drawn-page.ts'
import { tablesBetween } from './ruled-tables.ts'

test('lines between the rows beside merged cells and the longer ones between these make one table', () => {
  const level = (at: number, from = 0) => ({ isLevel: true, at, from, to: 300 })
  const text = (x: number, y: number): Box => [x, y - 4, x + 20, y + 4]
  const rows = [110, 90, 70, 50, 30, 10]
  const [table, other] = tablesBetween(
    [level(120), level(100, 100), level(80, 100), level(60), level(40, 100), level(20, 100), level(0)],
    [text(30, 90), text(30, 30), ...rows.flatMap(y => [text(150, y), text(250, y)])],
  )
  assert.equal(other, undefined)
  assert.deepEqual(
    rows.map(y => [table?.cellAt([40, y])?.rows, table?.cellAt([260, y])?.rows]),
    [0, 1, 2, 3, 4, 5].map(row => [row < 3 ? [0, 2] : [3, 5], [row, row]]),
  )
})
