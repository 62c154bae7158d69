/*
 * Numbers two sheets, pins the numbers that a log knows, and checks that pinning them again moves
 * nothing.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { drawing, joint, project } from '../testing/weld-map-project.ts'
import { keepNumbers } from './keep-numbers.ts'
import { numbered } from './weld-numbers.ts'

test('joints keep the numbers of the log, and new ones get numbers that nobody had', () => {
  const sheet = drawing('ISO-1', [joint('a'), joint('new'), joint('b')])
  const next = drawing('ISO-2', [joint('c', { deleted: true }), joint('d'), joint('last')])
  const package_ = project([sheet, next])
  const numbers = () => numbered(package_).map(({ id, weldNo }) => `${id} ${weldNo}`)
  // The deleted c has no row, yet its W-003 stays taken.
  const sent = { a: 'W-001', b: 'W-002', c: 'W-003', d: 'W-004' }
  assert.deepEqual(numbers(), ['a W-001', 'new W-002', 'b W-003', 'd W-004', 'last W-005'])
  keepNumbers(package_, sent)
  // With five rows the search starts at W-005, which last has, so new gets W-006.
  assert.deepEqual(numbers(), ['a W-001', 'new W-006', 'b W-002', 'd W-004', 'last W-005'])
  keepNumbers(package_, sent)
  assert.equal(numbers()[1], 'new W-006')
})
