// Whose NDE still stands in the way of the pressure test, the handover and the turnover book.
import { isCutOut } from './cut-out.ts'
import { isAccepted } from './examinations.ts'
import { ndeRules, type WithSettings } from './nde-rules.ts'
import type { WeldRecord } from './records.ts'
import { standingExams } from './results.ts'
import { acceptedBefore } from './weld-checks.ts'

export interface OpenNde {
  isNeeded: (weld: WeldRecord) => boolean
  /**
   * A result is awaited, a reject by any method stands, or the accept is of the weld that was cut out here. Heat
   * treatment has checks of its own.
   */
  isOpen: (weld: WeldRecord) => boolean
}

/** For the welds of a project. */
export function openNde(project: WithSettings): OpenNde {
  const ruleOf = ndeRules(project)
  /** Where all welds are examined nobody need select them. */
  function isForLot(weld: WeldRecord): boolean {
    if (weld.ndeSelected) return true
    const rule = ruleOf(weld)
    return !rule.excluded && rule.pct >= 100
  }
  function isOpen(weld: WeldRecord): boolean {
    if (isCutOut(weld)) return false
    const { ndeResult = '', exams = [] } = weld
    const early = acceptedBefore(weld)
    if (early && early.method !== 'PWHT') return true
    // As most welds are: thousands take no time.
    if (exams.length === 0) return isForLot(weld) ? !isAccepted({ result: ndeResult }) : ndeResult === 'Reject'
    return standingExams(weld, isForLot(weld)).some(exam => exam.method !== 'PWHT' && !isAccepted(exam))
  }
  return { isOpen, isNeeded: weld => isForLot(weld) || isOpen(weld) }
}
