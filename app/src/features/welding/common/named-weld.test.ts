/*
 * Checks that names built from a list of welds tell repeated numbers apart, and that a typed name
 * finds its weld again.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weld } from '../testing/records.ts'
import { weldChoices, weldName, weldNamed } from './named-weld.ts'

test('where each sheet of a drawing counts its welds from 1, the sheet tells which one is meant', () => {
  const welds = [weld(1, { sheet: '1 of 2' }), weld(1, { id: 'other', sheet: '2 of 2' }), weld(2, { sheet: '1 of 2' })]
  assert.deepEqual(welds.map(weldName), ['1 (ISO-1)', '1 (ISO-1 sh. 2)', '2 (ISO-1)'])
  assert.deepEqual(weldChoices(welds), [
    ['1 · ISO-1', ''],
    ['1 · ISO-1 sh. 2', ''],
    ['2', 'ISO-1'],
  ])
  assert.equal(weldNamed('1 · ISO-1 sh. 2', welds).weld?.id, 'other')
  // Both sheets match a bare 1 and their drawing texts differ, so no weld is picked.
  assert.match(weldNamed('1', welds).problem ?? '', /^Several drawings have a weld 1/)
})
