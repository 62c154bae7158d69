// What the checks find on heat treatment, hardness and PMI.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Project, QcFlag } from '../../../base/kernel/common/records.ts'
import { atOnce, inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { type Check, type Concession, runChecks } from '../../welding/common/checks.ts'
import { shareOf } from '../../welding/common/nde-lots.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { standing } from '../../welding/common/results.ts'
import { no } from '../../welding/common/weld-checks.ts'
import {
  examsBy,
  type HeatRequirement,
  type HeatStatus,
  heatReqs,
  heatStatus,
  lastRepair,
  metalsOf,
  unreadableHardness,
} from './heat-treatment.ts'
import { isOfEachWeld, isShort, type Sample, startSamples } from './samples.ts'
import { type HeatMethod, hardnessFault, limitText, missesHardness, shortSoak, soakProblem } from './treatment-exams.ts'

const category = 'PWHT / HT / PMI'
/** The screen that deals with all of these. */
const view = 'heat'

/**
 * One weld with its status, built in heatFlagsInSteps for the HEAT_CHECKS. `isConceded` is a
 * function, so a concession is looked up only once a check has found a rejection.
 */
interface HeatCase extends HeatStatus {
  weld: WeldRecord
  /** What the last heat treatment lacks, though it was accepted. */
  soakFault?: string
  /** The client accepts what this method has rejected. */
  isConceded: (method: HeatMethod) => boolean
}

/**
 * PMI that is due is not reported here, not even at 100%: SAMPLE_CHECKS tells it from the totals,
 * as it does for hardness asked of a share.
 */
const HEAT_CHECKS: Check<HeatCase>[] = [
  {
    basis: 'ASME B31.3, 331: heat treatment by material and thickness',
    severity: 'high',
    category,
    when: ({ pwht }) => pwht === 'due',
    message: ({ weld, req }) =>
      `Weld ${no(weld)} needs PWHT (${ruleName(req)}) — ${wasTreated(weld) ? `none since it was ${newMetal(weld)}` : 'none recorded'}`,
    // The key splits welds without a PWHT result from those whose treatment no longer counts.
    // groupMsg words the whole group from one case, so the welds of a group must agree on
    // wasTreated.
    group: ({ weld }) => (wasTreated(weld) ? 'pwht-again' : 'pwht-due'),
    groupMsg: ({ weld }) =>
      `{n} weld(s) need PWHT and have none ${wasTreated(weld) ? 'since they were welded or rejected' : 'recorded'}`,
  },
  {
    basis: 'ASME B31.3, 331',
    severity: 'high',
    category,
    when: ({ pwht, isConceded }) => pwht === 'reject' && !isConceded('PWHT'),
    message: ({ weld }) => `Weld ${no(weld)}: PWHT record rejected — re-treat and record`,
  },
  {
    basis: 'ASME B31.3, 331.1: a report may have come before its rule, and its accept is that of the furnace',
    severity: 'medium',
    category,
    when: ({ soakFault }) => soakFault,
    message: ({ weld, soakFault }) => `Weld ${no(weld)}: ${soakFault}`,
  },
  {
    basis: 'ASME B31.3, 331.1.7: hardness shows that the heat treatment did its work, so it is tested after it',
    severity: 'medium',
    category,
    // Waits until PWHT is no longer due, since an earlier test would prove nothing about the
    // treatment. A rule with a pct of 10 fails isOfEachWeld, so its welds are not named one by
    // one.
    when: ({ ht, pwht, req }) => ht === 'due' && pwht !== 'due' && isOfEachWeld(req.ht),
    message: ({ weld, req }) => `Weld ${no(weld)} needs a hardness test (max ${limitText(req)}) — none recorded`,
    group: () => 'ht-due',
    groupMsg: () => '{n} weld(s) need hardness testing',
  },
  {
    basis: 'ASME B31.3, 331.1.7',
    severity: 'high',
    category,
    when: ({ ht, isConceded }) => ht === 'reject' && !isConceded('HT'),
    message({ weld, req }) {
      const fault = hardnessFault(weld, req)
      // The report may say no more than "Rejected".
      return fault
        ? `Weld ${no(weld)}: hardness ${fault.text}`
        : `Weld ${no(weld)}: hardness rejected${req.ht?.max ? ` (limit ${limitText(req)})` : ''}`
    },
  },
  {
    basis: 'A reading in another scale tells nothing until it is converted',
    severity: 'medium',
    category,
    when: ({ weld, req }) => req.ht?.max !== undefined && unreadableHardness(weld, req.ht.scale),
    message: ({ weld, req }) =>
      `Weld ${no(weld)}: hardness "${unreadableHardness(weld, req.ht?.scale)}" cannot be compared with the ${limitText(req)} limit`,
  },
  {
    basis: 'The material is not the one that the design calls for',
    severity: 'high',
    category,
    when: ({ pmi, isConceded }) => pmi === 'reject' && !isConceded('PMI'),
    message: ({ weld }) => `Weld ${no(weld)}: PMI shows the wrong material — NCR and replace`,
  },
]

/**
 * Tells what made an earlier PWHT result void. The dates are compared as text: an empty `rejected`
 * sorts below the weld date, and then the weld date is told. `weldDate` can be asserted because
 * heatFlagsInSteps skips welds without a valid one.
 */
const newMetal = (weld: WeldRecord): string => {
  const rejected = lastRepair(weld)
  return rejected >= weld.weldDate! ? `rejected on ${rejected}` : `welded on ${weld.weldDate}`
}

/**
 * An entry that was only begun has an empty result and does not count; a rejected one does.
 */
const wasTreated = (weld: WeldRecord): boolean => examsBy(weld, 'PWHT').some(({ result }) => result)

/** Where rules go by P-Number, a weld without one needs nothing, whatever its steel. */
const METAL_CHECKS: Check<WeldRecord>[] = [
  {
    basis: 'Nobody can tell whether it needs heat treatment',
    severity: 'medium',
    category,
    when: ({ pNo }) => !pNo?.trim(),
    message: weld =>
      `Weld ${no(weld)} has no P-No${weld.material ? ` (${weld.material})` : ''}, and the rules that go by it say nothing of the weld`,
    // One group for each material, because groupMsg names the material once for all its welds.
    // Those without a material share the key `no-p-no|`.
    group: ({ material = '' }) => `no-p-no|${material}`,
    groupMsg: ({ material }) =>
      `{n} weld(s)${material ? ` in ${material}` : ''} have no P-No, and the rules that go by it say nothing of them`,
  },
]

/**
 * Run after the loop over the welds, when the totals are complete. If shareOf asks for 2 and
 * `done` is 1, lacking gives 1 and the sample is short.
 */
const SAMPLE_CHECKS: Check<Sample>[] = [
  {
    basis: 'The share of welds that the client specification asks for',
    severity: 'medium',
    category,
    // Where all are tested for hardness, each that lacks it is told by itself.
    when: sample => isShort(sample) && !(sample.method === 'ht' && isOfEachWeld(sample)),
    message: ({ method, rule, done, count, pct }) =>
      `${method === 'ht' ? 'Hardness' : 'PMI'}${rule && ` (${rule})`}: ${done} of ${shareOf(count, pct)} required welds examined (${pct}% of ${count})`,
    // A sample that is short is a finding of its own.
    group: sample => (isOfEachWeld(sample) ? 'pmi-due' : undefined),
    // Can name PMI outright: a key is given only at 100%, and `when` has already dropped hardness
    // samples at 100%.
    groupMsg: () => '{n} PMI requirement(s) short',
  },
]

interface HeatRecords {
  projects: Project[]
  welds: WeldRecord[]
}

export const heatFlags = (db: HeatRecords, projectId: string): QcFlag[] => atOnce(heatFlagsInSteps(db, projectId))

export function* heatFlagsInSteps(
  db: HeatRecords,
  projectId: string,
  concession: Concession = () => undefined,
): Steps<QcFlag[]> {
  const project = db.projects.find(({ id }) => id === projectId)
  if (!project?.settings.heatRules?.length) return []
  const flags: QcFlag[] = []
  const samples = startSamples()

  const reqOf = heatReqs(project)
  // Rules that are switched off do not count, so a missing P-No is not raised when no active rule
  // goes by it.
  const goByPNo = project.settings.heatRules.some(rule => !rule.off && metalsOf(rule).pNos.length > 0)

  for (const part of inParts(db.welds)) {
    // Hands control back before each part, so that a long weld log is worked through in pieces;
    // `flags` and `samples` carry over.
    yield
    for (const weld of part) {
      if (weld.projectId !== projectId || !validDate(weld.weldDate)) continue
      const req = reqOf(weld)
      const about = { weldId: weld.id, weldNo: weld.weldNo, view }
      // Has to come before the exit below: a weld without a P-No may match no rule, and would then
      // leave the loop unreported.
      if (goByPNo && !req.pwht) runChecks(flags, METAL_CHECKS, weld, about)
      if (req.rules.length === 0) continue
      const status = heatStatus(project, weld, req)
      const soakFault = status.pwht === 'done' ? soakFaultOf(weld, req) : undefined
      // Each standing exam that rejects needs its own concession, and readings outside the limits
      // count as rejecting whatever result was chosen. `every` is true of an empty list, so the
      // answer has meaning only beside a 'reject' state, which is how the checks use it.
      const isConceded = (method: HeatMethod) =>
        standing(examsBy(weld, method))
          .filter(exam => exam.result === 'Reject' || missesHardness(exam, req))
          .every(exam => concession(weld, exam))
      runChecks(flags, HEAT_CHECKS, { weld, ...status, soakFault, isConceded }, about)
      samples.add(weld, status)
    }
  }
  for (const sample of samples.all()) runChecks(flags, SAMPLE_CHECKS, sample, { view })
  return flags
}

/** Of its last heat treatment. */
function soakFaultOf(weld: WeldRecord, req: HeatRequirement): string | undefined {
  // The temperature goes first, and the time is looked at only if that raises nothing. Empty
  // values end in `undefined`, so `soakFault` is either a text or absent.
  const { temp = '', hold = '' } = standing(examsBy(weld, 'PWHT')).at(-1) ?? {}
  return (temp && soakProblem(temp, [req])) || (hold && shortSoak(hold, req, weld.thk)) || undefined
}

const ruleName = (req: HeatRequirement) => req.rules.find(rule => rule.label)?.label ?? 'project heat rule'
