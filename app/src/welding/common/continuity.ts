// Continuity of a welder's qualification after ASME IX, QW-322: a welder who does not use a process
// for longer than the limit (six months in the code) loses it until requalified. Every weld and
// every entry of the continuity log rolls the due date forward.
import type { Day } from '../../kernel/common/records.ts'
import { addMonths, validDate } from './days.ts'
import type { WithSettings } from './nde-rules.ts'
import type { QualificationRow, WelderRecord, WeldingRecords } from './records.ts'
import { wpsByNumber } from './registers.ts'
import { remember } from './remember.ts'
import { nameKey, procsOf, stamps } from './typed-values.ts'

/** A day on which a welder used a process: in a weld, or by an entry of the continuity log. */
export interface Activity {
  date: Day
  weldId?: string
  entryId?: string
}

/** Days are empty where there is none. */
export interface ContinuityStatus {
  process: string
  lastActivity: Day
  /** The last use that kept the qualification current. */
  lastActive: Day
  lapsedOn: Day
  /** By this day the process must be used again; when lapsed, the day of the lapse. */
  due: Day
  /** Welds made after the lapse, in order of date. */
  affected: string[]
  /** The first recorded use, when the clock had to start there. */
  assumed: Day
  /** Without a valid test date nothing can be determined. */
  unknown: boolean
}

type ContinuityRecords = Pick<WeldingRecords, 'welds' | 'wps' | 'continuity'>
type ClockOf = (welder: Tested, qual: QualificationRow, asOf?: Day) => ContinuityStatus
type Tested = Pick<WelderRecord, 'stamp' | 'quals'>

/** An emptied setting is no limit of its own: the code's six months hold. */
export function continuityMonths(project: WithSettings): number {
  const months = Number(project?.settings?.continuityMonths)
  return months > 0 ? months : 6
}

/** One qualification; with `asOf`, also lapsed when nothing was recorded since its due date. */
export function continuityStatus(
  db: ContinuityRecords,
  welder: Tested,
  qual: QualificationRow,
  months: number,
  asOf?: Day,
): ContinuityStatus {
  return continuityClock(db, months)(welder, qual, asOf)
}

/** For many qualifications: goes through the welds once. */
export function continuityClock(db: ContinuityRecords, months: number): ClockOf {
  const usesOf = activity(db)
  const limitAfter = remember((day: Day) => addMonths(day, months))

  return (welder, qual, asOf = '') => {
    const process = nameKey(qual.process)
    const uses = usesOf(welder.stamp, process)
    const lastActivity = uses.at(-1)?.date ?? ''
    const tested = qual.qualDate ?? ''
    const status = { process, lastActivity, lastActive: '', lapsedOn: '', due: '', affected: [], assumed: '' }
    if (!validDate(tested)) return { ...status, unknown: true }

    const confirmed = qual.contDate ?? ''
    let lastActive = validDate(confirmed) && confirmed > tested ? confirmed : tested
    let assumed = ''
    const counted = uses.filter(use => use.date >= tested)
    // Years of welding before the records began are no lapse; the mark lets a person check the gap.
    const first = counted[0]
    if (first && limitAfter(lastActive) < first.date) assumed = lastActive = first.date

    let lapsedOn = ''
    let limit = limitAfter(lastActive)
    const afterLapse: Activity[] = []
    for (const use of counted) {
      if (!lapsedOn && limit < use.date) lapsedOn = limit
      if (lapsedOn) afterLapse.push(use)
      else if (use.date > lastActive) {
        lastActive = use.date
        limit = limitAfter(lastActive)
      }
    }

    const due = lapsedOn || limit
    if (due < asOf) lapsedOn = due
    const affected = afterLapse.filter(use => !isRequalified(welder, qual, use.date)).flatMap(use => use.weldId ?? [])
    return { ...status, lastActive, lapsedOn, due, affected, assumed, unknown: false }
  }
}

/** A later test in the same process qualifies the welder anew, whatever became of this one. */
function isRequalified(welder: Tested, qual: QualificationRow, day: Day): boolean {
  return welder.quals.some(
    ({ process, qualDate = '' }) =>
      nameKey(process) === nameKey(qual.process) &&
      validDate(qualDate) &&
      qualDate > (qual.qualDate ?? '') &&
      qualDate <= day,
  )
}

/** Every dated use of a process by a welder, in order of date. A weld counts for each process of its WPS. */
export function activity(db: ContinuityRecords): (stamp: string, process: string) => Activity[] {
  const uses = remember((_stamp: string) => remember((_process: string): Activity[] => []))

  const register = wpsByNumber(db.wps)
  const processesOf = remember((wps: string | undefined) => new Set(procsOf(register.get(nameKey(wps)))))
  const stampsOf = remember((welders: string | undefined) => new Set(stamps({ welders })))
  const weldsOf = Map.groupBy(db.welds, weld => weld.weldDate ?? '')
  const entriesOf = Map.groupBy(db.continuity, entry => entry.date)

  const days = new Set([...weldsOf.keys(), ...entriesOf.keys()])
  for (const date of [...days].filter(validDate).sort()) {
    for (const { id, welders, wps } of weldsOf.get(date) ?? []) {
      for (const stamp of stampsOf(welders)) {
        for (const process of processesOf(wps)) uses(stamp)(process).push({ date, weldId: id })
      }
    }
    for (const { id, stamp, process } of entriesOf.get(date) ?? []) {
      uses(nameKey(stamp))(nameKey(process)).push({ date, entryId: id })
    }
  }
  return (stamp, process) => uses(nameKey(stamp))(nameKey(process))
}
