// What quality costs, month by month: worked out from the records and the project's rates.

import { addMonths, validDate } from '../../../base/kernel/common/days.ts'
import type { Database, Day } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { withPoints } from '../../../trade/typed-values.ts'
import { isExamined, isReject } from '../../welding/common/results.ts'

/** Dollars, minutes and hours, in the order of the screen. */
export const RATES = {
  inspHr: { label: 'Inspector $/h', default: 85 },
  welderHr: { label: 'Welder / rework $/h', default: 65 },
  visualMin: { label: 'Visual inspection (min/weld)', default: 10 },
  RT: { label: 'RT $/weld', default: 150 },
  UT: { label: 'UT $/weld', default: 120 },
  PAUT: { label: 'PAUT $/weld', default: 160 },
  MT: { label: 'MT $/weld', default: 60 },
  PT: { label: 'PT $/weld', default: 60 },
  PMI: { label: 'PMI $/weld', default: 40 },
  HT: { label: 'Hardness $/weld', default: 30 },
  testPack: { label: 'Pressure test $/pack', default: 1500 },
  repairHrs: { label: 'Repair hours per weld', default: 4 },
  wpqTest: { label: 'Welder test $', default: 450 },
  auditDay: { label: 'Audit $/audit', default: 1200 },
} as const

/**
 * Ties each lookup by `rate` to a key of `RATES`, so a misspelt one does not compile.
 */
type RateKey = keyof typeof RATES

/** As typed. */
export type Rates = Partial<Record<string, string | number>>

export const defaultRates = (): Rates =>
  Object.fromEntries(Object.entries(RATES).map(([key, { default: usual }]) => [key, usual]))

export const CATEGORIES = {
  prevention: 'Prevention',
  appraisal: 'Appraisal',
  internal: 'Internal failure',
  external: 'External failure',
} as const

/**
 * `Costs` needs a number for each of these keys, so a category added above does not compile until
 * `none` has it too.
 */
export type Category = keyof typeof CATEGORIES
type Costs = Record<Category, number>

export interface CostOfQuality {
  /** Oldest first, ending with the current month. */
  months: { month: string; costs: Costs }[]
  /** NCRs by their cause, in the order in which causes were first met. */
  causes: { cause: string; count: number; cost: number }[]
  /** Welds with an NDE result, and those of them accepted at once. */
  examined: number
  accepted: number
}

/** 2500 for "$2,500" and "2.500 €", 1.5 for "1,5 h". What holds no number, or several, is 0. */
function amount(typed: unknown): number {
  // Null and undefined become an empty text and so end as 0. Spaces go first, so that "2 500" is
  // one number. Then points between groups of three digits are dropped; the first digit must be 1
  // to 9, which leaves "0.125" a fraction.
  const text = String(typed ?? '')
    .replace(/\s/g, '')
    .replace(/(?<![\d.,])[1-9]\d{0,2}(?:\.\d{3})+(?![\d.])/g, thousands => thousands.replaceAll('.', ''))
  // A range such as "10-20" gives two matches, 10 and -20, and therefore 0 rather than a guess.
  const numbers = withPoints(text).match(/-?\d*\.?\d+/g) ?? []
  return numbers.length === 1 ? Number(numbers[0]) : 0
}

/**
 * A function and not a constant, because `book` and `sumOf` add to the object they get: a shared
 * one would mix the months.
 */
const none = (): Costs => ({ prevention: 0, appraisal: 0, internal: 0, external: 0 })

export const total = (costs: Costs): number => Object.values(costs).reduce((sum, cost) => sum + cost, 0)

/** Of the whole period. */
export function sumOf({ months }: CostOfQuality): Costs {
  const sums = none()
  // The keys are taken from the fresh sums, so only the four categories are added up.
  for (const { costs } of months) for (const key of Object.keys(sums) as Category[]) sums[key] += costs[key]
  return sums
}

/** The causes of most NCRs first. */
export const mostFrequent = ({ causes }: CostOfQuality): CostOfQuality['causes'] =>
  causes.toSorted((a, b) => b.count - a.count)

/**
 * No month has the key '', so a missing or invalid day finds no costs in `book` and counts as
 * outside the period.
 */
const monthOf = (day: Day | undefined): string => (validDate(day) ? (day as Day).slice(0, 7) : '')

type Records = Pick<Database, 'welds' | 'testPacks' | 'welders' | 'audits' | 'ncrs'>

/** The records are the project's, but for the welders: everybody's tests serve every project. */
export function costOfQuality(records: Records, rates: Rates, count: number, day: Day): CostOfQuality {
  // Counting back starts from the first, a day that every month has; from the 31st, April would
  // have no such day.
  const firstOfMonth = `${day.slice(0, 7)}-01`
  // With a count of 2 in May, `at` 0 gives -1 month, April, and `at` 1 gives 0, May itself.
  const months = Array.from({ length: count }, (_, at) => ({
    month: addMonths(firstOfMonth, at + 1 - count).slice(0, 7),
    costs: none(),
  }))
  // Holds the very same `costs` objects as `months`, so what is booked by way of the map shows in
  // the result.
  const byMonth = new Map(months.map(({ month, costs }) => [month, costs]))
  /** False when the day lies outside. */
  const book = (category: Category, on: Day | undefined, cost: number): boolean => {
    const costs = byMonth.get(monthOf(on))
    if (costs) costs[category] += cost
    return costs !== undefined
  }
  // Rates come as typed, so they are read once here. Text without a single number makes a rate of
  // 0.
  const values = Object.fromEntries(Object.entries(rates).map(([key, typed]) => [key, amount(typed)]))
  // A rate missing from `rates` is 0; the defaults are not filled in here.
  const rate = (key: RateKey): number => values[key] ?? 0
  const ofMethod = (method: string | undefined): number => values[nameKey(method)] ?? 0

  let [examined, accepted] = [0, 0]
  for (const weld of records.welds) {
    if (weld.visual) book('appraisal', weld.visualDate, (rate('visualMin') / 60) * rate('inspHr'))
    // `||` and not `??`: `ofMethod` gives 0 for a method without a rate, and that must lead to the
    // RT rate.
    const nde = ofMethod(weld.ndeMethod) || rate('RT')
    const examinedOn = weld.ndeDate || weld.weldDate
    // The order matters: a weld that was not examined must not be booked, and one examined outside
    // the period is not counted. That keeps `examined` in step with the costs shown.
    if (isExamined(weld) && book('appraisal', examinedOn, nde)) {
      examined++
      if (!isReject(weld)) accepted++
    }
    // Further exams have no RT rate to fall back on: one by a method without a rate costs 0.
    for (const { method, date } of weld.exams ?? []) book('appraisal', date, ofMethod(method))
    // A reject costs the repair and one more exam, on top of the exam booked above: 4 × 65 + 150 =
    // 410 at the default RT rate.
    if (isReject(weld)) book('internal', examinedOn, rate('repairHrs') * rate('welderHr') + nde)
  }
  for (const { testDate } of records.testPacks) book('appraisal', testDate, rate('testPack'))
  for (const { quals } of records.welders)
    for (const { qualDate } of quals) book('prevention', qualDate, rate('wpqTest'))
  for (const { planned } of records.audits) book('prevention', planned, rate('auditDay'))

  // A map keeps the place of a key that is set again, which gives the order of first meeting that
  // the result promises.
  const causes = new Map<string, CostOfQuality['causes'][number]>()
  for (const { date, raisedBy, causeCat, cost, hours } of records.ncrs) {
    const value = amount(cost) + amount(hours) * rate('welderHr')
    const isExternal = /client|owner|external/i.test(raisedBy) || causeCat === 'Supplier'
    // Booking happens within the condition, once per NCR. One from outside the period is left out
    // of the causes as well, so both tell of the same NCRs.
    if (!book(isExternal ? 'external' : 'internal', date, value)) continue
    const cause = causes.get(causeCat || 'Not set') ?? { cause: causeCat || 'Not set', count: 0, cost: 0 }
    causes.set(cause.cause, { ...cause, count: cause.count + 1, cost: cause.cost + value })
  }
  return { months, causes: [...causes.values()], examined, accepted }
}
