// How often each welder's welds are rejected: over all, by month and process, and over the latest ones.
import { addMonths, validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { procsOf } from '../../../trade/processes.ts'
import { num, stampKey, weldersOf } from '../../../trade/typed-values.ts'
import { repairRate } from '../../welding/common/lot-checks.ts'
import type { WelderRecord, WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import { welderByStamp, wpsNamed } from '../../welding/common/registers.ts'
import { isExamined, isReject } from '../../welding/common/results.ts'
import { isSuspended, suspendedSince } from '../../welding/common/suspension.ts'
import type { PerformanceSettings } from './records.ts'

export interface Rejects {
  examined: number
  rejects: number
}

/**
 * The inherited counts are the totals over the whole period. Welds without a result are in `welds`
 * only.
 */
export interface WelderFigures extends Rejects {
  stamp: string
  welds: number
  /** By "2026-05". */
  months: Map<string, Rejects>
  /** By the processes of the weld's WPS: "GTAW/SMAW". */
  processes: Map<string, Rejects>
  /** Examined welds, oldest first. */
  latest: { date: Day; rejected: boolean }[]
}

export interface Performance {
  /** Oldest first. */
  months: string[]
  /**
   * In the order in which the log first names them.
   */
  welders: WelderFigures[]
}

/** Percent; none when nothing was examined. */
export const rejectRate = ({ examined, rejects }: Rejects): number | undefined =>
  examined > 0 ? repairRate(rejects, examined) : undefined

/** Over the latest months, this one included; `process` leaves all others out. */
export function* performance(
  welds: readonly WeldRecord[],
  wps: readonly WpsRecord[],
  { months, process = '', today }: { months: number; process?: string; today: Day },
): Steps<Performance> {
  // This month counts as one of them: for 2 months on 2026-06-15 it goes back one month from
  // 2026-06-01, to 2026-05-01.
  const first = addMonths(`${today.slice(0, 7)}-01`, 1 - months)
  const wpsOf = wpsNamed(wps)
  const stampsOf = remember(weldersOf)
  const welders = new Map<string, WelderFigures>()

  for (const part of inParts(welds)) {
    // Hands control back before each part, so that a long log need not be worked through in one
    // go. The figures are complete only when the generator returns.
    yield
    for (const weld of part) {
      // Days are written year first, so comparing them as text puts them in order. The check for a
      // valid date must come first.
      if (!validDate(weld.weldDate) || weld.weldDate! < first) continue
      const processes = procsOf(wpsOf(weld.wps))
      // A weld made with GTAW/SMAW passes for either of the two. One without a known process is
      // left out as soon as a process is asked for.
      if (process && !processes.includes(process)) continue
      // A weld counts in full for each of its welders, so the welders' figures may add up to more
      // than the log holds.
      for (const stamp of stampsOf(weld.welders)) {
        const figures = welders.get(stamp) ?? noFigures(stamp)
        welders.set(stamp, figures)
        figures.welds++
        if (isExamined(weld)) countExamined(figures, weld, processes.join('/'))
      }
    }
  }
  // The log need not be in order of date, and latestWelds takes its welds from the end of this
  // list.
  for (const { latest } of welders.values()) latest.sort((a, b) => plainOrder(a.date, b.date))
  // Every month of the period is listed, also one without welds; a welder's own table has only
  // months with examined welds.
  return {
    months: Array.from({ length: months }, (_, at) => addMonths(first, at).slice(0, 7)),
    welders: [...welders.values()],
  }
}

const noFigures = (stamp: string): WelderFigures => ({
  stamp,
  welds: 0,
  examined: 0,
  rejects: 0,
  months: new Map(),
  processes: new Map(),
  latest: [],
})

function countExamined(figures: WelderFigures, weld: WeldRecord, process: string): void {
  const rejected = isReject(weld)
  // The totals, the month and the process are raised by one loop. The figures themselves stand in
  // the list as the total, so a rejected weld of May adds one to each count it belongs to.
  const counts = [figures, entry(figures.months, weld.weldDate!.slice(0, 7))]
  // A weld without a known WPS counts under no process.
  if (process) counts.push(entry(figures.processes, process))
  for (const count of counts) {
    count.examined++
    if (rejected) count.rejects++
  }
  // The order goes by the day of examination, while the month above goes by the day of welding: a
  // weld of May examined in June counts in May but ranks among those of June.
  figures.latest.push({ date: weld.ndeDate || weld.weldDate!, rejected })
}

/**
 * A new count is put into the table before it is returned, so the caller can raise it in place.
 */
function entry(table: Map<string, Rejects>, key: string): Rejects {
  const count = table.get(key) ?? { examined: 0, rejects: 0 }
  table.set(key, count)
  return count
}

type AlertLimits = Record<'alertPct' | 'window' | 'minExamined', number>

/** What is blank, 0, below it or no number means the default. */
export function alertLimits(settings?: PerformanceSettings): AlertLimits {
  const limit = (typed: unknown, otherwise: number) => {
    const number = num(typed) ?? 0
    return number > 0 ? number : otherwise
  }
  // The window is rounded up because slice cuts off fractions: 0.5 would become 0, and slice(-0)
  // returns the whole list instead of the latest weld.
  return {
    alertPct: limit(settings?.alertPct, 5),
    window: Math.ceil(limit(settings?.window, 20)),
    minExamined: limit(settings?.minExamined, 5),
  }
}

export interface LatestWelds extends Rejects {
  rate?: number
  isAlert: boolean
}

/** The latest examined welds, on which the alert rests. */
export function latestWelds({ latest }: WelderFigures, limits: AlertLimits): LatestWelds {
  // With fewer welds than the window, this is all of them.
  const last = latest.slice(-limits.window)
  const count = { examined: last.length, rejects: last.filter(({ rejected }) => rejected).length }
  const rate = rejectRate(count)
  // Few welds raise no alert, however bad: 4 rejects of 4 are 100%, but below the default minimum
  // of 5. The rate must be above the limit, not equal to it.
  return { ...count, rate, isAlert: count.examined >= limits.minExamined && (rate ?? 0) > limits.alertPct }
}

/**
 * Flags about a welder as a whole name this view, where those about a weld carry the weld's id and
 * number.
 */
const view = 'welderperf'

/**
 * Flags come in three rounds: welds by suspended welders, repair rates above the limit, and
 * retests that are due.
 */
export function* performanceFlags(
  welds: readonly WeldRecord[],
  { welders, wps }: { welders: readonly WelderRecord[]; wps: readonly WpsRecord[] },
  settings: PerformanceSettings | undefined,
  today: Day,
): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  // Keyed by stampKey, so that the stamps read from a weld find their welder however the register
  // writes them.
  const suspended = new Map(welders.filter(isSuspended).map(welder => [stampKey(welder.stamp), welder]))
  // With nobody suspended, the log is not searched for them at all.
  if (suspended.size > 0) {
    const stampsOf = remember(weldersOf)
    for (const part of inParts(welds)) {
      yield
      for (const weld of part) {
        for (const stamp of stampsOf(weld.welders)) {
          const welder = suspended.get(stamp)
          // A weld made on the very day of the suspension is flagged; only earlier ones are passed
          // over.
          if (!welder || !validDate(weld.weldDate) || weld.weldDate! < suspendedSince(welder)) continue
          const { id: weldId, weldNo } = weld
          const message = `Weld ${weldNo}: welder ${stamp} is suspended (${welder.statusNote || 'performance'})`
          flags.push({ severity: 'critical', category: 'Welder', message, weldId, weldNo })
        }
      }
    }
  }

  const limits = alertLimits(settings)
  const register = welderByStamp(welders)
  // yield* passes the pauses of the inner steps on to the caller and then gives their result.
  // Welds from before these 12 months don't fill up the window.
  const { welders: figures } = yield* performance(welds, wps, { months: 12, today })
  for (const one of figures) {
    const { isAlert, rate = 0, examined } = latestWelds(one, limits)
    // A stamp that is not in the register counts as active, so its repair rate is still reported.
    const status = register.get(one.stamp)?.status || 'Active'
    // Somebody has decided already.
    if (!isAlert || status !== 'Active') continue
    const message = `Welder ${one.stamp}: ${rate.toFixed(1)}% repairs over the last ${examined} examined welds (alert above ${limits.alertPct}%) — decide on retraining, a retest or suspension`
    flags.push({ severity: 'high', category: 'Welder performance', message, view })
  }
  // This goes through the register and not the figures, so a welder without recent welds is
  // reminded too.
  for (const { stamp, status, statusUntil = '' } of welders) {
    if (status !== 'Retest scheduled' || !validDate(statusUntil) || statusUntil > today) continue
    const message = `Welder ${stamp}: retest was due ${statusUntil} — record the result`
    flags.push({ severity: 'medium', category: 'Welder performance', message, view })
  }
  return flags
}
