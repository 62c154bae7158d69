/*
 * Checks torqueFor with diameters and stresses as people type them, and that it gives no torque
 * for sizes or factors it cannot use.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { torqueFor } from './bolts.ts'

test('the target torque follows from bolt, stress and nut factor', () => {
  // For 3/4": 0.17 × 0.75 × 50 × 1000 × 0.3345 / 12 = 177.7, rounded to 178.
  const usual = { stressKsi: '50', k: '0.17' }
  for (const [boltDia, torque] of [
    ['3/4', 178],
    ['0.75"', 178],
    ['3/4-10 UNC', 178],
    ['1-1/8', 630],
    ['4', 33462],
    ['0.7', undefined],
    ['M20', undefined],
    ['', undefined],
  ] as const)
    assert.equal(torqueFor({ ...usual, boltDia }), torque, boltDia)
  assert.equal(torqueFor({ ...usual, boltDia: '1', k: '' }), undefined)
  for (const stressKsi of ['345', '345 MPa', '345 N/mm²'])
    assert.equal(torqueFor({ ...usual, stressKsi, boltDia: '3/4' }), 178)
  assert.equal(torqueFor({ ...usual, stressKsi: '172.4 MPa', boltDia: '3/4' }), 89)
})
