/*
 * Checks that the size of the surface profile's figures decides whether `checkCoating` words its
 * issues in microns or mils, for the coats as well.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { checkCoating } from './check-coating.ts'
import type { CoatingReportRecord } from './records.ts'

test('a blast of 60 tells that the whole report is in microns', () => {
  const issuesWith = (readings: string[], spots: string[]) =>
    checkCoating({
      ambient: [],
      holiday: { voltage: '', result: '', count: '' },
      profile: { min: readings[0]!, max: '', readings: readings.slice(1) },
      coats: [{ name: 'Primer', product: '', min: '75', max: '', spots: [spots] }],
    } as unknown as CoatingReportRecord)
  // The first reading serves as the minimum: 40 and 44 average 42, below 50.
  assert.deepEqual(issuesWith(['50', '40', '44'], ['70']), [
    'Primer: Area average 70 µm is below the 75 µm minimum',
    'Surface profile average 42 µm is outside 50–… µm',
  ])
  // The same 70 against 75, now in mils.
  assert.deepEqual(issuesWith(['2', '3'], ['70']), ['Primer: Area average 70 mils is below the 75 mil minimum'])
})
