/*
 * Checks how a client's pressure and hold time are combined with those of the code. A helper
 * builds a test pack and a specification, runs both requirements and returns the pressure, the
 * minutes and the client's part of the reference.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type PressureTest, testPressure } from '../../../trade/test-pressures.ts'
import type { KeyValues } from './records.ts'
import { withClientTest } from './test-requirement.ts'

test('a hydrostatic test meets its code and the client, whichever asks for more', () => {
  const asked = (hydro: KeyValues['hydro'], pack: PressureTest = {}, held: number[] = []) => {
    const test = { type: 'Hydrostatic', design: '150', ...pack }
    const said = { hold: held.map(value => ({ value, clause: '5.2', page: 1, text: '' })) }
    const values = { hydro, said, at: { hydro: '5.1', hold: '5.2' } } as KeyValues
    const { least, holdMin, ref } = withClientTest(testPressure(test)!, test, [{ values }])
    return [least, holdMin, ref.split('; client specification: ')[1]]
  }
  // 1.5 × 150 only equals the code's 225, so the reference names the hold alone.
  assert.deepEqual(asked({ factor: 1.5, holdMinutes: 60 }), [225, 60, 'held at least 60 minutes (§5.2)'])
  assert.deepEqual(asked({ factor: 1.7 }), [255, 10, '1.7 × design pressure (§5.1)'])
  // 187.5 and 5 minutes are both below the code, so no client part is added.
  assert.deepEqual(asked({ factor: 1.25, holdMinutes: 5 }), [225, 10, undefined])
  assert.deepEqual(asked({ factor: 1.7 }, { ratio: '1.5' }), [337.5, 10, undefined], 'hot service')
  assert.deepEqual(asked({ factor: 1.5, holdMinutes: 60 }, { type: 'Pneumatic' }), [165, 10, undefined])
  // A pack is asked for no more than every clause asks.
  assert.equal(asked({ holdMinutes: 480 }, {}, [480, 120])[1], 120)
})
