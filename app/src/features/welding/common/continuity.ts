// Continuity of a welder's qualification after ASME IX, QW-322: a welder who does not use a process
// for longer than the limit (six months in the code) loses it until requalified. Each qualification
// has a clock, which every weld and every entry of the continuity log winds up again.
import { addMonths, LAST_DAY, validDate } from '../../../base/kernel/common/days.ts'
import { addTo } from '../../../base/kernel/common/groups.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { atOnce, inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { procsOf } from '../../../trade/processes.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import type { WithSettings } from './nde-rules.ts'
import { testDays } from './qualified-ranges.ts'
import type { QualificationRow, WelderRecord, WeldingRecords } from './records.ts'
import { wpsNamed } from './registers.ts'

/** Days are empty where there is none. */
export interface ContinuityStatus {
  process: string
  /** The latest use of the process, before or after the test. */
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
  /** Of the tests whose place this one took. */
  before: ContinuityStatus[]
}

type ContinuityRecords = Pick<WeldingRecords, 'welders' | 'welds' | 'wps' | 'continuity'>

/** Less than a month, as an emptied setting gives, is no limit: the code's six months hold. */
export function continuityMonths(project: WithSettings): number {
  const months = Number(project?.settings?.continuityMonths)
  return months >= 1 ? months : 6
}

/**
 * Tells where any qualification of the register stands. With `asOf`, it has also lapsed when
 * nothing was recorded since its due day.
 */
export type ContinuityClock = (welder: WelderRecord, qual: QualificationRow, asOf?: Day) => ContinuityStatus

export function continuityClock(db: ContinuityRecords, months: number, today?: Day): ContinuityClock {
  return atOnce(continuityInSteps(db, months, today))
}

/** A use dated after today is a typing error, and keeps nothing current. */
export function* continuityInSteps(
  db: ContinuityRecords,
  months: number,
  today: Day = LAST_DAY,
): Steps<ContinuityClock> {
  const limitAfter = remember((day: Day) => addMonths(day, months))
  const clocksOf = remember((_stamp: string) => remember((_process: string): Clock[] => []))
  for (const welder of db.welders) {
    for (const row of welder.quals) {
      for (const process of procsOf(row)) {
        const clock = startClock(welder, row, process, limitAfter)
        const clocks = clocksOf(stampKey(welder.stamp))(process)
        const earlier = (row.earlierDates ?? []).map(qualDate =>
          startClock(welder, { ...row, qualDate, contDate: '' }, process, limitAfter),
        )
        clocks.push(clock, ...earlier)
        clock.status.before = earlier.map(({ status }) => status)
      }
    }
  }

  const uses = yield* usesByDay(db)
  for (const day of [...uses.keys()].filter(day => validDate(day) && day <= today).sort()) {
    yield
    for (const { stamps, processes, weldId } of uses.get(day)!) {
      for (const stamp of stamps) {
        for (const process of processes) {
          for (const clock of clocksOf(stamp)(process)) wind(clock, day, weldId)
        }
      }
    }
  }

  return (welder, qual, asOf = '') => {
    const [process = ''] = procsOf(qual)
    const clocks = clocksOf(stampKey(welder.stamp))(process)
    // A row that is not in the register yet is judged by its own dates.
    const { status } = clocks.find(({ row }) => row === qual) ?? startClock(welder, qual, process, limitAfter)
    return status.due < asOf && !status.unknown ? { ...status, lapsedOn: status.due } : status
  }
}

interface Use {
  stamps: string[]
  processes: readonly string[]
  /** Absent for an entry of the continuity log. */
  weldId?: string
}

/** A weld uses each process of its WPS; one whose WPS is not in the register uses none. */
function* usesByDay({ wps: register, welds, continuity }: ContinuityRecords): Steps<Map<Day, Use[]>> {
  const wpsOf = wpsNamed(register)
  const stampsOf = remember(weldersOf)

  const days = new Map<Day, Use[]>()
  for (const part of inParts(welds)) {
    yield
    for (const { id, weldDate = '', welders, wps } of part) {
      addTo(days, weldDate, { stamps: stampsOf(welders), processes: procsOf(wpsOf(wps)), weldId: id })
    }
  }
  for (const { stamp, process, date } of continuity) {
    addTo(days, date, { stamps: [stampKey(stamp)], processes: procsOf({ process }) })
  }
  return days
}

interface Clock {
  row: QualificationRow
  /** The next test in the same process. */
  retested: Day
  started: boolean
  status: ContinuityStatus
  limitAfter: (day: Day) => Day
}

function startClock(
  welder: WelderRecord,
  row: QualificationRow,
  process: string,
  limitAfter: Clock['limitAfter'],
): Clock {
  const { qualDate = '', contDate = '' } = row
  const unknown = !validDate(qualDate)
  const lastActive = unknown ? '' : validDate(contDate) && contDate > qualDate ? contDate : qualDate
  const due = unknown ? '' : limitAfter(lastActive)
  const days = { lastActivity: '', lastActive, lapsedOn: '', due, assumed: '' }
  const status = { process, ...days, affected: [], unknown, before: [] }

  const tests = welder.quals.filter(other => procsOf(other).includes(process)).flatMap(testDays)
  const [retested = ''] = tests.filter(test => test > qualDate).sort()
  return { row, retested, started: false, status, limitAfter }
}

/** The process was used: expects the days in order. */
function wind(clock: Clock, day: Day, weldId?: string): void {
  const { status, retested } = clock
  status.lastActivity = day
  if (status.unknown || day < clock.row.qualDate!) return

  // Years of welding before the records began are no lapse; the mark lets a person check the gap.
  if (!clock.started && status.due < day) {
    status.assumed = status.lastActive = day
    status.due = clock.limitAfter(day)
  }
  clock.started = true

  if (!status.lapsedOn && status.due < day) status.lapsedOn = status.due
  if (status.lapsedOn) {
    const isRequalified = retested && retested <= day
    if (weldId && !isRequalified) status.affected.push(weldId)
  } else if (day > status.lastActive) {
    status.lastActive = day
    status.due = clock.limitAfter(day)
  }
}
