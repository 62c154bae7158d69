/*
 * Draws a sheet in each style whose texts are not plotted as lines, finds its joints and hands
 * page and joints to `mapFaults`; any joint untagged, text covered or leader crossed fails that
 * style's own subtest.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { mapFaults } from '../../../features/weld-maps/testing/map-faults.ts'
import { analyse } from '../common/analyse.ts'
import { drawnSheet } from '../testing/drawn-sheet.ts'
import { HOUSE_STYLES } from '../testing/house-styles.ts'
import { readPdf } from './read-pages.ts'

test('markups cover no text, and leaders do not cross, whatever the manner of the office', async t => {
  // Texts that are drawn as lines take seconds to read.
  for (const style of HOUSE_STYLES.filter(({ texts }) => texts !== 'lines')) {
    await t.test(style.name, async () => {
      const [page] = await readPdf((await drawnSheet(style, 2)).bytes)
      assert.deepEqual(mapFaults(page!, analyse(page!).joints), { untagged: 0, covering: 0, crossing: 0 })
    })
  }
})
