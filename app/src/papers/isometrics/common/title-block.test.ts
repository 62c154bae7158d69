import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { TextRun } from '../../documents/common/drawn-page.ts'
import { sheetLabel } from './title-block.ts'

/** Far below each other. */
const texts = (...lines: string[]): { runs: TextRun[]; width: number; height: number } => ({
  width: 1191,
  height: 842,
  runs: lines.map((str, at) => {
    const [x0, y0] = [10, 40 * at]
    return { str, x0, y0, x1: x0 + 4 * str.length, y1: y0 + 5, angle: 0, size: 5, base: [x0, y0 + 4], dir: [1, 0] }
  }),
})

test('the sheet is that of this drawing, however it is written', () => {
  for (const lines of [
    ['SHEET 1 OF 3'],
    ['SHT. NO.', '1/3'],
    ['Page: 1 of 3'],
    ['CONT. ON ISO-9 SHT 2 OF 3', 'SHT 1 OF 3'],
  ])
    assert.equal(sheetLabel(texts(...lines)), '1 of 3', lines.join())
  assert.equal(sheetLabel(texts('SEE ISO-9 SHEET 2 OF 3')), '')
})
