/*
 * Runs each text through both readers, since one that states no range may still give a greatest
 * thickness.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { greatestThickness, thicknessRange } from './thickness.ts'

test('a range is read whole, or not at all', () => {
  // Each case holds the text, its least and greatest in inches or null, then the greatest alone. A
  // bare "5 - 20" gives neither: 20 without a unit is over 8 in, so it counts as doubtful.
  const cases: [string, [string, string] | null, string][] = [
    ['1/16 - 0.864 in', ['0.0625', '0.864'], '0.864'],
    ['5 to 20 mm', ['0.1969', '0.7874'], '0.7874'],
    ['.0625 thru .500', ['0.0625', '0.5'], '0.5'],
    ['1/8-3/4', ['0.125', '0.75'], '0.75'],
    ['1-1/8" - 3"', ['1.125', '3'], '3'],
    ['3/16" to 1½"', ['0.1875', '1.5'], '1.5'],
    ['1-1/2 in.', null, '1.5'],
    ['1/8" to unlimited', ['0.125', 'Unlimited'], 'Unlimited'],
    ['5 - 20', null, ''],
    ['20', null, ''],
    ['0.308', null, '0.308'],
    ['1/8" min', null, ''],
    ['Max. to be welded', null, 'Unlimited'],
    ['Over 19.1 mm', ['0.752', 'Unlimited'], 'Unlimited'],
    ['4.8 mm ≤ t ≤ 19.1 mm', ['0.189', '0.752'], '0.752'],
  ]
  for (const [text, range, greatest] of cases) {
    assert.deepEqual(thicknessRange(text), range, text)
    assert.equal(greatestThickness(text), greatest, text)
  }
})
