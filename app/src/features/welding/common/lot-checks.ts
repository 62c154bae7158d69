// What the checks find on an NDE lot, and on a welder's repair rate.

import { percent } from '../../../trade/typed-values.ts'
import type { Check } from './checks.ts'
import { lotLabel, type NdeLot, requiredCount } from './nde-lots.ts'
import type { WithSettings } from './nde-rules.ts'
import { type ProgressiveNeed, progressiveNeeds, sampleSize } from './progressive.ts'
import { isSelected } from './results.ts'

interface LotCase {
  lot: NdeLot
  label: string
  required: number
  /** Selected at random; progressive examinations do not count. */
  sampled: number
  unselected: number
  /** Of these, how many remain for the random sample once every reject has its progressive examinations. */
  free: number
  /** The whole lot is to be examined. */
  fullLot: boolean
  needs: ProgressiveNeed[]
}

export function lotCase(lot: NdeLot): LotCase {
  const unselected = lot.welds.filter(weld => !isSelected(weld)).length
  // Nobody can select more welds than the lot has left.
  let free = unselected
  const { needs, fullLot } = progressiveNeeds(lot)
  for (const need of needs) {
    need.missing = Math.min(need.missing, free)
    free -= need.missing
  }
  return {
    lot,
    label: lotLabel(lot),
    required: requiredCount(lot),
    sampled: sampleSize(lot),
    unselected,
    free,
    fullLot,
    needs,
  }
}

export const LOT_CHECKS: Check<LotCase>[] = [
  {
    basis: 'ASME B31.3, 341.4.1(b), or the percentage of the client specification',
    severity: 'medium',
    category: 'NDE %',
    // A lot that is examined whole has no random sample to complete.
    when: ({ fullLot, sampled, required, free }) => !fullLot && free > 0 && sampled < required,
    message: ({ label, sampled, required, lot: { rule, welds } }) =>
      `${label}: ${sampled} of ${required} required ${rule.method} examinations selected (${rule.pct}% of ${welds.length} welds)`,
    // The joints of yesterday are in the lots of all eight who welded them.
    group: ({ lot: { rule } }) => (rule.pct >= 100 ? 'whole-lots' : undefined),
    groupMsg: () => '{n} lots are examined whole, and not all of their welds are selected yet',
    groupLeads: { groupTo: { view: 'lots' } },
  },
  {
    basis: 'ASME B31.3, 341.3.4: a reject in the second tier',
    severity: 'critical',
    category: 'Progressive NDE',
    when: ({ fullLot, unselected }) => fullLot && unselected,
    message: ({ label, unselected }) =>
      `${label}: a second-tier progressive reject requires 100% examination of the lot — ${unselected} weld(s) not yet selected`,
  },
]

export const REJECT_CHECKS: Check<{ label: string; need: ProgressiveNeed }>[] = [
  {
    basis: 'ASME B31.3, 341.3.4: two more of the lot for each reject',
    severity: 'high',
    category: 'Progressive NDE',
    when: ({ need }) => need.missing,
    message: ({ label, need: { weldNo, missing, tier } }) =>
      `${label}: reject on weld ${weldNo} needs ${missing} more progressive examination(s) (tier ${tier + 1})`,
    group: ({ need }) => `progressive|${need.weldId}`,
    groupMsg: ({ need }) =>
      `Reject on weld ${need.weldNo} needs more progressive examinations in the lots of {n} welders`,
  },
]

interface RepairCase {
  stamp: string
  examined: number
  rejects: number
  /** Percent. */
  limit: number
}

export const REPAIR_CHECKS: Check<RepairCase>[] = [
  {
    basis: 'The alert level of the project rules',
    severity: 'high',
    category: 'Repair rate',
    when: ({ rejects, examined, limit }) => rejects && repairRate(rejects, examined) > limit,
    message: ({ stamp, rejects, examined, limit }) =>
      `Welder ${stamp}: repair rate ${repairRate(rejects, examined).toFixed(1)}% (${rejects} of ${examined} examined) is above the ${limit}% limit`,
  },
]

/** Percent; a repair rate above it is flagged. */
export function repairLimit(project: WithSettings): number {
  return percent(project?.settings?.repairAlertPct) ?? 5
}

/** Percent; 0 when nothing is examined. */
export function repairRate(rejects: number, examined: number): number {
  return examined ? (rejects * 100) / examined : 0
}
