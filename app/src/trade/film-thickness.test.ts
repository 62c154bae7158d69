/*
 * Runs typed coat readings through the film check and compares only the issues it reports. Units
 * and averages are therefore tested through the wording of the messages.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { checkFilm } from './film-thickness.ts'

// In the spots, a bar parts one spot from the next and a space parts its readings. A minimum of 3
// allows a spot 2.4, so 2.4 passes and 2.3 does not.
test('a spot may lie a fifth outside the range, the average of all may not', () => {
  const cases: [min: string, max: string, spots: string, issues: string[]][] = [
    ['3', '5', '2.3 2.5 2.4|4.5 4.8 5.1|5.0', []],
    ['3', '5', '2.2 2.3 2.4|4.5 4.8 5.1|5.0', ['Spot 1: 2.3 mils is below 80% of the 3 mil minimum']],
    ['', '3', 'x|3.6|2.0', []],
    ['', '3', '3.7|2.0', ['Spot 1: 3.7 mils is above 120% of the 3 mil maximum']],
    ['3', '', '2.9', ['Area average 2.9 mils is below the 3 mil minimum']],
    ['3', '5', 'x', ['No DFT readings']],
    ['60 µm', '120', '82 85 90|78 80 88', []],
    ['60', '', '50 µm', ['Area average 50 µm is below the 60 µm minimum']],
    [
      '3 mils',
      '',
      '50 µm',
      ['Spot 1: 50 µm is below 80% of the 76.2 µm minimum', 'Area average 50 µm is below the 76.2 µm minimum'],
    ],
  ]
  for (const [min, max, spots, issues] of cases)
    assert.deepEqual(checkFilm({ min, max, spots: spots.split('|').map(spot => spot.split(' ')) }).issues, issues)
})
