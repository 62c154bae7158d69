/*
 * Holds the day functions to fixed inputs: local days and times, the form of a day, and months
 * added with overflow, fractions and a last day.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { addMonths, localDay, localTime, validDate } from './days.ts'

test('a time reads as the day and the minute on the user’s own clock', () => {
  // Month 4 is May. `toISOString` turns it into UTC, and `localTime` must bring it back to the
  // local clock.
  const evening = new Date(2026, 4, 1, 23, 5, 59)
  assert.equal(localDay(evening), '2026-05-01')
  assert.equal(localTime(evening.toISOString()), '2026-05-01 23:05')
  assert.equal(localTime('last week'), 'last week')
  assert.equal(localDay(new Date('last week')), '')
})

test('a day has the ISO form, and nothing else', () => {
  // 2024-13-45 passes, because only the digits and hyphens are tested.
  for (const day of ['2024-01-05', '2024-13-45']) assert.equal(validDate(day), true, day)
  for (const day of [undefined, '', '2024-2-3', '2024-01-05T10:00', ' 2024-01-05'])
    assert.equal(validDate(day), false, day)
})

test('months are added on the calendar, surplus days running into the next month', () => {
  // 31 August + 6 asks for 31 February 2025; with 28 days there, three are left over: 3 March. 1.9
  // months count as 1, and years beyond 9999 stop at the last day.
  const cases: [string, number, string][] = [
    ['2024-08-31', 6, '2025-03-03'],
    ['2023-08-31', 6, '2024-03-02'],
    ['2024-01-31', 1, '2024-03-02'],
    ['2024-02-29', 12, '2025-03-01'],
    ['2024-05-15', -3, '2024-02-15'],
    ['2024-05-15', 0, '2024-05-15'],
    ['2024-05-15', 1.9, '2024-06-15'],
    ['2024-05-15', 999_999, '9999-12-31'],
  ]
  for (const [day, months, later] of cases) assert.equal(addMonths(day, months), later, `${day} + ${months}`)
})
