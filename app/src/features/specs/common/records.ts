// What the app keeps of a client's specification: what was read from it, and what the inspectors verified.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { CodeLibEdits } from './codes/records.ts'
import type { CategoryName } from './text/categories.ts'

/** As written in the document; empty when not found. */
export interface SpecMeta {
  docNo: string
  rev: string
  title: string
  date: string
}

export interface SpecSection {
  /** Empty for what stands before the first heading. */
  num: string
  title: string
  page: number
  cats: CategoryName[]
  /** It has a quality subject, and text. */
  quality: boolean
  text: string
}

/** One sentence, list item or table row of a specification that asks for something. */
export interface SpecRequirement {
  id: string
  text: string
  /** The whole paragraph that it stands in. */
  para: string
  clause: string
  /** Number and title: "6 Examination". */
  section: string
  /** Of the clause, where it has one. Specifications that were read earlier lack it. */
  title?: string
  page: number
  cat: CategoryName
  /** All its subjects, the main one first. */
  cats: CategoryName[]
  /** It stands in a part on painting, concrete or steelwork, and says nothing of the welds of the piping. */
  ofOtherTrade?: true
}

/** Where a value was read. */
export interface Source {
  clause: string
  page: number
  text: string
}

export interface NamedCode extends Source {
  /** The same for every way to write the code and for every edition. */
  key: string
  code: string
}

export interface NdeExtent extends Source {
  pct: number
  /** "RT", "UT", "MT", "PT", joined by "/"; "NDE" when the text names no method. */
  method: string
  lineClass: string
  /** Any of "butt", "socket", "fillet", "branch", joined by ", ". */
  joints: string
  service: string
  random: boolean
  /** What the sentence says with this percentage; a sentence may set several. */
  words: string
}

export type ExemptJoint = 'SW' | 'FW' | 'BR' | 'SEAL' | 'ATT'

export interface NdeExemption extends Source {
  jointType: ExemptJoint
  /** Empty: every line class. */
  lineClass: string
  visualOnly: boolean
}

export interface SpecCertification extends Source {
  role: string
  cert: string
}

export interface SpecNotice extends Source {
  value: number
  unit: string
  for: 'Pressure tests' | 'Hold and witness points' | 'Notification'
  /** Set where the two have notices of their own. */
  point?: 'H' | 'W'
}

export interface KeyValues {
  codes: NamedCode[]
  nde: NdeExtent[]
  ndeExcl: NdeExemption[]
  certs: SpecCertification[]
  notices: SpecNotice[]
  holdPoints: Source[]
  /** A welder requalifies after so many months without a process. */
  continuityMonths?: number
  /** Percent. */
  repairLimit?: number
  retentionYears?: number
  findingCloseDays?: number
  /** Test pressure as a multiple of the design or operating pressure, and the time that it is held. */
  hydro: { factor?: number; holdMinutes?: number }
  calibrationMonths?: number
  turnoverDays?: number
  /** The clause of each single value. */
  at: Partial<Record<SingleValue, string>>
  /** All that the clauses say of each; where they differ, the last one counts until a person chooses. */
  said?: Partial<Record<SingleValue, SaidValue[]>>
}

interface SaidValue extends Source {
  value: number
}

export type SingleValue =
  'continuity' | 'repair' | 'retention' | 'findings' | 'hydro' | 'hold' | 'calibration' | 'turnover'

/** Names a value that a person can correct: one of a list by its place, or one that is set once. */
export type ValueKey = SingleValue | `${'nde' | 'certs' | 'notices'}:${number}`

/** What the reader makes of a document's text. */
export interface ParsedSpec {
  meta: SpecMeta
  sections: SpecSection[]
  reqs: SpecRequirement[]
  /** Sentences that ask for something as well, but name no quality subject. */
  others: Source[]
  values: KeyValues
  pages: number
  /** Length of the text without headings: next to none means a scanned image. */
  chars: number
}

export const VERIFICATION_STATUSES = ['Not verified', 'Compliant', 'Not compliant', 'N/A'] as const
export type VerificationStatus = (typeof VERIFICATION_STATUSES)[number]

export interface CheckedRequirement extends SpecRequirement {
  status: VerificationStatus
  /** Evidence: a report number, a remark. */
  note: string
  by: string
  date: Day
}

export interface SpecRecords {
  specs: SpecRecord[]
  /** The user's changes to the library of codes, for every project. */
  codeLibEdits?: CodeLibEdits
}

export interface SpecProjectRecords {
  /** Ids of the codes that govern the project, in the order in which they were added. */
  governingCodes?: string[]
  /** What was verified of the codes, by the provision's id. */
  codeChecks?: Record<string, CodeCheck>
}

export interface CodeCheck {
  status?: VerificationStatus
  note?: string
  by?: string
  date?: Day
}

export interface SpecRecord {
  id: string
  projectId: string
  file: string
  /** Path of the copy in the documents folder. */
  stored: string
  uploaded: Day
  meta: SpecMeta
  pages: number
  /** Those whose words were recognised in a picture. */
  scans?: number[]
  sections: SpecSection[]
  values: KeyValues
  reqs: CheckedRequirement[]
  /** Sentences that ask for something as well, but name no quality subject. */
  others?: Source[]
  /** Empty until the project was set up to it. */
  applied: Day
  /** The day on which a newer revision took its place. */
  superseded?: Day
}
