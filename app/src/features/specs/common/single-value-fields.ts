// The values that a specification sets once: where each is kept, and how it reads.
import type { KeyValues, SingleValue } from './records.ts'

interface SingleValueField {
  item: string
  /** Right behind its number. */
  unit: string
  /**
   * Gives the value as a whole phrase with its unit, so `unit` is not to be added to it.
   */
  inWords: (value: number) => string
}

export const SINGLE_VALUES: Readonly<Record<SingleValue, SingleValueField>> = {
  continuity: {
    item: 'Welder continuity',
    unit: ' months',
    inWords: months => `Requalify after ${months} months without the process`,
  },
  repair: { item: 'Repair-rate limit', unit: '%', inWords: percent => `${percent}% per welder` },
  hydro: { item: 'Pressure test', unit: ' × design pressure', inWords: factor => `${factor} × design pressure` },
  hold: { item: 'Pressure test hold time', unit: ' minutes', inWords: minutes => `hold ${minutes} minutes minimum` },
  calibration: {
    item: 'Gauge calibration',
    unit: ' months',
    inWords: months => `Within ${months} months before use`,
  },
  findings: { item: 'Audit findings', unit: ' days', inWords: days => `Close within ${days} days` },
  turnover: {
    item: 'Turnover',
    unit: ' days',
    inWords: days => `Within ${days} days of mechanical completion`,
  },
  retention: { item: 'Records retention', unit: ' years', inWords: years => `${years} years minimum` },
}

/**
 * `Object.keys` is typed as plain strings, hence the cast. The names come in the order in which
 * the entries stand above.
 */
export const SINGLE_NAMES = Object.keys(SINGLE_VALUES) as SingleValue[]

/**
 * The pressure and its hold time are absent because they sit together in `values.hydro`; both
 * functions below must handle them before they look here.
 */
const FIELDS = {
  continuity: 'continuityMonths',
  repair: 'repairLimit',
  retention: 'retentionYears',
  findings: 'findingCloseDays',
  calibration: 'calibrationMonths',
  turnover: 'turnoverDays',
} as const

/**
 * Undefined means that the value was not set; a zero comes back as zero.
 */
export function singleValue(values: KeyValues, at: SingleValue): number | undefined {
  if (at === 'hydro') return values.hydro.factor
  if (at === 'hold') return values.hydro.holdMinutes
  return values[FIELDS[at]]
}

/**
 * Changes the given values in place, and undefined clears the field. `at` and `said` stay as they
 * were.
 */
export function setSingleValue(values: KeyValues, at: SingleValue, value: number | undefined): void {
  if (at === 'hydro') values.hydro.factor = value
  else if (at === 'hold') values.hydro.holdMinutes = value
  else values[FIELDS[at]] = value
}

/** "6 months (§8.1), 3 months (§8.2)"; empty where the clauses agree. */
export function differenceInWords({ said }: KeyValues, at: SingleValue): string {
  // One entry for each amount: a repeated amount keeps its first place but takes its last clause.
  // 6 (§8.1), 3 (§8.2), 6 (§8.3) reads "6 months (§8.3), 3 months (§8.2)".
  const amounts = new Map(said?.[at]?.map(one => [one.value, one]))
  // Callers use the empty text as "no difference"; any other result guarantees that `said` has
  // entries for this value.
  if (amounts.size < 2) return ''
  return Array.from(
    amounts.values(),
    ({ value, clause }) => value + SINGLE_VALUES[at].unit + (clause && ` (§${clause})`),
  ).join(', ')
}
