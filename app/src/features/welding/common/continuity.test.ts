/*
 * Checks the continuity clock with a limit of six months. A table of cases describes one welder by
 * days alone; `statusOf` turns each into a small register and asks the clock about the first
 * qualification, and a loop makes a test of each case. The tests after the table cover what it
 * cannot express: several processes, the setting for the limit, and a row with earlier test dates.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, project, qualified, weld, welder, wps } from '../testing/records.ts'
import { type ContinuityStatus, continuityClock, continuityMonths } from './continuity.ts'
import type { QualificationRow } from './records.ts'

interface Case {
  /** Test dates of D101's SMAW rows; the first is judged. */
  tested: string[]
  /**
   * Takes the place of the test date as the start of the clock, provided that it is valid and
   * later than the test.
   */
  contDate?: string
  /** Days of SMAW welds; each weld's id is its day. */
  welds?: string[]
  /** Days in the continuity log. */
  log?: string[]
  /**
   * Left out, a lapse shows only when a later use reveals it; given, a due day before it is a
   * lapse too.
   */
  asOf?: string
  today?: string
  expected: Partial<ContinuityStatus>
}

function statusOf({ tested, contDate, welds = [], log = [], asOf, today }: Case): ContinuityStatus {
  const rows: QualificationRow[] = tested.map(qualDate => qualified('SMAW', { qualDate }))
  // Undefined is as good as no date here, because `startClock` takes an empty day for it.
  rows[0]!.contDate = contDate
  const d101 = welder('D101', ...rows)
  const db = database({
    welders: [d101],
    wps: [wps('WPS-1', { process: 'GTAW/SMAW' })],
    welds: welds.map(day => weld(day, { weldDate: day })),
    continuity: log.map(date => ({ id: date, stamp: 'd101', process: 'SMAW', date, ref: '', source: '' })),
  })
  // It has to be the very row that is in the register. The clock finds it by identity, and would
  // judge a copy by its own dates without any of the welds.
  return continuityClock(db, 6, today)(d101, rows[0]!, asOf)
}

/**
 * The gap, traced: the test on 2024-01-10 gives until 2024-07-10, and the weld on 2024-02-01 moves
 * that to 2024-08-01. The weld on 2024-09-15 is later, so the qualification lapsed on 2024-08-01,
 * and this weld and the next are affected.
 */
const cases: Record<string, Case> = {
  'not used since the test': {
    tested: ['2024-01-10'],
    asOf: '2024-08-01',
    expected: { lastActive: '2024-01-10', due: '2024-07-10', lapsedOn: '2024-07-10', affected: [], unknown: false },
  },
  'on the due day itself it is still current': {
    tested: ['2024-01-10'],
    asOf: '2024-07-10',
    expected: { due: '2024-07-10', lapsedOn: '' },
  },
  'a gap makes every later weld suspect, whatever the order in the log': {
    tested: ['2024-01-10'],
    welds: ['2024-10-01', '2024-02-01', '2024-09-15'],
    expected: {
      lapsedOn: '2024-08-01',
      due: '2024-08-01',
      lastActive: '2024-02-01',
      lastActivity: '2024-10-01',
      affected: ['2024-09-15', '2024-10-01'],
    },
  },
  'an entry of the continuity log closes the gap': {
    tested: ['2024-01-10'],
    welds: ['2024-02-01', '2024-09-15', '2024-10-01'],
    log: ['2024-07-20'],
    expected: { lapsedOn: '', lastActive: '2024-10-01', due: '2025-04-01', affected: [] },
  },
  'years before the first record are no lapse': {
    tested: ['2020-01-10'],
    welds: ['2024-03-01'],
    expected: { assumed: '2024-03-01', lapsedOn: '', due: '2024-09-01' },
  },
  'the clock starts at the day verified by company records; a use on the due day is in time': {
    tested: ['2023-01-01'],
    contDate: '2024-06-30',
    welds: ['2024-09-01', '2025-03-01'],
    expected: { lapsedOn: '', due: '2025-09-01', assumed: '' },
  },
  'a use one day later is not': {
    tested: ['2023-01-01'],
    contDate: '2024-06-30',
    welds: ['2024-09-01', '2025-03-02'],
    expected: { lapsedOn: '2025-03-01', affected: ['2025-03-02'] },
  },
  'a weld dated next year keeps nothing current': {
    tested: ['2024-01-10'],
    welds: ['2024-02-01', '2025-02-02'],
    today: '2024-06-01',
    expected: { lastActivity: '2024-02-01', due: '2024-08-01', lapsedOn: '', affected: [] },
  },
  'a weld before the test does not wind the clock': {
    tested: ['2024-06-01'],
    welds: ['2024-05-01'],
    expected: { lastActivity: '2024-05-01', lastActive: '2024-06-01', due: '2024-12-01' },
  },
  'a later test in the same process makes good a lapse from its day on': {
    tested: ['2024-01-10', '2024-11-01'],
    welds: ['2024-02-01', '2024-09-15', '2024-11-01', '2024-12-01'],
    expected: { lapsedOn: '2024-08-01', affected: ['2024-09-15'] },
  },
  'without a test date nothing is known': {
    tested: [''],
    welds: ['2024-02-01'],
    asOf: '2026-01-01',
    expected: { unknown: true, lastActivity: '2024-02-01', lastActive: '', due: '', lapsedOn: '', affected: [] },
  },
}

for (const [name, given] of Object.entries(cases)) {
  test(`continuity: ${name}`, () => {
    const status = statusOf(given)
    // Compares just the fields that a case names, so a case says nothing about the others.
    for (const [field, value] of Object.entries(given.expected)) {
      assert.deepEqual(status[field as keyof ContinuityStatus], value, field)
    }
  })
}

test('a weld counts for each process of its WPS, and for none when the WPS is not in the register', () => {
  const d101 = welder('D101', qualified('GTAW'), qualified('SMAW'), qualified('FCAW'))
  // The first weld names its WPS in small letters and still finds it. The second is later but
  // names one that is not in the register: if it counted, the last activity would be 2026-05-20.
  const db = database({
    welders: [d101],
    wps: [wps('WPS-1', { process: 'GTAW/SMAW' })],
    welds: [weld(1, { wps: 'wps-1' }), weld(2, { wps: 'WPS-9', weldDate: '2026-05-20' })],
  })
  const last = d101.quals.map(row => continuityClock(db, 6)(d101, row).lastActivity)
  // In the order of the rows: GTAW and SMAW both come from the one WPS, and FCAW is in none.
  assert.deepEqual(last, ['2026-05-01', '2026-05-01', ''])
})

test('an emptied or unreadable limit is six months', () => {
  // Each of these is below 1 or not a number once converted, so it fails the test for at least one
  // month. The text '3' below converts and holds.
  for (const typed of [undefined, 0, '', 'six', -1, 0.5])
    assert.equal(continuityMonths(project({ continuityMonths: typed })), 6)
  assert.equal(continuityMonths(project({ continuityMonths: '3' })), 3)
  assert.equal(continuityMonths(undefined), 6)
})

// The row carries three tests, and each gets its own clock. The first lapses on 2024-08-01 and
// answers for 2024-09-15, until the test on 2024-11-01 takes over. The second is wound on
// 2024-12-01, lapses on 2025-06-01 and answers for 2025-11-20. The third starts on 2025-12-01, and
// the weld four days later is in time.
test('each weld of a welder who comes and goes rests on the test of its time', () => {
  const tests = { earlierDates: ['2024-01-10', '2024-11-01'], qualDate: '2025-12-01' }
  const d101 = welder('D101', qualified('GTAW', tests))
  const days = ['2024-02-01', '2024-09-15', '2024-12-01', '2025-11-20', '2025-12-05']
  const welds = days.map(day => weld(day, { weldDate: day }))
  const { before, affected } = continuityClock(database({ welders: [d101], welds }), 6)(d101, d101.quals[0]!)
  // `before` follows the order of `earlierDates`, so the first list belongs to the test of
  // 2024-01-10.
  assert.deepEqual(
    before.map(status => status.affected),
    [['2024-09-15'], ['2025-11-20']],
  )
  assert.deepEqual(affected, [])
})
