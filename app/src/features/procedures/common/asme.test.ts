/*
 * Checks what an ASME coupon qualifies, for procedures first and then for welders, against tables
 * of worked values. Many rows sit on either side of a limit, so a shifted comparison or a changed
 * rounding shows up. Dimensions are in inches, and Infinity stands for no upper limit.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import {
  asmeBaseRange,
  asmeDepositMax,
  asmeMinPreheat,
  asmePCovered,
  asmeTests,
  type CouponConditions,
} from '../../../trade/asme-procedures.ts'
import {
  asmeWelderDeposit,
  asmeWelderDiameter,
  asmeWelderF,
  asmeWelderP,
  coversF,
} from '../../../trade/asme-welders.ts'
import { pairCovered } from '../../../trade/p-numbers.ts'

/**
 * Up to 1.4 the maximum is twice T (2.8), from 1.5 it jumps to 8, and at 7 it is 1.33 × 7 = 9.31.
 * The conditions narrow this: short circuit at 0.4 gives 1.1 × 0.4 = 0.44, but at 0.5 the usual 1.
 */
const base: [T: number, given: CouponConditions, min: number, max: number][] = [
  [0.05, {}, 0.05, 0.1],
  [0.375, {}, 0.063, 0.75],
  [0.5, {}, 0.188, 1],
  [1.4, {}, 0.188, 2.8],
  [1.5, {}, 0.188, 8],
  [5, {}, 0.188, 8],
  [7, {}, 0.188, 9.31],
  [1, { toughness: true }, 0.625, 2],
  [0.5, { toughness: true }, 0.5, 1],
  [0.2, { toughness: true }, 0.1, 0.4],
  [0.4, { shortCircuit: true }, 0.188, 0.44],
  [0.5, { shortCircuit: true }, 0.188, 1],
  [1, { singlePassOver12: true }, 0.188, 1.1],
  [7, { pwhtAboveUpper: true }, 0.188, 7.7],
]

test('thickness of base metal that a coupon qualifies', () => {
  for (const [T, given, min, max] of base) {
    const range = asmeBaseRange(T, given)
    assert.deepEqual([range?.min, range?.max], [min, max], `T ${T} ${JSON.stringify(given)}`)
  }
  // An unknown or zero thickness gives no range at all rather than one from 0 to 0.
  assert.equal(asmeBaseRange(undefined), undefined)
  assert.equal(asmeBaseRange(0), undefined)
})

/**
 * A thin deposit is doubled itself: t 0.5 gives 1. With t 0.8 the maximum follows T instead, so
 * 1.4 gives 2.8 and 1.5 gives 8.
 */
const deposits: [T: number, t: number, max: number][] = [
  [0.5, 0.5, 1],
  [1, 0.5, 1],
  [1, 1, 2],
  [1.4, 0.8, 2.8],
  [1.5, 0.8, 8],
  [2, 1, 8],
  [7, 1, 9.31],
]

test('deposit that a coupon qualifies', () => {
  for (const [T, t, max] of deposits) assert.equal(asmeDepositMax(T, t)?.max, max, `T ${T}, t ${t}`)
  assert.equal(asmeDepositMax(1, 0.4, { shortCircuit: true })?.max, 0.44)
})

test('base metals, preheat and tests of a coupon', () => {
  assert.equal(asmePCovered('5a', '5A')?.text, 'P-No 5A to P-No 5A, 4, 3 or 1')
  assert.equal(asmePCovered('1', '8')?.text, 'P-No 1 to P-No 8')
  assert.equal(asmePCovered('8', '8')?.text, 'P-No 8 to P-No 8')
  assert.equal(asmePCovered('15E', '15E')?.text, 'P-No 15E or 5B to P-No 15E or 5B')
  // Coverage by pair is narrower than the text for 5A might suggest: a pair of 5A does not cover a
  // pair of 4.
  assert.ok(pairCovered(['15E', '15E'], ['5B', '5B']) && !pairCovered(['5A', '5A'], ['4', '4']))
  assert.equal(asmePCovered('1', ''), undefined)
  assert.deepEqual([50, 200, undefined].map(asmeMinPreheat), [32, 100, undefined])
  // Both edges, 0.375 and 0.75, are tested, as the choice between face and side bends exists at
  // the first but no longer at the second.
  assert.deepEqual(
    [0.3, 0.375, 0.75].map(T => asmeTests(T)[1]),
    ['2 face + 2 root bends', '2 face + 2 root bends, or 4 side bends', '4 side bends'],
  )
})

test('what a welder is qualified for', () => {
  // Three layers of 0.5 lift the limit, two leave twice the deposit. Short circuit keeps its 1.1 ×
  // 0.4 = 0.44 despite three layers.
  assert.equal(asmeWelderDeposit(0.5, 3)?.max, Infinity)
  assert.equal(asmeWelderDeposit(0.5, 2)?.max, 1)
  assert.equal(asmeWelderDeposit(0.4, 3, true)?.max, 0.44)
  assert.equal(asmeWelderDeposit(0), undefined)
  assert.deepEqual(
    [0.84, 2.375, 2.875, 6.625].map(od => asmeWelderDiameter(od)?.text),
    ['0.84" OD and over', '1" OD and over', '1" OD and over', '2.875" OD and over'],
  )
  assert.equal(asmeWelderF('4', false).text, 'F-No 4 without backing; F-No 1, 2, 3, 4 with backing')
  assert.deepEqual(asmeWelderF('3').list, ['1', '2', '3'])
  // Coverage runs downwards: F-No 4 covers 3, but 3 does not cover 4.
  assert.ok(coversF('43', '41') && coversF('4', '3') && !coversF('3', '4') && !coversF('6', '4') && !coversF('43', '6'))
  assert.equal(asmeWelderP('15e').text, 'P-No 1 through 15F, 34 and 41 through 49')
  assert.equal(asmeWelderP('51').text, 'P-No 51')
})
