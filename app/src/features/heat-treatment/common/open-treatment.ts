// Which welds still need heat treatment, hardness tests or PMI before their system can be tested or handed over.
import type { Project } from '../../../base/kernel/common/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { heatReqs, heatStatus } from './heat-treatment.ts'
import { startPmiSamples } from './pmi-samples.ts'

/** For the welds of a project. */
export function openTreatment(project: Project, all: readonly WeldRecord[]) {
  const reqOf = heatReqs(project)
  let samples: ReturnType<typeof startPmiSamples> | undefined
  function sampled() {
    if (samples) return samples
    samples = startPmiSamples()
    for (const weld of all) samples.add(weld, reqOf(weld))
    return samples
  }
  return {
    isNeeded(weld: WeldRecord): boolean {
      const { pwht, ht, pmi } = reqOf(weld)
      return Boolean(pwht || ht || pmi)
    },
    /** "PWHT", "HT" and "PMI", as far as they are due or rejected. A sample of PMI is due only until it is complete. */
    open(weld: WeldRecord): string[] {
      const req = reqOf(weld)
      if (!req.pwht && !req.ht && !req.pmi) return []
      const { pwht, ht, pmi } = heatStatus(project, weld, req)
      return Object.entries({ PWHT: pwht, HT: ht, PMI: pmi === 'due' ? sampled().state(req, pmi) : pmi })
        .filter(([, state]) => state === 'due' || state === 'reject')
        .map(([method]) => method)
    },
  }
}
