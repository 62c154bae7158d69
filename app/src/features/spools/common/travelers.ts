// How far each spool is: the state of its steps, where it is now, and whether it has left.
import type { Project } from '../../../base/kernel/common/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { SignedStep, SpoolRecord } from './records.ts'
import { spoolKeys, weldsBySpool } from './spool-welds.ts'
import { type SpoolStage, spStages } from './stages.ts'
import { type StepStatus, spAuto } from './steps-from-log.ts'

export interface TravelerStep extends StepStatus {
  stage: SpoolStage
  /** Its sign-off, or the mark that it is not needed. */
  signed?: SignedStep
}

export interface Traveler {
  /** Of its spool. */
  id: string
  spool: SpoolRecord
  /** In the order of the weld log, field welds among them. */
  welds: readonly WeldRecord[]
  steps: readonly TravelerStep[]
  complete: number
  /** The first step that is not complete. */
  now?: SpoolStage
  /** Loaded out, perhaps with other steps still open. */
  isShipped: boolean
}

export const isComplete = ({ state }: StepStatus): boolean => state === 'done' || state === 'na'

export const signedStep = (spool: SpoolRecord, { k }: SpoolStage): SignedStep | undefined => spool[`st_${k}`]

/** One for each spool, in their order. */
export function travelersOf(
  spools: readonly SpoolRecord[],
  welds: readonly WeldRecord[],
  project: Project,
): Traveler[] {
  const keyOf = spoolKeys(welds)
  const bySpool = weldsBySpool(welds, keyOf)
  const stages = spStages(project.settings)
  const fromLog = spAuto(project)
  return spools.map(spool => {
    const own = bySpool.get(keyOf(spool)) ?? []
    const steps = stages.map((stage): TravelerStep => {
      const signed = signedStep(spool, stage)
      if (signed) return { stage, signed, ...signedStatus(signed) }
      return { stage, ...(stage.fromLog ? fromLog(own, stage.k) : { state: 'todo', text: '' }) }
    })
    return {
      id: spool.id,
      spool,
      welds: own,
      steps,
      complete: steps.filter(isComplete).length,
      now: steps.find(step => !isComplete(step))?.stage,
      isShipped: isComplete(steps.at(-1)!),
    }
  })
}

function signedStatus({ na, note, date, by, waived }: SignedStep): StepStatus {
  if (na) return { state: 'na', text: `not required${note && ` — ${note}`}` }
  return { state: 'done', text: [date, by].filter(Boolean).join(' · ') + (waived ? ' (override)' : '') }
}
