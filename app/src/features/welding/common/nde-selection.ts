// Proposes the welds to examine: for each lot its random sample, and what its rejects call for.
// Nothing is changed; who asks puts each pick on the weld that it names.
import { daysBetween } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { buildLots, type NdeLot, requiredCount } from './nde-lots.ts'
import { FOLLOW_UP, isRandomSample, progressiveNeeds, sampleSize } from './progressive.ts'
import type { NdeTier, WeldingRecords, WeldRecord } from './records.ts'
import { isSelected } from './results.ts'

export interface NdePick {
  weldId: string
  ndeTier: NdeTier
  /** The rejected weld that a progressive examination answers. */
  progressiveOf?: string
  ndeMethod: string
}

/** `random` gives numbers from 0 up to 1; the same ones give the same picks. */
export function autoSelect(
  db: Pick<WeldingRecords, 'welds' | 'wps'> & { projects: Project[] },
  projectId: string,
  random: () => number = Math.random,
): NdePick[] {
  const project = db.projects.find(({ id }) => id === projectId)
  const welds = ofProject(db.welds, projectId)
  const taken = new Set(welds.filter(isSelected).map(weld => weld.id))
  const sampledNow = new Set<string>()
  /** By the weld that was picked now, the reject that it answers. */
  const answersNow = new Map<string, string>()
  const picks: NdePick[] = []

  for (const lot of buildLots(project, welds, db)) {
    const pick = (weld: WeldRecord, ndeTier: NdeTier, progressiveOf?: string) => {
      taken.add(weld.id)
      if (ndeTier === 0) sampledNow.add(weld.id)
      if (progressiveOf) answersNow.set(weld.id, progressiveOf)
      picks.push({ weldId: weld.id, ndeTier, progressiveOf, ndeMethod: lot.method })
    }
    const shuffledFree = () =>
      shuffled(
        lot.welds.filter(weld => !taken.has(weld.id) && !weld.hold),
        random,
      )

    const { needs, fullLot } = progressiveNeeds(lot)
    if (fullLot) {
      for (const weld of shuffledFree()) pick(weld, 3)
      continue
    }
    // Eight weld a pipeline joint: what was picked for the first of them answers the reject in the lots of the others.
    const answered = answersNow.size > 0 ? lot.welds.flatMap(({ id }) => answersNow.get(id) ?? []) : []
    for (const need of needs) {
      const nearest = nearestInTime(shuffledFree(), lot, need.weldId)
      const missing = need.missing - answered.filter(reject => reject === need.weldId).length
      for (const weld of nearest.slice(0, Math.max(0, missing))) pick(weld, need.tier === 0 ? 1 : 2, need.weldId)
    }
    const sampled = lot.welds.filter(weld => isRandomSample(weld) || sampledNow.has(weld.id)).length
    const lacking = Math.max(0, requiredCount(lot) - sampled)
    for (const weld of shuffledFree().slice(0, lacking)) pick(weld, 0)
  }
  return picks
}

/**
 * How much of what a lot needs is selected, in per cent: its random sample, and what its rejects call for. All of it
 * once no weld is left to select.
 */
export function selectedShare(lot: Pick<NdeLot, 'welds' | 'rule'>): number {
  const unselected = lot.welds.filter(weld => !isSelected(weld)).length
  if (unselected === 0) return 100
  const { needs, fullLot } = progressiveNeeds(lot)
  const required = requiredCount(lot)
  const sampled = Math.min(required, sampleSize(lot))
  const [all, missing] = fullLot
    ? [lot.welds.length, unselected]
    : [required + FOLLOW_UP * needs.length, required - sampled + needs.reduce((sum, need) => sum + need.missing, 0)]
  return all === 0 ? 100 : (1 - missing / all) * 100
}

/** A welder's work of the same days is the likeliest to share the defect. */
function nearestInTime(welds: WeldRecord[], lot: NdeLot, rejectId: string): WeldRecord[] {
  const rejected = lot.welds.find(weld => weld.id === rejectId)?.weldDate ?? ''
  const distance = new Map(welds.map(weld => [weld, Math.abs(daysBetween(rejected, weld.weldDate ?? ''))]))
  return welds.sort((a, b) => distance.get(a)! - distance.get(b)!)
}

/** Fisher–Yates. */
function shuffled<T>(list: readonly T[], random: () => number): T[] {
  const copy = [...list]
  for (let last = copy.length - 1; last > 0; last--) {
    const other = Math.floor(random() * (last + 1))
    ;[copy[last], copy[other]] = [copy[other]!, copy[last]!]
  }
  return copy
}
