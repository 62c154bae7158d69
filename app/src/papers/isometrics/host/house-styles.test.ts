/*
 * Draws one sheet in each house style, reads it back through `readPdf` and `analyse`, and compares
 * the joints found with those drawn, including their order.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Point } from '../../documents/common/drawn-page.ts'
import { distance } from '../../documents/common/geometry.ts'
import { analyse } from '../common/analyse.ts'
import { drawnSheet } from '../testing/drawn-sheet.ts'
import { numberOf } from '../testing/drawn-welds.ts'
import { HOUSE_STYLES } from '../testing/house-styles.ts'
import { readPdf } from './read-pages.ts'

test('the joints are found whatever the manner of the office', async t => {
  for (const style of HOUSE_STYLES) {
    await t.test(style.name, async () => {
      const { bytes, joints } = await drawnSheet(style, style.telling ?? 4)
      const [page] = await readPdf(bytes)
      // Each joint found becomes the number of the drawn joint within 3 units, counted from 1. A
      // stray joint gives 0, and a missed, doubled or misplaced one breaks the sequence.
      const found = analyse(page!).joints.map(({ at, pt, kind, size, existing }) => {
        const number = joints.findIndex(({ x, y }) => distance([x, y] as Point, at ?? pt) < 3) + 1
        return [number, kind, size, existing]
      })
      assert.deepEqual(
        found,
        joints.map(({ kind, size }, at) => [at + 1, kind, size, style.numbers && numberOf(style, at)]),
      )
    })
  }
})
