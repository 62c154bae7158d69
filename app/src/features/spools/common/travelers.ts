// How far each spool is: the state of its steps, where it is now, and whether it has left.
import type { Project } from '../../../base/kernel/common/records.ts'
import type { CoatingReportRecord } from '../../coatings/common/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { coatingStatus, spCoatReports } from './coating-of-spools.ts'
import type { SignedStep, SpoolRecord } from './records.ts'
import { countsOnEachDrawing, spoolKeys, weldsBySpool } from './spool-welds.ts'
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
  /** Its number, with the drawing where each drawing counts its spools anew. */
  name: string
  /** In the order of the weld log, field welds among them. */
  welds: readonly WeldRecord[]
  /** The coating reports that name it. */
  coatings: readonly CoatingReportRecord[]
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
  coatings: readonly CoatingReportRecord[],
  project: Project,
): Traveler[] {
  const isOnDrawing = countsOnEachDrawing(welds)
  const keyOf = spoolKeys(welds, isOnDrawing)
  const bySpool = weldsBySpool(welds, keyOf)
  const stages = spStages(project.settings)
  const fromLog = spAuto(project)
  const reportsOf = spCoatReports(coatings, isOnDrawing)
  return spools.map(spool => {
    const own = bySpool.get(keyOf(spool)) ?? []
    const reports = reportsOf(spool)
    const steps = stages.map((stage): TravelerStep => {
      const signed = signedStep(spool, stage)
      if (signed) return { stage, signed, ...signedStatus(signed) }
      if (stage.fromLog) return { stage, ...fromLog(own, stage.k) }
      const isInspected = stage.k === 'coatInsp' && reports.length > 0
      return { stage, ...(isInspected ? coatingStatus(reports) : TO_DO) }
    })
    return {
      id: spool.id,
      spool,
      name: isOnDrawing && spool.drawing ? `${spool.spoolNo} (${spool.drawing})` : spool.spoolNo,
      welds: own,
      coatings: reports,
      steps,
      complete: steps.filter(isComplete).length,
      now: steps.find(step => !isComplete(step))?.stage,
      isShipped: isComplete(steps.at(-1)!),
    }
  })
}

const TO_DO: StepStatus = { state: 'todo', text: '' }

function signedStatus({ na, note, date, by, waived }: SignedStep): StepStatus {
  if (na) return { state: 'na', text: `not required${note && ` — ${note}`}` }
  return { state: 'done', text: [date, by].filter(Boolean).join(' · ') + (waived ? ' (override)' : '') }
}
