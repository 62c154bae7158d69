// The eight figures that a project's quality is judged by. Each says what it counts.
import { daysTaken, validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import { percentOf } from '../../../base/kernel/common/percent.ts'
import type { Day, Project, QcFlag } from '../../../base/kernel/common/records.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import type { CheckedRecords } from '../../welding/common/evaluate.ts'
import { type NdeLot, startLots } from '../../welding/common/nde-lots.ts'
import { selectedShare } from '../../welding/common/nde-selection.ts'
import { isExamined, isReject } from '../../welding/common/results.ts'
import { isClosed } from './actions.ts'
import { competence } from './competence.ts'
import { TARGETS, type TargetKey, targets } from './plan.ts'
import type { QualityRecords } from './records.ts'

/**
 * One figure, ready to show. kpis builds it from three sources: label and unit come from TARGETS,
 * the target from the project's plan, value and detail from the measure. The text helpers further
 * down work from these fields alone, without the records.
 */
export interface Kpi {
  key: TargetKey
  label: string
  /** Nothing when there is nothing to measure. */
  value?: number
  unit: '%' | 'days'
  target: number
  /**
   * Which direction is good, derived from the side in TARGETS: a 'max' target gives 'low', a 'min'
   * target gives 'high'. It decides the comparison in judge and the sign in fmtTarget.
   */
  better: 'low' | 'high'
  /**
   * 'na' covers two cases: no value could be measured, or the plan holds a target that is not a
   * number. Such a figure is neither on target nor off it, so offTarget leaves it out and
   * resultsInWords names it under "no data".
   */
  status: 'good' | 'bad' | 'na'
  /** What was counted. */
  detail: string
}

export type QualityData = CheckedRecords & QualityRecords

/**
 * What a measure returns. It knows nothing of targets; kpis adds label, unit, target and status,
 * so a measure can change its way of counting without touching the judgement.
 */
interface Measured {
  value?: number
  detail: string
}

/** `weldFlags` are the findings of the QC checks on the project's welds, which cost too much to make them twice. */
export function* kpis(data: QualityData, projectId: string, day: Day, weldFlags: readonly QcFlag[]): Steps<Kpi[]> {
  const project = data.projects.find(({ id }) => id === projectId)
  // An unknown project gives an empty list before any weld is read.
  if (!project) return []
  const wanted = targets(project)
  // Delegating with yield* hands each pause of countWelds on to the caller, and gives the finished
  // counts back here. The weld figures share these counts, so the walk has to end before the
  // measures run.
  const welds = yield* countWelds(data, project, weldFlags)
  // The order of the entries in MEASURES is the order of the figures in the result, and so also
  // the order in which resultsInWords names them.
  return Object.entries(MEASURES).map(([name, measure]) => {
    const key = name as keyof typeof MEASURES
    const { label, unit, side } = TARGETS[key]
    const { value, detail } = measure({ data, project, day, welds })
    const target = wanted[key]
    const better = side === 'max' ? 'low' : 'high'
    return { key, label, value, unit, target, better, status: judge(value, target, better), detail }
  })
}

/**
 * The limit itself counts as met on both sides: a repair rate of 5 against a target of 5 is good,
 * and so is 98 for a 'min' target of 98. The first test must stay ahead of the comparison, because
 * a comparison with NaN is false and would report a mistyped target as 'bad' instead of 'na'.
 */
function judge(value: number | undefined, target: number, better: Kpi['better']): Kpi['status'] {
  if (value === undefined || Number.isNaN(target)) return 'na'
  return (better === 'low' ? value <= target : value >= target) ? 'good' : 'bad'
}

interface WeldCounts {
  examined: number
  rejects: number
  /**
   * Welds with a valid weld date. This is counted apart from examined, so neither of the two has
   * to be the larger.
   */
  welded: number
  /** Welded, with a problem of the welder or the WPS. */
  wrong: number
  lots: NdeLot[]
}

/** One way through the welds for all figures: reaching a record costs more than counting it. */
function* countWelds({ welds, wps }: QualityData, project: Project, weldFlags: readonly QcFlag[]): Steps<WeldCounts> {
  // Only critical and high findings on the welder or the WPS count against a weld. A finding
  // without a weldId cannot be tied to a weld and is passed over.
  const isProblem = ({ weldId, category, severity }: QcFlag) =>
    weldId && ['Welder', 'WPS'].includes(category) && ['critical', 'high'].includes(severity)
  // A set of weld ids, so a weld with three findings is still one wrong weld, and the test in the
  // loop is a lookup instead of a search through all flags.
  const problems = new Set(weldFlags.filter(isProblem).map(({ weldId }) => weldId))
  const lots = startLots(project, { wps })
  const counts = { examined: 0, rejects: 0, welded: 0, wrong: 0 }
  for (const part of inParts(welds)) {
    // Hands control back before each part, so the caller can do other work between parts of a long
    // list. The counts live in this generator and are complete only when it has run to its end.
    yield
    for (const weld of part) {
      if (weld.projectId !== project.id) continue
      // Stands before the date test on purpose: a weld without a valid weld date still goes to the
      // lots and can still count as examined. Only welded and wrong depend on the date.
      lots.add(weld)
      if (isExamined(weld)) {
        counts.examined++
        // Counted inside the examined branch, so rejects can never exceed examined, and the repair
        // rate has a numerator that is part of its denominator.
        if (isReject(weld)) counts.rejects++
      }
      if (!validDate(weld.weldDate)) continue
      counts.welded++
      // Reached only by welds that were just counted as welded, which keeps wrong at or below
      // welded and the difference in weldCompliance from going below zero.
      if (problems.has(weld.id)) counts.wrong++
    }
  }
  // The lots are read out only now, after every weld of the project has been added.
  return { ...counts, lots: lots.all() }
}

/**
 * Handed whole to each measure, which takes the parts it needs. Figures on welds use the finished
 * counts; the others filter their own records by project.
 */
interface Measuring {
  data: QualityData
  project: Project
  day: Day
  welds: WeldCounts
}

/**
 * The type asks for a measure for every key of TARGETS except reviewIntervalDays, which is a
 * target without a figure here. A new key in TARGETS therefore fails to compile until it gets a
 * measure or is excluded as well.
 */
const MEASURES: Record<Exclude<TargetKey, 'reviewIntervalDays'>, (given: Measuring) => Measured> = {
  repairRate({ welds: { rejects, examined } }) {
    return { value: percentOf(rejects, examined), detail: `${rejects} of ${examined} examined welds rejected` }
  },
  ndeCompletion({ welds: { lots } }) {
    // A lot counts whole or not at all: with three lots at 100 and one at 90, the figure is 3 of
    // 4, however close the fourth one is.
    const met = lots.filter(lot => selectedShare(lot) === 100)
    return {
      value: percentOf(met.length, lots.length),
      detail: `${met.length} of ${lots.length} NDE lots have their required examinations selected`,
    }
  },
  weldCompliance({ welds: { welded, wrong } }) {
    return {
      value: percentOf(welded - wrong, welded),
      detail: `${wrong} of ${welded} welds have a welder or WPS problem`,
    }
  },
  actionsOnTime({ data, project, day }) {
    // Which actions have come due: closed ones whatever their due date, and open ones only from
    // the day after it. On 2026-05-10 an open action due that same day is left out, while one due
    // on 2026-05-09 counts and lowers the figure. An action without a valid due date cannot be
    // judged and is left out altogether.
    const due = ofProject(data.actions, project.id).filter(
      action => validDate(action.due) && (isClosed(action) || action.due < day),
    )
    // Closing on the due date itself is on time. A closed action without a valid closing date
    // stays among the due ones but not among these, so it counts as not on time.
    const onTime = due.filter(
      action => isClosed(action) && validDate(action.closedDate) && action.closedDate <= action.due,
    )
    return {
      value: percentOf(onTime.length, due.length),
      detail: `${onTime.length} of ${due.length} actions that have come due were closed on time`,
    }
  },
  findingCloseDays({ data, project }) {
    // Only actions that carry an auditId are audit findings; other actions are left to
    // actionsOnTime.
    const closed = ofProject(data.actions, project.id).filter(action => action.auditId && isClosed(action))
    // Where daysTaken gives nothing, the empty array makes flatMap drop the entry, so it does not
    // enter the mean as a zero. The detail counts the times that remain, which can be fewer than
    // the closed findings.
    const times = closed.flatMap(({ raised, closedDate }) => daysTaken(raised, closedDate) ?? [])
    return { value: mean(times, 0), detail: plural(times.length, 'closed finding') }
  },
  clientResponseDays({ data, project }) {
    // Items for which no time can be worked out drop out in the same way as above. The mean keeps
    // one decimal, since its default target is 7 days against 30 for findings, and half a day
    // weighs more there.
    const times = ofProject(data.client, project.id).flatMap(({ date, responded }) => daysTaken(date, responded) ?? [])
    return { value: mean(times, 1), detail: plural(times.length, 'answered item') }
  },
  certCompliance({ data, project, day }) {
    const rows = competence(project, data.staff, day)
    // Any other status counts as in order; only 'missing' and 'expired' lower the figure. The base
    // is the rows that competence returns, not the number of people.
    const lacking = rows.filter(({ status }) => status === 'missing' || status === 'expired').length
    return {
      value: percentOf(rows.length - lacking, rows.length),
      detail: `${lacking} of ${rows.length} required certifications missing or expired`,
    }
  },
  auditsOnSchedule({ data, project, day }) {
    // Cancelled audits leave the count entirely. Completed ones count whatever their planned date,
    // and the rest from the planned day itself on, unlike open actions, which count only from the
    // day after. With two completed, one planned for today and one for next month, the figure is 2
    // of 3.
    const due = ofProject(data.audits, project.id).filter(
      ({ status, planned }) =>
        status !== 'Cancelled' && (status === 'Completed' || (validDate(planned) && planned <= day)),
    )
    const done = due.filter(({ status }) => status === 'Completed').length
    return { value: percentOf(done, due.length), detail: `${done} of ${due.length} due audits completed` }
  },
}

function mean(values: readonly number[], decimals: number): number | undefined {
  // Without this, 0 / 0 would give NaN. An undefined value makes judge answer 'na' and fmtVal
  // print a dash.
  if (values.length === 0) return undefined
  const scale = 10 ** decimals
  // Scaling up, rounding and scaling down keeps the wanted decimals: 2, 3 and 5 with one decimal
  // give 3.33…, then 33, then 3.3. judge compares this rounded figure, so the status agrees with
  // the number that is shown.
  return Math.round((values.reduce((sum, value) => sum + value, 0) / values.length) * scale) / scale
}

export const offTarget = (kpis: readonly Kpi[]): Kpi[] => kpis.filter(({ status }) => status === 'bad')

/**
 * The space belongs to the unit, because "6%" is written together and "12 days" apart. Both
 * formatters append it as it is.
 */
const unitOf = ({ unit }: Kpi): string => (unit === '%' ? '%' : ' days')

/**
 * Tests for a missing value and not for a falsy one, so a repair rate of 0 is printed as "0%" and
 * not as a dash.
 */
export const fmtVal = (kpi: Kpi): string =>
  kpi.value === undefined || kpi.value === null ? '—' : `${kpi.value}${unitOf(kpi)}`

/**
 * Turns the direction into a sign: the default repair rate gives "≤ 5%", weld compliance "≥ 98%",
 * and closing findings "≤ 30 days".
 */
export const fmtTarget = (kpi: Kpi): string => `${kpi.better === 'low' ? '≤' : '≥'} ${kpi.target}${unitOf(kpi)}`

/** "3 of 8 on target; off target: Weld repair rate 6% (target ≤ 5%); no data: Audits completed when due, …" */
export function resultsInWords(kpis: readonly Kpi[]): string {
  // groupBy creates no group for a status that does not occur, hence the empty defaults. Within a
  // group the figures keep the order of the list.
  const { good = [], bad = [], na = [] } = Object.groupBy(kpis, ({ status }) => status)
  const missed = bad.map(kpi => `${kpi.label} ${fmtVal(kpi)} (target ${fmtTarget(kpi)})`).join('; ')
  const unmeasured = na.map(({ label }) => label).join(', ')
  // An empty missed or unmeasured is an empty text, which && passes through, so its clause
  // vanishes together with its heading. The total counts every figure, including those without
  // data: with 3 good, 1 bad and 4 'na' it begins "3 of 8 on target".
  return `${good.length} of ${kpis.length} on target${missed && `; off target: ${missed}`}${unmeasured && `; no data: ${unmeasured}`}`
}
