/*
 * Misread characters in scanned rows are mended by the names on record or, where there are none,
 * by how most of the column is written.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { project, weld } from '../../welding/testing/records.ts'
import { withKnownNames } from './scanned-names.ts'

test('what a scan misread becomes what the project knows, and new names stay', () => {
  const welds = [weld('S1', { drawing: 'SS-9', heat1: '5G11', welders: 'K10/W-2', wps: 'P-1' }), weld('7')]
  const onRecord = { project: project({}), welds, welders: [], wps: [] }
  const mended = (row: Record<string, string>) => withKnownNames([row], onRecord)[0]
  // The drawing has to be mended first, as 51 is read as S1 only among the welds of SS-9. The heat
  // is found although it is on record as heat1, and W-3 stays despite its likeness to W-2.
  assert.deepEqual(mended({ drawing: '55-9', weldNo: '51', heat2: 'SG11', welders: 'K1O, W-3', wps: 'P-I' }), {
    ...{ drawing: 'SS-9', weldNo: 'S1', heat2: '5G11', welders: 'K10, W-3', wps: 'P-1' },
  })
  // No such weld is on that drawing.
  assert.deepEqual(mended({ drawing: 'SS-8', weldNo: '51' }), { drawing: 'SS-8', weldNo: '51' })
})

test('in a project that knows nothing yet most rows tell how a name is written', () => {
  const rows = ['SPL-ISO-1', '5PL-150-2', 'SPL-1SO-3', 'SPL-ISO-4', 'SPL-ISO-5'].map(drawing => ({ drawing }))
  const onRecord = { project: project({}), welds: [], welders: [], wps: [] }
  assert.deepEqual(
    withKnownNames(rows, onRecord).map(({ drawing }) => drawing),
    ['SPL-ISO-1', 'SPL-ISO-2', 'SPL-ISO-3', 'SPL-ISO-4', 'SPL-ISO-5'],
  )
})
