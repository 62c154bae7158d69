/*
 * Feeds written rows to the importers of procedures, welder tests and continuity logs, then checks
 * the records left in the registers and the sentence that reports the result. The importers work
 * in steps and change the registers in place, so a test runs the steps to their end before it
 * looks. Tests that concern a single qualification go straight to `upsertQual`, and two of them
 * pass the outcome on to `evaluate`, to see which welds it flags. Within one test the calls build
 * on each other: a later list meets the records of the earlier one, so their order is part of the
 * case.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce, type Steps } from '../../../base/kernel/common/steps.ts'
import { evaluate } from '../../welding/common/evaluate.ts'
import type { ContinuityEntry, QualificationRow, WelderRecord } from '../../welding/common/records.ts'
import { database, qualified, weld, welder, wps } from '../../welding/testing/records.ts'
import { upsertQual } from './register-entries.ts'
import { applyContRows, applyWpqRows, applyWpsRows } from './register-rows.ts'
import type { ImportedRow, ImportResult } from './weld-rows.ts'

const summaryOf = (steps: Steps<ImportResult>): string => atOnce(steps).summary(() => true)

/**
 * Built anew for each case, because the importers push into these arrays and change their records.
 * The ids come from a counter in the closure and start at "1". D101 already holds a GTAW test, so
 * a new welder stands behind him, at the end of the list.
 */
const registers = () => {
  let id = 0
  return {
    wps: [wps('WPS-01', { revision: '2' })],
    welders: [welder('D101', qualified('GTAW'))],
    newId: () => String(++id),
  }
}

test('a WPS register updates by number, and a blank cell changes nothing', () => {
  const given = registers()
  // The first row finds WPS-01 although it is written in small letters, and its blank revision is
  // dropped before the values are assigned, so revision 2 stays. The third has no number to be
  // found by, and is only counted.
  const rows: ImportedRow[] = [
    { number: 'wps-01', revision: '', process: 'tig', pNos: 'P-1', thkMin: '1/16 in.', thkMax: '38 mm' },
    { number: 'WPS-02', process: '141 / 111' },
    { number: '', process: 'GTAW' },
  ]
  assert.equal(
    summaryOf(applyWpsRows(rows, 'register.xlsx', given)),
    'WPS register: 1 added, 1 updated, 1 rows without a WPS number skipped',
  )
  const [first, second] = given.wps
  // Both limits are kept in inches: 1/16 is 0.0625, and 38 mm / 25.4 gives 1.4961.
  assert.deepEqual([first?.revision, first?.process, first?.thkMin, first?.thkMax], ['2', 'GTAW', '0.0625', '1.4961'])
  assert.equal(second?.process, 'GTAW/SMAW')
  // With only one thickness column filled, its text is read as a range and gives both limits: 3/16
  // is 0.1875 and 1-1/2 is 1.5.
  atOnce(applyWpsRows([{ number: 'WPS-03', thkMin: '3/16" to 1-1/2"' }], 'register.xlsx', given))
  assert.deepEqual([given.wps[2]?.thkMin, given.wps[2]?.thkMax], ['0.1875', '1.5'])
  atOnce(applyWpsRows([{ number: 'WPS-04', thkMin: 'up to 3/4' }], 'register.xlsx', given))
  assert.deepEqual([given.wps[3]?.thkMin, given.wps[3]?.thkMax], ['', '0.75'])
  // The words of an upper limit move the value to the maximum, though it stood in the column of
  // the minimum: 4.8 / 25.4 is 0.189. The minimum keeps the blank of a new record.
  atOnce(applyWpsRows([{ number: 'WPS-05', thkMin: 'Under 4.8 mm' }], 'register.xlsx', given))
  assert.deepEqual([given.wps[4]?.thkMin, given.wps[4]?.thkMax], ['', '0.189'])
  // "WPS-05 Rev.1" is not registered as a whole, so it is parted and updates WPS-05 instead of
  // adding a record. In "TPS-R1" no blank stands before the R, so it remains part of the number.
  atOnce(applyWpsRows([{ number: 'WPS-05 Rev.1' }, { number: 'TPS-R1' }], 'register.xlsx', given))
  assert.deepEqual(
    given.wps.slice(4).map(({ number, revision }) => [number, revision]),
    [
      ['WPS-05', '1'],
      ['TPS-R1', ''],
    ],
  )
})

test('a procedure without a PQR tells what it rests on, until it has one', () => {
  const given = registers()
  const basisWith = (pqr: string) => {
    atOnce(applyWpsRows([{ number: 'F-1', pqr }], 'register.xlsx', given))
    return given.wps.at(-1)?.basis
  }
  // The four values go one after another into the same record F-1. The blank leaves "Prequalified"
  // standing, and PQR-7 may turn the basis into "PQR" because the field before it held the name of
  // a basis, not the number of a PQR.
  assert.deepEqual(['Prequalified', '', 'SWPS B2.1-1-016', 'PQR-7'].map(basisWith), [
    'Prequalified',
    'Prequalified',
    'SWPS',
    'PQR',
  ])
})

test('a list of procedures or welders may shorten its limits', () => {
  const given = registers()
  // Each text also serves as the number of its procedure, so no case inherits limits from the one
  // before. "1/8 - 2T" gives no maximum, since that end depends on the tested plate.
  const cases: [written: string, least: string, most: string][] = [
    ['1/8" - Unl.', '0.125', 'Unlimited'],
    ['1/8 min', '0.125', 'Unlimited'],
    ['1/8"+', '0.125', 'Unlimited'],
    ['3/4" max.', '', '0.75'],
    ['1/8 - 2T', '0.125', ''],
  ]
  for (const [written, least, most] of cases) {
    atOnce(applyWpsRows([{ number: written, thkMax: written }], 'register.xlsx', given))
    assert.deepEqual([given.wps.at(-1)?.thkMin, given.wps.at(-1)?.thkMax], [least, most], written)
  }
  atOnce(applyWpqRows([{ stamp: 'JT', process: 'FCAW', maxThk: '1/8 - Unl.' }], 'wpq.xlsx', given))
  assert.equal(given.welders.at(-1)?.quals[0]?.maxThk, 'Unlimited')
})

test('each process of a welder test is a qualification, and an older test changes nothing', () => {
  const given = registers()
  // The F-numbers go to the processes by position: 6 to GTAW, 4 to SMAW. The test of 2020 for D101
  // is older than the one he has, and the row without a stamp is skipped.
  const rows: ImportedRow[] = [
    { stamp: 'k7', name: 'Jane Roe', process: 'GTAW/SMAW', fNo: '6, 4', qualDate: '3/4/2026', maxThk: 'Unlimited' },
    { stamp: 'd101', process: 'GTAW', qualDate: '2020-01-01' },
    { stamp: '', process: 'GTAW' },
  ]
  // The first test of K7 counts as "welder" and his second as "added"; the sum of both makes the 2
  // qualifications.
  assert.equal(
    summaryOf(applyWpqRows(rows, 'wpq.xlsx', given)),
    'WPQ: 1 new welder, 2 qualifications added, 0 updated, 1 older records kept out, 1 rows skipped (no stamp or process)',
  )
  const added = given.welders.find(({ stamp }) => stamp === 'K7')
  assert.deepEqual(
    added?.quals.map(({ process, fNo, qualDate, maxThk }) => [process, fNo, qualDate, maxThk]),
    [
      ['GTAW', '6', '2026-03-04', 'Unlimited'],
      ['SMAW', '4', '2026-03-04', 'Unlimited'],
    ],
  )
  assert.equal(given.welders[0]?.quals[0]?.qualDate, '2026-01-12')
})

test('tests to ISO 9606 and to ASME IX stand beside each other, whichever list comes first', () => {
  const designation = (group: string) => `ISO 9606-1 141 T BW ${group} S s2,0 D33,7 PH ss nb`
  const rows: ImportedRow[] = [
    { stamp: 'W1', process: '141', fNo: designation('FM5'), qualDate: '2024-03-01' },
    { stamp: 'W1', process: '141', fNo: designation('FM1'), qualDate: '2024-03-11' },
    { stamp: 'W1', process: 'GTAW', fNo: '6', qualDate: '2023-05-01', maxThk: '8 mm' },
  ]
  // The reversed list shows that the order of arrival does not matter, and the second pass that
  // each test finds itself again instead of being doubled. The fillers compared are FM5, FM1 and
  // 6, so none takes the place of another. The result is sorted because the register keeps the
  // order of arrival.
  for (const list of [rows, rows.toReversed()]) {
    const given = registers()
    atOnce(applyWpqRows(list, 'list.xlsx', given))
    atOnce(applyWpqRows(list, 'list.xlsx', given))
    const tests = given.welders.at(-1)?.quals.map(({ fNo, qualDate }) => `${fNo} ${qualDate}`)
    assert.deepEqual(tests?.sort(), ['6 2023-05-01', 'FM1 2024-03-11', 'FM5 2024-03-01'])
  }
})

test('a test on an orbital machine takes no test by hand away, nor the other way round', () => {
  const given = registers()
  // The dates run from 2020 to 2023 by position. "141 mechanised" of 2022 replaces the orbital
  // test of 2021, and "TIG" of 2023 the hand test of 2020, each in its old place in the list.
  const list = ['GTAW', 'GTAW (orbital)', '141 mechanised', 'TIG'].map((process, at) => ({
    ...{ stamp: 'W1', process, qualDate: `202${at}-05-01` },
  }))
  atOnce(applyWpqRows(list, 'list.xlsx', given))
  const tests = given.welders.at(-1)?.quals.map(({ process, qualDate }) => `${process} ${qualDate}`)
  assert.deepEqual(tests, ['GTAW 2023-05-01', 'GTAW (machine) 2022-05-01'])
})

test('who was tested on small pipe and on thick walls keeps both, until one test covers the other', () => {
  const given = registers()
  const tested = (wpqNo: string, qualDate: string, maxThk: string, diaQual: string) => {
    const row = { stamp: 'W1', process: 'GTAW', fNo: '6', wpqNo, qualDate, maxThk, diaQual }
    atOnce(applyWpqRows([row], 'list.xlsx', given))
    return given.welders.at(-1)?.quals.map(qual => qual.wpqNo)
  }
  assert.deepEqual(tested('Q-1', '2023-05-01', '8 mm', 'DN 25 and over'), ['Q-1'])
  // Q-2 is later and has no limit of thickness, but starts at DN 65 and so does not cover the DN
  // 25 of Q-1: both stay.
  assert.deepEqual(tested('Q-2', '2023-05-06', 'Unlimited', 'DN 65 and over'), ['Q-1', 'Q-2'])
  // The same record number is looked for before the ranges are compared, so Q-1 updates itself.
  assert.deepEqual(tested('Q-1', '2023-05-01', '8 mm', 'DN 25 and over'), ['Q-1', 'Q-2'])
  // Q-3 covers Q-1 in wall and diameter and takes its place. Only the first test found gives way,
  // so Q-2 remains.
  assert.deepEqual(tested('Q-3', '2025-05-06', 'Unlimited', 'DN 25 and over'), ['Q-3', 'Q-2'])
  // Q-0 is older and lies within the range of Q-3, so it counts as an older record of that test
  // and is not added.
  assert.deepEqual(tested('Q-0', '2020-05-06', '5 mm', 'DN 50 and over'), ['Q-3', 'Q-2'])
  // Q-4 reaches smaller pipe but only 11 mm, so it covers neither of the others and stands beside
  // them.
  assert.deepEqual(tested('Q-4', '2025-06-01', '11 mm', 'DN 15 and over'), ['Q-3', 'Q-2', 'Q-4'])
})

test('a list of welders tells when each used his process last, and an older one takes nothing back', () => {
  const given = registers()
  const verified = (contDate: string) => {
    atOnce(applyWpqRows([{ stamp: 'D101', process: 'GTAW', qualDate: '2026-01-12', contDate }], 'list.xlsx', given))
    return given.welders[0]?.quals[0]?.contDate
  }
  // The second date is earlier than the stored one and the third is blank; both leave 2026-11-20.
  // Days are compared as text, which works because they are stored with the year first.
  const days = ['11/20/2026', '10/02/2026', '', '2026-12-01'].map(verified)
  assert.deepEqual(days, ['2026-11-20', '2026-11-20', '2026-11-20', '2026-12-01'])
})

test('a requalification leaves the welds of the first test sound, whichever record comes first', () => {
  const [old, next] = ['2025-01-05', '2026-02-01'].map(qualDate => ({ process: 'GTAW', qualDate })) as [
    QualificationRow,
    QualificationRow,
  ]
  // Newer first, older first, and both lists read twice must give the same register. In each order
  // 2025-01-05 ends among the earlier dates of the test of 2026-02-01.
  for (const tests of [
    [old, next],
    [next, old],
    [old, next, old, next],
  ]) {
    // Starts without welders, since the GTAW test that D101 has in the usual registers would mix
    // with these two.
    const given = { ...registers(), welders: [] as WelderRecord[] }
    for (const test of tests) upsertQual({ stamp: 'D101' }, test, given)
    const log = ['2025-03-01', '2025-10-01', '2026-03-01'].map((weldDate, at) => weld(at + 1, { weldDate }))
    const flags = evaluate(database({ welders: given.welders, welds: log }, { defaultPct: 0 }), 'p', '2026-04-01')
    // The weld of March 2025 rests on the first test and carries continuity to 2025-09-01, so the
    // one of October is late. The last weld follows the requalification of February 2026.
    assert.deepEqual(
      flags.map(({ message }) => message),
      ['Weld 2: D101 GTAW continuity lapsed 2025-09-01 (no GTAW activity for over 6 months)'],
    )
  }
})

test('a second test on thick pipe leaves the welds of the first one to it, not to that on small pipe', () => {
  const given = { ...registers(), welders: [] as WelderRecord[] }
  const tests = [
    { wpqNo: 'A', qualDate: '2025-02-03', maxThk: 'Unlimited', diaQual: '2-7/8" OD and over' },
    { wpqNo: 'C', qualDate: '2025-02-04', maxThk: '0.436', diaQual: '1" OD and over' },
    { wpqNo: 'D', qualDate: '2026-02-03', maxThk: 'Unlimited', diaQual: '2-7/8" OD and over' },
  ]
  for (const test of tests) upsertQual({ stamp: 'D101' }, { process: 'GTAW', ...test }, given)
  // D covers A and takes its place. C stays, because it starts at 1" pipe and D only at 2-7/8".
  assert.deepEqual(given.welders[0]?.quals.map(({ wpqNo }) => wpqNo).sort(), ['C', 'D'])
  // A wall of 0.5 is beyond the 0.436 of C, and the weld is older than D's own test. It is
  // accepted because D carries the day of A, 2025-02-03, among its earlier dates.
  const welds = [weld(1, { weldDate: '2025-03-01', size: '6', thk: '0.5' })]
  assert.deepEqual(evaluate(database({ welders: given.welders, welds }, { defaultPct: 0 }), 'p', '2026-04-01'), [])
})

test('a row of two processes may name the wall of each, and a welder by his last name first', () => {
  const given = registers()
  const row = { stamp: 'K8', name: 'Reid, Amos', process: 'GTAW+SMAW', maxThk: '6 mm / 16 mm' }
  // The disqualified K9 must not even become a welder: the two in the register are D101 and K8.
  // The walls are shared out by position, 6 / 25.4 = 0.2362 and 16 / 25.4 = 0.6299.
  atOnce(applyWpqRows([row, { ...row, stamp: 'K9', result: 'Disqualified' }], 'wpq.xlsx', given))
  assert.equal(given.welders.length, 2)
  assert.equal(given.welders[1]?.name, 'Amos Reid')
  assert.deepEqual(
    given.welders[1]?.quals.map(({ maxThk }) => maxThk),
    ['0.2362', '0.6299'],
  )
})

test('the wall that a test covers may stand as a range', () => {
  const given = registers()
  const rows = ['3 - 8 mm', '0.188" to 0.750"', '0.5'].map((maxThk, at) => ({
    stamp: `T${at}`,
    process: 'SMAW',
    maxThk,
  }))
  atOnce(applyWpqRows(rows, 'wpq.xlsx', given))
  const tests = given.welders.flatMap(({ stamp, quals }) => (stamp.startsWith('T') ? quals : []))
  // A range fills both limits, 3 mm and 8 mm giving 0.1181 and 0.315. A single value is the
  // maximum, and the minimum is then left out rather than set to blank.
  assert.deepEqual(
    tests.map(({ minThk, maxThk }) => [minThk, maxThk]),
    [
      ['0.1181', '0.315'],
      ['0.188', '0.75'],
      [undefined, '0.5'],
    ],
  )
})

test('a test with other fillers stands beside the ones before, one with the same takes their place', () => {
  const given = registers()
  // "1–4" counts as a test with 4, its highest number, and replaces the first row. "F-No 3" is a
  // filler of its own, although 3 lies within that range. The last 5 is older than the stored one.
  const tests: [fNo: string, qualDate: string, outcome: string][] = [
    ['4', '2025-01-01', 'added'],
    ['5', '2025-02-01', 'added'],
    ['1–4', '2026-01-01', 'updated'],
    ['F-No 3', '2026-02-01', 'added'],
    ['5', '2024-02-01', 'older'],
  ]
  for (const [fNo, qualDate, outcome] of tests)
    assert.equal(upsertQual({ stamp: 'D101' }, { process: 'SMAW', fNo, qualDate }, given).outcome, outcome, fNo)
  assert.deepEqual(
    given.welders[0]?.quals.flatMap(({ process, fNo }) => (process === 'SMAW' ? fNo : [])),
    ['1–4', '5', 'F-No 3'],
  )
})

test('a continuity log without test dates leaves the register as it is', () => {
  const given = registers()
  const continuity: ContinuityEntry[] = []
  // The first two rows add days for a known test, the third adds a welder but no day. The row of
  // blanks is passed over without being counted, while "?" names no process and counts as skipped.
  // "last week" is reported as undated, "n/a" is not.
  const rows: ImportedRow[] = [
    { stamp: 'D101', process: 'GTAW', date: '2026-05-04', qualDate: '' },
    { stamp: 'D101', process: 'GTAW', date: '2026-06-04' },
    { stamp: 'N2', process: 'SMAW', date: '', qualDate: '2026-02-02' },
    { stamp: '', process: '', date: '' },
    { stamp: 'N2', process: '?', date: '2026-06-04' },
    { stamp: 'N2', process: 'SMAW', date: 'last week' },
    { stamp: 'N2', process: 'SMAW', date: 'n/a' },
  ]
  // Stands in for the real log and must append to the same array, because the summary counts what
  // was added behind its former length.
  const addEntries = (entries: Omit<ContinuityEntry, 'id'>[]) => {
    continuity.push(...entries.map((entry, at) => ({ ...entry, id: String(at) })))
    return { added: entries.length, dup: 0 }
  }
  const { summary, undated } = atOnce(applyContRows(rows, 'log.xlsx', { ...given, continuity, addEntries }))
  assert.deepEqual(undated, ['last week'])
  assert.equal(
    summary(() => true),
    'Continuity log: 2 added, 1 row skipped (no welder stamp or process) · welder register: 1 new welder, 1 qualification added, 0 updated',
  )
  // An update would have written "log.xlsx" as the source, so its absence shows that the test was
  // not touched.
  assert.equal(given.welders[0]?.quals[0]?.source, undefined)
  assert.equal(continuity.length, 2)
})

test('a failed test qualifies nobody', () => {
  const given = registers()
  const row = { stamp: 'K9', process: 'GTAW', qualDate: '2026-03-04' }
  const rows = ['Fail', 'Rejected', 'Pass'].map((result, at) => ({ ...row, stamp: `K${at}`, result }))
  assert.equal(
    summaryOf(applyWpqRows(rows, 'wpq.xlsx', given)),
    'WPQ: 1 new welder, 1 qualification added, 0 updated, 2 failed tests left out',
  )
  assert.deepEqual(
    given.welders.slice(1).map(({ stamp }) => stamp),
    ['K2'],
  )
})

test('the tests of one welder do not qualify the next one who gets his stamp', () => {
  const given = registers()
  const row = { stamp: 'GM-07', process: 'GTAW', qualDate: '2026-07-30' }
  // The first three spellings may be one person, so the second and third row update the test of
  // the first. The fourth cannot be, and is refused. The days are equal, and then the first name
  // in the list holds the stamp.
  const names = ['Santosh Singh', 'Singh, Santhosh K.', 'S. Singh', 'Ahmed Siddiqui']
  const rows = names.map((name, at) => ({ ...row, name, wpqNo: `WPQ-${at}` }))
  assert.equal(
    summaryOf(applyWpqRows(rows, 'wpq.xlsx', given)),
    'WPQ: 1 new welder, 1 qualification added, 2 updated, 1 test left out (GM-07 is the stamp of Santosh Singh, not of Ahmed Siddiqui)',
  )
  assert.equal(given.welders.at(-1)?.quals[0]?.wpqNo, 'WPQ-2')
  // Where one list has both, the stamp is his who was tested last.
  const other = registers()
  const [first, , , last] = rows
  // The later test makes the last name the holder, so his row is taken first and the other one,
  // though it stands above, is left out.
  atOnce(applyWpqRows([first!, { ...last!, qualDate: '2026-09-28' }], 'wpq.xlsx', other))
  assert.deepEqual(
    other.welders.map(({ name, quals }) => [name, quals.length]),
    [
      ['', 1],
      ['Ahmed Siddiqui', 1],
    ],
  )
})
