// The girth welds that still have to be selected: every crossing and tie-in, and each day's share of the others.
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { girthWeldShare } from '../../../trade/girth-weld-nde.ts'
import { shareOf } from '../../welding/common/nde-lots.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { girthWelds, isSelected } from './pipeline-findings.ts'
import type { PipelineSettings } from './records.ts'

/**
 * Marks nothing itself: the caller sets `ndeSelected`. `random` must stay below 1, or the index
 * could fall behind the last free weld.
 */
export function girthWeldsToSelect(
  settings: PipelineSettings | undefined,
  welds: readonly WeldRecord[],
  random: () => number = Math.random,
): WeldRecord[] {
  if (!settings?.on) return []
  const share = girthWeldShare(settings)
  const { tieIns, groups } = atOnce(girthWelds(share, welds))
  const isFree = ({ hold, ndeExcluded, visual }: WeldRecord) => !hold && !ndeExcluded && visual !== 'Reject'
  // A crossing or tie-in that is held, excluded or visually rejected is left out here, though
  // `pipelineFindings` goes on naming it.
  const picked = new Set(tieIns.filter(isFree))
  for (const made of groups.values()) {
    const free = made.filter(weld => !isSelected(weld) && !picked.has(weld) && isFree(weld))
    const had = made.filter(weld => isSelected(weld) || picked.has(weld)).length
    // A pick counts at once for the groups that follow, so a weld of two welders serves both. With
    // too few free welds the group stays short.
    for (let missing = shareOf(made.length, share.pct) - had; missing > 0 && free.length > 0; missing--)
      picked.add(free.splice(Math.floor(random() * free.length), 1)[0]!)
  }
  return [...picked]
}
