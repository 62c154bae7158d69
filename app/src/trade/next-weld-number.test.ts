/*
 * Compares the proposal that nextWeldNo makes for a list of numbers with the expected one.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { nextWeldNo } from './next-weld-number.ts'

test('the next weld number goes on with the series used most', () => {
  // "7" and "W1" are used once each; a later series must exceed the count, so the first seen wins.
  const cases: [string[], string][] = [
    [['W-009', 'W-008'], 'W-010'],
    [['4012'], '4013'],
    [['FW12A'], 'FW13'],
    [['W1', 'W2', '7'], 'W3'],
    [['7', 'W1'], '8'],
    [['ISO2-099'], 'ISO2-100'],
    [['KP12+350 J-0412', 'KP12+362 J-0413'], 'J-0414'],
    [['', ' '], '1'],
    [['tie-in', 'W-1-AB'], ''],
  ]
  for (const [numbers, next] of cases) assert.equal(nextWeldNo(numbers), next, numbers.join(', '))
})
