// Days are ISO text, "2026-05-01", and are compared as text. What time it is, the user's own clock and calendar tell.
import type { Day } from './records.ts'

export const today = (): Day => localDay(new Date())

/** The day so many days from today. */
export const inDays = (days: number): Day => addDays(today(), days)

/** "2026-05-01T08:00" */
export const localNow = (): string => `${today()}T${timeNow()}`

/** "08:00" */
export const timeNow = (): string => new Date().toTimeString().slice(0, 5)

/** Empty when the time is none. */
export const localDay = (time: Date): Day =>
  Number.isNaN(time.getTime())
    ? ''
    : `${String(time.getFullYear()).padStart(4, '0')}-${two(time.getMonth() + 1)}-${two(time.getDate())}`

/** When something happened, as people read it: "2026-05-01 14:30". What is no time stays as it is. */
export function localTime(iso: string): string {
  const time = new Date(iso)
  return localDay(time) ? `${localDay(time)} ${two(time.getHours())}:${two(time.getMinutes())}` : iso
}

const two = (number: number): string => String(number).padStart(2, '0')

/** "7.05" and "705" as "07:05"; nothing for what is no time, since that would count as midnight and hide hours. */
export function timeOfDay(typed = ''): string | undefined {
  if (!typed) return ''
  const [, hours = '', minutes = ''] = /^(\d{1,2})[:.h]?(\d\d)$/.exec(typed) ?? []
  return hours && Number(hours) < 24 && Number(minutes) < 60 ? `${hours.padStart(2, '0')}:${minutes}` : undefined
}

export const NO_TIME = 'Write the time as 14:30'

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

/** One of the two days is mistyped. */
export const isBackwards = (from: Day, to: Day): boolean => validDate(from) && validDate(to) && to < from

/** How long something took; nothing where a day is missing or mistyped. */
export const daysTaken = (from: Day, to: Day): number | undefined =>
  validDate(from) && validDate(to) && from <= to ? daysBetween(from, to) : undefined

function atMidnight(day: Day): number {
  const [year, month, date] = day.split('-').map(Number) as [number, number, number]
  return Date.UTC(year, month - 1, date)
}

/** "2026-05-01T08:00", by the user's own clock; without a readable time the day begins. None without a day. */
export const momentOf = (day?: Day, time?: string): string | undefined =>
  validDate(day) ? `${day}T${timeOfDay(time) || '00:00'}` : undefined

/** None when one of the moments is missing. */
export function hoursBetween(from: string | undefined, to: string | undefined): number | undefined {
  const hours = (Date.parse(to ?? '') - Date.parse(from ?? '')) / 3_600_000
  return Number.isFinite(hours) ? hours : undefined
}
