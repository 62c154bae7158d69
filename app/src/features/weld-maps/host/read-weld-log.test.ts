/*
 * Tests the search for a weld log with small workbooks that are written to a temporary folder and
 * read back. One has two sheets that could both be the log; the others have no log or are no
 * workbook at all.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { utils, write } from '@e965/xlsx'
import { readWeldLog } from './read-weld-log.ts'

const folder = mkdtempSync(join(tmpdir(), 'weld-log-'))

function file(name: string, sheets: Record<string, unknown[][]>): string {
  const book = utils.book_new()
  for (const [sheet, rows] of Object.entries(sheets)) utils.book_append_sheet(book, utils.aoa_to_sheet(rows), sheet)
  writeFileSync(join(folder, name), write(book, { type: 'buffer', bookType: 'xlsx' }))
  return join(folder, name)
}

test('the sheet with the most welds is the log, and each weld keeps the number of its row', () => {
  const heading = ['Drawing', 'Weld No.', 'Size']
  // Row numbers count from 1 and include blank rows: the heading is row 4, and the gap at row 6
  // puts W-2 in row 7. Two welds win over the one in Repairs, which comes first in the book. Sizes
  // come back as text.
  const log = [['Weld log'], [], [], heading, ['ISO-1', 'W-1', 2], [], ['ISO-1', 'W-2', 0.75]]
  const read = readWeldLog(file('log.xlsx', { Repairs: [heading, ['ISO-1', 'W-9', 2]], Log: log }))
  const { name, sheet, headerRow, columns, rows } = read
  assert.deepEqual([name, sheet, headerRow, columns], ['log.xlsx', 'Log', 4, ['drawing', 'weldNo', 'size']])
  assert.deepEqual(
    rows.map(({ row, weldNo, size }) => [row, weldNo, size]),
    [
      [5, 'W-1', '2'],
      [7, 'W-2', '0.75'],
    ],
  )
})

test('a file without a weld log says what it lacks', () => {
  assert.throws(() => readWeldLog(file('other.xlsx', { A: [['Name', 'Day']] })), /weld number column/)
  writeFileSync(join(folder, 'half.xlsx'), 'half\0')
  // The pattern begins with the error's name because `assert.throws` matches it against the whole
  // error as text.
  assert.throws(() => readWeldLog(join(folder, 'half.xlsx')), /^Error: Could not read that file: /)
})
