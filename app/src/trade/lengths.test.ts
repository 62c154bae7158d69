/*
 * Checks how written lengths become inches, how walls return to millimetres, and how the lengths
 * of one text share a unit.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { inches, lengthsIn, lengthText, wallInMm } from './lengths.ts'

test('a length is read in inches, however offices write it', () => {
  // 11/2 is split into 1 1/2, but 11/16 stays a fraction, as only the denominators 2, 4 and 8
  // allow the split. A length with its own unit outranks its brackets: 73 mm gives 73 / 25.4 =
  // 2.874, not 2.875.
  const lengths: [string, number | undefined][] = [
    ['3/8"', 0.375],
    ['2-3/8 in.', 2.375],
    ['2 3/8', 2.375],
    ['1½"', 1.5],
    ['1 1/2 ″', 1.5],
    // Usual outside America; and on drawings that lose the blank.
    ['1.1/2', 1.5],
    ['2.1/2"', 2.5],
    ['11/2"', 1.5],
    ['11/16', 0.6875],
    ['0,875', 0.875],
    ['.188" thru .500"', 0.188],
    ['0.5/0.75', 0.5],
    ['0.5/1', 0.5],
    ['6 mm', 0.2362],
    ['3 to 25 mm', 0.1181],
    ['8 in. max', 8],
    // The other unit in brackets repeats the length.
    ['2 7/8 in. (73 mm) and over', 2.875],
    ['73 mm (2-7/8")', 2.874],
    ['73 (2-7/8 in.)', 2.875],
    // A nominal size names an outside diameter.
    ['NPS 2', 2.375],
    ['2" NB', 2.375],
    ['DN 50', 2.375],
    ['50 NB', 2.375],
    ['50 mm NB', 2.375],
    ['DN 51', undefined],
    ['Maximum to be welded', Infinity],
    ['Max.', Infinity],
    ['Unlimited', Infinity],
    ['sch 80', undefined],
    ['40S', undefined],
    ['2T', undefined],
    ['1/0', undefined],
    ['n/a', undefined],
  ]
  for (const [text, length] of lengths) assert.equal(inches(text), length, text)
  assert.deepEqual(['12 mm', 'no limit', 'n/a'].map(lengthText), ['0.4724', 'Unlimited', ''])
})

test('a wall that was typed in millimetres is shown as it was typed', () => {
  // Rounding to thousandths comes first, as walls are kept so: 5.49 mm becomes 0.216, which 5.5
  // (0.217) would miss, so two decimals are needed.
  for (const wall of ['1.5', '1.6', '1.65', '2', '2.6', '3.2', '5.49', '6.02', '12.5', '14.2'])
    assert.equal(wallInMm(Number(inches(`${wall} mm`)!.toFixed(3))), wall)
})

test('one unit holds for both ends of a range and both sizes of a reducer', () => {
  // A comma does not join lengths, so 0.5 gets no unit from "12 mm"; a hyphen, "to" or x does.
  const pairs: [string, (number | string | undefined)[]][] = [
    ['3/16" to 1½"', [0.1875, 'in', 1.5, 'in']],
    ['DN 100 x 50', [100, 'DN', 50, 'DN']],
    ['150X50NPD', [150, 'DN', 50, 'DN']],
    // Only the larger one can be no size in inches.
    ['100X20NB', [100, 'DN', 20, 'DN']],
    ['8"X4"NB', [8, 'in', 4, 'NPS']],
    ['1/2-3/4', [0.5, undefined, 0.75, undefined]],
    ['0.5, 12 mm', [0.5, undefined, 12, 'mm']],
  ]
  for (const [text, read] of pairs)
    assert.deepEqual(
      lengthsIn(text).flatMap(({ number, unit }) => [number, unit]),
      read,
      text,
    )
})
