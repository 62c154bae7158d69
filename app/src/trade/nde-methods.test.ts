import assert from 'node:assert/strict'
import { test } from 'node:test'
import { surfaceMethod } from './nde-methods.ts'

test('MT or PT, as the metal allows', () => {
  for (const pNo of ['8', 'P-No. 8', '10H', '43']) assert.equal(surfaceMethod('MT/PT', pNo), 'PT', pNo)
  for (const pNo of ['1', '5B', '15E', '']) assert.equal(surfaceMethod('MT/PT', pNo), 'MT', pNo)
  assert.equal(surfaceMethod('RT/UT', '8'), 'RT/UT')
})
