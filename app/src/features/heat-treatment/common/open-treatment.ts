// Which welds still need heat treatment, hardness tests or PMI before their system can be tested or handed over.
import type { Project } from '../../../base/kernel/common/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { heatReqs, heatStatus } from './heat-treatment.ts'
import { beyondSamples, startSamples } from './samples.ts'

/** For the welds of a project. */
export function openTreatment(project: Project, all: readonly WeldRecord[]) {
  const reqOf = heatReqs(project)
  let samples: ReturnType<typeof startSamples> | undefined
  function sampled() {
    if (samples) return samples
    samples = startSamples()
    for (const weld of all) samples.add(weld, heatStatus(project, weld, reqOf(weld)))
    return samples
  }
  return {
    isNeeded(weld: WeldRecord): boolean {
      const { pwht, ht, pmi } = reqOf(weld)
      return Boolean(pwht || ht || pmi)
    },
    /** "PWHT", "HT" and "PMI", as far as they are due or rejected. What is asked of a share of the welds is due only until that is complete. */
    open(weld: WeldRecord): string[] {
      const req = reqOf(weld)
      if (!req.pwht && !req.ht && !req.pmi) return []
      const status = heatStatus(project, weld, req)
      const { pwht, ht, pmi } = beyondSamples(status, sample => sampled().isComplete(sample))
      return Object.entries({ PWHT: pwht, HT: ht, PMI: pmi })
        .filter(([, state]) => state === 'due' || state === 'reject')
        .map(([method]) => method)
    },
  }
}
