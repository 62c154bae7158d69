// The project's quality figures, worked out with its findings.
import { today } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { mostSevereFirst } from '../../../base/kernel/common/severity.ts'
import { atOnce, type Steps } from '../../../base/kernel/common/steps.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { allFlags } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { weldFlags } from '../../welding/window/weld-flags.ts'
import { type Kpi, kpis } from '../common/kpis.ts'
import { qualityFlags } from '../common/quality-flags.ts'

/** By project, with the findings that they count. */
const made = new Map<string, { found: readonly QcFlag[]; figures: Kpi[] }>()

/** Every change has the welds checked again. Until that is done the figures stay as they are, and no screen waits. */
function* figuresInSteps(): Steps<Kpi[]> {
  const { id } = proj()
  const found = weldFlags()
  const last = made.get(id)
  if (last?.found === found) return last.figures
  const figures = yield* kpis(db, id, today(), found)
  made.set(id, { found, figures })
  return figures
}

export const qualityFigures = (): Kpi[] => atOnce(figuresInSteps())

/** For what leaves the app: it waits for the checks. */
export function finalFigures(): Kpi[] {
  allFlags()
  return qualityFigures()
}

/** What the quality system itself finds, beside the findings on welds. Most severe first. */
export const managementFlags = (): QcFlag[] => atOnce(flagsInSteps())

function* flagsInSteps(): Steps<QcFlag[]> {
  const figures = yield* figuresInSteps()
  return mostSevereFirst(qualityFlags(db, proj(), today(), figures))
}

export const installQualityFigures = (): void => void EXT.flags.push(flagsInSteps)
