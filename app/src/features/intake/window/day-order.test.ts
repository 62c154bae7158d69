/*
 * Pins down which languages count as writing the day first. Those that write the year first, as
 * ja-JP does, belong with en-US here.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { daysComeFirstHere } from './day-order.ts'

test('where no paper tells, 05/03/2026 is read as people here write their days', () => {
  const languages = ['de-DE', 'pl-PL', 'nl-NL', 'da-DK', 'en-GB', 'fr-FR', 'en-US', 'en-CA', 'ja-JP']
  const dayFirst = languages.filter(language => daysComeFirstHere(language))
  assert.deepEqual(dayFirst, ['de-DE', 'pl-PL', 'nl-NL', 'da-DK', 'en-GB', 'fr-FR'])
})
