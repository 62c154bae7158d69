/*
 * Checks what is offered to somebody filling in a weld: the WPSs that cover it, ranked by use, and
 * the welders judged against the WPS that applies. Each case builds a small database, asks for
 * suggestions for one weld and compares the lists in full, so their order matters as much as their
 * content.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, qualified, weld, welder, wps } from '../testing/records.ts'
import type { WeldingRecords, WeldRecord } from './records.ts'
import { suggest } from './suggestions.ts'

/**
 * Fixed, so that continuity comes out the same whenever the tests run.
 */
const TODAY = '2026-06-01'

/**
 * The weld starts without a WPS; fields come last, so a case can still name one.
 */
const suggested = (records: Partial<WeldingRecords>, fields: Partial<WeldRecord> = {}) =>
  suggest(database(records), 'p', { ...weld('new'), wps: '', ...fields }, TODAY)

const numbers = (records: Partial<WeldingRecords>, fields?: Partial<WeldRecord>) =>
  suggested(records, fields).wps.map(({ number }) => number)

test('WPSs are offered that cover material, thickness and diameter; what is not known yet excludes none', () => {
  // The second A has a number already taken and the last row has none: neither is offered, even
  // when nothing is known of the weld.
  const register = [
    wps('A'),
    wps('B', { pNos: '8' }),
    wps('C', { thkMin: '0.5' }),
    wps('D', { diaQual: '6 in. and over' }),
    wps('A', { pNos: '5A' }),
    wps(''),
  ]
  assert.deepEqual(numbers({ wps: register }), ['A'])
  assert.deepEqual(numbers({ wps: register }, { pNo: '8' }), ['B'])
  assert.deepEqual(numbers({ wps: register }, { pNo: '', thk: '', size: '' }), ['A', 'B', 'C', 'D'])
})

test('the WPS used most in the line class comes first, then the one used most at all; the weld itself does not count', () => {
  // The first inClass welds get line class b2, the others A1.
  const made = (number: string, inClass: number, elsewhere: number) =>
    Array.from({ length: inClass + elsewhere }, (_, index) =>
      weld(`${number}-${index}`, { wps: number, lineClass: index < inClass ? 'b2' : 'A1' }),
    )
  const records = {
    wps: ['A', 'B', 'C', 'WPS-2', 'WPS-10'].map(number => wps(number)),
    welds: [...made('A', 3, 1), ...made('B', 3, 7), ...made('C', 4, 0), weld('new', { wps: 'A' })],
  }
  // C leads with 4 in the class against 3, though B has 10 in all; B then beats A by 10 to 4.
  // Counting the weld itself would give A a total of 5.
  assert.deepEqual(suggested(records).wps.slice(0, 3), [
    { number: 'C', process: 'GTAW', used: 4, usedAll: 4 },
    { number: 'B', process: 'GTAW', used: 3, usedAll: 10 },
    { number: 'A', process: 'GTAW', used: 3, usedAll: 4 },
  ])
  // Unused ones follow in text order, so WPS-10 precedes WPS-2 although the register has them the
  // other way round.
  assert.deepEqual(numbers(records).slice(3), ['WPS-10', 'WPS-2'])
})

test('welders are judged for the WPS of the weld, those without a problem first, then the latest on the job', () => {
  const both = (stamp: string, fields = {}) => welder(stamp, qualified('GTAW', fields), qualified('SMAW', fields))
  const lapsed = { qualDate: '2025-01-10' }
  const records = {
    wps: [wps('WPS-1', { process: 'GTAW/SMAW' })],
    welders: [
      both('LAPSED', lapsed),
      welder('HALF', qualified('GTAW', { maxThk: '0.2', diaQual: 'max 4 in.' })),
      both('THIN', { maxThk: '0.1' }),
      both('RESTED'),
      both('BUSY'),
      { ...both('OFF'), status: 'Suspended' },
      both('NODATE', { qualDate: '' }),
      welder('RETESTED', ...both('', lapsed).quals, ...both('').quals),
    ],
    welds: [weld(1, { welders: 'busy' })],
  }
  // A WPS that the register lacks cannot be judged against, so the one that fits, WPS-1, takes its
  // place.
  const { welders, forWps } = suggested(records, { wps: 'not registered' })
  assert.equal(forWps, 'WPS-1')
  // THIN may fill 0.1 with each process, hence 0.2 together. RETESTED passes because his newer
  // tests count beside the lapsed ones, and equals are listed by stamp.
  assert.deepEqual(
    welders.map(({ stamp, ok, why, last }) => [stamp, ok, why, last]),
    [
      ['BUSY', true, '', '2026-05-01'],
      ['NODATE', true, '', ''],
      ['RESTED', true, '', ''],
      ['RETESTED', true, '', ''],
      ['HALF', false, 'GTAW diameter max 4 in., not qualified SMAW', ''],
      ['LAPSED', false, 'GTAW continuity lapsed, SMAW continuity lapsed', ''],
      ['OFF', false, 'suspended', ''],
      ['THIN', false, 'GTAW/SMAW max 0.2"', ''],
    ],
  )
})

test('without a WPS that fits nobody is judged', () => {
  // forWps is then an empty string, not undefined.
  assert.deepEqual(suggested({ wps: [] }), { wps: [], welders: [], forWps: '' })
})
