// What the test coupon of a procedure qualifies under ASME Section IX.
import { nameKey } from '../base/kernel/common/text.ts'
import { P_DOWN } from './p-numbers.ts'
import { r3 } from './typed-values.ts'

/** Coupon thickness T, and the thickness of base metal that it qualifies, in inches. */
const BASE_METAL: {
  coupon: string
  holds: (T: number) => boolean
  min: (T: number) => number
  max: (T: number) => number
}[] = [
  { coupon: 'up to 1/16', holds: T => T <= 1 / 16, min: T => T, max: T => 2 * T },
  { coupon: 'over 1/16 to 3/8', holds: T => T <= 3 / 8, min: () => 1 / 16, max: T => 2 * T },
  { coupon: 'over 3/8, under 1-1/2', holds: T => T < 1.5, min: () => 3 / 16, max: T => 2 * T },
  { coupon: '1-1/2 to 6', holds: T => T <= 6, min: () => 3 / 16, max: () => 8 },
  { coupon: 'over 6', holds: () => true, min: () => 3 / 16, max: T => 1.33 * T },
]

/** How the coupon was welded and tested. */
export interface CouponConditions {
  toughness?: boolean
  shortCircuit?: boolean
  singlePassOver12?: boolean
  pwhtAboveUpper?: boolean
}

interface ThicknessRange {
  /** Infinity where there is no limit. */
  min: number
  max: number
  basis: string
  notes: string[]
}

/** Each narrows the range of the table. */
const CONDITIONS: {
  applies: (T: number, given: CouponConditions) => unknown
  min?: (T: number, min: number) => number
  max?: (T: number, max: number) => number
  note: string
}[] = [
  {
    applies: T => T > 6,
    note: 'Coupon over 6": the full coupon thickness must be welded for the 1.33T range (QW-451.1).',
  },
  {
    applies: (T, { toughness }) => toughness && T < 1 / 4,
    min: T => T / 2,
    note: 'Toughness required and T under 1/4": minimum is 1/2 T (QW-403.6).',
  },
  {
    applies: (T, { toughness }) => toughness && T >= 1 / 4,
    min: T => Math.min(T, 5 / 8),
    note: 'Toughness required: minimum is T or 5/8", whichever is less (QW-403.6).',
  },
  {
    applies: (T, { shortCircuit }) => shortCircuit && T < 1 / 2,
    max: T => 1.1 * T,
    note: 'GMAW short-circuit transfer with T < 1/2": maximum 1.1T (QW-403.10).',
  },
  {
    applies: (_T, { singlePassOver12 }) => singlePassOver12,
    max: (T, max) => Math.min(max, 1.1 * T),
    note: 'A pass thicker than 1/2": maximum 1.1T (QW-403.9).',
  },
  {
    applies: (_T, { pwhtAboveUpper }) => pwhtAboveUpper,
    max: (T, max) => Math.min(max, 1.1 * T),
    note: 'PWHT above the upper transformation temperature: maximum 1.1T (QW-407.4).',
  },
]

export function asmeBaseRange(T: number | undefined, given: CouponConditions = {}): ThicknessRange | undefined {
  if (!T || T < 0) return undefined
  const row = BASE_METAL.find(({ holds }) => holds(T))!
  let [min, max] = [row.min(T), row.max(T)]
  const conditions = CONDITIONS.filter(({ applies }) => applies(T, given))
  for (const condition of conditions) {
    min = condition.min?.(T, min) ?? min
    max = condition.max?.(T, max) ?? max
  }
  return { min: r3(min), max: r3(max), basis: 'QW-451.1', notes: conditions.map(({ note }) => note) }
}

/** Coupon thickness T and the deposit t of one process, and the greatest deposit that they qualify. */
const DEPOSIT: { holds: (T: number, t: number) => boolean; max: (T: number, t: number) => number }[] = [
  { holds: (T, t) => T < 3 / 4 || t < 3 / 4, max: (_T, t) => 2 * t },
  { holds: T => T < 1.5, max: T => 2 * T },
  { holds: T => T <= 6, max: () => 8 },
  { holds: () => true, max: T => 1.33 * T },
]

export function asmeDepositMax(
  T: number | undefined,
  t: number | undefined,
  { shortCircuit }: CouponConditions = {},
): { max: number; basis: string } | undefined {
  if (T === undefined || t === undefined) return undefined
  if (shortCircuit && t < 1 / 2) return { max: r3(1.1 * t), basis: 'QW-404.32 (GMAW short circuit, t under 1/2")' }
  return { max: r3(DEPOSIT.find(({ holds }) => holds(T, t))!.max(T, t)), basis: 'QW-451.1' }
}

/** The tests that the coupon must pass (QW-451.1). */
export function asmeTests(T: number | undefined): string[] {
  if (T === undefined) return []
  const bends =
    T >= 3 / 4 ? '4 side bends' : T >= 3 / 8 ? '2 face + 2 root bends, or 4 side bends' : '2 face + 2 root bends'
  return ['2 tension (reduced section)', bends]
}

export interface Covered {
  text: string
  basis: string
}

/** The base metals qualified, which always count in pairs. */
export function asmePCovered(p1: string | undefined, p2: string | undefined): Covered | undefined {
  const [a, b] = [p1, p2].map(nameKey)
  if (!a || !b) return undefined
  const others = a === b ? P_DOWN[a] : undefined
  const any = others && `P-No ${others.slice(0, -1).join(', ')} or ${others.at(-1)}`
  const text = any ? `${a === '15E' ? any : `P-No ${a}`} to ${any}` : `P-No ${a} to P-No ${b}`
  return { text, basis: 'QW-424.1' }
}

/** The lowest preheat that a WPS may name: 100°F under the coupon's, not below freezing (QW-406.1). */
export const asmeMinPreheat = (preheat: number | undefined): number | undefined =>
  preheat === undefined ? undefined : Math.max(32, preheat - 100)
