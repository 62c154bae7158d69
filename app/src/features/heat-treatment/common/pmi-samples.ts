// Where a rule asks for PMI on a share of the welds, the share decides and not each weld.
import { validDate } from '../../../base/kernel/common/days.ts'
import { shareOf } from '../../welding/common/nde-lots.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { examsBy, type HeatRequirement, type HeatState } from './heat-treatment.ts'

/** All welds under one PMI rule. */
export interface PmiSample {
  rule: string
  pct: number
  /** Those that are welded. */
  count: number
  /** Examined, whatever the result. */
  done: number
}

type PmiRule = NonNullable<HeatRequirement['pmi']>

const keyOf = ({ pct, rule }: PmiRule): string => `${pct}|${rule}`

/** Weld by weld, for who goes through the welds anyway. */
export function startPmiSamples() {
  const samples = new Map<string, PmiSample>()
  return {
    add(weld: WeldRecord, { pmi }: HeatRequirement): void {
      if (!pmi || !validDate(weld.weldDate)) return
      const sample = samples.get(keyOf(pmi)) ?? { ...pmi, count: 0, done: 0 }
      samples.set(keyOf(pmi), sample)
      sample.count++
      if (examsBy(weld, 'PMI').some(exam => exam.result)) sample.done++
    },
    all: (): PmiSample[] => [...samples.values()],
    /** Once the share is examined, the other welds need nothing. */
    state({ pmi }: HeatRequirement, own: HeatState): HeatState {
      const sample = pmi && pmi.pct < 100 ? samples.get(keyOf(pmi)) : undefined
      return own === 'due' && sample && !isShort(sample) ? 'na' : own
    },
  }
}

export const isShort = ({ done, count, pct }: PmiSample): boolean => done < shareOf(count, pct)
