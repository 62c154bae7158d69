// Which inspections the work of the coming weeks calls for, told by the names of its activities.
import type { Day } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { translator } from '../../../trade/languages/in-english.ts'
import type { InspectionRequest } from '../../itp/common/records.ts'
import type { ScheduleActivity } from './records.ts'

/** Hydrogen, hydro-treaters and hydro-excavation are everywhere in a plant, and no pressure test. */
const HYDRO =
  /(?<![a-z])hydro(?:[- ]?(?:test|stat)|s?(?![a-z])(?![- ]?(?:carb|crack|treat|gen|exc|vac|blast|jet|demo|seed|elec|power|plant)))/

/** Whoever treats or examines welds does not weld. */
const WELDING = /(?<!(?:pwht|heat treat|stress reli|radiograph|(?<![a-z])nd[et](?![a-z])).*)weld/

/** The letter says whether the client holds the work until it was inspected (H), may witness it (W) or reviews records (R). */
const SCHED_POINTS: readonly (readonly [names: RegExp, point: string])[] = [
  [new RegExp(`${HYDRO.source}|pressure test|leak test|pneumatic`, 'i'), 'Pressure test witness (H)'],
  [new RegExp(`${WELDING.source}|(?<![a-z])fit[- ]?up|fabricat|erect`, 'i'), 'Fit-up and visual inspection (W)'],
  [/pwht|heat treat|stress reli/i, 'PWHT chart review / hardness (W)'],
  [/coat|paint|blast/i, 'Surface prep and DFT inspection (W)'],
  [/bolt|flange|torqu|reinstat/i, 'Bolt-up / torque verification (W)'],
  [/(?<![a-z])(?:nd[et]|ut)(?![a-z])|radiograph|x-?ray/i, 'NDE review (R)'],
  [/mechanical completion|walk ?down|punch/i, 'MC walkdown (H)'],
  [/turnover|handover|commission/i, 'Turnover package review (H)'],
]

const inEnglish = translator('work')

export function pointsOf(activity: string): string[] {
  const name = inEnglish(activity)
  return SCHED_POINTS.flatMap(([names, point]) => (names.test(name) ? point : []))
}

export interface ComingInspection extends ScheduleActivity {
  points: string[]
  /** The request that calls for it already. */
  raised?: Called
}

type Called = Pick<InspectionRequest, 'schedId' | 'date' | 'status'>

/** Of what begins within these days, the earliest first. */
export function comingInspections(
  activities: readonly ScheduleActivity[],
  requests: readonly Called[],
  [first, last]: readonly [Day, Day],
): ComingInspection[] {
  const called = new Map(
    requests.filter(({ status }) => status !== 'Cancelled').map(request => [request.schedId, request]),
  )
  return activities
    .filter(({ start }) => start >= first && start <= last)
    .map(activity => ({ ...activity, points: pointsOf(activity.name), raised: called.get(activity.id) }))
    .filter(({ points }) => points.length > 0)
    .sort((a, b) => plainOrder(a.start, b.start))
}

/** The schedule has moved since the client was called: he would come on the wrong day. */
export const isOffSchedule = ({ start, finish, raised }: ComingInspection): boolean =>
  Boolean(raised?.date) && (raised!.date < start || raised!.date > (finish || start))

/** What a new request begins with. Only a hold point holds the work until the client has come. */
export function requestFor({ id, code, name, start }: ScheduleActivity) {
  const [point = ''] = pointsOf(name)
  return {
    activity: `${point.replace(/ \(\w\)$/, '')} — ${name}`,
    date: start,
    location: code && `Schedule activity ${code}`,
    point: point.endsWith('(H)') ? 'Client H' : 'Client W',
    schedId: id,
  }
}
