// Where a weld stands, in one word: the colour of its square on the weld map.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { ndeRules } from '../common/nde-rules.ts'
import type { WeldRecord } from '../common/records.ts'
import { isReject, openRejects } from '../common/results.ts'

/** In the order of the legend. */
export const WSTATE = {
  open: 'Not welded',
  welded: 'Welded',
  excluded: 'No NDE required',
  pending: 'NDE pending',
  accept: 'Accepted',
  reject: 'Rejected / repair',
  hold: 'On hold',
} as const

export type WeldState = keyof typeof WSTATE

/** The first that applies. */
export function weldStates(project: Project): (weld: WeldRecord) => WeldState {
  const ruleOf = ndeRules(project)
  return weld => {
    if (weld.hold) return 'hold'
    if (hasReject(weld)) return 'reject'
    if (weld.ndeResult === 'Accept') return 'accept'
    if (weld.ndeSelected) return 'pending'
    if (!validDate(weld.weldDate)) return 'open'
    return ruleOf(weld).excluded ? 'excluded' : 'welded'
  }
}

/** Rejected by its lot examination, also when that was repaired; by the visual; or by another one that still stands. */
export const hasReject = (weld: WeldRecord): boolean =>
  isReject(weld) || weld.visual === 'Reject' || openRejects(weld).length > 0
