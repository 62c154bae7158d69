/*
 * Checks that the spellings of one weld number give one key, and that a pipeline station in front
 * of it is dropped.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weldKey } from './weld-key.ts'

test('one weld, however it is written', () => {
  for (const written of ['W-012', 'W12', 'w 12', 'W_0012']) assert.equal(weldKey(written), 'W12', written)
  for (const written of ['WELD-07', 'JT07', 'Joint #7', 7]) assert.equal(weldKey(written), '7', String(written))
  assert.equal(weldKey('FW-0A'), 'FW0A')
  assert.equal(weldKey('J/15'), 'J15')
  // A pipeline joint with its station, and one that has no other name.
  for (const written of ['KP12+350 J-0412', '12+350/J412', 'STA. 122+80 J-412']) assert.equal(weldKey(written), 'J412')
  // With no other number behind it the station is the name, and R1 marks a repair of it.
  for (const written of ['12+350', '12+350 R1']) assert.match(weldKey(written), /^12\+350/)
  assert.equal(weldKey(undefined), '')
})
