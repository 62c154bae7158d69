/*
 * Checks how a typed method becomes a code, or joined codes, and which of MT and PT a P-Number
 * calls for.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { methodTyped, surfaceMethod } from './nde-methods.ts'

test('MT or PT, as the metal allows', () => {
  for (const pNo of ['8', 'P-No. 8', '10H', '43']) assert.equal(surfaceMethod('MT/PT', pNo), 'PT', pNo)
  for (const pNo of ['1', '5B', '15E', '']) assert.equal(surfaceMethod('MT/PT', pNo), 'MT', pNo)
  assert.equal(surfaceMethod('RT/UT', '8'), 'RT/UT')
})

test('a method of the project rules is the one of the reports, however it is typed', () => {
  const typed = {
    ...{
      '100% RT': 'RT',
      Röntgen: 'RT',
      'RT (digital)': 'RT',
      Ultraschall: 'UT',
      'UT-PA': 'PAUT',
      'RT or UT': 'RT/UT',
    },
    ...{ 'dye penetrant': 'PT', MPI: 'MT', 'Leak test': 'Leak test' },
  }
  // UT-PA would fit the pattern of UT as well; PAUT stands before it in the list and is found
  // first. A name that fits no pattern comes back as typed.
  for (const [text, method] of Object.entries(typed)) assert.equal(methodTyped(text), method, text)
})
