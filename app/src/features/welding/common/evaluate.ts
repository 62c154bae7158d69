// The full QC check of one project: every weld, every NDE lot and every welder's repair rate.
// What is checked stands in the tables of weld-checks, welder-checks and lot-checks; here each
// weld and lot is brought to them, with its WPS, its welders and its NDE rule.
import { LAST_DAY, validDate } from '../../../base/kernel/common/days.ts'
import { addTo } from '../../../base/kernel/common/groups.ts'
import type { Day, Project, QcFlag } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { mostSevereFirst } from '../../../base/kernel/common/severity.ts'
import { atOnce, inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { odOfRec } from '../../../trade/pipe-sizes.ts'
import { wallOf, weldersOf } from '../../../trade/typed-values.ts'
import { type Concession, runChecks } from './checks.ts'
import { type ContinuityClock, type ContinuityStatus, continuityInSteps, continuityMonths } from './continuity.ts'
import { LOT_CHECKS, lotCase, REJECT_CHECKS, REPAIR_CHECKS, repairLimit, repairRate } from './lot-checks.ts'
import { startLots } from './nde-lots.ts'
import { ndeRules } from './nde-rules.ts'
import {
  coversDiameter,
  coversPNo,
  coversThickness,
  isLimited,
  unreadLimits,
  type WpsRange,
  welderRanges,
  wpsRange,
} from './qualified-ranges.ts'
import { bestQualified, hasLapsed, type TeamMember, teamsOf, teamTests } from './qualified-welders.ts'
import type { WelderRecord, WeldingRecords, WeldRecord } from './records.ts'
import { welderByStamp, wpsNamed } from './registers.ts'
import { isExamined, isReject, openRejects, visualExam } from './results.ts'
import {
  acceptedBefore,
  differingRevisions,
  EXAM_CHECKS,
  INSPECTION_CHECKS,
  LOG_CHECKS,
  type WeldCase,
  WPS_CHECKS,
} from './weld-checks.ts'
import { MOST_OF_WELDER } from './weld-entry.ts'
import { mayBeOnSheet } from './weld-identity.ts'
import {
  LAPSE_CHECKS,
  LIMIT_CHECKS,
  PROCESS_CHECKS,
  STAMP_CHECKS,
  WALL_CHECKS,
  WELDER_CHECKS,
} from './welder-checks.ts'
import { revisionFor } from './wps-revisions.ts'

/**
 * The projects come along because the NDE rules, the continuity months and the repair limit are
 * read from the project.
 */
export type CheckedRecords = WeldingRecords & { projects: Project[] }

/** The findings, most severe first; within one severity in the order of the weld log. */
export function evaluate(db: CheckedRecords, projectId: string, today?: Day): QcFlag[] {
  // Passes neither `sound` nor a concession, so all welds of the project are checked.
  return atOnce(evaluateInSteps(db, projectId, today))
}

/** `sound` holds the welds in which nothing was found, for as long as nothing but other welds changes. */
export function* evaluateInSteps(
  db: CheckedRecords,
  projectId: string,
  today: Day = LAST_DAY,
  sound?: Set<string>,
  concession?: Concession,
): Steps<QcFlag[]> {
  const project = db.projects.find(({ id }) => id === projectId)
  if (!project) return []
  const flags: QcFlag[] = []
  // Has to be complete before the first weld is checked: whether a weld falls in a lapse depends
  // on the dates of other welds, which may stand later in the log.
  const clock = yield* continuityInSteps(db, continuityMonths(project), today)
  const lapses = lapsesByWeld(db.welders, clock)

  // One way through the welds for all: reaching a record costs more than checking it.
  const checkWeld = weldChecker(db, project, flags, today, concession)
  // One map for each drawing, made when first asked for and handed back afterwards, so that welds
  // of a drawing find those before them.
  const weldsOn = remember((_drawing: string) => new Map<string, WeldRecord[]>())
  const lots = startLots(project, db)
  const repairs = countRepairs()
  // Kept as typed; the names are split and looked up once in `checkLimits`, after the last weld.
  const [teams, procedures] = [new Set<string | undefined>(), new Set<string | undefined>()]
  for (const part of inParts(db.welds)) {
    yield
    for (const weld of part) {
      if (weld.projectId !== projectId) continue
      const earlier = weldsOn(nameKey(weld.drawing))
      const number = nameKey(weld.weldNo)
      // Asked before the weld itself is added, or it would be its own duplicate. Of two welds A12
      // the first finds nothing and the second finds the first.
      const repeated = earlier.get(number)?.some(other => mayBeOnSheet(weld, other)) ?? false
      addTo(earlier, number, weld)
      const lapsed = lapses.get(weld.id) ?? NONE
      // A sound weld can still become a duplicate or fall in a lapse through a change to another
      // weld, so these two are checked even if `sound` has it. The comparison with NONE is by
      // identity and works because a list in `lapses` has at least one entry.
      if (repeated || lapsed !== NONE || !sound?.has(weld.id)) {
        const before = flags.length
        checkWeld(weld, repeated, lapsed)
        // A weld that was in the set stays there even when a duplicate or lapse is found now: the
        // condition above brings it back for as long as that lasts.
        if (flags.length === before) sound?.add(weld.id)
      }
      // Welders and WPSs that stand only on welds without a valid date are left out, so their
      // unreadable limits are not told yet.
      if (validDate(weld.weldDate)) {
        teams.add(weld.welders)
        procedures.add(weld.wps)
      }
      // Outside the condition above: a weld that is passed over still counts for its lot and its
      // welders.
      lots.add(weld)
      repairs.add(weld)
    }
  }

  yield
  // Needs the names of all welds, so it waits for the end of the loop.
  checkLimits(db, flags, teams, procedures)
  for (const lot of lots.all()) {
    const subject = lotCase(lot)
    runChecks(flags, LOT_CHECKS, subject, { lot: lot.key })
    // One finding for each reject that still needs something, tied to that weld, where the
    // findings above are tied to the lot as a whole.
    for (const need of subject.needs) {
      const { weldId, weldNo } = need
      runChecks(flags, REJECT_CHECKS, { label: subject.label, need }, { lot: lot.key, weldId, weldNo })
    }
  }
  yield
  const limit = repairLimit(project)
  for (const [stamp, count] of repairs.welders) runChecks(flags, REPAIR_CHECKS, { stamp, ...count, limit }, { stamp })
  return mostSevereFirst(flags)
}

/**
 * Prepares the lookups once and returns the function that checks one weld. Many welds share a WPS,
 * a team or a wall, and such values are worked out the first time and then reused. The caches
 * belong to one run, so a new run reads the registers afresh.
 */
function weldChecker(
  db: CheckedRecords,
  project: Project,
  flags: QcFlag[],
  today: Day,
  concession: Concession = () => undefined,
): (weld: WeldRecord, repeated: boolean, lapsed: Lapse[]) => void {
  const registered = wpsNamed(db.wps)
  const rangeOf = remember(wpsRange)
  const welders = welderByStamp(db.welders)
  const memberOf = remember((stamp: string): TeamMember | undefined => {
    const welder = welders.get(stamp)
    return welder && { stamp: welder.stamp, testsIn: remember(process => welderRanges(welder, process)) }
  })
  // `stamps` keeps all the names, the members only those in the register. An unknown stamp is thus
  // told by the welder checks and not a second time as unqualified.
  const teamOf = remember((names: string | undefined) => {
    const stamps = weldersOf(names)
    const members = stamps.flatMap(stamp => memberOf(stamp) ?? [])
    const teamsFor = remember((wps: WpsRange) =>
      teamsOf(members, wps).map(team => ({ team, tests: teamTests(team, wps) })),
    )
    return { stamps, teamsFor }
  })
  const thicknessOf = remember(wallOf)
  // Cached in two levels, by size and then by outside diameter, because the result depends on
  // both.
  const odOf = remember((size: string | undefined) => remember((od: string | undefined) => odOfRec({ size, od })))
  const ruleOf = ndeRules(project)
  const months = continuityMonths(project)
  /** In the revision that it was made to, unless a correction of the register alone covers it. */
  const wpsOf = (weld: WeldRecord): WpsRange | undefined => {
    const row = registered(weld.wps)
    if (!row?.earlier) return row && rangeOf(row)
    // The range of the revision for this weld is kept if it covers wall, diameter and P-No. If it
    // fails in one of them, the current row is taken whole, and a finding then quotes the current
    // limits.
    const then = rangeOf(revisionFor(row, weld))
    const size = { thickness: thicknessOf(weld.thk), od: odOf(weld.size)(weld.od) }
    return coversThickness(then, size) && coversDiameter(then, size) && coversPNo(then, weld.pNo) ? then : rangeOf(row)
  }

  return (weld, repeated, lapsed) => {
    const { stamps, teamsFor } = teamOf(weld.welders)
    const named = wpsOf(weld)
    // Where the limits do not apply, wall and diameter are left undefined, so that no range can be
    // exceeded: a fillet weld of 2" passes a WPS up to 0.75".
    const limited = isLimited(weld, named)
    const subject: WeldCase = {
      weld,
      repeated,
      isAhead: validDate(weld.weldDate) && weld.weldDate! > today,
      wps: named,
      stamps,
      thickness: limited ? thicknessOf(weld.thk) : undefined,
      od: limited ? odOf(weld.size)(weld.od) : undefined,
      rule: ruleOf(weld),
      revisions: differingRevisions(weld, named),
      early: acceptedBefore(weld),
      concession: weld.visual === 'Reject' ? concession(weld, visualExam(weld)) : undefined,
    }
    const about = { weldId: weld.id, weldNo: weld.weldNo }

    runChecks(flags, LOG_CHECKS, subject, about)
    // What follows compares with the weld date or presumes a finished weld. A weld without one has
    // had its log checks and is left alone.
    if (!validDate(weld.weldDate)) return

    runChecks(flags, WPS_CHECKS, subject, about)
    runChecks(flags, STAMP_CHECKS, subject, about)
    const { wps, thickness, od } = subject
    for (const stamp of stamps) runChecks(flags, WELDER_CHECKS, { weld, stamp, welder: welders.get(stamp) }, about)
    // Without a known WPS there are no processes to hold the welders to, and the loop does not
    // run.
    for (const { team, tests } of wps ? teamsFor(wps) : []) {
      // Picks for this weld the tests that serve it best, process by process; the lapses have a
      // part in the choice, so that a welder who is current can stand in for one who is not.
      const qualified = bestQualified(tests, { thickness, od, weldDate: weld.weldDate }, lapsed)
      for (const one of qualified)
        runChecks(flags, PROCESS_CHECKS, { weld, thickness, od, team, qualified: one }, about)
      // Takes all processes together, since their deposits add up: 0.25" GTAW and 0.6" SMAW allow
      // a wall of 0.85".
      runChecks(flags, WALL_CHECKS, { weld, thickness, qualified }, about)
      for (const { stamp, status } of lapsed) {
        // Another welder of the team, who is current, may have welded this process.
        const isTheirs = team.some(member => member.stamp === stamp)
        // A lapse is told if its welder is in this team and the best choice for the process has
        // lapsed too. If D1 lapsed in SMAW but D2 is current, nothing is said of SMAW.
        if (!isTheirs || !qualified.some(one => one.process === status.process && hasLapsed(one, lapsed))) continue
        runChecks(flags, LAPSE_CHECKS, { weld, stamp, status, months }, { ...about, stamp })
      }
    }

    runChecks(flags, INSPECTION_CHECKS, subject, about)
    // Examinations without a result; they are told after the open rejects, and without asking for
    // a concession.
    const pending = (weld.exams ?? []).filter(({ result }) => !result)
    for (const exam of openRejects(weld))
      runChecks(flags, EXAM_CHECKS, { weld, exam, concession: concession(weld, exam) }, about)
    for (const exam of pending) runChecks(flags, EXAM_CHECKS, { weld, exam }, about)
  }
}

/** Of the welders and WPSs that the project's welds name. */
function checkLimits(
  db: CheckedRecords,
  flags: QcFlag[],
  teams: ReadonlySet<string | undefined>,
  procedures: ReadonlySet<string | undefined>,
): void {
  // The sets below hold a stamp or a register row once, however many welds name it, so a limit is
  // told once and not weld by weld.
  const welders = welderByStamp(db.welders)
  for (const stamp of new Set([...teams].flatMap(weldersOf)))
    for (const row of welders.get(stamp)?.quals ?? [])
      for (const limit of unreadLimits(row, MOST_OF_WELDER))
        runChecks(flags, LIMIT_CHECKS, { of: `Welder ${stamp} ${row.process}`, limit }, { stamp })
  const wpsOf = wpsNamed(db.wps)
  for (const { number, thkMin, thkMax, diaQual } of new Set([...procedures].flatMap(name => wpsOf(name) ?? [])))
    for (const limit of unreadLimits({ minThk: thkMin, maxThk: thkMax, diaQual }))
      runChecks(flags, LIMIT_CHECKS, { of: `WPS ${number}`, limit }, { view: 'wps' })
}

/** By weld id, the lapsed qualifications under which the weld was made. */
type Lapses = Map<string, Lapse[]>

/**
 * The status carries the process, so a welder with lapses in two processes has two entries for one
 * weld.
 */
interface Lapse {
  stamp: string
  status: ContinuityStatus
}

/**
 * Shared by all welds without a lapse and recognised by identity, so nothing may be pushed into
 * it.
 */
const NONE: Lapse[] = []

function lapsesByWeld(welders: WelderRecord[], clock: ContinuityClock): Lapses {
  const lapses: Lapses = new Map()
  for (const welder of welders) {
    const { stamp } = welder
    for (const qual of welder.quals) {
      // A qualification may have lapsed more than once: `before` holds the earlier lapses, and the
      // welds of each are affected as much as those of the last.
      const last = clock(welder, qual)
      for (const status of [...last.before, last])
        for (const weldId of status.affected) {
          const known = lapses.get(weldId) ?? []
          // Two tests in one process lapse together.
          if (known.some(lapse => lapse.stamp === stamp && lapse.status.process === status.process)) continue
          known.push({ stamp, status })
          lapses.set(weldId, known)
        }
    }
  }
  return lapses
}

/** Examined welds and rejects of each welder; a weld by two counts for both. */
function countRepairs() {
  const welders = new Map<string, { examined: number; rejects: number }>()
  const add = (weld: WeldRecord) => {
    // A weld without a result is left out of both numbers, so it does not thin the rate.
    if (!isExamined(weld)) return
    for (const stamp of weldersOf(weld.welders)) {
      const count = welders.get(stamp) ?? { examined: 0, rejects: 0 }
      count.examined++
      if (isReject(weld)) count.rejects++
      welders.set(stamp, count)
    }
  }
  // The map is filled by `add` and is complete only after the last weld, which is when the rates
  // are read from it.
  return { add, welders }
}

/**
 * The numbers overlap and do not add up to the total: a weld can be welded, selected and examined
 * at once, or examined without being selected.
 */
export interface Summary {
  total: number
  welded: number
  selected: number
  examined: number
  rejects: number
  /** Percent, not rounded; 0 when nothing is examined. */
  repairRate: number
  holds: number
  ndeExcluded: number
}

/** The dashboard's numbers. */
export function summary(db: CheckedRecords, projectId: string): Summary {
  // An unknown project gives undefined here and no welds below, so the numbers come out as 0.
  const ruleOf = ndeRules(db.projects.find(({ id }) => id === projectId))
  const welds = db.welds.filter(weld => weld.projectId === projectId)
  const examined = welds.filter(isExamined)
  // Counted among the examined alone, which keeps the rate at 100% or less: 2 rejects of 3
  // examined are 66.7%.
  const rejects = examined.filter(isReject).length
  return {
    total: welds.length,
    welded: welds.filter(weld => validDate(weld.weldDate)).length,
    selected: welds.filter(weld => weld.ndeSelected).length,
    examined: examined.length,
    rejects,
    repairRate: repairRate(rejects, examined.length),
    holds: welds.filter(weld => weld.hold).length,
    ndeExcluded: welds.filter(weld => ruleOf(weld).excluded).length,
  }
}
