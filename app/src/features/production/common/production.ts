// Welding output in inches, from the dates of the weld log: for the job, for each welder, and what is left to weld.
import { addDays, addMonths, daysBetween, isRealDay, mondayOf } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { odOf } from '../../../trade/nominal-sizes.ts'
import { isReducing, nominalSize, npsOfRec, odOfRec, type Sized } from '../../../trade/pipe-sizes.ts'
import { num, weldersOf } from '../../../trade/typed-values.ts'
import { jointCode } from '../../welding/common/nde-rules.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { isExamined, isReject } from '../../welding/common/results.ts'
import type { ProductionSettings } from './records.ts'

type MeasuredWeld = Sized & Pick<WeldRecord, 'jointType'>

/** Diameter inches are the pipe's nominal size, linear inches the length of the weld around it. */
export function weldInches(weld: MeasuredWeld, unit: string): number {
  const size = sizeWelded(weld)
  const nps = npsOfRec({ ...weld, size })
  const od = odOfRec({ ...weld, size })
  if (unit !== 'li') return nps ?? od ?? 0
  // The weld of a reducer is as long as its first size is around.
  return Math.PI * (od ?? odOf(nps) ?? nps ?? 0)
}

/** An olet "4 x 1" is welded around its branch. */
function sizeWelded({ size, jointType }: MeasuredWeld): string | undefined {
  if (!isReducing(size) || jointCode(jointType) !== 'BR') return size
  const nominal = (one: string) => nominalSize(one) ?? Infinity
  return size?.split(/[x×]/i).sort((one, other) => nominal(one) - nominal(other))[0]
}

export type Range = 'week' | 'month' | '7' | '30' | '90' | 'all' | 'custom'

export interface Period {
  from: Day
  to: Day
  /** Empty: all. */
  lineClass: string
  system: string
}

/** `from` and `to` are those that the user chose for a period of his own; empty ones reach as far as the weld log. */
export function periodDays(
  range: Range,
  { from, to }: Pick<Period, 'from' | 'to'>,
  welds: readonly WeldRecord[],
  today: Day,
): Pick<Period, 'from' | 'to'> {
  if (range === 'week') return { from: mondayOf(today), to: today }
  if (range === 'month') return { from: `${today.slice(0, 8)}01`, to: today }
  if (range !== 'all' && range !== 'custom') return { from: addDays(today, 1 - Number(range)), to: today }
  const days = [...new Set(welds.map(({ weldDate }) => weldDate))].filter(isRealDay).sort()
  const [first = today] = days
  const last = days.at(-1) ?? today
  if (range === 'all') return { from: first, to: last > today ? last : today }
  return { from: isRealDay(from) ? from : first, to: isRealDay(to) ? to : today }
}

interface Output {
  inches: number
  welds: number
}

export interface WelderOutput extends Output {
  stamp: string
  days: Set<Day>
  weeks: Set<Day>
  months: Set<string>
  examined: number
  rejects: number
}

export interface Production extends Output {
  /** Welds whose size nobody knows count 0. */
  sizeless: number
  byDay: Map<Day, Output>
  welders: WelderOutput[]
  calendarDays: number
  /** Monday to Friday. */
  workDays: number
  /** What the averages are taken over. */
  days: number
  weeks: number
  months: number
}

const DAYS_A_MONTH = 30.4375

export function production(
  welds: readonly WeldRecord[],
  period: Period,
  { unit, split, basis }: Pick<ProductionSettings, 'unit' | 'split' | 'basis'>,
): Production {
  const { from, to } = period
  const byDay = new Map<Day, Output>()
  const welders = new Map<string, WelderOutput>()
  const total = { inches: 0, welds: 0, sizeless: 0 }
  const isCounted = remember((day: unknown) => isRealDay(day) && day >= from && day <= to)
  const stampsOf = remember(weldersOf)
  const inchesOf = remember((size: string | undefined) =>
    remember((od: string | undefined) =>
      remember((jointType: string | undefined) => weldInches({ size, od, jointType }, unit)),
    ),
  )
  const monday = remember(mondayOf)

  for (const weld of welds) {
    const { weldDate: day = '' } = weld
    if (!isCounted(day) || !isWithin(weld, period)) continue
    const inches = inchesOf(weld.size)(weld.od)(weld.jointType)
    if (inches === 0) total.sizeless++
    const ofDay = byDay.get(day) ?? { inches: 0, welds: 0 }
    byDay.set(day, ofDay)
    for (const sum of [total, ofDay]) {
      sum.inches += inches
      sum.welds++
    }
    const stamps = stampsOf(weld.welders)
    for (const stamp of stamps) {
      const welder = welders.get(stamp) ?? noOutput(stamp)
      welders.set(stamp, welder)
      welder.inches += split === 'full' ? inches : inches / stamps.length
      welder.welds++
      welder.days.add(day)
      welder.weeks.add(monday(day))
      welder.months.add(day.slice(0, 7))
      if (!isExamined(weld)) continue
      welder.examined++
      if (isReject(weld)) welder.rejects++
    }
  }

  const days = [...byDay.keys()]
  const calendarDays = Math.max(0, daysBetween(from, to) + 1)
  const workDays = workDaysIn(from, calendarDays)
  const isByWelding = basis !== 'workdays' && basis !== 'calendar'
  return {
    ...total,
    byDay,
    welders: [...welders.values()].sort((a, b) => b.inches - a.inches),
    calendarDays,
    workDays,
    days: isByWelding ? days.length : basis === 'calendar' ? calendarDays : workDays,
    weeks: isByWelding ? new Set(days.map(monday)).size : Math.max(1, calendarDays / 7),
    months: isByWelding ? new Set(days.map(day => day.slice(0, 7))).size : Math.max(1, calendarDays / DAYS_A_MONTH),
  }
}

const isWithin = (weld: WeldRecord, { lineClass, system }: Pick<Period, 'lineClass' | 'system'>): boolean =>
  (!lineClass || weld.lineClass === lineClass) && (!system || weld.system === system)

const noOutput = (stamp: string): WelderOutput => ({
  stamp,
  inches: 0,
  welds: 0,
  days: new Set(),
  weeks: new Set(),
  months: new Set(),
  examined: 0,
  rejects: 0,
})

/** Whole weeks have five; the days that are left are counted one by one. */
function workDaysIn(from: Day, days: number): number {
  const left = Array.from({ length: days % 7 }, (_, at) => addDays(from, at))
  return 5 * Math.floor(days / 7) + left.filter(day => daysBetween(mondayOf(day), day) < 5).length
}

export interface Averages {
  day: number
  week: number
  month: number
}

export const averages = (inches: number, over: { days: number; weeks: number; months: number }): Averages => ({
  day: inches / Math.max(1, over.days),
  week: inches / Math.max(1, over.weeks),
  month: inches / Math.max(1, over.months),
})

/** Over the days on which he welded, or over the same days as the job. */
export function welderAverages(welder: WelderOutput, job: Production, basis: string): Averages {
  const { days, weeks, months, inches } = welder
  if (basis === 'workdays' || basis === 'calendar') return averages(inches, job)
  return averages(inches, { days: days.size, weeks: weeks.size, months: months.size })
}

interface Forecast extends Output {
  /** None while next to nothing was welded in the period. */
  done?: Day
}

/** Ten years: the first two welds of a large job tell no date. */
const FORESEEABLE = 3650

/** What is not welded yet, and when it is at the pace of the period. */
export function forecast(
  welds: readonly WeldRecord[],
  period: Period,
  job: Production,
  unit: string,
  today: Day,
): Forecast {
  const isWelded = remember(isRealDay)
  const left = welds.filter(weld => !isWelded(weld.weldDate) && isWithin(weld, period))
  const inches = left.reduce((sum, weld) => sum + weldInches(weld, unit), 0)
  const days = Math.ceil((inches * Math.max(1, job.calendarDays)) / job.inches)
  return { inches, welds: left.length, done: days > 0 && days < FORESEEABLE ? addDays(today, days) : undefined }
}

export type Grouping = 'day' | 'week' | 'month'

/** Days, weeks or months that a chart can show. */
const MOST_BARS = 60

/** What was welded in each day, week or month of the period, the latest ones, also where nothing was. */
export function outputBy(
  grouping: Grouping,
  { from, to }: Pick<Period, 'from' | 'to'>,
  { byDay }: Production,
): [string, number][] {
  const keyOf = { day: (day: Day) => day, week: mondayOf, month: (day: Day) => day.slice(0, 7) }[grouping]
  const sums = new Map<string, number>()
  for (const [day, { inches }] of byDay) sums.set(keyOf(day), (sums.get(keyOf(day)) ?? 0) + inches)

  const keys: string[] = []
  const before = {
    day: (day: Day) => addDays(day, -1),
    week: (day: Day) => addDays(day, -7),
    month: (day: Day) => addMonths(day, -1),
  }[grouping]
  const start = grouping === 'month' ? `${from.slice(0, 8)}01` : keyOf(from)
  const end = grouping === 'month' ? `${to.slice(0, 8)}01` : keyOf(to)
  for (let day = end; day >= start && keys.length < MOST_BARS; day = before(day)) keys.unshift(keyOf(day))
  return keys.map(key => [key, sums.get(key) ?? 0])
}

/** Inches a day; none without a target. */
export function dailyTarget({ target }: Pick<ProductionSettings, 'target'>): number | undefined {
  const inches = num(target) ?? 0
  return inches > 0 ? inches : undefined
}
