/*
 * Checks the way from raw rows of cells to named columns and dated records. The table function
 * finds the headings and returns rows keyed by them; guessColumns and extraWelderColumns match
 * such headings to fields, while expandWide and byProcess turn one wide row into several narrow
 * ones. The tests call these steps one at a time on small literal grids and share no state, so
 * their order does not matter. Headings are the keys of the rows, so many expectations are exact
 * heading strings, and a change in how a heading is put together fails here even where the cells
 * are read right.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { expandWide, wideColumns } from './continuity-columns.ts'
import { monthOf, toDate } from './dates.ts'
import { extraWelderColumns, guessColumns, joinStamps } from './import-columns.ts'
import { WELD_LOG, WPQ_LOG, WPS_REGISTER } from './import-fields.ts'
import { byProcess } from './process-groups.ts'
import { findHeader, subHeader, table, yearAbove } from './table.ts'

test('months and dates as cells write them', () => {
  const months: [string, unknown][] = [
    ['March', { m: 3 }],
    ['Sept.', { m: 9 }],
    ['Mar-25', { m: 3, y: 2025 }],
    ["Mar '25", { m: 3, y: 2025 }],
    ['3/2025', { m: 3, y: 2025 }],
    ['2025-03', { m: 3, y: 2025 }],
    ['2025 Mar', { m: 3, y: 2025 }],
  ]
  for (const [heading, month] of months) assert.deepEqual(monthOf(heading), month, heading)
  // Month numbers outside 1 to 12 give undefined. "Ju" could be June or July, and "Juneteenth"
  // only begins like a month, so a match on the first letters alone would be wrong.
  for (const other of ['13/2025', '0/2025', 'Ju', 'Juneteenth', '']) assert.equal(monthOf(other), undefined, other)

  // With slashes the month comes first if it can: 03/07/2025 is 7 March, but 13/03/2025 is 13
  // March because there is no month 13. With dots the day comes first. Two-digit years fall in
  // either century, 25 in 2025 and 98 in 1998. The number 45000 is a spreadsheet's count of days,
  // whose fraction is the time and is dropped. The Date at 23:30 UTC must keep its UTC day.
  const dates: [unknown, string][] = [
    ['07.03.2025', '2025-03-07'],
    ['03/07/2025', '2025-03-07'],
    ['13/03/2025', '2025-03-13'],
    ['2025/3/7', '2025-03-07'],
    ['2025-03-07 00:00:00', '2025-03-07'],
    ['7-Mar-25', '2025-03-07'],
    ['7-Mar-98', '1998-03-07'],
    ['Mar 7, 2025', '2025-03-07'],
    [45000, '2023-03-15'],
    ['45000.75', '2023-03-15'],
    [new Date('2025-03-07T23:30:00Z'), '2025-03-07'],
  ]
  for (const [cell, day] of dates) assert.equal(toDate(cell), day, String(cell))
  // What is no date gives an empty string, not undefined. As a spreadsheet's day 12345 would lie
  // in 1933, so a plain number of that size must not pass for a date.
  for (const none of ['13/13/2025', '2025-13-01', 12345, '~', 'X', 'n/a', null, 'March']) assert.equal(toDate(none), '')
})

test('a table below its titles, with merged headings over two rows', () => {
  const read = table(
    [
      ['Northmoor Energy – weld log'],
      ['Year: 2025', '', 'Rev 2'],
      [
        'Every shift enters its welds before it leaves the site; the foreman signs the sheet and hands it to quality.',
        'x',
      ],
      ['Weld No', 'Heat', '', 'Date', 'Date', ''],
      ['', 'Pipe', 'Fitting', '', '', ''],
      ['W-12', 'A771', 'B20', '2025-03-07', '', 'late'],
      ['', ' ', '', '', '', ''],
      'no row',
      ['W-13'],
    ],
    ['Weld No', 'Heat'],
  )
  // The blank beside "Heat" belongs to the merged heading, hence "Heat Fitting". Rows are objects
  // keyed by heading, so the second "Date" needs a suffix of its own, and the nameless column is
  // called by its position counted from one.
  assert.deepEqual(read.headers, ['Weld No', 'Heat Pipe', 'Heat Fitting', 'Date', 'Date (2)', 'Column 6'])
  // The index is that of the lower heading row, counted from zero: titles take 0 to 2, headings 3
  // and 4. Two rows remain, because the one with only blanks and the string that is no array are
  // dropped, while the short W-13 stays.
  assert.deepEqual([read.headerRow, read.twoRowHeader, read.rows.length], [4, true, 2])
  assert.deepEqual(read.rows[0], {
    'Weld No': 'W-12',
    'Heat Pipe': 'A771',
    'Heat Fitting': 'B20',
    Date: '2025-03-07',
    'Date (2)': '',
    'Column 6': 'late',
  })
  // The year is taken from the lines above the headings. Other numbers that look like years, as in
  // "Rev 2020-1" or "Job 2019", must not win over the year of the log.
  assert.equal(yearAbove(read.above), 2025)
  assert.equal(yearAbove(['Rev 2020-1', 'Continuity log, year 2025']), 2025)
  assert.equal(yearAbove(['Job 2019', 'Welder continuity 2024']), 2024)
  assert.deepEqual(table([], ['Weld']), { headerRow: 0, headers: [], rows: [], above: [], twoRowHeader: false })
})

test('a label that never says what it is about gets the name of its group', () => {
  const { headers } = table(
    [
      ['Joint', '', 'Heat numbers', '', 'Welding', '', 'VT'],
      ['Joint No.', 'Type', 'Part 1', 'Part 2', 'WPS', 'Date', 'Result'],
      ['W-1', 'BW', 'H1', 'H2', 'WPS-1', '2026-06-01', 'ACC'],
    ],
    ['joint no', 'type', 'wps', 'date', 'result'],
  )
  // "Part 1" and "Result" mean nothing alone and take the group above them, while "WPS" and "Date"
  // are clear without "Welding". Putting the group before every label would make the plain names
  // harder to match.
  assert.deepEqual(headers, [
    'Joint No.',
    'Type',
    'Heat numbers Part 1',
    'Heat numbers Part 2',
    'WPS',
    'Date',
    'VT Result',
  ])
})

test('of two columns to be ticked comes one of results', () => {
  // Gives the headings after the first column as one string, then one string for each row, so that
  // a merged pair of columns shows at once in both.
  const results = (...rows: string[][]) => {
    const read = table(rows, ['Weld No', 'Result'])
    return [read.headers.slice(1).join(' | '), ...read.rows.map(row => Object.values(row).slice(1).join(' | '))]
  }
  // The word comes from the column that holds the mark: W-1 has its X under "Rej." and becomes
  // "Reject", W-2 under "Acc." and becomes "Accept".
  assert.deepEqual(results(['Weld No', 'X-Ray Acc.', 'X-Ray Rej.'], ['W-1', '', 'X'], ['W-2', 'X', '']), [
    'X-Ray Result',
    'Reject',
    'Accept',
  ])
  const grouped = results(['', 'VT', '', 'RT', ''], ['Weld No', 'Acc', 'Rej', 'Acc', 'Rej'], ['W-1', 'x', '', '', 'x'])
  assert.deepEqual(grouped, ['VT Result | RT Result', 'Accept | Reject'])
  // A date in place of a tick tells two things, so the pair becomes a result and a date:
  // 2026-02-05 under "RT Accepted" gives "Accept" and that day.
  const dated = results(['Weld No', 'RT Accepted', 'RT Rejected'], ['W-1', '2026-02-05', ''], ['W-2', '', '2026-02-06'])
  assert.deepEqual(dated, ['RT Result | RT Date', 'Accept | 2026-02-05', 'Reject | 2026-02-06'])
  // How many films were accepted and rejected is another thing.
  const films = results(['Weld No', 'Accepted', 'Rejected'], ['W-1', '12', '3'])
  assert.deepEqual(films, ['Accepted | Rejected', '12 | 3'])
})

test('letters of results look like no headings', () => {
  const views = [
    ['Weld', 'Stamp', 'View 1', 'View 2', 'Final', 'Notes'],
    ['330-1', 'N4', 'A', 'A', 'A', ''],
  ]
  const read = table([...views, ['330-2', 'N4', 'A', 'R', 'R', 'LOP view 2']], ['weld', 'drawing', 'report'])
  // A row of A and R is short text like a heading. Had it been taken for a second heading row, the
  // index would be 1 and the first weld would be lost.
  assert.equal(read.headerRow, 0)
})

test('a title block right above the headings is no part of them', () => {
  const blocks = [
    ['Project', 'Tank farm', '', 'Report', 'VT-12'],
    ['Weld log', '', 'Rev 2', '', 'Sheet 2'],
    ['Client', 'Northmoor', 'Contractor', 'Lomond', 'Unit'],
    ['Lomond Ltd', '', 'Weld log', '', 'Date: 3/3/25'],
    ['Project', '', 'Report No.', '', 'Date'],
  ]
  // Each block is tried with a full heading row and with a gap in it, since a gap is what invites
  // a merge with the row above.
  for (const heading of ['Drawing', ''])
    for (const block of blocks) {
      const rows = [block, ['Weld No', heading, 'Size', 'Welder', 'Result'], ['W-1', 'ISO-1', '6', 'K207', 'Accept']]
      const { headers } = table(rows, ['Weld No', 'Result'])
      // Only the first and last headings are compared; text from the block, such as "Project" or
      // "Date", would show up in front of them. The block is the message, so a failure names its
      // case.
      assert.deepEqual([headers[0], headers[4]], ['Weld No', 'Result'], block.join(' '))
    }
})

test('the last row of a form above merged headings is no part of them', () => {
  const { headers } = table(
    [
      ['Surface', '', 'Brushed', '', 'Extent', '100 %'],
      ['Tools', '', 'Gauge M-12', '', 'Temp.', '18 °C'],
      ['Weld No.', 'Welder', 'Fit-up', '', 'Finished', 'Remarks'],
      ['', '', 'gap mm', 'result', 'result', ''],
      ['1', 'VK3', '2', 'OK', 'OK', ''],
      ['2', 'VK3', '2.2', 'OK', 'OK', 'ground'],
    ],
    ['weld no', 'result'],
  )
  // "Fit-up" spans its blank neighbour and so names both "gap mm" and "result", but "Finished"
  // stops the span and names its own "result". Nothing of "Temp." or "Extent" from the form may
  // get in.
  assert.deepEqual(headers, ['Weld No.', 'Welder', 'Fit-up gap mm', 'Fit-up result', 'Finished result', 'Remarks'])
})

test('a drawing and a line in the titles are those of all welds below', () => {
  // Returns the drawing and line that the first weld got from the title cells. Undefined means
  // that no such column was added.
  const ofTitles = (...titles: string[]) => {
    const { rows } = table([titles, ['Weld No', 'Welder', 'Date'], ['1', 'K207', '2025-03-07']], ['Weld No', 'Welder'])
    return [rows[0]?.Drawing, rows[0]?.['Line No.']]
  }
  // The label is cut off and the value kept whole, inch mark included.
  assert.deepEqual(ofTitles('ISO: AM-4105-01', 'LINE: 4"-AM-4105-A2A', 'REV: 2'), ['AM-4105-01', '4"-AM-4105-A2A'])
  // The value may also stand in the cell after its label.
  assert.deepEqual(ofTitles('Weld log', 'Drawing No.', '4105'), ['4105', undefined])
  // Numbers of ISO standards, a line class and a revision look much like a drawing or line, yet
  // must add no column.
  assert.deepEqual(ofTitles('ISO 9001 certified', 'ISO 3834-2', 'Line class: A2', 'Iso rev: 2'), [undefined, undefined])
  assert.deepEqual(ofTitles('ISO-AM-4105'), [undefined, undefined])
  // A range names more than one drawing, so it cannot be given to a single weld.
  assert.deepEqual(ofTitles('Drawing: FL-1701 to FL-1704'), [undefined, undefined])
  const lines = ['FL-1701', 'FL-1702'].map(line => [line, '1', 'Accepted'])
  const ofLines = table([['Drawing: FL-1701'], ['Line', 'Weld No', 'Result'], ...lines], ['Weld No', 'Result'])
  assert.deepEqual(ofLines.headers, ['Line', 'Weld No', 'Result'], 'it would be wrong for the second')
})

test('a drawing in a row of its own is that of the welds below it', () => {
  const { rows } = table(
    [
      ['Weld No', 'Welder', 'Date'],
      ['Drawing: ISO-101', '', ''],
      ['1', 'K207', '2025-03-07'],
      ['ISO No. ISO-102', '', ''],
      ['1', 'K208', '2025-03-08'],
      ['ISO-103', '', ''],
      ['1', 'K208', '2025-03-09'],
    ],
    ['Weld No', 'Welder'],
  )
  // The rows that hold just a drawing are used up and give no welds. A label is not needed:
  // "ISO-103" alone counts too. The weld number starts again at 1 for each drawing, so without the
  // drawing the three rows could not be told apart.
  assert.deepEqual(
    rows.map(row => [row['Weld No'], row.Drawing]),
    [
      ['1', 'ISO-101'],
      ['1', 'ISO-102'],
      ['1', 'ISO-103'],
    ],
  )

  const drawingsOf = (...drawings: string[]) =>
    table(
      [['ISO No', 'Weld No', 'Welder'], ...drawings.map((drawing, at) => [drawing, String(at), 'K207'])],
      ['Weld No', 'Welder'],
    ).rows.map(row => row['ISO No'])
  const german = table(
    [
      ['Zeichnungs-Nr.: 4105', '', ''],
      ['Naht-Nr.', 'Schweißer', 'Datum'],
      ['1', 'K207', '2025-03-07'],
      ['Isometrie: 4106', '', ''],
      ['1', 'K208', '2025-03-08'],
    ],
    ['Weld No', 'Welder'],
  )
  // The same carrying down works with German labels, both in a title above the headings and in a
  // row between the welds.
  assert.deepEqual(
    german.rows.map(row => row.Drawing),
    ['4105', '4106'],
  )
  // Written once, beside the first weld of each.
  assert.deepEqual(drawingsOf('ISO-1', '', '', 'ISO-2', ''), ['ISO-1', 'ISO-1', 'ISO-1', 'ISO-2', 'ISO-2'])
  // A drawing that is repeated on the second row shows that the sheet writes it for each weld, so
  // a later blank is a real gap and stays empty.
  assert.deepEqual(drawingsOf('ISO-1', 'ISO-1', '', ''), ['ISO-1', 'ISO-1', '', ''])
})

test('on a printed page a drawing stands beside the middle of its welds', () => {
  const drawingsOf = (...rows: string[]) =>
    table([['ISO No', 'Weld No', 'Welder'], ...rows.map(row => row.split('|'))], ['Weld No', 'Welder']).rows.map(
      row => row['ISO No'],
    )
  // Each string is a row with its cells split at the bars. ISO-1 stands beside the second of three
  // welds; ISO-2 has a row of its own between its two welds, and that row gives no weld. The
  // numbering that starts again at 1 shows where the second drawing begins.
  const welds = ['|1|A7', 'ISO-1|2|A7', '|3|A7', '|1|A7', 'ISO-2||', '|2|A7']
  // Five welds come from six rows: three take ISO-1, and the two around the label take ISO-2.
  assert.deepEqual(drawingsOf(...welds), ['ISO-1', 'ISO-1', 'ISO-1', 'ISO-2', 'ISO-2'])
  // Cut off at the end of a page, it does not tell.
  assert.deepEqual(drawingsOf(...welds, '|3|A7'), ['', 'ISO-1', '', '', '', ''])
})

test('a paper log that was typed off: blocks with headers of their own, and ditto marks', () => {
  const header = ['Weld', 'Size', 'Welder']
  const { rows } = table(
    [['Drawing: ISO-1'], header, ['1', '2', 'JS'], ['2', '"', 'ditto'], ['Drawing: ISO-2'], header, ['1', '3', 'PM']],
    ['Weld', 'Welder'],
  )
  // The repeated headings do not become a weld. Ditto marks take the cell above, so weld 2 reads
  // "2 2 JS", and the drawing comes last because its column is added to those of the sheet.
  assert.deepEqual(
    rows.map(row => Object.values(row).join(' ')),
    ['1 2 JS ISO-1', '2 2 JS ISO-1', '1 3 PM ISO-2'],
  )
})

test('headings on two rows, and sums below the table', () => {
  const names = (...rows: string[][]) => table(rows, ['Stamp', 'Weld No', 'Date', 'Result'])
  const years = names(
    ['', '', '2024', '', '2025'],
    ['Stamp', 'Process', 'Nov', 'Dec', 'Jan'],
    ['K207', 'GTAW', 'X', '', 'X'],
    ['K208', 'SMAW', '', 'X', ''],
  )
  // "2024" reaches over the blank to December and ends where "2025" begins. "Stamp" and "Process"
  // have blanks above and keep their plain names.
  assert.deepEqual(years.headers, ['Stamp', 'Process', '2024 Nov', '2024 Dec', '2025 Jan'])
  const welds = names(
    ['Weld No', 'Size', 'Visual', '', 'RT', ''],
    ['', '', 'Date', 'Result', 'Date', 'Result'],
    ['W-1', '2', '2025-03-07', 'Acc', '2025-03-09', 'Rej'],
    ['W-2', '2', '2025-03-08', 'Acc', '2025-03-10', 'Acc'],
    ['Totals', '4', '', '2', '', '2'],
    ['', '', '', '50', '', ''],
    ['', 'Lomond Piping', '', '', '', 'Page 1 of 3'],
  )
  assert.deepEqual(welds.headers, ['Weld No', 'Size', 'Visual Date', 'Visual Result', 'RT Date', 'RT Result'])
  // The totals, the lone 50 and the page footer all have text in some cell, so dropping blank rows
  // would not be enough to leave just the two welds.
  assert.equal(welds.rows.length, 2)
})

test('a third row of headings tells units, passes and what a column has of its examination', () => {
  const log = table(
    [
      ['Dwg. No.', 'Joint No.', 'Pipe', '', 'Welding', '', 'NDE', '', ''],
      ['', '', 'O.D', 'Thk', 'Welder ID', 'Welder ID', 'VT', 'RT', 'RT'],
      ['', '', 'mm', 'mm', 'Root', 'Final', 'Result', 'Report', 'Result'],
      ['PL-33', 'W1', '114.3', '8.56', 'P-4', 'K-2', 'ACC', 'RT-13', 'REJ'],
    ],
    ['Joint no', 'Welder'],
  )
  // Units go in brackets at the end, as in "Pipe O.D (mm)", while passes and parts of an
  // examination are added as words. Without the third row the two "Welder ID" columns would have
  // the same name.
  assert.deepEqual(log.headers.slice(2), [
    ...['Pipe O.D (mm)', 'Pipe Thk (mm)', 'Welding Welder ID Root', 'Welding Welder ID Final'],
    ...['NDE VT Result', 'NDE RT Report', 'NDE RT Result'],
  ])
  // The row of units and passes counts as headings, which leaves the one weld.
  assert.equal(log.rows.length, 1)
})

test('a welder who stands once for his processes is that of each, unless nobody can tell', () => {
  const stamps = (...rows: string[][]) =>
    table([['Stamp', 'Name', 'Process', 'Test date'], ...rows], ['Stamp', 'Process']).rows.map(row => row.Stamp)
  const [first, second] = [
    ['', '', 'SMAW', '2025-02-08'],
    ['K2', 'Ivy Cole', 'GTAW', '2025-02-09'],
  ]
  // The blank stamp follows 14R and has no name of its own, so it is read as that welder's second
  // process.
  assert.deepEqual(stamps(['14R', 'Amos Reid', 'GTAW', '2025-02-07'], first!, second!), ['14R', '14R', 'K2'])
  // Here the first row has nobody above it. That makes the blanks of this sheet doubtful, so the
  // one after K2 stays empty as well instead of going to K2.
  assert.deepEqual(stamps(first!, second!, first!), ['', 'K2', ''])
  // Another name beside the blank stamp shows another welder, who must not get K2.
  assert.deepEqual(stamps(second!, ['', 'Joe Finch', 'SMAW', '2025-02-08']), ['K2', ''])
})

test('a card in a workbook names its welder above his days; an inspector above a log is none', () => {
  const days = [
    ['Process', 'WPS', 'Date used'],
    ['GTAW', 'SL-22', '2024-05-03'],
  ]
  const card = table([['Name', 'Kelly Dunn', 'Stamp', 'S-14'], ...days], ['Process', 'Date used'])
  assert.deepEqual([card.rows[0]!.Stamp, card.rows[0]!['Welder name']], ['S-14', 'Kelly Dunn'])
  const log = table([['Inspector', 'Ann Roe', 'Stamp', 'QC-3'], ...days], ['Process', 'Date used'])
  // The stamp QC-3 belongs to the inspector, so the headings stay as they were, with no column
  // added for a stamp or a name.
  assert.deepEqual(log.headers, days[0])
})

test('the welders of the passes may stand under single letters', () => {
  const log = (...names: string[]) => table([names, names.map((_, at) => `${at}`)], ['Weld no']).headers
  // The letters are read as passes when they stand together as a set; numbers are kept, so F1 and
  // F2 become "Fill 1" and "Fill 2".
  assert.deepEqual(log('Weld no', 'R', 'H', 'F1', 'F2', 'C'), ['Weld no', 'Root', 'Hot', 'Fill 1', 'Fill 2', 'Cap'])
  // A lone R beside an A is not enough to make a root pass of it.
  assert.deepEqual(log('Weld no', 'A', 'R', 'Date'), ['Weld no', 'A', 'R', 'Date'])
})

test('a matrix with columns for each process gives a welder a row for each that he has', () => {
  const [gtaw, smaw] = ['GTAW', 'SMAW'].map(process => [`${process} F-No.`, `${process} Max t`]) as [string[], string[]]
  // The headings split into two processes and two labels, enough to count as a matrix, and "Stamp"
  // is left as the shared column. BW2 has no value under GTAW, so that process gives no row for
  // him.
  const read = byProcess({
    headers: ['Stamp', ...gtaw, ...smaw],
    rows: [
      { Stamp: 'TM4', 'GTAW F-No.': '6', 'GTAW Max t': '0.25', 'SMAW F-No.': '4', 'SMAW Max t': '0.438' },
      { Stamp: 'BW2', 'GTAW F-No.': '', 'GTAW Max t': '', 'SMAW F-No.': '4', 'SMAW Max t': 'Max' },
    ],
  })
  assert.deepEqual(read?.headers, ['Stamp', 'Process', 'F-No.', 'Max t'])
  assert.deepEqual(
    read?.rows.map(row => read.headers.map(header => row[header]).join(' ')),
    ['TM4 GTAW 6 0.25', 'TM4 SMAW 4 0.438', 'BW2 SMAW 4 Max'],
  )
  // A column for the process shows a table that already has a row for each, so it is left alone.
  assert.equal(byProcess({ headers: ['Stamp', 'Process', 'F-No.'], rows: [] }), undefined)
})

test('the first welder is no second header row', () => {
  const header = ['Stamp', 'Name', '', 'Process']
  const next = ['J9', 'Ada Moss', 'Ltd', 'GTAW']
  assert.equal(subHeader([header, ['K207', 'Jane Roe', 'Ltd', 'GTAW'], next], 0), undefined)
  // Three letters without a digit look more like a heading than K207 does, yet this is still a
  // welder.
  assert.equal(subHeader([header, ['JBY', 'Jane Roe', 'Ltd', 'GTAW'], next], 0), undefined)
  // The two rows would pair up like headings, but no row of data follows to bear that out.
  assert.equal(
    subHeader(
      [
        ['Heat', '', 'Date'],
        ['Pipe', 'Fitting', ''],
      ],
      0,
    ),
    undefined,
  )
  // The upper row has no blank that a merged heading could leave, so the row below is taken as
  // data.
  assert.equal(subHeader([['Heat', 'Size'], ['Pipe', 'NPS'], next], 0), undefined)
})

test('of rows that look alike the first is the header', () => {
  const rows = [['Log'], ['Badge', 'Craft'], ['Moss', 'Pipe'], ['Roe', 'Pipe']]
  assert.equal(findHeader(rows, []), 1)
  assert.equal(findHeader([['Log'], ['2025']], ['Log']), 0)
  const fields = ['Drawing', 'OP-ISO-551', 'Date', '2026-05-12']
  // The first row holds two of the wanted names and the second only one, yet the second wins: the
  // first is made of labels followed by their values.
  assert.equal(findHeader([fields, ['S/N', 'Joint No', 'Indication', 'Evaluation']], ['Drawing', 'Date', 'Joint']), 1)
})

test('a continuity log with months and processes across', () => {
  const headers = [
    'Stamp',
    'Jan',
    'Feb',
    'Mar',
    'Feb-24',
    'FCAW last used',
    'Date used: GTAW',
    'Last date process used SMAW',
    'Process',
  ]
  const row = { Stamp: 'K207', Jan: '2025-01-14', Feb: 'X', Mar: '~', 'Feb-24': 'x', 'FCAW last used': '2025-03-02' }
  const base = ({ Stamp }: Record<string, string>) => ({ stamp: Stamp })
  const dates = (year?: number, today?: string) =>
    expandWide([row], headers, base, { year, today }).records.map(record => record.date)
  // A bare X stands for the last day of its month: 28 February in 2025, and 29 in the leap year
  // under "Feb-24". The "~" gives nothing, and a full date is kept as it is.
  assert.deepEqual(dates(2025), ['2025-01-14', '2025-02-28', '2024-02-29', '2025-03-02'])
  // Without a year the X under "Feb" cannot be dated and drops out, while "Feb-24" brings its own
  // year.
  assert.deepEqual(dates(), ['2025-01-14', '2024-02-29', '2025-03-02'])
  // February is not over yet.
  assert.equal(dates(2025, '2025-02-11')[1], '2025-02-11')
  const { records, marks, months } = expandWide([row], headers, base, { year: 2025 })
  // Under a column for a process the heading itself is kept both as process and as month; the
  // fields from the base function are copied into the record.
  assert.deepEqual(records.at(-1), {
    stamp: 'K207',
    process: 'FCAW last used',
    date: '2025-03-02',
    month: 'FCAW last used',
  })
  // The two marks are the X under "Feb" and the x under "Feb-24". "Mar" is listed among the months
  // although its cell gave no record.
  assert.deepEqual([marks, months], [2, ['Jan', 'Feb', 'Mar', 'Feb-24']])
  assert.deepEqual(wideColumns(headers).procs, ['FCAW last used', 'Date used: GTAW', 'Last date process used SMAW'])
})

test('a day with initials under a half-year counts, a mark does not', () => {
  const headers = ['Used Jan - Jun 2025', '2nd half 2025', '141']
  const row = { 'Used Jan - Jun 2025': '3/6/25 RB', '2nd half 2025': 'X', 141: 'JK 9/9/25' }
  const { records } = expandWide([row], headers, () => ({}))
  // An X under a half-year cannot be given a day, so it is left out. The initials may stand before
  // or after the date, and "141" counts as the heading of a process.
  assert.deepEqual(
    records.map(({ date, month }) => [date, month]),
    [
      ['2025-03-06', 'Used Jan - Jun 2025'],
      ['2025-09-09', '141'],
    ],
  )
})

test('the month above a day tells what the cell leaves open', () => {
  const row = { Process: 'GTAW', 'Jan-26': '14-Jan', 'Apr-26': '3/4/26 RB', 'May-26': '4/30/26', 'Jun-26': '14 welds' }
  const { records } = expandWide([row], Object.keys(row), () => ({}))
  // "14-Jan" takes its year from the heading. Under April 3/4/26 is read as 3 April, though the
  // month would otherwise come first. 4/30/26 can only be 30 April, so the heading May does not
  // change it. "14 welds" has a number but no day.
  assert.deepEqual(
    records.map(({ date }) => date),
    ['2026-01-14', '2026-04-03', '2026-04-30'],
  )
})

test('each field gets the heading that fits it best, private ones none', () => {
  const field = (key: string, ...synonyms: string[]) => ({ key, label: key, synonyms })
  const guess = (headers: string[]) =>
    guessColumns([field('stamp', 'stamp', 'welder stamp'), field('date', 'date'), field('line', 'class no')], headers)
  // Both headings contain "stamp", but the second is exactly one of the synonyms and wins.
  assert.deepEqual(guess(['Stamp No', 'Welder Stamp']), { stamp: 'Welder Stamp' })
  assert.deepEqual(guess(['SSN', 'Date of birth', 'Hire date', 'ClassNo']), { line: 'ClassNo' })
  // One heading serves one field, so "date" gets nothing here.
  assert.deepEqual(guess(['Stamp date']), { stamp: 'Stamp date' })
  // "weld" must match as a whole word, or "Cap Welder" would be taken for the number of the weld.
  assert.deepEqual(guessColumns([field('weldNo', 'weld')], ['Cap Welder', 'Field weld ID']), {
    weldNo: 'Field weld ID',
  })

  const welds = [
    field('drawing', 'drawing', 'iso', 'line no'),
    field('heat', 'heat 1'),
    field('material', 'material spec'),
    field('size', 'size', 'dia'),
    field('visual', 'visual'),
    field('result', 'nde result'),
    field('report', 'report no', 'rt report'),
    field('welders', 'welder', 'root welder'),
  ]
  const headers = ['Line No.', 'ISO Drawing No.', 'Visual Report No.', 'Radiography Report No.', 'NDE Acc/Rej']
  // The plain forms show why these match: "Ht. # 1" begins with "heat", "Mat'l Spec" becomes
  // "material Spec", "Pipe Dia." loses its "Pipe", and "NDE Acc/Rej" becomes "NDE result". "Line
  // No." gives way to the heading that names a drawing.
  assert.deepEqual(guessColumns(welds, [...headers, 'Ht. # 1', "Mat'l Spec", 'Pipe Dia.', 'ROOT', 'HOT PASS', 'CAP']), {
    ...{ drawing: 'ISO Drawing No.', heat: 'Ht. # 1', material: "Mat'l Spec", size: 'Pipe Dia.' },
    ...{ result: 'NDE Acc/Rej', report: 'Radiography Report No.', welders: 'ROOT' },
  })
  for (const heading of ['Ø', 'Ø mm', 'Ø (mm)']) assert.deepEqual(guessColumns(welds, [heading]), { size: heading })
  for (const heading of ['Line No.', 'Line No / ISO'])
    assert.deepEqual(guessColumns(welds, [heading]), { drawing: heading })
  const merged = ['Heat Numbers Comp. 1', 'Heat Numbers Comp. 2', 'Thickness Range Min']
  const named = [field('heat2', 'heat no 2'), field('heat1', 'heat no 1'), field('least', 'thickness min')]
  // "Thickness Range Min" is a lower limit. Its plain form is "Thickness Min", so it must not fill
  // a field for the range or the maximum.
  assert.deepEqual(guessColumns([field('most', 'thickness range', 'max thickness')], merged), {})
  // "Heat Numbers Comp. 2" first loses "Comp." before the final digit and then has "Numbers"
  // shortened, which gives "Heat no 2".
  assert.deepEqual(guessColumns(named, merged), { heat1: merged[0], heat2: merged[1], least: merged[2] })
})

test('the headings of logs as shops write them', () => {
  const shop = ['Iso Dwg', 'Weld #', 'Spool', 'Sch.', 'Wall Thk', 'Root', 'Fill/Cap', 'RT %', 'RT #', 'RT Acc/Rej']
  assert.deepEqual(guessColumns(WELD_LOG, shop), {
    ...{ drawing: 'Iso Dwg', weldNo: 'Weld #', spool: 'Spool', thk: 'Wall Thk', welders: 'Root' },
    ...{ ndeReport: 'RT #', ndeResult: 'RT Acc/Rej' },
  })
  assert.deepEqual(extraWelderColumns(shop, 'Root'), ['Fill/Cap'])
  assert.deepEqual(extraWelderColumns(['Welder 1', 'Welder 2', 'Date'], 'Welder 1'), ['Welder 2'])
  assert.deepEqual(
    guessColumns(WELD_LOG, ['Isometric', 'Seam no.', 'Cast no. pipe', 'Cast no. fitting', 'Welded on']),
    {
      ...{ drawing: 'Isometric', weldNo: 'Seam no.', weldDate: 'Welded on' },
      ...{ heat1: 'Cast no. pipe', heat2: 'Cast no. fitting' },
    },
  )
  // A piping material specification is no procedure.
  assert.deepEqual(guessColumns(WELD_LOG, ['Weld No', 'PMS']), { weldNo: 'Weld No' })
  const examined = ['Weld', 'VT Sat/Unsat', 'PT Pass/Fail', 'RT Rep. No.', 'Pipe Heat Ahead', 'Pipe Heat Behind']
  assert.deepEqual(guessColumns(WELD_LOG, examined), {
    ...{ weldNo: 'Weld', visual: 'VT Sat/Unsat', x_PT: 'PT Pass/Fail', ndeReport: 'RT Rep. No.' },
    ...{ heat1: 'Pipe Heat Ahead', heat2: 'Pipe Heat Behind' },
  })
  const german = ['Naht-Nr.', 'VT (Endoskop)', 'ZfP Verfahren', 'ZfP Ergebnis']
  assert.deepEqual(guessColumns(WELD_LOG, german), {
    ...{ weldNo: 'Naht-Nr.', visual: 'VT (Endoskop)', ndeMethod: 'ZfP Verfahren', ndeResult: 'ZfP Ergebnis' },
  })
  assert.equal(guessColumns(WPS_REGISTER, ['WPS', 'Base material', 'P-No. / Group']).pNos, 'P-No. / Group')
  assert.deepEqual(guessColumns(WPQ_LOG, ['Stempel', 'FM', 'Durchmesserbereich', 'Letzte Verlängerung']), {
    ...{ stamp: 'Stempel', fNo: 'FM', diaQual: 'Durchmesserbereich', contDate: 'Letzte Verlängerung' },
  })
  const tested = ['Welder No.', 'Test Position', 'Qualified Range Position', 'Qualified Range Dia. (mm)']
  // The position of the test is not the range it qualifies for, so "Test Position" stays unused
  // although it comes first.
  assert.deepEqual(guessColumns(WPQ_LOG, tested), {
    ...{ stamp: 'Welder No.', positions: 'Qualified Range Position', diaQual: 'Qualified Range Dia. (mm)' },
  })
  assert.deepEqual(guessColumns(WPQ_LOG, ['Stamp', 'Max thk (in)', 'Min OD', 'Qualified on']), {
    ...{ stamp: 'Stamp', maxThk: 'Max thk (in)', diaQual: 'Min OD', qualDate: 'Qualified on' },
  })
})

test('the register of procedures comes back with all that its workbook says', () => {
  const headings = [
    'WPS No',
    'Rev',
    'Process',
    'P-Nos',
    'Min Thk',
    'Max Thk',
    'Diameter Qualified',
    'F-No',
    'Positions',
  ]
  const others = ['Filler', 'Min Preheat (F)', 'PWHT', 'PQR']
  const found = Object.values(guessColumns(WPS_REGISTER, [...headings, ...others, 'WPS File']))
  // Both lists are sorted, so this checks which headings are used and not which field gets them.
  // "WPS File" is the one left over.
  assert.deepEqual(found.sort(), [...headings, ...others].sort())
})

test('reports, days and results of an examination are known in the order and words of other countries', () => {
  const french = ['Plan', 'Soudure', 'Contrôle visuel', 'PV radio', 'Résultat radio']
  assert.deepEqual(guessColumns(WELD_LOG, french), {
    ...{ drawing: 'Plan', weldNo: 'Soudure', visual: 'Contrôle visuel' },
    ...{ x_RT_report: 'PV radio', x_RT: 'Résultat radio' },
  })
  const brazilian = guessColumns(WELD_LOG, ['Junta', 'Visual', 'Data Visual', 'Relatório LP', 'Laudo LP'])
  // "Data Visual" needs two rules in order: the first makes it "date Visual", the second turns
  // that round to "Visual date". Swapped, the second would find no "date" to move.
  assert.deepEqual(brazilian, {
    ...{ weldNo: 'Junta', visual: 'Visual', visualDate: 'Data Visual' },
    ...{ x_PT_report: 'Relatório LP', x_PT: 'Laudo LP' },
  })
  // What is planned is no drawing.
  assert.deepEqual(guessColumns(WELD_LOG, ['Weld No', 'Inspection plan']), { weldNo: 'Weld No' })
})

test('both heats of a weld may stand in one cell with a blank between them', () => {
  const rowsOf = (...heats: string[]) =>
    table([['Weld', 'Size', 'Ht. No. / Ht. No.'], ...heats.map((heat, at) => [`W${at}`, '3"', heat])], ['weld']).rows
  // The second heat gets a column of its own, so the row has four values.
  assert.deepEqual(Object.values(rowsOf('H4471 F220', 'F220 H4471')[0]!), ['W0', '3"', 'H4471', 'F220'])
  // "HT" is a label and no heat, so the blank after it must not split the cell.
  assert.deepEqual(Object.values(rowsOf('HT 2207', 'HT 2210')[0]!), ['W0', '3"', 'HT 2207'])
  const { headers } = table(
    [
      ['Weld', 'Size', 'Heat No.'],
      ['W1', '3"', '4711 08'],
      ['W2', '3"', '4711 09'],
    ],
    ['weld'],
  )
  // Here the heading names one heat, so the blank in "4711 08" belongs to the number.
  assert.deepEqual(headers, ['Weld', 'Size', 'Heat No.'])
})

test('the numbers of the rows are no positions', () => {
  const { positions } = guessColumns(WPQ_LOG, ['Pos.', 'Stamp', 'Process', 'Welding positions'])
  assert.equal(positions, 'Welding positions')
})

test('a Polish list of welders', () => {
  const names = [
    'Imię i nazwisko',
    'Znak spawacza',
    'Metoda spawania',
    'Grubość (mm)',
    'Pozycje',
    'Data egzaminu',
    'Ważne do',
  ]
  // The pairs are sorted so that the order of the fields does not matter. "Ważne do", the end of
  // validity, is matched to no field.
  assert.deepEqual(Object.entries(guessColumns(WPQ_LOG, names)).toSorted(), [
    ['maxThk', 'Grubość (mm)'],
    ['name', 'Imię i nazwisko'],
    ['positions', 'Pozycje'],
    ['process', 'Metoda spawania'],
    ['qualDate', 'Data egzaminu'],
    ['stamp', 'Znak spawacza'],
  ])
})

test('stamps of all welders of a weld', () => {
  const headers = ['Root welder', 'Cap welder', 'Welder name', 'Fill welder cert']
  // The column already chosen is left out, and so are names and certificates, which mention a
  // welder but hold no stamp.
  assert.deepEqual(extraWelderColumns(headers, 'Root welder'), ['Cap welder'])
  // Without a chosen welder column there is nothing to add to, so the list is empty.
  assert.deepEqual(extraWelderColumns(headers), [])
  assert.deepEqual(extraWelderColumns(['ROOT', 'HOT PASS', 'CAP', 'Date'], 'ROOT'), ['HOT PASS', 'CAP'])
  assert.deepEqual(extraWelderColumns(['Root', 'Fill/Cap'], 'Root'), ['Fill/Cap'])
  assert.deepEqual(extraWelderColumns(['Welder 1', 'Welder 2', 'Date'], 'Welder 1'), ['Welder 2'])
  // Cells are split at slashes, commas and line breaks, put in capitals and joined without
  // repeats, so the second A12 drops out. "n/a" must go as a whole, or its slash would leave the
  // stamps N and A.
  assert.equal(joinStamps(['A12 / b7', 'A12, C3', 'n/a', 'D4\nE5', null]), 'A12/B7/C3/D4/E5')
})
