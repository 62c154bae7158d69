// Progressive examination after ASME B31.3, 341.3.4: each rejected weld calls for two more of its
// lot, a reject among those for two more again, and a reject among these for the whole lot.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { type NdeLot, requiredCount } from './nde-lots.ts'
import type { NdeRule } from './nde-rules.ts'
import type { ExamEntry, NdeTier, WeldRecord } from './records.ts'
import { isReject, isSelected, lotResult } from './results.ts'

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
  const takeBeyondSample = beyondSample(lot)
  const needs: ProgressiveNeed[] = []
  for (const reject of rejects) {
    const tier = tierOf(reject)
    if (tier > 1) continue
    let missing = FOLLOW_UP - take(reject.id, FOLLOW_UP)
    missing -= take(chosenByHand(tier + 1), missing)
    missing -= takeBeyondSample(reject, missing)
    needs.push({ weldId: reject.id, weldNo: reject.weldNo ?? '', tier: tier === 0 ? 0 : 1, missing })
  }
  return { needs, fullLot: needs.length < rejects.length }
}

/** An inspector may choose the further welds himself: those name no reject, and answer any of the tier before. */
const chosenByHand = (tier: number): string => `tier ${tier}`

/**
 * Reports do not say why a weld was examined. What a lot has beyond its random sample, and first examined after the
 * reject, answers it as well.
 */
function beyondSample(lot: Pick<NdeLot, 'welds' | 'rule'>): (reject: WeldRecord, most: number) => number {
  const sample = lot.welds.filter(isRandomSample)
  let left = Math.max(0, sample.length - requiredCount(lot))
  const free = new Set(left > 0 ? sample : [])
  return (reject, most) => {
    // A log may tell of the repaired weld alone.
    const since = firstDay(reject, ({ result }) => result === 'Reject') || firstDay(reject)
    if (!since) return 0
    const later = [...free].filter(weld => firstDay(weld) > since).slice(0, Math.min(most, left))
    for (const weld of later) free.delete(weld)
    left -= later.length
    return later.length
  }
}

/** On which the weld was examined for its lot. */
function firstDay(weld: WeldRecord, counts: (exam: ExamEntry) => unknown = ({ result }) => result): Day {
  const exams = [...(weld.ndeHistory ?? []), lotResult(weld)].filter(({ method }) => method === (weld.ndeMethod ?? ''))
  const days = exams.flatMap(exam => (counts(exam) && validDate(exam.date) ? exam.date : []))
  return days.sort()[0] ?? ''
}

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

/** The same of a weld. Where all are examined none was picked at random. */
export const selectionName = ({ ndeTier }: Pick<WeldRecord, 'ndeTier'>, rule: NdeRule): string =>
  !ndeTier && !rule.excluded && rule.pct >= 100 ? '100%' : tierName(ndeTier)

/** The selection that the name means; the random sample for any other. */
export const tierNamed = (name: string): NdeTier => Math.max(0, TIERS.indexOf(name.trim().toLowerCase())) as NdeTier
