// Steps that the weld log tells: how many of a spool's welds are through with each, and what went wrong.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { heatReqs, heatStatus } from '../../heat-treatment/common/heat-treatment.ts'
import { beyondSamples } from '../../heat-treatment/common/samples.ts'
import { hasFailedVisual, isCutOut } from '../../welding/common/cut-out.ts'
import { isAccepted } from '../../welding/common/examinations.ts'
import { ndeRules } from '../../welding/common/nde-rules.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { standingExams } from '../../welding/common/results.ts'
import { shopWelds } from './spool-welds.ts'
import type { StageKey } from './stages.ts'

/** Not needed; to do; begun; complete; or with something rejected. */
export type StepState = 'na' | 'todo' | 'partial' | 'done' | 'bad'

export interface StepStatus {
  state: StepState
  text: string
}

interface LogStep {
  /** The welds that need it; all without it. */
  needs?: (weld: WeldRecord) => boolean
  isDone: (weld: WeldRecord) => boolean
  isBad?: (weld: WeldRecord) => boolean
  /** Says how many are bad. */
  trouble?: (count: number) => string
  /** "3/5 welded" */
  what: string
}

const isWelded = ({ weldDate }: WeldRecord): boolean => validDate(weldDate)

const isOpen = (state: string): boolean => state === 'due' || state === 'reject'

/** For all spools of a project: the welds of one line class and material share their rules. */
export function spAuto(project: Project): (welds: readonly WeldRecord[], step: StageKey) => StepStatus {
  const ruleOf = ndeRules(project)
  const reqOf = heatReqs(project)
  /** Where all welds are examined, none has to be selected first. */
  const isForNde = (weld: WeldRecord): boolean => {
    const rule = ruleOf(weld)
    return weld.ndeSelected === true || (!rule.excluded && rule.pct === 100)
  }
  /** A reject that a later accept has closed is none any more. */
  const examsOf = (weld: WeldRecord): ExamEntry[] => standingExams(weld, isForNde(weld))
  /** Of a sample, only the welds that were tested tell something. */
  const heatStates = (weld: WeldRecord) => {
    const { pwht, ht, pmi } = beyondSamples(heatStatus(project, weld, reqOf(weld)))
    return [pwht, ht, pmi]
  }

  const steps: Partial<Record<StageKey, LogStep>> = {
    fitup: {
      isDone: weld => weld.fitUp === 'Accept' || isWelded(weld),
      isBad: ({ fitUp }) => fitUp === 'Reject',
      trouble: count => `${plural(count, 'fit-up')} rejected`,
      what: 'fit up',
    },
    weld: { isDone: isWelded, what: 'welded' },
    vt: {
      isDone: weld => weld.visual === 'Accept' || isCutOut(weld),
      isBad: hasFailedVisual,
      trouble: count => `${plural(count, 'weld')} failed visual`,
      what: 'visual accepted',
    },
    nde: {
      needs: weld => !weld.ndeExcluded && (isForNde(weld) || Boolean(weld.exams?.length)),
      isDone: weld => examsOf(weld).every(isAccepted),
      isBad: weld => examsOf(weld).some(({ result }) => result === 'Reject'),
      trouble: count => `${plural(count, 'NDE reject')} open`,
      what: 'NDE accepted',
    },
    pwht: {
      needs: weld => heatStates(weld).some(state => state !== 'na'),
      isDone: weld => !heatStates(weld).some(isOpen),
      isBad: weld => heatStates(weld).includes('reject'),
      trouble: count => `${plural(count, 'reject')} (hardness or PMI)`,
      what: 'PWHT/HT/PMI done',
    },
  }
  return (welds, step) => statusOf(shopWelds(welds), steps[step]!)
}

function statusOf(welds: readonly WeldRecord[], { needs, isDone, isBad, trouble, what }: LogStep): StepStatus {
  if (welds.length === 0) return { state: 'todo', text: 'no welds on this spool in the weld log' }
  const counted = needs ? welds.filter(needs) : welds
  const bad = isBad ? counted.filter(isBad).length : 0
  if (bad > 0) return { state: 'bad', text: trouble!(bad) }
  if (counted.length === 0) return { state: 'na', text: `no ${what.replace(/ (?:accepted|done)$/, '')} required` }
  const done = counted.filter(isDone).length
  const state = done === counted.length ? 'done' : done > 0 ? 'partial' : 'todo'
  return { state, text: `${done}/${counted.length} ${what}` }
}
