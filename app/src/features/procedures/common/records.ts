// The papers of the procedure builder: procedure qualification records (PQR), the welding procedure
// specifications written from them (WPS), and welder performance tests (WPQ).
// All that is typed stays text: lengths in inches, temperatures in °F, strengths in ksi.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { CodeId } from '../../../trade/welding-codes.ts'

export interface ProcedureRecords {
  pqrs: PqrRecord[]
  wpsdocs: WpsDocRecord[]
  wpqs: WpqRecord[]
}

export interface BaseMetalBlock {
  /** With its grade: "A106 Gr B". */
  spec?: string
  /** P-No and group number. */
  p?: string
  g?: string
  /** Least tensile and yield strength that the specification asks for. */
  uts?: string
  smys?: string
}

/** Colleagues who work on different rows of one paper keep both: they are told apart by their ids. */
interface Row {
  id?: string
}

/** One process of a weld, in the order in which it was welded. */
export interface ProcessRow extends Row {
  process: string
  type?: string
  /** AWS classification. */
  filler?: string
  fNo?: string
  /** After API 1104. */
  fillerGroup?: string
  size?: string
  /** Weld metal that the process put in; in a WPS the most that it may. */
  deposit?: string
  layers?: string
  current?: string
  amps?: string
  volts?: string
  /** Inches per minute. */
  speed?: string
  transfer?: string
  gas?: string
  /** Cubic feet per hour. */
  flow?: string
  flux?: string
}

export interface Coupon {
  form?: 'pipe' | 'plate'
  /** Outside diameter of a pipe. */
  od?: string
  thk?: string
}

export type TestResult = '' | 'Accept' | 'Reject'

/** Empty while the tests go on. */
export type Verdict = '' | 'Accepted' | 'Rejected'

/** What the three have in common. */
export interface ProcedureRecord {
  id: string
  number: string
  date?: Day
  company?: string
  code?: CodeId
  processes: ProcessRow[]
  progression?: string
  backingGas?: string
}

export interface PqrRecord extends ProcedureRecord {
  /** The preliminary WPS that was followed. */
  wpsPrelim?: string
  /** Stamp of who welded the coupon. */
  welder?: string
  base1: BaseMetalBlock
  base2: BaseMetalBlock
  coupon: Coupon & { joint?: string; backing?: string; rootGap?: string; land?: string }
  position?: string
  preheat?: string
  /** The highest that was reached. */
  interpass?: string
  pwht?: string
  /** Longest time from the root to the hot pass (API 1104). */
  timeBetween?: string
  /** Impact tests were required (ASME IX). */
  toughness?: boolean
  /** A single pass was thicker than 1/2 in. (ASME IX). */
  singlePassOver12?: boolean
  tension?: TensionTest[]
  bends?: BendTest[]
  otherTests?: string
  lab?: string
  labReport?: string
  witness?: string
  result?: Verdict
  /** The document that it was read from. */
  doc?: string
  docName?: string
  source?: string
}

export interface TensionTest extends Row {
  width?: string
  thk?: string
  /** Square inches; where it is known, width and thickness do not count. */
  area?: string
  /** Greatest load in pounds. */
  load?: string
  /** ksi, as read from a report; load and section tell it better. */
  uts?: string
  breakIn?: string
}

export interface BendTest extends Row {
  type?: string
  result?: TestResult
  remarks?: string
}

export interface WpsDocRecord extends ProcedureRecord {
  rev?: string
  status?: 'Draft' | 'Approved'
  /** Empty: by its PQRs. Read it with `basisOf`, since another code may have been chosen since. */
  basis?: WpsBasis
  pqrIds?: string[]
  base1?: BaseMetalBlock
  base2?: BaseMetalBlock
  /** P-Nos or materials qualified, in words. */
  pCovered?: string
  thkMin?: string
  /** May be the word "Unlimited". */
  thkMax?: string
  diameter?: string
  joint?: { type?: string; backing?: string; rootGap?: string; land?: string; sketch?: string }
  positions?: string
  preheat?: string
  interpass?: string
  pwht?: string
  timeBetween?: string
  toughness?: boolean
  technique?: {
    bead?: string
    passes?: string
    cleaning?: string
    backgouge?: string
    electrodes?: string
    notes?: string
  }
  preparedBy?: string
  approvedBy?: string
  approvedDate?: Day
  swps?: StandardWps
  prequal?: {
    /** Designation of the prequalified joint detail: "B-U2a". */
    joint?: string
    figure?: string
  }
}

export type WpsBasis = '' | 'swps' | 'prequalified'

/** An AWS standard WPS, used under ASME IX Article V. */
export interface StandardWps {
  /** "B2.1-1-021" */
  designation?: string
  edition?: string
  /** Section IX accepts it, in the edition worked to. */
  listed?: boolean
  /** The organization has accepted it by name, signature and date. */
  accepted?: boolean
  demoId?: string
  demoDate?: Day
  demoWelder?: string
  demoMethod?: string
  demoReport?: string
  demoResult?: TestResult
}

export interface WpqRecord extends ProcedureRecord {
  stamp?: string
  welderName?: string
  /** Number of the WPS followed. */
  wps?: string
  coupon: Coupon
  base?: BaseMetalBlock
  position?: string
  /** Of the root; what is welded upon it has backing. */
  backing?: 'with' | 'without'
  backingGas?: 'none' | 'inert'
  /** API 1104: butt and branch weld tested. */
  multiple?: boolean
  visual?: TestResult
  method?: string
  ndeReport?: string
  ndeResult?: TestResult
  bends?: BendTest[]
  examiner?: string
  lab?: string
  witness?: string
  result?: Verdict
  /** Its qualifications stand in the welder's record. */
  filed?: boolean
}
