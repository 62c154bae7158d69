/*
 * Checks the local day and minute made from a moment, and what becomes of text that is no time.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { localDay, localTime } from './days.ts'

test('a time reads as the day and the minute on the user’s own clock', () => {
  // Months count from 0, so 4 is May.
  const evening = new Date(2026, 4, 1, 23, 5, 59)
  assert.equal(localDay(evening), '2026-05-01')
  assert.equal(localTime(evening.toISOString()), '2026-05-01 23:05')
  assert.equal(localTime('last week'), 'last week')
  assert.equal(localDay(new Date('last week')), '')
})
