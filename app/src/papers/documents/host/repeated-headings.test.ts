/*
 * Checks that a misread heading on a later scan takes the first page's wording, while rows keep
 * their own results.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { withSameHeadings } from './repeated-headings.ts'

test('headings that a scan repeats are the same on each page, rows and results stay as they are', () => {
  // Cells shift sideways by the page number, so the two pages differ by 1, within the tolerance of
  // 4.
  const page = (number: number, rows: string[]) => ({
    page: number,
    ocr: true,
    lines: rows.map(row => ({
      text: row,
      cells: row.split('   ').map((s, at) => ({ s, x0: 90 * at + number, x1: 90 * at + 60 })),
    })),
  })
  // The last row has no figures and passes for a heading; only the four letters between Accept and
  // Reject keep it apart.
  const read = withSameHeadings([
    page(1, ['ISO   Weld No.   Material   Result', 'K-1   W-11   A106   Accept', 'None   Clean   Smooth   Accept']),
    page(2, ['Iso   Weld No.   Materia!   Result', 'K-1   W-11   A106   Reject', 'None   Clean   Smooth   Reject']),
  ])
  const [first, ...rows] = read[1]!.lines.map(({ text, cells = [] }) => [text, cells.map(({ s }) => s).join('   ')])
  assert.deepEqual(first, Array(2).fill('ISO   Weld No.   Material   Result'))
  assert.deepEqual(
    rows.map(([text]) => text),
    ['K-1   W-11   A106   Reject', 'None   Clean   Smooth   Reject'],
  )
})
