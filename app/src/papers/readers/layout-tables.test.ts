/*
 * Feeds small pages to `tables` and compares the headers, rows and page of the tables found. Most
 * samples are plain text whose blanks set the columns, so moving a word in one changes what is
 * tested. Where grid lines, heights or exact edges matter, a test lays its own `table` or `y` over
 * the printed lines, or builds the page by hand. The last test calls `colFor` and `cellsOf`
 * directly. No state passes from one test to the next.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { LayoutCell } from './document.ts'
import { cellsOf, colFor, tables, toAoa } from './layout-tables.ts'
import { printed } from './testing/printed-page.ts'

/**
 * `toAoa` puts the header first in each grid, so tests that look at the data alone cut it off with
 * `slice(1)`.
 */
const grids = (text: string) => tables(printed(text)).map(toAoa)

test('a value stays under its own label when the cell before it is blank', () => {
  // The blank line does not end the table, and the last line, a single cell of more than 50
  // characters, is a sentence and gives no row. The whole result is compared, so the form lines at
  // the top must not become a table either.
  const text = `
RADIOGRAPHIC REPORT
Report No:  RT-1023    Date:  04/08/2026    Client:  Northmoor
Weld No.   Drawing      Size   Defect      Result
W-1        LOM-ISO-001  6"                 Accept
W-2                     4"     Porosity    Reject

                        4"     Slag
* all films viewed on a calibrated viewer with a density strip
`
  assert.deepEqual(grids(text), [
    [
      ['Weld No.', 'Drawing', 'Size', 'Defect', 'Result'],
      ['W-1', 'LOM-ISO-001', '6"', '', 'Accept'],
      ['W-2', '', '4"', 'Porosity', 'Reject'],
      ['', '', '4"', 'Slag', ''],
    ],
  ])
})

test('rows of words are neither a new header nor a part of the old one', () => {
  // The last line fills all four columns, which at the end of `isNewHeader` would speak for a
  // header; one of the checks before that must hold it back.
  const text = `
Weld       Welder     Visual        Remarks
W-1        K207       Accept
W-2        K208       Accept        None
Jane Roe   K207       Satisfactory  None
`
  assert.deepEqual(grids(text)[0]!.slice(1), [
    ['W-1', 'K207', 'Accept', ''],
    ['W-2', 'K208', 'Accept', 'None'],
    ['Jane Roe', 'K207', 'Satisfactory', 'None'],
  ])
})

test('values at the left of wide columns with centred labels', () => {
  // "Tee" stands at characters 10 to 13, 3.5 from the end of "Weld No." and 6.5 from the start of
  // "Description" when measured from its centre. By the labels alone it would join W-2 in the
  // first column.
  const text = `
Weld No.          Description            Size    Result
W-1       Elbow to pipe                 6"      Accept
W-2       Tee                           6"      Reject
`
  assert.deepEqual(grids(text)[0]!.slice(1), [
    ['W-1', 'Elbow to pipe', '6"', 'Accept'],
    ['W-2', 'Tee', '6"', 'Reject'],
  ])
})

test('header lines are joined: wrapped words, groups of columns, units', () => {
  // The second line has text under two columns only, so its words must join the label above them
  // and leave the other three alone. The line of units is still header, not the first row.
  const wrapped = `
HEAT     C      MN     YIELD         TENSILE
                       STRENGTH PSI  STRENGTH PSI
(no.)    (%)    (%)    (psi)         (psi)
A1234    0.17   0.91   52,000        71,000
`
  const [heats] = tables(printed(wrapped))
  assert.deepEqual(heats!.headers, [
    'HEAT (no.)',
    'C (%)',
    'MN (%)',
    'YIELD STRENGTH PSI (psi)',
    'TENSILE STRENGTH PSI (psi)',
  ])
  assert.deepEqual(heats!.rows, [['A1234', '0.17', '0.91', '52,000', '71,000']])

  const grouped = `
Weld No       Fit-Up           Result
           Date        Insp
W-1        04/08/2026  JR      Accept
`
  const [welds] = tables(printed(grouped))
  assert.deepEqual(welds!.headers, ['Weld No', 'Fit-Up Date', 'Fit-Up Insp', 'Result'])
  // The name of the group is part of each joined label and is also kept apart in `parent`; columns
  // outside a group have none.
  assert.deepEqual(
    welds!.cols.map(col => col.parent),
    [undefined, 'Fit-Up', 'Fit-Up', undefined],
  )
  assert.deepEqual(welds!.rows, [['W-1', '04/08/2026', 'JR', 'Accept']])
})

test('a new header starts a new table; two lines in a row that fit nowhere end one', () => {
  // The first "stamp" line follows a row, so it is only noted as missed and W-2 is still read. The
  // "Spool" line stands in the same places as the old columns and must still open a table of its
  // own.
  const text = `
Weld   Size   Result
W-1    6"     Accept
                                                    stamp    seal
W-2    6"     Accept
                                                    stamp    seal
                                                    signed   today
Spool  Heat   Grade
S-1    A123   B
`
  assert.deepEqual(grids(text), [
    [
      ['Weld', 'Size', 'Result'],
      ['W-1', '6"', 'Accept'],
      ['W-2', '6"', 'Accept'],
    ],
    [
      ['Spool', 'Heat', 'Grade'],
      ['S-1', 'A123', 'B'],
    ],
  ])
})

test('a table goes on over the page without its header', () => {
  // Page 2 takes over the three columns of page 1 after its running heading is passed over. W-4 is
  // lost on purpose: columns go on only from the page directly before, and page 3 has no table, so
  // the last one known is from page 2.
  const text = `
Weld   Size   Result
W-1    6"     Accept
\f
LOMOND TANK FARM        Page 2 of 3
QC-017        Edition 3        Lomond
W-2    6"     Reject
W-3           Accept
\f
Notes
\f
W-4    6"     Accept
`
  assert.deepEqual(
    tables(printed(text)).map(({ page, headers, rows }) => [page, headers.length, rows]),
    [
      [1, 3, [['W-1', '6"', 'Accept']]],
      [
        ...[2, 3],
        [
          ['W-2', '6"', 'Reject'],
          ['W-3', '', 'Accept'],
        ],
      ],
    ],
  )
})

test('a long value under a short label stays in its column', () => {
  const cell = (s: string, x0: number) => ({ s, x0, x1: x0 + 6 * s.length })
  const line = (...cells: ReturnType<typeof cell>[]) => ({ text: cells.map(({ s }) => s).join('   '), cells })
  // At 6 points a character the drawing number reaches from 69 to 147, while its label ends at 87.
  // It must stay in the second column and leave the third to "N".
  const lines = [
    line(cell('Weld No', 7), cell('Dwg', 69), cell('Repair (Y/N)', 162), cell('Remarks', 247)),
    line(cell('W-1', 7), cell('HP-STM-2201-X', 69), cell('N', 162)),
    line(cell('W-2', 7), cell('HP-STM-2201-X', 69), cell('Y', 162), cell('slag', 247)),
  ]
  const [table] = tables([{ page: 1, lines }])
  assert.deepEqual(table?.rows, [
    ['W-1', 'HP-STM-2201-X', 'N', ''],
    ['W-2', 'HP-STM-2201-X', 'Y', 'slag'],
  ])
})

test('a letter that scanning took for a digit is known by its column', () => {
  const text = 'Weld   Heat   Result\nEl     K7     Accept\nE2     K8     Reject\nElO    KB     OIL'
  // Each gap holds exactly one run of three blanks, so each grows by five and the columns stay in
  // line.
  const [page] = printed(text.replace(/ {3}/g, '        '))
  // Look-alike letters are replaced only on a page marked `ocr`. "KB" and "OIL" are there to show
  // that a column without such a pattern keeps its letters.
  const [table] = tables([{ ...page!, ocr: true }])
  assert.deepEqual(table?.rows, [
    ['E1', 'K7', 'Accept'],
    ['E2', 'K8', 'Reject'],
    ['E10', 'KB', 'OIL'],
  ])
})

test('a title above a drawn grid is no part of its header', () => {
  const [page] = printed(`Project 2207 Pump Station      A = Accept, R = Reject
#        ISO           Weld ID       RT
1        PR-01         FW-101        R`)
  // Only the lines from the second on belong to the grid; the title has two cells and could
  // otherwise pass for a line of labels.
  const lines = page!.lines.map((line, at) => (at > 0 ? { ...line, table: 1 } : line))
  assert.deepEqual(tables([{ ...page!, lines }])[0]?.headers, ['#', 'ISO', 'Weld ID', 'RT'])
})

test('the last fields of a heading are no header over the table that is drawn below them', () => {
  const [page] = printed(`Code      ASME B31.3      Source      Se-75
                          Welder ID
Iso No.       Weld No.                      Size     Accept     Reject
                         Root    Cap
AM-1007       5          Z1      Z2         6"       X
              6          Z1      Z1         6"                  X`)
  const lines = page!.lines.map((line, at) => ({ ...line, table: at > 0 ? 1 : 0 }))
  const [found, ...others] = tables([{ ...page!, lines }])
  assert.equal(others.length, 0)
  // The weld number and the two result columns are enough to show that the ticks kept their sides:
  // "X" under Accept for 5, under Reject for 6.
  assert.deepEqual(
    found!.rows.map(row => [row[1], row.at(-2), row.at(-1)]),
    [
      ['5', 'X', ''],
      ['6', '', 'X'],
    ],
  )
})

test('a label of one line between labels of two lines stands beside them, not above', () => {
  const [page] = printed(`No.              Welder                      Film      Defect
         Weld No.            Size x T                             Acc.     Rej.     Remark
1        FW-01     P-21      6" x 7.1    0-1       -           o`)
  // The two lines of labels are 4 points apart and the row is 24 lower, so the labels are ordered
  // from left to right instead of being joined one under the other.
  const lines = page!.lines.map((line, at) => ({ ...line, table: 1, y: [648, 644, 620][at]! }))
  const [found] = tables([{ ...page!, lines }])
  assert.deepEqual(found!.headers, [
    ...['No.', 'Weld No.', 'Welder', 'Size x T', 'Film', 'Defect'],
    ...['Acc.', 'Rej.', 'Remark'],
  ])
})

test('a row of the form above, and a title between the two, are no part of the header of a drawn grid', () => {
  const [page] = printed(`Client     Northmoor      Date        12/11/2024
Wall       8.18 mm        Spec        ASME B31.3
Inspection Results
                                      Evaluation
Weld       Film       Defect                              Remarks
                              Accept     Not acceptable
8          A          P       X
9          A          IP                 X                Repair`)
  // One entry for each line: the form is grid 0, the title has no grid, and the table from
  // "Evaluation" down is grid 1.
  const grids = [0, 0, undefined, 1, 1, 1, 1, 1]
  const lines = page!.lines.map((line, at) => ({ ...line, y: 800 - 12 * at, table: grids[at]! }))
  // The last table is taken because the form above may be read as one too; this test makes no
  // claim about that.
  const found = tables([{ ...page!, lines }]).at(-1)!
  assert.deepEqual(found.headers, [
    ...['Weld', 'Film', 'Defect', 'Evaluation Accept', 'Evaluation Not acceptable', 'Remarks'],
  ])
  assert.deepEqual(
    found.rows.map(row => row[0]),
    ['8', '9'],
  )
})

test('merged cells of a drawn table tell how far its header reaches, and its lines which column a value is in', () => {
  type Drawn = [text: string, x: number, columns: [number, number], rows: [number, number]]
  const cells = (drawn: Drawn[]): LayoutCell[] =>
    drawn.map(([s, x0, columns, rows]) => ({ s, x0, x1: x0 + 6 * s.length, grid: { table: 1, columns, rows } }))
  // Puts each text in the grid column of its index, 60 points apart, and leaves out empty ones:
  // index 4 begins at 280.
  const alone = (row: number, texts: string[]): Drawn[] =>
    texts.flatMap((text, at): Drawn[] => (text ? [[text, 40 + 60 * at, [at, at], [row, row]]] : []))
  // "Weld No." spans rows 0 and 1, which carries the header down to the line of "1", "2", "3". The
  // "X" at 325 begins 15 points left of "Rej." at 340, but its grid column is 5, and that decides.
  const drawn = [
    [
      ['Defects', 160, [1, 3], [0, 0]],
      ['Result', 300, [4, 5], [0, 0]],
    ] as Drawn[],
    [['Weld No.', 40, [0, 0], [0, 1]]] as Drawn[],
    alone(1, ['', '1', '2', '3', 'Acc.', 'Rej.']),
    // A tick stands at the edge of its narrow column.
    alone(2, ['W-1', '', '', '', 'X', '']),
    [...alone(3, ['W-2', '', 'X']), ['X', 325, [5, 5], [3, 3]]] as Drawn[],
  ].map(cells)
  const lines = drawn.map((cells, at) => ({
    text: cells.map(cell => cell.s).join('   '),
    cells,
    y: 700 - 9 * at,
    table: 1,
  }))
  // It has no `table`, so `readRows` stops here once the last row read belongs to the grid.
  const below = { text: 'Welds 2   Rejected 1', y: 640 }
  assert.deepEqual(tables([{ page: 1, lines: [...lines, below] }]).map(toAoa), [
    [
      ['Weld No.', 'Defects 1', 'Defects 2', 'Defects 3', 'Result Acc.', 'Result Rej.'],
      ['W-1', '', '', '', 'X', ''],
      ['W-2', '', 'X', '', '', 'X'],
    ],
  ])
})

test('a table begins at its own header, whatever stands above it or between its rows', () => {
  // These lines have no cells, so `cellsOf` cuts them at the blanks. The lone drawing reference
  // becomes a row with its text in the first column, and HL4 is read after it.
  const lines = [
    'Material 304 SS    Penetrant red    Dwell 10 min    System Hot Liquor',
    'Weld ID    Accept    Reject    Notes',
    'HL1        X',
    'Drawing HL-2, 3 inch and all its branches',
    'HL4                  X',
  ].map((text, at) => ({ text, y: at ? 676 - 15 * at : 700 }))
  assert.deepEqual(tables([{ page: 1, lines }]).map(toAoa), [
    [
      ['Weld ID', 'Accept', 'Reject', 'Notes'],
      ['HL1', 'X', '', ''],
      ['Drawing HL-2, 3 inch and all its branches', '', '', ''],
      ['HL4', '', 'X', ''],
    ],
  ])
})

test('the next page may begin with the header of another table', () => {
  // With no line above it, the first line of a page that has a `table` counts as drawn apart. Its
  // header is therefore tried before the columns of the page before are carried on.
  const page = (...texts: string[]) => texts.map(text => ({ text, table: 0 }))
  const welds = page(
    'No.   Joint   Size   Thk (mm)   Welder   No. of film   Defect   Location (cm)   Result',
    'ISO: 1187-P-08',
  )
  const totals = page(
    'Total joint   Accepted   Rejected   To shoot again   Total film',
    '23            20         2          1                52',
  )
  const found = tables([welds, totals].map((lines, at) => ({ page: at + 1, lines })))
  assert.deepEqual(
    found.map(({ headers }) => headers[0]),
    ['No.', 'Total joint'],
  )
})

test('a caller can refuse or force a header', () => {
  const layout = printed('Weld   Size   Result\nW-1    6"     Accept\nW-2    4"     Accept')
  assert.deepEqual(tables(layout, { isHeader: () => false }), [])
  // `undefined` leaves the other lines to their labels; `false` would refuse "Weld" as well. W-1
  // is already taken as a row below that header, so the test is never asked about it.
  const forced = tables(layout, { isHeader: cells => cells[0]?.s === 'W-1' || undefined })
  assert.deepEqual(forced[0]!.headers, ['Weld', 'Size', 'Result'])
  assert.deepEqual(tables(null), [])
})

test('a cell finds its column though it is longer than the label or stands beside it', () => {
  const cols = [
    { label: 'Defect', x0: 100, x1: 130 },
    { label: 'Location', x0: 160, x1: 200 },
  ]
  const cell = (x0: number, x1: number): LayoutCell => ({ s: 'x', x0, x1 })
  // The centre, 170, lies within Location, but the shared left edge is looked at first.
  assert.equal(colFor(cols, cell(100, 240)), 0)
  assert.equal(colFor(cols, cell(170, 240)), 1)
  // The centre, 210, is 10 points past Location: too far for a tolerance of 6, though within the
  // usual 30.
  assert.equal(colFor(cols, cell(205, 215), 6), -1)
  assert.equal(colFor(cols, cell(300, 320)), -1)
  assert.deepEqual(cellsOf({ text: 'W-1   Accept' }), [
    { s: 'W-1', x0: 0, x1: 15 },
    { s: 'Accept', x0: 30, x1: 60 },
  ])
})
