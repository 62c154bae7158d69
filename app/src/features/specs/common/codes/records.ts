// Codes and standards with their requirements, and what users change in the built-in library.
import type { Day } from '../../../../base/kernel/common/records.ts'

export interface CodeRecord {
  id: string
  name: string
  /** The current one; the contract may name another. */
  edition: string
  title: string
  kind: string
  published: string
  note: string
  /** Added by a user. */
  custom?: boolean
  /** The regular expression that finds the code in a text; without one it is made from the name. */
  pattern?: string
}

export interface Provision {
  id: string
  /** Id of the code. */
  code: string
  clause: string
  title: string
  /** In our own words, not the code's text. */
  summary: string
  topic: string
  /** Fluid service, for the extent of NDE. */
  service?: string
  value: number | null
  unit: string
  /** Which direction is stricter. */
  better?: 'high' | 'low'
  /** Read in a public source. */
  verified: boolean
  edited?: boolean
  custom?: boolean
  /** It stands in the checklist. */
  check: boolean
}

export interface CodeLibrary {
  codes: CodeRecord[]
  provisions: Provision[]
  asOf: Day
}

/** The user's changes, for every project of the company. */
export interface CodeLibEdits {
  /** By the code's id. */
  codes?: Record<string, Partial<Pick<CodeRecord, 'edition' | 'published' | 'note'>>>
  /** By the provision's id: the whole provision, which stands in for the built-in one. */
  provisions?: Record<string, Provision>
  added?: { codes?: CodeRecord[]; provisions?: Provision[] }
  /** Ids of built-in provisions. */
  removed?: string[]
  asOf?: Day
}

export const PROVISION_TOPICS = [
  'nde-extent',
  'continuity',
  'hydro-factor',
  'hydro-hold',
  'pneu-factor',
  'records-years',
  'pwht',
  'nde-personnel',
  'inspector',
  'progressive',
  'acceptance',
  'visual',
  'weld-qual',
  'repair',
  'procedures',
  'qms',
  'lowhyd',
  'bolting',
  'other',
] as const

/** Subjects with a value that can be compared. */
export const PROVISION_UNITS: Readonly<Record<string, { unit: string; better: 'high' | 'low' }>> = {
  'nde-extent': { unit: '%', better: 'high' },
  continuity: { unit: 'months', better: 'low' },
  'hydro-factor': { unit: '× design pressure', better: 'high' },
  'hydro-hold': { unit: 'minutes', better: 'high' },
  'pneu-factor': { unit: '× design pressure', better: 'high' },
  'records-years': { unit: 'years', better: 'high' },
}
