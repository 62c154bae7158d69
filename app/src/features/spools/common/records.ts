// A spool on its way through the shop. Only what people sign, hold or type is stored; how far it is, is worked out.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { StageKey } from './stages.ts'

export interface SpoolRecords {
  spools: SpoolRecord[]
}

export interface SpoolSettings {
  /** The optional steps that this project uses, by their key. */
  spoolSteps?: Partial<Record<StageKey, boolean>>
}

/** Each step has a field of its own: a signature covers it alone, and two people can sign two steps at a time. */
export interface SpoolRecord extends Partial<Record<`st_${StageKey}`, SignedStep>> {
  id: string
  projectId: string
  created: Day
  /** Welds join the spool by it. */
  spoolNo: string
  drawing: string
  system: string
  lineClass: string
  /** NPS as typed. */
  size: string
  material: string
  /** The coating system; empty: the spool ships bare. */
  coating: string
  /** Pounds as typed. */
  weight: string
  location: string
  priority: string
  /** The day on which it has to ship. */
  needBy: Day
  shipTo: string
  notes: string
  hold?: SpoolHold
  /** Released holds, oldest first. */
  holdHistory?: ReleasedHold[]
  /** The day of its loadout. */
  shipped?: Day
  sigIds?: string[]
}

/** A sign-off, or the mark that the spool does not need the step. */
export interface SignedStep {
  done?: true
  na?: true
  date: Day
  by: string
  note: string
  /** Id of its electronic signature. */
  sig?: string
  /** Signed while the weld log was still open; the note says why. */
  waived?: true
  /** Of the loadout: truck or ticket number, and destination. */
  truck?: string
  dest?: string
  /** Of the coating inspection: the report's number. */
  report?: string
}

export interface SpoolHold {
  on: boolean
  reason?: string
  by?: string
  date?: Day
}

export interface ReleasedHold extends SpoolHold {
  released: Day
  releasedBy: string
}
