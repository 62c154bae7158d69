/*
 * Runs place on small made-up pages and checks the outcome by geometry: radii, boxes that overlap
 * nothing, and leaders that bend. Exact positions are mostly left open, so the scoring of places
 * can change without breaking these tests.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Box, DrawnPage, Point, Segment } from '../../../papers/documents/common/drawn-page.ts'
import { place } from './place-tags.ts'

/** A page with blocks of text and a pipe. */
const page = (texts: Box[], changes: Partial<DrawnPage> = {}): DrawnPage => ({
  n: 1,
  width: 600,
  height: 400,
  rotate: 0,
  paths: [],
  runs: [],
  chars: texts.map(([x0, y0, x1, y1]) => ({ c: 'X', x0, y0, x1, y1 })),
  annots: [],
  pictures: [],
  ...changes,
})

const item = (id: string, pt: Point) => ({ id, pt, lines: ['W-001', 'J-01'] })
const overlap = (a: Box, b: Box) => a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3]

test('tags stand on clear ground, and their leaders go around texts', () => {
  const wall: Box = [240, 60, 250, 340]
  const logo: Box = [30, 30, 200, 370]
  const pipeSegs: Segment[] = [
    [
      [220, 100],
      [220, 300],
    ],
  ]
  // The only room is on the other side of the text.
  const { items } = place(page([wall], { pictures: [logo] }), [item('a', [220, 200])], { pipeSegs })
  const [{ box, leader, radius }] = items as [(typeof items)[0]]
  // The text begins 20 points from the joint, too far to shrink the circle, so the default largest
  // radius holds.
  assert.equal(radius, 15)
  assert(box && leader, 'there is room')
  assert(!overlap(box, wall) && !overlap(box, logo))
  assert(leader.length > 2, 'it bends')
  // To reach the far side the leader must pass beyond an end of the text, unless the tag itself
  // stands above or below it.
  assert(leader.some(([, y]) => y < 60 || y > 340) || box[1] > 340 || box[3] < 60)
})

test('circles shrink beside texts and each other, and a tag without room is left out', () => {
  const beside: Box = [211, 190, 250, 210]
  const joints = [item('near a text', [200, 200]), item('a', [400, 200]), item('b', [416, 200])]
  const { items, legend } = place(page([beside]), joints, { legend: { w: 200, h: 60 } })
  // The text is 11 points away, less 1 gives 10. The other two are 16 apart, so each has half, 8,
  // less 1.
  assert.deepEqual(
    items.map(({ radius }) => radius),
    [10, 7, 7],
  )
  assert(legend && legend[3] > 340, 'the legend stands at the foot')
  // Text covers the page, so the distance is 0 and the radius stops at its least, 5.5.
  const full = place(page([[0, 0, 600, 400]]), [item('a', [300, 200])], { legend: { w: 200, h: 60 } })
  assert.deepEqual(full, { items: [{ id: 'a', radius: 5.5, box: null, leader: null }], legend: null })
})
