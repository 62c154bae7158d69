/*
 * Checks the findings on pressure test packs and on late punch items, as the exact texts a user
 * would read. A helper builds one pack from a few fields, surrounds it with fixed facts and turns
 * each finding into one line, so a test names only what matters to it. All dates are compared with
 * one fixed day, and the single gauge expired shortly before it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { testPressure } from '../../../trade/test-pressures.ts'
import { instrument } from '../../instruments/testing/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { exam, weld } from '../../welding/testing/records.ts'
import { packFlags, punchFlags } from './pack-findings.ts'
import type { PackReadiness } from './readiness.ts'
import type { PunchRecord, TestPackRecord } from './records.ts'

/**
 * Fixed, so that results do not change with the calendar: the gauge expired on 2026-05-20 and the
 * tests dated 2026-05-02 came before that.
 */
const TODAY = '2026-06-01'

const check = (key: string, label: string, ok: boolean) => ({ key, label, ok, detail: '', open: [], counted: '' })

/** Of a pack whose gauge has expired and whose line nobody walked down. */
const readiness: PackReadiness = {
  ...{ ready: false, welds: [], excluded: 0 },
  checks: [
    check('gauges', 'Test gauges in calibration', false),
    check('walkdown', 'Line walkdown done and signed', false),
  ],
}

/**
 * A design of 165 asks for 1.5 × 165 = 247.5 psig. The fields given override these defaults, and
 * the readiness can be replaced as a whole.
 */
const found = (fields: Partial<TestPackRecord>, open = readiness): string[] => {
  const pack = { id: 'tp', projectId: 'p', number: 'TP-1', type: 'Hydrostatic', design: '165', ...fields }
  const facts = {
    // The real rule is used here, while readiness and gauge are fixed answers.
    requirement: (one: TestPackRecord) => testPressure(one, TODAY),
    readiness: () => open,
    instrument: () => instrument('PG-1', { calDue: '2026-05-20' }),
  }
  return atOnce(packFlags([pack], facts, TODAY)).map(({ severity, message }) => `${severity}: ${message}`)
}

test('a test that was too low, failed or came too early is found', () => {
  const passed = { result: 'Pass', testDate: '2026-05-02', releasedSig: 'sig' } as const
  const low = (held: string) => found({ ...passed, testPressure: held })
  // Exactly the minimum is enough. A comma before three digits parts thousands, a second unit in
  // brackets does no harm, and 18 bar is about 261 psig.
  for (const enough of ['247.5', '1,150', '250 psig (17.2 bar)', '18 bar']) assert.deepEqual(low(enough), [], enough)
  const ref = '(B31.3 345.4.2: 1.5 × design pressure, held at least 10 minutes)'
  // The text shows the minimum rounded up to 248, though 247.5 passes.
  assert.deepEqual(low('247'), [`high: Test pack TP-1 passed at 247 psig, below the 248 psig minimum ${ref}`])
  // A passed test without a pressure counts as held at 0.
  assert.deepEqual(low(''), [`high: Test pack TP-1 passed at 0 psig, below the 248 psig minimum ${ref}`])
  // 1.5 times the design pressure, in the unit of the office.
  for (let bar = 1; bar < 100; bar++)
    assert.deepEqual(found({ ...passed, design: `${bar} bar`, testPressure: `${1.5 * bar} bar` }), [])
  // Here the comma is a decimal one: 23.5 bar is below 1.5 × 16 = 24 bar, which is about 348.1
  // psig and is shown as 349.
  assert.deepEqual(found({ ...passed, design: '16 bar', testPressure: '23,5 bar' }), [
    `high: Test pack TP-1 passed at 23,5 bar, below the 24 bar (349 psig) minimum ${ref}`,
  ])
  // Without a design pressure there is no minimum to fall short of.
  assert.deepEqual(found({ ...passed, design: '', testPressure: '10' }), [])

  const failed = found({ result: 'Fail', status: 'Failed', testDate: '2026-05-02' })
  assert.deepEqual(failed, ['high: Test pack TP-1 failed its hydrostatic test on 2026-05-02'])

  const early = { result: 'Pass', testDate: '2026-05-02', testPressure: '250' } as const
  // No release signature is given here, unlike in the passed tests above, so the open check is
  // reported.
  assert.deepEqual(found(early), [
    'medium: Test pack TP-1 was tested before it was ready: line walkdown done and signed',
  ])
  assert.deepEqual(found({ status: 'Released', releasedSig: 'sig' }), [
    'high: Test pack TP-1 is released for its test, but not ready: line walkdown done and signed',
  ])
  // Its gauge has a finding of its own.
  assert.deepEqual(found(early, { ...readiness, checks: readiness.checks.slice(0, 1) }), [])
})

test('what is welded or repaired after a test is tested again, unless it was known when the test was accepted', () => {
  const since = (fields: Partial<WeldRecord>, pack: Partial<TestPackRecord> = {}) => {
    // Only the second weld varies, so a finding has to name 2 and not 1.
    const welds = [weld(1), weld(2, fields)]
    const tested = {
      result: 'Pass',
      status: 'Tested',
      testDate: '2026-05-10',
      testPressure: '250',
      releasedSig: 's',
    } as const
    return found({ ...tested, ...pack }, { ...readiness, welds }).join()
  }
  // The weld was rejected on the given date and accepted after repair on 2026-05-28.
  const repaired = (date: string): Partial<WeldRecord> => ({
    ...{ ndeMethod: 'RT', ndeResult: 'Repaired - Accept', ndeDate: '2026-05-28' },
    ndeHistory: [exam('RT', 'Reject', { date })],
  })
  assert.match(
    since(repaired('2026-05-20')),
    /^high: Test pack TP-1 is to be tested again — .* since 2026-05-10: 2 \(ISO-1\)$/,
  )
  assert.match(since({ weldDate: '2026-05-11' }), /tested again/)
  // A tie-in weld may be made after the test.
  assert.equal(since({ weldDate: '2026-05-11', tieIn: true }), '')
  // The rejection came the day before the test. Its date decides, not the later acceptance of the
  // repair.
  assert.equal(since(repaired('2026-05-09')), '')
  assert.equal(since(repaired('2026-05-20'), { testDate: '2026-05-30' }), '')
  // The pack was accepted on 2026-05-29, after both the rejection and the repair, so they were
  // known by then.
  assert.equal(since(repaired('2026-05-20'), { status: 'Accepted', acceptedDate: '2026-05-29' }), '')
})

test('a gauge is judged on the day of the test, and none once the test is accepted', () => {
  const gauges = (fields: Partial<TestPackRecord>) => found({ gauges: 'PG-1', ...fields })
  // Without a test date the gauge is judged as of TODAY, twelve days after it expired.
  assert.deepEqual(gauges({}), ['high: Test pack TP-1: gauge PG-1 — PG-1 calibration expired 2026-05-20'])
  assert.deepEqual(gauges({ testDate: '2026-05-19' }), [])
  assert.deepEqual(gauges({ status: 'Accepted' }), [])
})

test('late punch items are one finding', () => {
  const item = (number: number, fields: Partial<PunchRecord> = {}): PunchRecord => ({
    ...{ id: String(number), projectId: 'p', number: `PL-${number}`, due: '2026-05-31', status: 'Open' },
    ...fields,
  })
  // Item 0 is closed and item 9 is due today, which is not late yet. That leaves items 1 to 7, due
  // the day before.
  const punch = [item(0, { status: 'Closed' }), item(9, { due: TODAY }), ...[1, 2, 3, 4, 5, 6, 7].map(one => item(one))]
  assert.deepEqual(
    punchFlags(punch, TODAY).map(({ message }) => message),
    ['7 punch items past due: PL-1, PL-2, PL-3, PL-4, PL-5, PL-6…'],
  )
})
