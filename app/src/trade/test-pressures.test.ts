/*
 * Checks testPressure with designs, codes and ratios as somebody would type them. The first test
 * compares the least pressure and hold time of a table of cases with figures worked out by hand,
 * and then the day limit and the clause text. The second sweeps whole design pressures to check
 * how the pressure to show is rounded up from the exact one.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type PressureTest, testPressure } from './test-pressures.ts'

/**
 * Later than 2020-07-01, from which class 1 gas lines take 1.25 instead of 1.1. With no day at
 * all, the empty default sorts before that date and gives 1.1.
 */
const TODAY = '2026-05-01'

test('the least test pressure and hold time follow from code, kind of test and design pressure', () => {
  // A ratio is held between 1 and 6.5: 8 counts as 6.5, so 1.5 × 6.5 × 150 is 1462.5, and 0.8
  // counts as 1. For EN 13480 the greater factor wins: 1.25 × 1.2 is 1.5, above 1.43.
  const cases: [PressureTest, least: number | undefined, holdMin?: number][] = [
    [{ design: '150' }, 225, 10],
    [{ design: '150', ratio: '1.2' }, 270, 10],
    [{ design: '150', ratio: '8' }, 1462.5, 10],
    [{ design: '150', ratio: '0.8' }, 225, 10],
    [{ design: '165' }, 247.5, 10],
    [{ design: '150', type: 'Pneumatic' }, 165, 10],
    [{ design: '150', code: 'B31.1' }, 225, 10],
    [{ design: '150', code: 'B31.1', type: 'Pneumatic' }, 180, 10],
    [{ design: '1,000', code: 'B31.4', type: 'Pneumatic' }, 1250, 240],
    [{ design: '1000', code: 'B31.8' }, 1250, 480],
    [{ design: '1000', code: 'B31.8', classLocation: '2' }, 1250, 480],
    [{ design: '1000', code: 'B31.8', classLocation: '3' }, 1500, 480],
    [{ design: '1000', code: 'B31.8', classLocation: '5' }, 1250, 480],
    [{ design: '150', code: 'B31.8', type: 'Service / in-service leak' }, 150, 10],
    [{ design: '150', code: 'VIII-1' }, 195, 0],
    [{ design: '150', code: 'VIII-1', type: 'Pneumatic', ratio: '1.1' }, 181.5, 0],
    [{ design: '100', code: 'EN 13480' }, 143, 30],
    [{ design: '100', code: 'EN 13480', ratio: '1.2' }, 150, 30],
    [{ design: '100', code: 'EN 13480', type: 'Pneumatic' }, 110, 0],
    [{ design: '' }, undefined],
    [{ design: '0' }, undefined],
    [{ design: '-15' }, undefined],
    [{ design: '10 bar' }, 217.55655, 10],
  ]
  for (const [test, least, holdMin] of cases) {
    const found = testPressure(test, TODAY)
    // Without a positive design pressure there is no result, and both values are undefined, as in
    // a row that leaves out its hold time.
    assert.deepEqual([found?.least, found?.holdMin], [least, holdMin], JSON.stringify(test))
  }
  // Lines that were put in before July 2020.
  assert.equal(testPressure({ design: '1000', code: 'B31.8' }, '2020-06-30')?.least, 1100)
  assert.match(testPressure({ design: '150', ratio: '1.2' })!.ref, /stress ratio 1\.2/)
  assert.doesNotMatch(testPressure({ design: '150' })!.ref, /stress ratio/)
})

test('who tests at the pressure shown has tested high enough', () => {
  for (let design = 1; design < 400; design++) {
    for (const type of ['Hydrostatic', 'Pneumatic']) {
      const { pressure, least } = testPressure({ design: String(design), type }, TODAY)!
      // 247.5 has to be shown as 248, while a whole 165 has to stay 165.
      assert.ok(pressure >= least && pressure < least + 1, `${type} ${design}: ${pressure} for ${least}`)
    }
  }
})
