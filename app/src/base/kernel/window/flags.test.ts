/*
 * Checks how `grouped` folds findings that share a group: the count goes into the message, and the
 * weld number goes as soon as the weld ids differ.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { QcFlag } from '../common/records.ts'
import { grouped } from './flags.ts'

test('a line for several findings names a weld only where all are about that one', () => {
  const flag = (group: string, weldNo: string): QcFlag => ({
    severity: 'high',
    category: 'NDE',
    message: 'Alone',
    weldId: `id-${weldNo}`,
    weldNo,
    group,
    groupMsg: 'All {n}',
  })
  // Group one stays on weld 1, group two spans two welds.
  const found = [flag('one', '1'), flag('one', '1'), flag('two', '1'), flag('two', '2'), flag('alone', '3')]
  assert.deepEqual(
    grouped(found).map(({ message, weldNo }) => [message, weldNo]),
    [
      ['All 2', '1'],
      ['All 2', undefined],
      ['Alone', '3'],
    ],
  )
})
