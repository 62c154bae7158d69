/*
 * Checks which printed tables continuityTables hands on, and which welder it credits them to.
 * `printed` turns typed text into a page layout, so the spacing in the strings decides the columns
 * and a form feed starts a new page. What a card's heading says is expected as extra cells at the
 * end of each row: stamp, then name, then process.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { continuityTables } from './tables.ts'

/**
 * The layout yields the tables; the plain text yields the year of a month grid and the order of
 * day and month.
 */
const read = (text: string) => continuityTables(printed(text), text)
const fixture = (name: string) => readFileSync(join(import.meta.dirname, '../fixtures/continuity', name), 'utf8')

/**
 * It has three columns of its own, so whatever `credited` finds from the fourth on came from a
 * card's heading, and an empty string means nobody.
 */
const TABLE = '\nProcess    Date used     Job\nGTAW       03/02/2026    4417\n'
/** What was added to the last row of each table. */
const credited = (text: string) => read(text).map(({ aoa }) => aoa.at(-1)!.slice(3).join(' '))

test('every table of a file of cards is credited to its own welder', () => {
  const sheets = read(fixture('cards-of-two-welders.txt'))
  assert.deepEqual(
    sheets.map(({ name, aoa }) => [name, ...aoa[1]!]),
    [
      ['Page 1 table 1', 'GTAW', '03/02/2026', '4417', 'RH', 'D102', 'Oskar Lind'],
      ['Page 2 table 2', 'GTAW', '06/11/2026', '4502', 'RH', 'D102', 'Oskar Lind'],
      ['Page 3 table 3', 'FCAW', '05/05/2026', '4417', 'RH', 'K-207', 'Maren Tveit'],
    ],
  )
  // The first four headings are the table's own.
  assert.deepEqual(sheets[0]!.aoa[0]!.slice(4), ['Stamp', 'Welder name'])
})

test('a table that goes on over the page keeps its header and its welder', () => {
  const rows = 'D-1        GTAW          03/02/2026\nD-2        SMAW          04/20/2026'
  // The second page has neither header nor heading: its card is the last one named on an earlier
  // page.
  const [, second] = read(`Welder: Oskar Lind   Stamp: D102\nJob no     Process       Date used\n${rows}\n\f${rows}`)
  assert.deepEqual(second!.aoa.at(-1), ['D-2', 'SMAW', '04/20/2026', 'D102', 'Oskar Lind'])
})

test('a matrix with headings on three lines tells the days of use from those of the tests', () => {
  const [matrix] = read(`WELDER CONTINUITY REPORT
                     GTAW                     SMAW
Stamp   Welder
                     Qualified   Last Used    Qualified   Last Used
A7      Ostrander    1/1/16      2/1/25       4/12/17     3/6/25
B-12    Kim          6/8/19      3/4/25       N/A         N/A`)
  // The process stands once above two columns and has to be joined to both, or the days of the
  // tests could not be told from those of use.
  const groups = ['GTAW Qualified', 'GTAW Last Used', 'SMAW Qualified', 'SMAW Last Used']
  assert.deepEqual(matrix!.aoa[0], ['Stamp', 'Welder', ...groups])
  assert.deepEqual(matrix!.aoa[1], ['A7', 'Ostrander', '1/1/16', '2/1/25', '4/12/17', '3/6/25'])
})

test('a card for each process names it above its days', () => {
  // No heading or cell of the table names a process. It passes the filter just because its card
  // does, and that process then becomes a column.
  const text = `Welder: Oskar Lind   Stamp: D102   Process: GTAW

Date welded   Job No.   Weld No.
03/02/2026    7710      W-3`
  assert.deepEqual(continuityTables(printed(text), text)[0]?.aoa, [
    ['Date welded', 'Job No.', 'Weld No.', 'Stamp', 'Welder name', 'Process'],
    ['03/02/2026', '7710', 'W-3', 'D102', 'Oskar Lind', 'GTAW'],
  ])
})

test('in doubt a table is credited to nobody', () => {
  const oskar = `Welder: Oskar Lind   Stamp: D102${TABLE}`
  // In the first case the second heading holds a date, and still must count as a heading and not
  // as a row. A lone name below a table may be a signer's, so it credits nobody and also ends the
  // credit of the card before. In the third the card stands under the table of its page, which
  // leaves open whose it is. In the last the table lists two welders, so the page's one stamp is
  // not added.
  const cases: [string, string[]][] = [
    [`${oskar}Welder: Maren Tveit   Stamp: K207   Hired: 01/02/2020${TABLE}`, ['D102 Oskar Lind', 'K207 Maren Tveit']],
    [`${oskar}Name: Ragna Halvorsen${TABLE}`, ['D102 Oskar Lind', '']],
    [`${oskar}\f${TABLE}Welder: Maren Tveit   Stamp: K207`, ['D102 Oskar Lind', '']],
    [
      `Stamp: D102\nWelder      Process    Last used\nOskar Lind  GTAW       03/02/2026\nJane Roe    GTAW       03/02/2026`,
      [''],
    ],
  ]
  for (const [text, welders] of cases) assert.deepEqual(credited(text), welders, text)
})

test('a grid of months gets the year of its title; other dated tables are passed over', () => {
  const [grid] = read(fixture('months.txt'))
  // The marks carry no date, so the one year found in the text goes on top as a row of its own.
  assert.deepEqual(grid!.aoa.slice(0, 3), [
    ['2026'],
    ['Welder', 'Stamp', 'Process', 'Jan', 'Feb', 'Mar', 'Apr'],
    ['Jane Roe', 'B7', 'GTAW', 'X', '', 'X', ''],
  ])
  // No heading speaks of a date here. A date under a process's name is what lets the table
  // through.
  const [byProcess] = read('Stamp   GTAW         SMAW\nK207    02/11/2026   -\nK208                 01/05/2026')
  assert.deepEqual(byProcess!.aoa.at(-1), ['K208', '', '01/05/2026'])
  // A date column alone is not enough: nothing here names a process.
  assert.deepEqual(read('Report    Date          Result\nRT-12     03/02/2026    Accept'), [])
})

test('a card counts six months from the day of the test, in rows or across', () => {
  // Two process labels on one line head columns and are cut down to GTAW and SMAW. A single one
  // would be the card's own process.
  const [rows] = read(`Welder: Marcus Teel   Stamp: GB-44
Period            Process: GTAW   Process: SMAW   Verified by
1st six months    06/20/2022      07/08/2022      R. Haas
2nd six months    12/02/2022                      R. Haas`)
  assert.deepEqual(rows!.aoa[0], ['Period', 'GTAW', 'SMAW', 'Verified by', 'Stamp', 'Welder name'])
  const [across] = read(`Welder: Marcus Teel   Stamp: GB-44
Process   Qualified    1st six months   2nd six months
GTAW      03/03/2022   08/14/2022       01/22/2023`)
  // The dates span 2022 and 2023, so no year is put on top and the first row stays at index 1.
  assert.deepEqual(across!.aoa[1], ['GTAW', '03/03/2022', '08/14/2022', '01/22/2023', 'GB-44', 'Marcus Teel'])
})

test('a title tells how the days are written', () => {
  const log = 'Stamp   Process   Last used\nK7      GTAW      03/04/2024'
  const dayOf = (text: string) => read(text)[0]!.aoa[1]![2]
  // Without the title the cell stays as printed. With it the day is known to come first, and the
  // date is rewritten with dots.
  assert.deepEqual([dayOf(log), dayOf(`Dates are dd/mm/yyyy\n\n${log}`)], ['03/04/2024', '03.04.2024'])
})

test('a card may name its welder in cells of its own', () => {
  // There are no colons here. The stamp's label with a code three or more spaces behind it shows
  // that the labels are cells, and they then get colons so that the name and stamp can be read as
  // usual.
  const [card] = read(`Welder     Jonah Prewitt   Stamp   LC-7   Hired   04/15/2020
Process    Qualified On    First 6 Months   Second 6 Months
GTAW       06/01/2022      10/12/2022       04/03/2023`)
  assert.deepEqual(card!.aoa[1], ['GTAW', '06/01/2022', '10/12/2022', '04/03/2023', 'LC-7', 'Jonah Prewitt'])
})
