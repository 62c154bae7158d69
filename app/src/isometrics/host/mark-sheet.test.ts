/*
 * Draws a sample sheet in the house styles whose texts are not lines, reads it back from its PDF
 * bytes and places a tag at each joint found. Tags are then checked against characters and each
 * other, leaders against leaders.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { analyse, pipeLines } from '../common/analyse.ts'
import type { Box, Point, Segment } from '../common/drawn-page.ts'
import { cross, sidesOf } from '../common/geometry.ts'
import { place } from '../common/place-tags.ts'
import { drawnSheet } from '../testing/drawn-sheet.ts'
import { HOUSE_STYLES } from '../testing/house-styles.ts'
import { readPdf } from './read-pages.ts'

test('markups cover no text, and leaders do not cross, whatever the manner of the office', async t => {
  // Texts that are drawn as lines take seconds to read.
  for (const style of HOUSE_STYLES.filter(({ texts }) => texts !== 'lines')) {
    await t.test(style.name, async () => {
      const [page] = await readPdf((await drawnSheet(style, 2)).bytes)
      const joints = analyse(page!).joints.map(({ at, pt }, number) => {
        return { id: String(number), pt: at ?? pt, lines: [`W-${String(number + 1).padStart(3, '0')}`, 'J-01'] }
      })
      const { items } = place(page!, joints, { pipeSegs: pipeLines(page!) })
      const boxes = items.map(({ box }) => box!)
      const leaders = items.map(({ leader }) => linesOf(leader!))
      for (const [at, box] of boxes.entries()) {
        // The box itself is left out by identity, as it would overlap itself.
        const others = [...page!.chars.map(sidesOf), ...boxes.filter(other => other !== box)]
        assert(!others.some(other => overlap(box, other)), `the tag of joint ${at + 1} covers something`)
        // Looking only at earlier leaders tests each pair once, and never a leader against its own
        // bends.
        const before = leaders.slice(0, at).flat()
        assert(!leaders[at]!.some(line => before.some(other => meet(line, other))), `the leader of joint ${at + 1}`)
      }
    })
  }
})

const linesOf = (points: Point[]): Segment[] => points.slice(1).map((to, at) => [points[at]!, to])

/**
 * Strict comparisons let boxes share an edge.
 */
const overlap = (a: Box, b: Box): boolean => a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3]

function meet(a: Segment, b: Segment): boolean {
  const side = ([from, to]: Segment, [x, y]: Point) =>
    cross([to[0] - from[0], to[1] - from[1]], [x - from[0], y - from[1]])
  // Each line must have the other's ends on opposite sides. For (0,0)-(2,2) and (0,2)-(2,0) both
  // products are -16, so they cross; an end that just touches gives 0 and does not count.
  return side(a, b[0]) * side(a, b[1]) < 0 && side(b, a[0]) * side(b, a[1]) < 0
}
