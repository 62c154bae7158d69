// Progressive examination after ASME B31.3, 341.3.4: each rejected weld calls for two more of its
// lot, a reject among those for two more again, and a reject among these for the whole lot.
import type { NdeLot } from './nde-lots.ts'
import type { NdeTier, WeldRecord } from './records.ts'
import { isReject, isSelected } from './results.ts'

/** Examinations that each reject calls for. */
export const FOLLOW_UP = 2

export interface ProgressiveNeed {
  weldId: string
  weldNo: string
  /** Tier of the reject; those that it calls for are one higher. */
  tier: 0 | 1
  /** Progressive examinations that are not yet selected. */
  missing: number
}

/** Where every weld is examined anyway, nothing is left for a reject to call for. */
export function progressiveNeeds(lot: Pick<NdeLot, 'welds' | 'rule'>): { needs: ProgressiveNeed[]; fullLot: boolean } {
  const rejects = lot.rule.pct < 100 ? lot.welds.filter(isReject) : []
  if (!rejects.length) return { needs: [], fullLot: false }

  const selectedFor = new Map<string, number>()
  for (const weld of lot.welds) {
    // Nobody will examine a weld whose selection was cleared before it had a result.
    if (!(weld.ndeSelected || weld.ndeResult)) continue
    const answered = weld.progressiveOf || chosenByHand(tierOf(weld))
    selectedFor.set(answered, (selectedFor.get(answered) ?? 0) + 1)
  }
  const take = (answered: string, most: number): number => {
    const selected = selectedFor.get(answered) ?? 0
    const taken = Math.min(selected, most)
    selectedFor.set(answered, selected - taken)
    return taken
  }
  const needs: ProgressiveNeed[] = []
  for (const reject of rejects) {
    const tier = tierOf(reject)
    if (tier > 1) continue
    let missing = FOLLOW_UP - take(reject.id, FOLLOW_UP)
    missing -= take(chosenByHand(tier + 1), missing)
    needs.push({ weldId: reject.id, weldNo: reject.weldNo ?? '', tier: tier === 0 ? 0 : 1, missing })
  }
  return { needs, fullLot: needs.length < rejects.length }
}

/** An inspector may choose the further welds himself: those name no reject, and answer any of the tier before. */
const chosenByHand = (tier: number): string => `tier ${tier}`

/** A weld selected without a tier belongs to the random sample. */
function tierOf(weld: Pick<WeldRecord, 'ndeTier'>): NdeTier {
  return (Number(weld.ndeTier) || 0) as NdeTier
}

/** Progressive examinations and those of a whole lot do not count toward its random sample. */
export function isRandomSample(weld: Pick<WeldRecord, 'ndeSelected' | 'ndeResult' | 'ndeTier'>): boolean {
  return isSelected(weld) && tierOf(weld) === 0
}

/** How many of the lot's welds count toward its percentage. Where that is 100, every one does. */
export const sampleSize = ({ welds, rule }: Pick<NdeLot, 'welds' | 'rule'>): number =>
  welds.filter(rule.pct < 100 ? isRandomSample : isSelected).length

const TIERS = ['random', 'progressive 1', 'progressive 2', '100% lot']

/** How a weld came to be selected, in a word or two. */
export const tierName = (tier: number | undefined): string => TIERS[tier ?? 0] ?? ''

/** The selection that the name means; the random sample for any other. */
export const tierNamed = (name: string): NdeTier => Math.max(0, TIERS.indexOf(name.trim().toLowerCase())) as NdeTier
