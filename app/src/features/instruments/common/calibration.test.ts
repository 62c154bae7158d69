/*
 * Runs calibrationOn over a table of instruments and days and compares the whole result, then asks
 * earlierCalibrations which old certificates a set of days rests on. Both tests lean on one pair
 * of fixtures whose history holds two calibrations, while the register repeats the later one.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { calibrated, instrument } from '../testing/records.ts'
import { calibrationOn, earlierCalibrations } from './calibration.ts'
import type { EquipmentRecord } from './records.ts'

/**
 * The first calibration runs out on 2024-06-01 and the second begins on 2024-07-01, so 2024-06-10
 * falls in a gap that neither covers.
 */
const TWICE = { calHistory: [calibrated('2023-06-01', '2024-06-01'), calibrated('2024-07-01', '2025-07-01')] }
const CURRENT = { ...TWICE, calDate: '2024-07-01', calDue: '2025-07-01' }

/**
 * Each item is laid over the defaults of instrument(). In the row with corrected dates the history
 * still says 2025-07-01, so the expected 2026-01-01 can come from the register alone.
 */
const CASES: [what: string, item: Partial<EquipmentRecord>, day: string, text: string][] = [
  ['its last day counts', CURRENT, '2025-07-01', 'calibrated, due 2025-07-01'],
  ['the day after does not', CURRENT, '2025-07-02', 'PG-1 calibration expired 2025-07-01'],
  ['a later calibration mends no earlier use', CURRENT, '2024-06-10', 'PG-1 calibration expired 2024-06-01'],
  ['nor does an expiry spoil one', CURRENT, '2024-05-01', 'calibrated, due 2024-06-01'],
  ['nobody knows what was before the first', CURRENT, '2022-01-01', 'calibrated, due 2025-07-01'],
  [
    'dates that were corrected in the register hold',
    { ...TWICE, calDate: '2024-07-01', calDue: '2026-01-01' },
    '2025-12-01',
    'calibrated, due 2026-01-01',
  ],
  ['no dates at all', {}, '2025-01-01', 'PG-1 has no calibration due date'],
  ['out of service', { ...CURRENT, status: 'Out of service' }, '2025-01-01', 'PG-1 is out of service'],
  [
    'retired later',
    { ...CURRENT, status: 'Out of service', outSince: '2025-02-01' },
    '2025-01-01',
    'calibrated, due 2025-07-01',
  ],
  ['quarantine is told by itself', { ...CURRENT, status: 'Quarantined' }, '2025-01-01', 'calibrated, due 2025-07-01'],
]

test('an instrument is judged by the calibration in force on the day of its use', () => {
  // The texts for a refusal begin with the instrument's number, so the first word of the expected
  // text also settles the expected ok.
  for (const [what, item, day, text] of CASES)
    assert.deepEqual(calibrationOn(instrument('PG-1', item), day), { ok: text.startsWith('calibrated'), text }, what)
  assert.equal(calibrationOn(undefined, '2025-01-01').text, 'not in the equipment register')
})

test('a calibration list has the earlier certificates that something rests on', () => {
  const dates = (...days: string[]) => earlierCalibrations(instrument('PG-1', CURRENT), days).map(({ date }) => date)
  // Two of the days rest on the 2023 certificate, yet it is listed once; 2024-08-01 belongs to the
  // current calibration and adds nothing.
  assert.deepEqual(dates('2024-06-10', '2024-05-01', '2024-08-01'), ['2023-06-01'])
  // The day of the current calibration is its own, and 2022-01-01 lies before any entry.
  assert.deepEqual(dates('2024-07-01', '2022-01-01'), [])
})
