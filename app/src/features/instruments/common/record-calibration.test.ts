/*
 * Follows a calibration from its entry to its consequences, on plain records without a window.
 * recordCalibration changes the instrument it is given, so the first test applies two certificates
 * to the same item and the second call builds on the first. The other tests check how lastGood
 * finds the start of a doubtful period, how inDoubt picks the records in it, and how dueAfter
 * reads a typed interval.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { calibrated, instrument } from '../testing/records.ts'
import { dueAfter, inDoubt, lastGood, recordCalibration } from './record-calibration.ts'
import type { InstrumentUse } from './records.ts'

const paper = { by: 'Lab', certNo: 'C-2', asFound: 'In tolerance', interval: '12', status: 'In service' } as const

test('an older certificate that turns up late changes nothing of the current calibration', () => {
  const current = { calDate: '2026-03-01', calDue: '2027-03-01', certNo: 'C-3', status: 'Quarantined' } as const
  const item = instrument('PG-1', { ...current, calHistory: [calibrated('2026-03-01', '2027-03-01')] })
  recordCalibration(item, { ...paper, date: '2025-03-01' })
  // Laying the former values over the item must change nothing, which proves that all four
  // survived, quarantine included.
  assert.deepEqual({ ...item, ...current }, item)
  // The late certificate was still pushed to the end of the history, with its own due date twelve
  // months on.
  assert.equal(item.calHistory[1]?.due, '2026-03-01')

  // This one is newer than 2026-03-01, so dates, certificate and status move together, and
  // outSince takes the calibration's day.
  recordCalibration(item, { ...paper, date: '2026-12-01', status: 'Out of service' })
  const { calDue, certNo, status, outSince } = item
  assert.deepEqual([calDue, certNo, status, outSince], ['2027-12-01', 'C-2', 'Out of service', '2026-12-01'])
})

test('what is in doubt begins with the last good calibration before the bad one', () => {
  const calHistory = [
    calibrated('2023-03-01', '2024-03-01'),
    calibrated('2024-03-01', '2025-03-01', 'Out of tolerance'),
    calibrated('2025-06-01', '2026-06-01', 'Adjusted, was in tolerance'),
  ]
  // The third row gives no day although calDate is set: once there is a history, calDate is not
  // consulted. The fourth has no history and falls back on it.
  const cases: [calDate: string, entries: typeof calHistory, found: string, since: string][] = [
    ['2025-06-01', calHistory, '2025-03-01', '2023-03-01'],
    ['2025-06-01', calHistory, '2026-03-01', '2025-06-01'],
    ['2024-03-01', calHistory.slice(1, 2), '2025-03-01', ''],
    ['2024-03-01', [], '2025-03-01', '2024-03-01'],
    ['', [], '2025-03-01', ''],
  ]
  for (const [calDate, entries, found, since] of cases)
    assert.equal(lastGood(instrument('PG-1', { calDate, calHistory: entries }), found), since)
  const made = ['2025-02-28', '2025-03-01', '2026-01-05', ''].map(date => ({ date }) as InstrumentUse)
  // Its day has passed, and nobody tested.
  const uses = [...made, { date: '2025-04-01', isPlanned: true } as InstrumentUse]
  // With 2025-12-30 as the day of the finding, 2026-01-05 is too late. An empty since sets no
  // lower limit, so 2025-02-28 comes in; the undated use stays in both.
  const dates = (since: string) => inDoubt(uses, since, '2025-12-30').map(({ date }) => date)
  assert.deepEqual(
    [dates('2025-03-01'), dates('')],
    [
      ['2025-03-01', ''],
      ['2025-02-28', '2025-03-01', ''],
    ],
  )
})

test('an interval counts in months, and nothing else does', () => {
  // "1 year" must give nothing rather than be read as one month.
  const due = ['12', '6 months', '6 mo.', '1 year', '0', ''].map(interval => dueAfter('2026-01-15', interval))
  assert.deepEqual(due, ['2027-01-15', '2026-07-15', '2026-07-15', '', '', ''])
})
