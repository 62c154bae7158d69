/*
 * Checks how parseContinuityText turns loose log lines into rows, above all when it must leave a
 * date or a stamp out. `read` joins the fields of a row with bars, so an empty place between two
 * bars is a value that was left blank. A second argument gives the stamps on record.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseContinuityText } from './lines.ts'

/** Stamp, name, process, date tested, date used. */
const read = (text: string, stamps: string[] = []) =>
  parseContinuityText(text, stamps).map(row => Object.values(row).join(' | '))

test('a typed log gives one row for each day on which a process was used', () => {
  const text = readFileSync(join(import.meta.dirname, '../fixtures/continuity/typed-lines.txt'), 'utf8')
  assert.deepEqual(parseContinuityText(text, [])[0], {
    Stamp: 'K207',
    Name: 'Jane Roe',
    Process: 'GTAW',
    'Date tested': '2025-01-15',
    'Date used': '2026-03-02',
  })
  // Stamp 31 has to be on record, since a plain number is otherwise no stamp. The first row was
  // checked above.
  assert.deepEqual(read(text, ['31']).slice(1), [
    'K207 | Jane Roe | GTAW | 2025-01-15 | 2026-04-20',
    'K-208 | Oskar Lind | GTAW |  | 2026-03-14',
    'K-208 | Oskar Lind | SMAW |  | 2026-04-20',
    '31 | Maren Tveit | FCAW |  | ',
  ])
})

test('a date that may belong to something else is left out', () => {
  // In the second case SMAW has no date behind it, so neither process gets one. In the third the
  // last date is the expiry. In the fourth 13/13/2025 cannot be read, and the date before it must
  // not take its place.
  const cases: [string, string[]][] = [
    ['D102 GTAW / SMAW 03/02/2026', ['D102 |  | GTAW/SMAW |  | 2026-03-02']],
    ['D102 03/02/2026 GTAW 04/20/2026 SMAW', ['D102 |  | GTAW |  | ', 'D102 |  | SMAW |  | ']],
    ['Stamp  Process  Last used  Expires\nD102  GTAW  03/02/2026  09/02/2026', ['D102 |  | GTAW |  | 2026-03-02']],
    ['D102 01/15/2025 13/13/2025 GTAW', ['D102 |  | GTAW |  | ']],
  ]
  for (const [text, rows] of cases) assert.deepEqual(read(text), rows, text)
})

test('line numbers, WPSs, months and materials are no stamps', () => {
  // The 12 is on record, yet D102 goes first because it has a letter.
  assert.deepEqual(read('12 WPS-101 A106 Mar-26 D102 GTAW', ['12']), ['D102 |  | GTAW |  | '])
  // The stamp label makes this a card, where J-441 would count only if it were on record.
  assert.deepEqual(read("Welder's stamp: D102\n02/11/2026 GTAW J-441 R. Hale"), [])
  assert.deepEqual(read('Jane Roe WPS-101 GTAW 03/02/2026\nThe foreman saw D102 on 03/02/2026'), [])
})
