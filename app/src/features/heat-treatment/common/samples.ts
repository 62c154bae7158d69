// Where a rule asks for hardness tests or PMI on a share of the welds, the share decides and not each weld.
import { validDate } from '../../../base/kernel/common/days.ts'
import { shareOf } from '../../welding/common/nde-lots.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { HeatRequirement, HeatStatus } from './heat-treatment.ts'

/** All welds under one rule. */
export interface Sample {
  method: SampledMethod
  rule: string
  pct: number
  /** Those that are welded, and treated if they need it: hardness is tested afterwards. */
  count: number
  /** Examined, whatever the result. */
  done: number
}

const METHODS = ['ht', 'pmi'] as const
type SampledMethod = (typeof METHODS)[number]

export const isOfEachWeld = (asked: { pct: number } | undefined): boolean => asked !== undefined && asked.pct >= 100

const keyOf = (method: SampledMethod, { pct, rule }: NonNullable<HeatRequirement[SampledMethod]>): string =>
  `${method}|${pct}|${rule}`

/** Weld by weld, for who goes through the welds anyway. */
export function startSamples() {
  const samples = new Map<string, Sample>()
  return {
    add({ weldDate }: WeldRecord, status: HeatStatus): void {
      if (!validDate(weldDate)) return
      for (const method of METHODS) {
        const asked = status.req[method]
        if (!asked || (method === 'ht' && status.pwht === 'due')) continue
        const key = keyOf(method, asked)
        const sample = samples.get(key) ?? { method, rule: asked.rule, pct: asked.pct, count: 0, done: 0 }
        samples.set(key, sample)
        sample.count++
        if (status[method] !== 'due') sample.done++
      }
    },
    all: (): Sample[] => [...samples.values()],
    isComplete(key: string): boolean {
      const sample = samples.get(key)
      return sample !== undefined && !isShort(sample)
    },
  }
}

/** So many welds more have to be examined. */
export const lacking = ({ done, count, pct }: Sample): number => Math.max(0, shareOf(count, pct) - done)

export const isShort = (sample: Sample): boolean => lacking(sample) > 0

/** Once a share is examined, the other welds need nothing. Without `isComplete` nobody waits for any share. */
export function beyondSamples(status: HeatStatus, isComplete: (sample: string) => boolean = () => true): HeatStatus {
  const isSpared = (method: SampledMethod) => {
    const asked = status.req[method]
    return status[method] === 'due' && asked && !isOfEachWeld(asked) && isComplete(keyOf(method, asked))
  }
  return { ...status, ...(isSpared('ht') && { ht: 'na' }), ...(isSpared('pmi') && { pmi: 'na' }) }
}
