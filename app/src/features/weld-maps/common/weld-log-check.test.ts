/*
 * Holds small weld logs, written as rows of cells, against a package of maps built in memory. Each
 * log goes through readTable, which finds the headings and turns cells into texts, and then
 * through compare, which pairs its rows with the numbered joints. The expected messages are
 * written out in full, so a change of wording, order or severity fails here as much as a change of
 * the matching.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { drawing, joint, project } from '../testing/weld-map-project.ts'
import { compare } from './weld-log-check.ts'
import { readTable } from './weld-log-table.ts'
import { numbered } from './weld-numbers.ts'

/**
 * Numbering gives W-001 to W-004 on ISO-1 and W-005 on ISO-2. Two tests share these rows, which
 * works because compare builds its own lists and changes none of them.
 */
const onMaps = numbered(
  project([
    drawing(
      'ISO-1',
      [
        joint('a', { size: 1.5, spool: 'SP-001' }),
        joint('b', { kind: 'FFW', hold: true }),
        joint('c', { kind: 'FW', size: 0.75 }),
        joint('d', { line: '2"-CW-101-A' }),
      ],
      { sheetLabel: '2 of 4' },
    ),
    drawing('ISO-2', [joint('e')]),
  ]),
)

function check(...rows: unknown[][]) {
  const table = readTable(rows)
  assert(table.ok, 'a weld log')
  return compare(onMaps, table.rows)
}

test('a log is held against the maps, weld by weld', () => {
  // The title row names no weld column, so the headings are found in row 2 and the first weld is
  // row 3. That weld agrees in spite of its spelling: "iso 1" is ISO-1, 1-1/2" is 1.5 and "sp 1"
  // is SP-001. The last row has no weld number and is dropped, which leaves 8 log rows.
  const { issues, summary, ...facts } = check(
    ['Weld log of the client'],
    ['Weld No.', 'Dwg No', 'Sht', 'Size', 'Shop/Field', 'Spool', 'Line No', 'Status'],
    ['w1', 'iso 1', '2', '1-1/2"', 'S', 'sp 1', '', ''],
    ['W-2', 'ISO-1', '1', '2', 'FW', '', '', 'Welded'],
    ['W-03', 'ISO-1', '2 of 4', '3/4', 'Field', '', '', 'Welded'],
    ['W-03', 'ISO-1', '', '1', '', '', '', ''],
    ['W-4', 'ISO-1', '', '2,5', '', '', 'CW-101', 'Open'],
    ['W-9', 'ISO-1'],
    ['W-1', 'ISO-77'],
    ['W-2', 'ISO-77'],
    ['', 'ISO-1'],
  )
  // W-03 is compared by its first row alone, so the size 1 in row 6 gives no finding. CW-101
  // agrees with 2"-CW-101-A because it is a part of it.
  assert.deepEqual(
    issues.map(({ sev, msg }) => `${sev}: ${msg}`),
    [
      'high: Weld W-03 on ISO-1 is in the log 2 times (rows 5, 6)',
      'high: In the log but not on the weld map: W-9 on ISO-1 (row 8)',
      'high: On the weld map but not in the log: W-005 on ISO-2, sheet 1 of 1',
      'medium: W-002: Field fit weld on the map, Field in the log',
      'medium: W-002 is on HOLD on the drawing but the log shows "Welded"',
      'medium: W-004: size 2" on the map, 2,5 in the log',
      'low: W-002: sheet 2 of 4 on the map, 1 in the log',
      'info: 2 welds in the log for ISO-77, which is not in this weld map package',
    ],
  )
  // The two welds of ISO-77 make one finding, so other is 1. The four mismatches are shop or
  // field, HOLD, size and sheet.
  assert.deepEqual(summary, { missing: 1, extra: 1, mismatch: 4, duplicates: 1, other: 1 })
  assert.deepEqual(facts, {
    matchedBy: 'Tolvex weld no.',
    matched: 4,
    mapJoints: 5,
    logRows: 8,
    hasDrawingColumn: true,
  })
})

test('a log goes by whichever number of the maps it knows, with or without drawings', () => {
  // The log names no drawings, so the number alone has to match. "ISO-1-2" meets ISO-1-02 because
  // leading zeros are dropped. X is gathered after the missing welds, yet comes first because its
  // drawing is blank.
  const { matchedBy, issues } = check(['Joint', 'Size'], ['ISO-1-01', 1.5], ['ISO-1-2', 2], ['ISO-1-3', 0.75], ['X', 2])
  assert.equal(matchedBy, 'client weld ID')
  assert.deepEqual(
    issues.map(({ type, msg }) => `${type}: ${msg}`),
    [
      'extra: In the log but not on the weld map: X (row 5)',
      'missing: On the weld map but not in the log: W-004 (client weld ID ISO-1-04) on ISO-1, sheet 2 of 4',
      'missing: On the weld map but not in the log: W-005 (client weld ID ISO-2-01) on ISO-2, sheet 1 of 1',
    ],
  )
})

test('columns are known by their headings, or by what somebody chose', () => {
  // Both of the first two headings read as a weld number, and the first one keeps the place.
  // "Joint on Sheet" fits no column and is passed over.
  const headings = ['Tolvex Weld No.', 'Drawing / EPC Weld No.', 'Drawing', 'Sheet', 'Joint on Sheet', 'Shop / Field']
  const table = readTable([headings, ['W-1', 'FW-3', 'ISO-1']])
  assert.deepEqual(table.ok && table.map, { weldNo: 0, drawing: 2, sheet: 3, shopField: 5 })
  const unknown = [
    ['Naht', 'Plan'],
    ['7', 'ISO-1'],
  ]
  assert.match((readTable(unknown) as { error: string }).error, /^No weld number column was found/)
  // With no heading known, the first row still counts as the headings, so the weld is in row 2.
  const chosen = readTable(unknown, { weldNo: 0, drawing: 1 })
  assert.deepEqual(chosen.ok && chosen.rows.map(({ row, weldNo, drawing }) => [row, weldNo, drawing]), [
    [2, '7', 'ISO-1'],
  ])
})

test('a log with the numbers of the drawings, and the builder’s own where they have none, agrees with the maps', () => {
  // "F.W." names a kind of weld and no number, so the second joint goes by W-002, as does the
  // untagged fourth by W-004. Tags alone or weld numbers alone would each find two of the four;
  // only the mixed kind finds them all.
  const joints = [joint('a', { tag: '11' }), joint('b', { tag: 'F.W.' }), joint('c', { tag: 'FW-2' }), joint('d')]
  const table = readTable([['Weld No.', 'Drawing'], ...['11', 'W-002', 'FW-2', 'W-004'].map(weld => [weld, 'ISO-1'])])
  assert(table.ok, 'a weld log')
  const { issues, matchedBy } = compare(numbered(project([drawing('ISO-1', joints)])), table.rows)
  assert.deepEqual([issues, matchedBy], [[], 'drawing weld tag or Tolvex weld no.'])
})
