/*
 * Checks looked-up walls in inches, and the reading of the nominal size that selects the row of
 * the table.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { nps, wallThickness } from './pipe-walls.ts'

test('the wall of a size and schedule is that of the standard', () => {
  // STD at NPS 8 has no wall of its own and falls back to schedule 40, 0.322. At NPS 12 it has
  // one, 0.375, which must win over the 0.406 of schedule 40.
  const walls: [string, string, number | undefined][] = [
    ['4', 'Sch. 40', 0.237],
    ['1-1/2"', 'SCHEDULE 80', 0.2],
    ['8', 'STD', 0.322],
    ['10', 'STD', 0.365],
    ['12', 'XS', 0.5],
    ['8', 'XXS', 0.875],
    // The stainless schedules part from the plain ones at the larger sizes.
    ['4', '40S', 0.237],
    ['12', '40S', 0.375],
    ['12', '80S', 0.5],
    ['12', '10S', 0.18],
    ['16', '10', 0.25],
    ['16', '10S', 0.188],
    ['20', '10S', 0.218],
    ['10', 'XXS', 1],
    ['12', 'XXS', 1],
    ['14', '120', 1.094],
    ['24', '140', 2.062],
    ['14', 'XXS', undefined],
    ['5', '40', undefined],
    ['6', '', undefined],
    ['', '40', undefined],
  ]
  for (const [size, schedule, wall] of walls) assert.equal(wallThickness(size, schedule), wall, `${size} ${schedule}`)
})

test('the nominal size stands at the start of the text', () => {
  // Where a size names two, the first counts. "branch 2" has a number too, but does not begin with
  // it, and so gives none.
  const sizes: [string, number | undefined][] = [
    ['1-1/2"', 1.5],
    ['1 1/2', 1.5],
    ['1½', 1.5],
    ['3/4 in', 0.75],
    ['1-1/2x3/4', 1.5],
    ['3/4x1/2', 0.75],
    ['6x4', 6],
    ['NPS 2', 2],
    ['6.625', 6.625],
    ['branch 2', undefined],
  ]
  for (const [text, size] of sizes) assert.equal(nps(text), size, text)
})
