/*
 * Checks how sheet, line and drawing numbers are read from pages made of a few short texts. Each
 * page starts as one column at the left edge, and a test moves its texts where the rule it checks
 * depends on their places.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { TextRun } from '../../documents/common/drawn-page.ts'
import { DEFAULT_PROFILE, patternsOf } from './profile.ts'
import { drawingNumber, lineNumber, linesBySize, sheetLabel } from './title-block.ts'

/** Far below each other. */
const texts = (...lines: string[]): { runs: TextRun[]; width: number; height: number } => ({
  width: 1191,
  height: 842,
  runs: lines.map((str, at) => {
    // Gaps of 35 exceed the 28 that a value of size 5 may stand below its label, so no text is
    // taken for the value of the one above.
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

test('the line is named by its own number, not by that of a support, whatever the manner of the office', () => {
  const { linePattern } = patternsOf(DEFAULT_PROFILE)
  const cases: [lines: string[], line: string, bySize: Record<string, string>][] = [
    [['GT1-2"-DS', 'GUSSET SUPPORT FIG. GT2C-2"-D 12', '3"-FL-40F01'], '3"-FL-40F01', { 3: '3"-FL-40F01' }],
    [
      ['1 1/2"-P-1001-A1A', 'LINE NO: 6"-P-1001-A1A'],
      '6"-P-1001-A1A',
      { 1.5: '1 1/2"-P-1001-A1A', 6: '6"-P-1001-A1A' },
    ],
    [['2"-150# RF FLANGE 12', 'LINE NUMBER', '150 CHW 279001 A1AA07 CI'], '150 CHW 279001 A1AA07 CI', {}],
    [['LINE NO', 'SEE TABLE 12 ON DRAWING'], '', {}],
  ]
  // Without an inch mark, at least half the parts need digits: 3 of 5 in "150 CHW 279001 A1AA07
  // CI", but only 1 of 5 in "SEE TABLE 12 ON DRAWING".
  for (const [lines, line, bySize] of cases) {
    const page = texts(...lines)
    // What is labelled stands right under its label.
    page.runs.forEach((run, at) => {
      // Leaves gaps of 7, well within those 28.
      Object.assign(run, { y0: 12 * at, y1: 12 * at + 5 })
    })
    assert.equal(lineNumber(page, linePattern, ''), line)
    assert.deepEqual(linesBySize(page, linePattern), bySize)
  }
})

test('the stars around the text of a barcode are no part of the drawing number', () => {
  const page = texts('*N400P3A-4274-01*')
  // The title block starts right of 595.5 and below about 522, so at x0 = 10 the text would not be
  // looked at.
  for (const run of page.runs) Object.assign(run, { x0: 900, x1: 1000, y0: 700, y1: 712 })
  assert.equal(drawingNumber(page), 'N400P3A-4274-01')
})
