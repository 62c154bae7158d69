/*
 * Checks the dew point, the messages of checkAmbient and the choice of unit. Expected texts are
 * compared in full, so wording and rounding count as much as the verdict.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { checkAmbient, degreesOf, dewPoint } from './coating-weather.ts'

test('steel is coated well above the dew point, and in dry air', () => {
  assert.equal(dewPoint('70', '50%'), 50.5)
  const above = 'at least 5°F above is required'
  // The limit itself passes: 55.5 is exactly 5 above 50.5, and 85% humidity is not yet too much.
  const cases: [airF: string, rh: string, steelF: string, issues: string[]][] = [
    ['70', '50', '55', [`Steel 55°F is only 4.5°F above the dew point (50.5°F); ${above}`]],
    ['70', '50', '55.5', []],
    ['70', '50', '48', [`Steel 48°F is 2.5°F below the dew point (50.5°F); ${above}`]],
    [
      '21.1 °C',
      '50%',
      '13C',
      ['Steel 13°C is only 2.7°C above the dew point (10.3°C); at least 3°C above is required'],
    ],
    ['70', '85', '90', []],
    ['70', '85.5', '90', ['Relative humidity 85.5% is above 85%']],
    ['70', '120', '90', ['Relative humidity 120% is above 85%']],
    ['70', '', '', []],
  ]
  for (const [airF, rh, steelF, issues] of cases) assert.deepEqual(checkAmbient({ airF, rh, steelF }).issues, issues)
  assert.equal(checkAmbient({ airF: '70' }).ok, false, 'half a reading shows nothing')
  // 58 − 50.5 = 7.5 would do for the usual 5, but not for the 10 asked here.
  assert.equal(checkAmbient({ airF: '70', rh: '50', steelF: '58' }, { minAboveDew: 10 }).ok, false)
})

test('a report that names °C once means it in the readings beside it, too', () => {
  const readings = [
    { airF: '34 C', rh: '48', steelF: '41' },
    { airF: '43', rh: '22', steelF: '21,5' },
    { airF: '70 °F', rh: '50', steelF: '14' },
  ]
  const spreads = readings.map(reading => checkAmbient(reading, {}, degreesOf(readings)).spread)
  // In the last reading 70 °F becomes 21.1 °C with a dew point of 10.3, and the bare 14 counts as
  // °C: 14 − 10.3 = 3.7.
  assert.deepEqual(spreads, [19.6, 4.8, 3.7])
  assert.equal(degreesOf([{ airF: '70', rh: '50', steelF: '58' }]), '°F')
})
