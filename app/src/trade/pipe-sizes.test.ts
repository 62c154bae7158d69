/*
 * Follows a size from typed text to number, to NPS and outside diameter, and back to the text
 * shown. The readings depend on the unit picked, on a unit written beside the number, and on
 * whether the text names a reducing size or a steel profile. Outside diameters are in inches
 * except where a row shows odmm.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { npsOf } from './nominal-sizes.ts'
import * as Sizes from './pipe-sizes.ts'

test('the first number of a size is read, whole, mixed or as a fraction', () => {
  const sizes: [string, number | undefined][] = [
    ['1-1/2', 1.5],
    ['1 1/2 in.', 1.5],
    ['3/4"', 0.75],
    ['2 in.', 2],
    ['6x4', 6],
    ['6x3/4', 6],
    ['1-1/2x3/4', 1.5],
    ['1½"', 1.5],
    ['2,375', 2.375],
    ['.5', 0.5],
    ['all', undefined],
    ['', undefined],
  ]
  for (const [text, number] of sizes) assert.equal(Sizes.numOf(text), number, text)
})

test('a typed size gives NPS and outside diameter; a unit written beside it wins over the one picked', () => {
  // Each row has the text, the unit picked, the NPS and the outside diameter. 60.3 mm is 2.374
  // in., and stays so although its NPS 2 has 2.375 in the table. DN 950 has no NPS, so it has no
  // diameter either.
  const typed: [string, Sizes.SizeUnit, number | undefined, number | undefined][] = [
    ['2', 'nps', 2, 2.375],
    ['7', 'nps', 7, undefined],
    ['24', 'nps', 24, 24],
    ['60.3 mm', 'nps', 2, 2.374],
    ['60.3', 'odmm', 2, 2.374],
    ['DN 50', 'od', 2, 2.375],
    ['DN 950', 'nps', undefined, undefined],
    ['NPS 2', 'od', 2, 2.375],
    ['2.875 OD', 'nps', 2.5, 2.875],
    ['2', 'od', undefined, 2],
    ['15', 'od', undefined, 15],
    ['14.01', 'od', 14, 14.01],
    [' ', 'nps', undefined, undefined],
  ]
  for (const [text, unit, nps, od] of typed) {
    const size = Sizes.read(text, unit)
    assert.deepEqual([size.nps, size.od], [nps, od], `${text} in ${unit}`)
  }
})

test('an outside diameter is a nominal size only within the tolerance of the pipe', () => {
  // The tolerance is 0.02 in. or 0.6 %, whichever is more: 4.5 allows 0.027, so 4.52 passes, while
  // 2.4 is 0.025 from 2.375, which allows 0.02.
  assert.equal(npsOf(4.52), 4)
  assert.equal(npsOf(2.4), undefined)
  assert.equal(npsOf(16.01), 16)
  // From 14 in. up a diameter must lie near an even whole number, and 15 is odd.
  assert.equal(npsOf(15), undefined)
})

test('a record shows its size in the unit picked', () => {
  const shown: [Sizes.Sized, Sizes.SizeUnit, string][] = [
    [{ size: '2' }, 'nps', '2'],
    [{ size: '2' }, 'od', '2.375'],
    [{ size: '2' }, 'odmm', '60.3'],
    [{ size: '6x4' }, 'nps', '6'],
    [{ size: '6x4' }, 'od', '6x4 NPS'],
    [{ size: '7' }, 'od', '7 NPS'],
    [{ size: 'W14x90' }, 'odmm', 'W14x90'],
    [{ od: '2.5' }, 'nps', '2.5 OD'],
    [{ od: '1.9' }, 'nps', '1-1/2'],
    [{}, 'od', ''],
  ]
  for (const [record, unit, text] of shown) assert.equal(Sizes.show(record, unit), text, JSON.stringify(record) + unit)
  assert.deepEqual(
    [' 4 X 1 ', '2', ''].map(size => Sizes.showWhole({ size, od: '1.9' })),
    ['4 X 1', '2', '1-1/2'],
  )
  for (const size of ['6x4', 'PL 1/2', 'HEB 200']) assert.equal(Sizes.odOfRec({ size }), undefined, size)
})
