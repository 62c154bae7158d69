/*
 * Pins down how pressures and hold times are read from free text and written back. Pressures are
 * compared in psi and times in minutes, whatever unit was typed.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { holdText, inUnitOf, leastText, minutes, psig } from './pressures.ts'

test('a pressure is read as it is typed, and never from a temperature, or a flange class', () => {
  // A psi figure wins over another unit beside it: "10 barg (145 psig)" is 145, while "10 bar"
  // alone is converted to 145.0377.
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
    ['10 bar', 145.0377],
    ['10 barg (145 psig)', 145],
    ['1,0 MPa', 145.0377],
    ['10 kg/cm2', 142.2334],
    ['1.5 ksi', 1500],
    ['FV / 150 PSI', 150],
    ['-15', -15],
    ['', undefined],
    [undefined, undefined],
  ] as const)
    assert.equal(psig(typed), read, typed)
  assert.equal(leastText(247.5, '165'), '248 psig')
  // 348.09 psi is 24 bar; its psig figure is rounded up to 349, where the nearest whole number
  // would be 348.
  assert.equal(leastText(348.09, '16 bar'), '24 bar (349 psig)')
})

test('a hold time is read in minutes', () => {
  // One clock-like value is a duration, 8:00 being 480 minutes; two are a span, which may pass
  // midnight.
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
  assert.deepEqual(['480', '24 hrs', '22:00 to 06:00', ''].map(holdText), [
    '480 min',
    '24 hrs',
    '22:00 to 06:00',
    '? min',
  ])
})

test('a test pressure without a unit has that of the design pressure, where it can', () => {
  // 88.2 takes over the bar of its design pressure, but 1279 beside 70 bar stays without a unit.
  const cases: [design: string, typed: string, read: string][] = [
    ['70 bar', '88.2', '88.2 bar'],
    ['7 MPa', '8.8', '8.8 MPa'],
    ['70 bar', '1279', '1279'],
    ['70 bar', '1,279 psig', '1,279 psig'],
    ['1015', '1279', '1279'],
    ['', '88', '88'],
  ]
  for (const [design, typed, read] of cases) assert.equal(inUnitOf(design, typed), read, `${typed} for ${design}`)
})
