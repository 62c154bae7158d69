// Days are ISO text, "2026-05-01", and are compared as text.
import type { Day } from '../../kernel/common/records.ts'

/** Only the form is tested, not the calendar. An empty or malformed day means: not done yet. */
export function validDate(day: unknown): boolean {
  return typeof day === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(day)
}

/** The last that can be compared as text. */
export const LAST_DAY: Day = '9999-12-31'

/** The same day some calendar months later; days that the month lacks run into the next: 31 August + 6 is 3 March. */
export function addMonths(day: Day, months: number): Day {
  const [year, month, date] = day.split('-').map(Number) as [number, number, number]
  return dayOf(Date.UTC(year, month - 1 + Math.trunc(months), date))
}

export const addDays = (day: Day, days: number): Day => dayOf(atMidnight(day) + days * 86_400_000)

/** A later year has more digits and would no longer compare as text. */
const dayOf = (time: number): Day => (time < Date.UTC(10_000, 0) ? new Date(time).toISOString().slice(0, 10) : LAST_DAY)

/** The Monday that begins its week. */
export const mondayOf = (day: Day): Day => addDays(day, -((new Date(atMidnight(day)).getUTCDay() + 6) % 7))

/** Whether the calendar has it: 2025-13-05 and 2025-02-30 only look like days. */
export const isRealDay = (day: unknown): day is Day => validDate(day) && addDays(day as Day, 0) === day

/** Negative when the first day is the later one. */
export function daysBetween(from: Day, to: Day): number {
  return (atMidnight(to) - atMidnight(from)) / 86_400_000
}

function atMidnight(day: Day): number {
  const [year, month, date] = day.split('-').map(Number) as [number, number, number]
  return Date.UTC(year, month - 1, date)
}
