/*
 * Checks the lookups for D1.1 and API 1104 against worked values: ranges of thickness and
 * diameter, preheat, filler strength and what a welder's test covers. Dimensions are in inches and
 * strengths in ksi. Many values come in pairs around a limit, to pin down on which side the limit
 * itself falls.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { apiMaterialGroup, apiOdGroup, apiWelder, apiWtGroup } from '../../../trade/api-ranges.ts'
import { d11WelderDiameter, d11WelderRange, d11WpsDiameter, d11WpsRange } from '../../../trade/d11-ranges.ts'
import { d11Category, d11Group, d11Preheat, fillerStrength } from '../../../trade/d11-steels.ts'
import { steelOf } from '../../../trade/steels.ts'

test('D1.1: thickness and diameter', () => {
  // The coupon's own diameter is the lower limit, but no more than 24": a 30" coupon still
  // qualifies from 24".
  assert.match(d11WpsDiameter(4.5)!.text, /^4\.5" OD and over/)
  assert.match(d11WpsDiameter(30)!.text, /^24" OD and over/)
  // Below the unlimited sizes the maximum is twice the coupon, so pipe of 0.28 gives 0.56. The
  // same 0.5 has a different minimum as plate and as pipe.
  const procedures: [T: number, form: 'pipe' | 'plate', min: number, max: number][] = [
    [0.5, 'plate', 0.125, 1],
    [1, 'plate', 0.125, Infinity],
    [0.28, 'pipe', 0.125, 0.56],
    [0.5, 'pipe', 0.25, 1],
    [0.75, 'pipe', 0.375, Infinity],
  ]
  for (const [T, form, min, max] of procedures) {
    const { min: least, max: most } = d11WpsRange(T, form)!
    assert.deepEqual([least, most], [min, max], `procedure, ${T} ${form}`)
  }
  // Diameter and wall act together: 6.625 pipe gives a maximum of 0.75 with a 0.28 wall, and none
  // with 0.562.
  const welders: [od: number, T: number, diameter: string, min: number, max: number][] = [
    [2.375, 0.218, 'NPS 3/4 to NPS 4', 0.125, 0.75],
    [4.5, 0.438, 'NPS 3/4 to NPS 4', 0.125, 0.75],
    [6.625, 0.28, 'NPS 4 and over', 0.125, 0.75],
    [6.625, 0.562, 'NPS 4 and over', 0.188, Infinity],
    [12.75, 0.5, '6.375" OD and over', 0.188, Infinity],
  ]
  for (const [od, T, diameter, min, max] of welders) {
    const { min: least, max: most } = d11WelderRange(T, od)!
    assert.deepEqual([d11WelderDiameter(od).text, least, most], [diameter, min, max], `welder, ${od} × ${T}`)
  }
})

/**
 * Undefined means that no category fits. A36 with E6010 has category A at 0.75 but none at 1,
 * where E7018-1 gives B.
 */
const categories: [steel: string, thickness: number, process: string, filler: string, category: string | undefined][] =
  [
    ['A36', 0.75, 'SMAW', 'E6010', 'A'],
    ['A36', 1, 'SMAW', 'E6010', undefined],
    ['A36', 1, 'SMAW', 'E7018-1', 'B'],
    ['A572 Gr 50', 1, 'SMAW', 'E6010', undefined],
    ['A572 Gr 50', 1, 'FCAW', 'E71T-1C', 'B'],
    ['API 5L X52', 0.5, 'SMAW', 'E7018', 'C'],
    ['A572 Gr 65', 1, 'SMAW', 'E8018-C3', 'C'],
    ['A913 Gr 80', 1, 'SMAW', 'E10018', undefined],
  ]

test('D1.1: preheat by steel, thickness and hydrogen', () => {
  for (const [steel, thickness, process, filler, category] of categories) {
    assert.equal(d11Category(steelOf(steel), thickness, process, filler), category, `${steel} ${thickness} ${filler}`)
  }
  // The limits belong to the thinner side: 0.75 is still group I, and 1.5 still needs 50, while
  // 1.51 needs 150.
  assert.deepEqual([d11Group(steelOf('A709 Gr 36'), 0.75), d11Group(steelOf('A709 Gr 36'), 0.8)], ['I', 'II'])
  assert.deepEqual([d11Preheat('B', 1.5), d11Preheat('B', 1.51), d11Preheat('C', 3)], [50, 150, 300])
})

test('the strength in a filler class', () => {
  // The last two digits of a stick electrode are no part of its strength, so E10018 gives 100 and
  // not 10.
  const strengths = { E6010: 60, E7018: 70, 'E8018-C3': 80, E10018: 100, 'ER70S-6': 70, 'ER100S-1': 100 }
  // Tubular and submerged arc classes state the strength in tens: the 7 of E71T-1C is 70, the 10
  // of F10A2 is 100.
  const tubular = { 'E71T-1C': 70, 'E101T1-K7': 100, 'F7A2-EM12K': 70, F10A2: 100 }
  for (const [cls, ksi] of Object.entries({ ...strengths, ...tubular })) assert.equal(fillerStrength(cls), ksi, cls)
  // The digits of a stainless filler name its alloy, and 308 must not be read as a strength.
  assert.equal(fillerStrength('ER308L'), undefined)
})

test('API 1104: groups of walls, diameters and strengths', () => {
  // 3/16" is 0.1875 and belongs to the middle group, whose minimum is given rounded as 0.188. The
  // group below has no minimum.
  assert.deepEqual(
    [0.187, 0.1875, 0.75, 0.751].map(wall => apiWtGroup(wall)?.min),
    [undefined, 0.188, 0.188, 0.751],
  )
  assert.deepEqual([2.374, 2.375, 12.75, 14].map(apiOdGroup), [
    'Under 2.375" OD',
    '2.375" to 12.750" OD',
    '2.375" to 12.750" OD',
    'Over 12.750" OD',
  ])
  // Each pair lies on two sides of a group limit, so the names of the groups don't matter here.
  assert.notEqual(apiMaterialGroup(42), apiMaterialGroup(52))
  assert.notEqual(apiMaterialGroup(65), apiMaterialGroup(70))
})

test('API 1104: a multiple qualification covers every diameter only after tests on large pipe', () => {
  // A multiple test on 12.75" pipe covers all diameters, on 6.625" pipe those up to that size. The
  // 4.5" pipe is too small to count as multiple, so its position qualifies no more than in a
  // single test.
  assert.equal(apiWelder({ od: 12.75, wt: 0.25, multiple: true }).od, 'All diameters')
  assert.equal(apiWelder({ od: 6.625, wt: 0.28, multiple: true }).od, 'Up to 6.625" OD')
  const tooSmall = apiWelder({ od: 4.5, wt: 0.337, position: '5G (fixed horizontal)', multiple: true })
  assert.equal(tooSmall.pos, 'Fixed horizontal and rolled')
  // 0.75 is the top of the wall group that 0.375 belongs to.
  const single = apiWelder({ od: 12.75, wt: 0.375, position: '45° fixed (6G)' })
  assert.deepEqual([single.pos, single.wall?.max], ['All positions', 0.75])
  assert.equal(apiWelder({ position: '5G (fixed horizontal)' }).pos, 'Fixed horizontal and rolled')
})
