/*
 * Checks `toISO` on single strings and `daysComeFirst` on groups of dates. The first reads one
 * text alone, so for 04/08/2026 it can only go by the separator. The second looks at sibling dates
 * and returns just the order, with no day. Each table runs in one loop, with the input as the
 * failure message.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { daysComeFirst } from './date-order.ts'
import { toISO } from './dates.ts'

test('reads dates in their written forms', () => {
  // Points put the day first, slashes the month, but a month above 12 swaps with a day up to 12:
  // 03.14.2019 starts as month 14, day 3. Two-digit years below 70 count from 2000, so 98 gives
  // 1998.
  const cases: [string, string][] = [
    ['2026/4/8', '2026-04-08'],
    ['2026.04.08 at 14:30', '2026-04-08'],
    ['2026年4月8日', '2026-04-08'],
    ['2026년 4월 8일', '2026-04-08'],
    ['2026. augusztus 21.', '2026-08-21'],
    ['2025. gada 17. jūlijs', '2025-07-17'],
    ['04.08.2026', '2026-08-04'],
    ['04/08/2026', '2026-04-08'],
    ['13/04/2026', '2026-04-13'],
    ['3/14/19', '2019-03-14'],
    ['03.14.2019', '2019-03-14'],
    ['3/14/98', '1998-03-14'],
    ['5-Mar-2026', '2026-03-05'],
    ['5-Mar-26', '2026-03-05'],
    ['14th March 2019', '2019-03-14'],
    ['Sept. 9, 2026', '2026-09-09'],
    ['MARCH 14, 2019', '2019-03-14'],
    ['Dec., 26, 2023', '2023-12-26'],
    ['05MAR2026', '2026-03-05'],
    ['Mülheim, den 3. März 2026', '2026-03-03'],
    ['05. Dez 2026', '2026-12-05'],
    ['12. Oktober 2026', '2026-10-12'],
    ['5/Mar/2026', '2026-03-05'],
    ['5 de mayo de 2025', '2025-05-05'],
    ['12 AOÛT 2024', '2024-08-12'],
    ['12 AOUT 2024', '2024-08-12'],
    ['14 marca 2026 r.', '2026-03-14'],
    ['12-ene-26', '2026-01-12'],
    ['12 welds, 5 June 2026', '2026-06-05'],
  ]
  for (const [written, day] of cases) assert.equal(toISO(written), day, written)
})

test('leaves out what is no day, and never reads a date from the middle of a number', () => {
  // 13/13/2026 has no part that could be the month, so nothing is swapped. 2026-12-45 matches as
  // year first, then fails against the last day of December.
  for (const written of [
    '',
    '13/13/2026',
    '2026-13-01',
    '2026-12-45',
    'on 5 Mar 10:30',
    'l4/03/2026',
    '14/03/20l9',
    '12026-04-081',
    '04/08/202',
    'May',
    'Marvin 5, 2025',
    '3 Marks 24',
    // In Portuguese "out" is October.
    '2 out 2024',
  ]) {
    assert.equal(toISO(written), '', written)
  }
  assert.equal(toISO(null), '')
})

test('other dates tell whether the day stands first; without them it is as the reader writes it', () => {
  // With 25/03 and 03/25 together the dates contradict each other, and the month stands first even
  // when `usual` is true. The Polish line has exactly the five letters needed, as ó does not
  // count.
  const cases: [dates: string[], usual: boolean, isDayFirst: boolean][] = [
    [['05/03/2026', '25/03/2026'], false, true],
    [['05/03/2026', '03/25/2026'], true, false],
    [['25/03/2026', '03/25/2026'], true, false],
    [['05/03/2026'], true, true],
    [['05/03/2026'], false, false],
    [['Date (dd/mm/yyyy)', '05/03/2026'], false, true],
    // The weekday tells: 8 November 2025 was a Saturday.
    [['Mon 11/08/2025 09:14'], false, true],
    [['Thu, 11/06/2025'], true, false],
    // The weld was satisfactory: 7 March 2026 is a Saturday by chance.
    [['W-1 Sat 07/03/2026'], false, false],
    [['Łączone spoiny: próba odbędzie się później', '05/03/2026'], false, true],
  ]
  for (const [dates, usual, isDayFirst] of cases) assert.equal(daysComeFirst(dates, usual), isDayFirst, dates.join())
})
