/*
 * Runs the summary reader over two printed reports and some short made-up texts, pinning both the
 * values it finds and the look-alikes it must refuse as heats.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseMTR } from './summary.ts'

const read = (name: string) => parseMTR(readFileSync(join(import.meta.dirname, '../fixtures/mill-test', name), 'utf8'))
const heats = (text: string) => parseMTR(text).heats.map(({ heat }) => heat)

test('a pipe mill with its approvals, limits and heats in a table', () => {
  const { heats, found, ...values } = read('seamless-pipe.txt')
  // Compared as a whole, so a field added to the summary fails here until it is listed.
  assert.deepEqual(values, {
    manufacturer: 'Kolbenberg Rohrwerk GmbH',
    certNo: 'KR-240815',
    poNo: '4500012345',
    date: '2024-08-15',
    spec: 'A106 Gr B',
    size: '8',
    schedule: '40',
    form: 'Pipe',
    empty: false,
  })
  assert.deepEqual(
    heats.map(({ heat, spec }) => [heat, spec]),
    [
      ['00071234', 'A106 Gr B'],
      ['K88-310', 'A106 Gr B'],
    ],
  )
})

test('a forge with a heat code on every line; the maker stands in the letterhead alone', () => {
  const report = read('forged-flanges.txt')
  assert.deepEqual([report.certNo, report.poNo, report.spec, report.form], ['30551-A', '', 'A105N', 'Flange'])
  // A repeated heat is kept once, with the first line that named it.
  assert.deepEqual(
    report.heats.map(({ heat, line }) => [heat, line.slice(0, 15)]),
    [['T9K2', 'HEAT CODE: T9K2']],
  )
  assert.deepEqual([report.manufacturer, report.found.manufacturer], ['', false])
})

test('words, dates and materials in the place of a heat are none', () => {
  // "Treatment" and "LOT" lack a digit, 12 is under three characters, and the third is a date.
  assert.deepEqual(heats('Heat Treatment 920 C\nHeat No: 12\nHeat No.   2024-05-12\nHeat No.  LOT'), [])
  // A106-B is a material; the one-cell line ends the table, so B5678 below it is no longer in a
  // heat column.
  const table = 'Heat     Mn     Yield\n\nA1234    0.91   312\nA106-B   0.92   314\nQA-2024-11\nB5678    0.93   315'
  assert.deepEqual(heats(table), ['A1234'])
})
