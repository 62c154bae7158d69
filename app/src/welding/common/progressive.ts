// Progressive examination after ASME B31.3, 341.3.4: each rejected weld calls for two more of its
// lot, a reject among those for two more again, and a reject among these for the whole lot.
import type { NdeLot } from './nde-lots.ts'
import type { NdeTier, WeldRecord } from './records.ts'
import { isReject } from './results.ts'

/** Examinations that each reject calls for. */
const FOLLOW_UP = 2

export interface ProgressiveNeed {
  weldId: string
  weldNo: string
  /** Tier of the reject; those that it calls for are one higher. */
  tier: 0 | 1
  /** Progressive examinations that are not yet selected. */
  missing: number
}

export function progressiveNeeds(lot: Pick<NdeLot, 'welds'>): { needs: ProgressiveNeed[]; fullLot: boolean } {
  const rejects = lot.welds.filter(weld => weld.ndeSelected && isReject(weld))
  if (!rejects.length) return { needs: [], fullLot: false }

  const selectedFor = new Map<string, number>()
  for (const { progressiveOf, ndeSelected, ndeResult } of lot.welds) {
    // Nobody will examine a weld whose selection was cleared before it had a result.
    if (!progressiveOf || !(ndeSelected || ndeResult)) continue
    selectedFor.set(progressiveOf, (selectedFor.get(progressiveOf) ?? 0) + 1)
  }
  const needs: ProgressiveNeed[] = []
  for (const reject of rejects) {
    const tier = tierOf(reject)
    if (tier > 1) continue
    const missing = Math.max(0, FOLLOW_UP - (selectedFor.get(reject.id) ?? 0))
    needs.push({ weldId: reject.id, weldNo: reject.weldNo ?? '', tier: tier === 0 ? 0 : 1, missing })
  }
  return { needs, fullLot: needs.length < rejects.length }
}

/** A weld selected without a tier belongs to the random sample. */
function tierOf(weld: Pick<WeldRecord, 'ndeTier'>): NdeTier {
  return (Number(weld.ndeTier) || 0) as NdeTier
}

/** Progressive examinations and those of a whole lot do not count toward its random sample. */
export function isRandomSample(weld: Pick<WeldRecord, 'ndeSelected' | 'ndeTier'>): boolean {
  return Boolean(weld.ndeSelected) && tierOf(weld) === 0
}

const TIERS = ['random', 'progressive 1', 'progressive 2', '100% lot']

/** How a weld came to be selected, in a word or two. */
export const tierName = (tier: number | undefined): string => TIERS[tier ?? 0] ?? ''
