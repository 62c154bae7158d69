/*
 * Holds the reading of written diameter limits to a table of texts, each with the range in inches
 * expected from it. The two later tests then check how a pipe is compared with a range and how a
 * range is put back into words. They get their ranges by parsing short texts too, so a change in
 * the parser can fail them as well.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { diaRange, inRange, rangeText } from './diameter-range.ts'

/**
 * Must stay undefined, not null: the strict deepEqual tells the two apart, and a text that gives
 * no range yields undefined.
 */
const NONE = undefined
const UP = Infinity

/**
 * Millimetres are divided by 25.4, and a standard pipe size replaces the result only when it
 * differs by more than 0.005 in. So 73 mm stays 2.874, while 33.7 mm, or 1.3268 in., becomes
 * 1.315. Without a unit, the size of the number decides: 228 is above 80 and makes its range
 * metric, 42 does not.
 */
const written: [string, [number, number] | undefined][] = [
  ['2-7/8 in. OD and over', [2.875, UP]],
  ['2 - 7/8 in. and over', [2.875, UP]],
  ['1.0 min', [1, UP]],
  ['2.875', [2.875, UP]],
  ['2⅞ and over', [2.875, UP]],
  ['2-7/8" +', [2.875, UP]],
  ['≥ 73 mm', [2.874, UP]],
  ['>= 73 mm', [2.874, UP]],
  ['not less than 2-7/8', [2.875, UP]],
  ['.5 in. min', [0.5, UP]],
  ['2,375 in. and over', [2.375, UP]],
  ['Groove: 2-7/8 and over   Fillet: all', [2.875, UP]],

  ['up to 2-3/8 in.', [0, 2.375]],
  ['4 in. max', [0, 4]],
  ['Less than 1 in.', [0, 1]],
  ['not over 4 in.', [0, 4]],

  ['1/2 in. to 4 in.', [0.5, 4]],
  ['2-3/8 in. - 4-1/2 in.', [2.375, 4.5]],
  ['1/2-3/4', [0.5, 0.75]],
  ['1 in. up to 4 in.', [1, 4]],
  ['1 in. to unlimited', [1, UP]],
  ['2-7/8 thru max. to be welded', [2.875, UP]],

  // The other unit in brackets repeats the limit.
  ['2 7/8 in. (73 mm) and over', [2.875, UP]],
  ['1 in. (25 mm) to less than 2 7/8 in. (73 mm)', [1, 2.875]],
  ['2-7/8 in. (73 mm) OD and over', [2.875, UP]],
  ['73 mm [2-7/8"] min', [2.874, UP]],
  ['NPS 2 (DN 50) and over', [2.375, UP]],
  ['Less than 1 in. (25 mm)', [0, 1]],

  // Both limits, in either order, their words before or after the number.
  ['≥ 1 in. and ≤ 4 in.', [1, 4]],
  ['min 1 in. max 4 in.', [1, 4]],
  ['max 4 in., min 1 in.', [1, 4]],
  ['1 in. min, 4 in. max', [1, 4]],
  ['over 1 in. and under 4 in.', [1, 4]],
  ['under 1 in., over 4 in.', NONE],

  ['DN 50 and over', [2.375, UP]],
  ['ab DN 50', [2.375, UP]],
  ['DN 50 bis 100', [2.375, 4.5]],
  ['50 NB and above', [2.375, UP]],
  ['2.1/2 NPS min', [2.875, UP]],
  ['bis 114,3 mm', [0, 4.5]],
  ['alle', [0, UP]],
  ['DN 50 und größer', [2.375, UP]],
  // Without their unit.
  ['≥ 57', [2.2441, UP]],
  ['≥ 21,3', [0.8386, UP]],
  ['57 - 228', [2.2441, 8.9764]],
  ['25 ≤ D ≤ 114,3', [0.9843, 4.5]],
  ['16 - 42', [16, 42]],
  // Pipe that is made a little wider in Europe.
  ['≥ 33,7 mm', [1.315, UP]],
  ['≤ 26,9 mm', [0, 1.05]],
  ['73 mm y mayores / and over', [2.874, UP]],
  ['24" dia. and over', [24, UP]],
  ['DN 50 - 100', [2.375, 4.5]],
  ['25 to 100 mm', [0.9843, 3.937]],
  ['2 in. NPS and over', [2.375, UP]],
  ['NPS 2 and over', [2.375, UP]],
  ['2 and over, NPS', [2.375, UP]],
  ['1-1/2 in. NPS min', [1.9, UP]],
  ['1 1/2 to 6 NPS', [1.9, 6.625]],
  ['nominal 2 in. and over', [2.375, UP]],

  ['All', [0, UP]],
  ['Any', [0, UP]],
  ['Unlimited', [0, UP]],
  ['All 6G', [0, UP]],

  // The limit is the test coupon's size, which is not given; or there is nothing to read.
  ['size welded to unlimited', NONE],
  ['all 6g', NONE],
  ['DN 51', NONE],
  ['n/a', NONE],
  ['–', NONE],
  ['', NONE],
]

test('a diameter qualified reads as the range that its words allow', () => {
  for (const [text, range] of written) {
    const read = diaRange(text)
    assert.deepEqual(read && [read.min, read.max], range, text)
    // The text comes back trimmed, so a row with spaces at its ends would fail here.
    if (read) assert.equal(read.text, text)
  }
})

// With the tolerance, 2.375 to 4.5 accepts 2.370 to 4.505, and the four numbers lie 0.001 to
// either side of those ends. An unknown diameter or range counts as in range.
test('a pipe within five thousandths of the limit is in range, and what cannot be read is not tested', () => {
  const range = diaRange('2.375 to 4.5')
  assert.equal(inRange(2.371, range), true)
  assert.equal(inRange(2.369, range), false)
  assert.equal(inRange(4.504, range), true)
  assert.equal(inRange(4.506, range), false)
  assert.equal(inRange(undefined, range), true)
  // NPS 4 measures 4.5 in.: a limit without NPS is an outside diameter, as the register tells beside it.
  assert.equal(inRange(4.5, diaRange('up to 4 in.')), false)
  assert.equal(inRange(1, undefined), true)
})

// The wording follows the ends: no upper end gives "and over", and a minimum of 0 besides gives
// "All diameters".
test('a range is told in words', () => {
  assert.equal(rangeText(diaRange('2-7/8 min')), '2.875" OD and over')
  assert.equal(rangeText(diaRange('1/2 to 4')), '0.5"–4" OD')
  assert.equal(rangeText(diaRange('All')), 'All diameters')
  assert.equal(rangeText(undefined), '')
})
