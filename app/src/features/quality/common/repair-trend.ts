// The weld repair rate week by week.
import { addDays, mondayOf, validDate } from '../../../base/kernel/common/days.ts'
import { percentOf } from '../../../base/kernel/common/percent.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { isExamined, isReject } from '../../welding/common/results.ts'

export interface TrendWeek {
  /** The Monday that begins it. */
  week: Day
  examined: number
  rejects: number
  /** Percent; nothing when no weld was examined. */
  rate?: number
}

/** Oldest first; the last week is the one that `day` lies in. */
export function repairTrend(welds: readonly WeldRecord[], day: Day, weeks = 12): TrendWeek[] {
  const first = addDays(mondayOf(day), -7 * (weeks - 1))
  const trend = Array.from({ length: weeks }, (_, at) => ({ week: addDays(first, 7 * at), examined: 0, rejects: 0 }))
  const byWeek = new Map(trend.map(week => [week.week, week]))
  for (const weld of welds) {
    if (!isExamined(weld)) continue
    const date = [rejectedOn(weld), weld.ndeDate, weld.weldDate].find(validDate)
    const week = date && byWeek.get(mondayOf(date))
    if (!week) continue
    week.examined++
    if (isReject(weld)) week.rejects++
  }
  return trend.map(week => ({ ...week, rate: percentOf(week.rejects, week.examined) }))
}

/** The examination after its repair would move a reject out of the week that was reported with it. */
const rejectedOn = (weld: WeldRecord): Day | undefined =>
  isReject(weld) ? weld.ndeHistory?.find(({ result }) => result === 'Reject')?.date : undefined
