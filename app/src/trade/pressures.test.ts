import assert from 'node:assert/strict'
import { test } from 'node:test'
import { isOtherUnit, minutes, psig } from './pressures.ts'

test('a pressure is read as it is typed, and never from a temperature, a flange class or another unit', () => {
  for (const [typed, read] of [
    ['150', 150],
    ['150 psig @ 100F', 150],
    ['1,440 psig', 1440],
    ['1 440', 1440],
    ['247,5', 247.5],
    ['CL300, 740 psig', 740],
    ['Class 300 740 psig', 740],
    ['ANSI 150 psig', 150],
    ['Class 300', undefined],
    ['10 bar', undefined],
    ['10 barg (145 psig)', 145],
    ['1.0 MPa', undefined],
    ['1.5 ksi', undefined],
    ['FV / 150 PSI', 150],
    ['-15', -15],
    ['', undefined],
    [undefined, undefined],
  ] as const)
    assert.equal(psig(typed), read, typed)
  assert.deepEqual(['10 bar', '150', '', 'tbd'].map(isOtherUnit), [true, false, false, false])
})

test('a hold time is read in minutes', () => {
  for (const [typed, read] of [
    ['15', 15],
    ['15 min at 230 psig', 15],
    ['8 h', 480],
    ['8 hours', 480],
    ['8:00', 480],
    ['4 hrs 15 min', 255],
    ['0.5 hr', 30],
    ['1/2 hour', 30],
    ['10:15 - 10:45', 30],
    ['22:00 to 06:00', 480],
    ['', undefined],
  ] as const)
    assert.equal(minutes(typed), read, typed)
})
