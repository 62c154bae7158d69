// The weld log's records: welds, welders with their qualifications, the WPS
// register, the continuity log, and the project rules that drive the checks.
// Welders, WPSs and continuity belong to the company; a weld belongs to one project.
// Numbers typed into forms stay text and are read leniently where they are used.

import type { Day } from '../../../base/kernel/common/records.ts'
import type { ExamResult } from '../../../trade/result-words.ts'

export interface WeldingRecords {
  welds: WeldRecord[]
  welders: WelderRecord[]
  wps: WpsRecord[]
  continuity: ContinuityEntry[]
  /** Absent until a mill test report is recorded. */
  materials?: MaterialRecord[]
}

/** Fit-up and visual inspection. */
export type InspectionResult = '' | 'Accept' | 'Reject'

/** How a weld came to be selected: random sample, first and second progressive tier, whole lot. */
export type NdeTier = 0 | 1 | 2 | 3

export interface WeldRecord {
  id: string
  projectId: string

  weldNo?: string
  /** The oldest first. */
  formerNumbers?: FormerNumber[]
  drawing?: string
  sheet?: string
  system?: string
  spool?: string
  lineClass?: string
  /** Nominal pipe size as typed, or a reducing size such as 8x6. */
  size?: string
  /** Outside diameter in inches, only when the size is no standard NPS. */
  od?: string
  /** Wall in inches. */
  thk?: string
  pNo?: string
  material?: string
  /** Pipe. */
  heat1?: string
  /** Fitting. */
  heat2?: string
  jointType?: string
  wps?: string
  /** Stamps; several are parted by commas, slashes or blanks. */
  welders?: string
  /** Empty: not welded yet. */
  weldDate?: Day

  fitUp?: InspectionResult
  fitUpDate?: Day
  fitUpReason?: string
  visual?: InspectionResult
  visualDate?: Day
  visualReason?: string
  hold?: boolean
  notes?: string

  ndeExcluded?: boolean
  ndeExcludeReason?: string
  ndeSelected?: boolean
  ndeMethod?: string
  ndeTier?: NdeTier
  /** The rejected weld whose progressive examination picked this one. */
  progressiveOf?: string | null
  ndeResult?: ExamResult
  ndeReport?: string
  /** Of the report. */
  ndeRevision?: string
  ndeDate?: Day
  /** Examinations by other methods, each with its own result. */
  exams?: ExamEntry[]

  fitUpBy?: string
  visualBy?: string
  addedBy?: string
  ndeTech?: string
  ndeDoc?: string
  ndeDocName?: string
  /** Results that a later report replaced, the oldest first. */
  ndeHistory?: ExamEntry[]
  isoDoc?: string
  isoDocName?: string
  isoRev?: string
  /** A later one that its weld log names, though nobody has checked the weld against it. */
  isoRevInLog?: string
  /** Where a drawing shows it that has another number for it or none, as parts of the page's width and height. */
  isoPlace?: [x: number, y: number]
  /** The last time that the weld was checked against a later revision: "1→2 2026-05-01". */
  isoRevChecked?: string
  /** Lots of filler metal, parted by commas. */
  fillerLots?: string
  /** The test pack that it was put into by hand. */
  testPack?: string

  /** Photos with marks on them, in the order in which they were saved. */
  markups?: MarkupEntry[]

  /** On a pipeline: its chainage, and its position as "lat, long". */
  station?: string
  gps?: string
  /** At a road, railway or river. */
  crossing?: boolean
  tieIn?: boolean
}

/** That a weld had until its drawing was numbered anew. */
export interface FormerNumber {
  weldNo: string
  until: Day
  /** The last revision of the drawing that has it. */
  isoRev?: string
}

export interface ExamEntry {
  method: string
  result: ExamResult
  report: string
  /** Of the report. */
  revision?: string
  date: Day
  tech?: string
  doc?: string
  docName?: string
  /** Hardness numbers, or the alloy that PMI found. */
  readings?: string
  equip?: string
  by?: string
  temp?: string
  hold?: string
  how?: string
}

export interface MarkupEntry {
  /** The stored path of the picture. */
  stored: string
  date: Day
  note: string
  by: string
}

export interface WelderRecord {
  id: string
  /** Upper case; no two welders share one. Welds name their welders by it. */
  stamp: string
  name: string
  company: string
  quals: QualificationRow[]
  released?: Day
  status?: string
  statusNote?: string
  statusUntil?: Day
  statusLog?: { date: Day; status: string; note: string; by: string }[]
}

/** One process that a welder's performance test covers. */
export interface QualificationRow {
  process: string
  wpqNo?: string
  /** Inches; without a number there is no limit. */
  maxThk?: string
  /** API 1104 and AWS D1.1 qualify walls from here on. */
  minThk?: string
  /** API 1104, and AWS D1.1 on pipe: both limits are those of the whole wall, not of what this process deposits. */
  ofWall?: boolean
  /** As written on the record: "1.0 min", "2-7/8 in. OD and over". */
  diaQual?: string
  positions?: string
  fNo?: string
  /** Test date: the continuity clock starts here. */
  qualDate?: Day
  /** Of the tests whose place this one has taken, oldest first: the welds of their time still rest on them. */
  earlierDates?: Day[]
  /** Continuity confirmed up to this day by the company's own records. */
  contDate?: Day
  doc?: string
  docName?: string
  wps?: string
  source?: string
  builderId?: string
}

/** A day on which a welder used a process outside the weld logs kept here. */
export interface ContinuityEntry {
  id: string
  stamp: string
  process: string
  date: Day
  ref: string
  source: string
}

export interface WpsRecord {
  id: string
  /** Welds name their WPS by it; the first row of a number holds. */
  number: string
  revision?: string
  /** One process, or several: "GTAW/SMAW". */
  process: string
  /** Empty: any. */
  pNos: string
  thkMin: string
  thkMax: string
  diaQual?: string
  fNo?: string
  positions?: string
  basis?: string
  pqr: string
  fillers?: string
  preheat?: string
  pwht?: string
  code?: string
  doc?: string
  docName?: string
  source?: string
  builderId?: string
  /** Revisions that a later one has replaced, oldest first, each with the day on which it was. */
  earlier?: (WpsRevision & { until: Day })[]
}

/** Whichever revision it is. */
export type WpsRevision = Omit<WpsRecord, 'id' | 'earlier'>

/** A heat with what its mill test report says. */
export interface MaterialRecord {
  id: string
  projectId: string
  heat?: string
  form?: 'Pipe' | 'Fitting' | 'Flange' | 'Plate' | 'Other'
  spec?: string
  size?: string
  od?: string
  schedule?: string
  /** Inches. */
  wall?: string
  description?: string
  manufacturer?: string
  certNo?: string
  poNo?: string
  certDate?: Day
  /** Weight per cent, by the symbol of the element. */
  chem?: Record<string, string>
  /** Analysis of the product, beside that of the heat. */
  chemProduct?: Record<string, string>
  /** Yield and tensile strength in ksi, or in MPa above 200. */
  ys?: string
  ts?: string
  /** The same as a metric certificate prints them. */
  mpa?: { ys?: number; ts?: number }
  /** Elongation in per cent. */
  elong?: string
  /** Carbon equivalent. */
  ce?: string
  hardness?: string
  readByOcr?: boolean
  /** The report: its stored path, and its name. */
  doc?: string
  docName?: string
  added?: Day
  /** The receiving inspection that brought it in. */
  receivingId?: string
}

export type LotDimension = 'lineClass' | 'welder' | 'wps' | 'process'

export interface WeldingSettings {
  defaultPct?: number | string
  defaultMethod?: string
  continuityMonths?: number | string
  /** A welder whose repair rate is above this is flagged. */
  repairAlertPct?: number | string
  lineClasses?: LineClassRow[]
  jointRules?: JointRuleRow[]
  /** Absent: one lot for each line class and welder. */
  lotBy?: LotDimension[]
  heatRules?: HeatRuleRow[]
}

/** Fluid services of ASME B31.3. */
export const SERVICES = ['Normal', 'Category D', 'Category M', 'Severe cyclic', 'High pressure'] as const

export interface LineClassRow {
  lineClass: string
  /** One of SERVICES. */
  service?: string
  method?: string
  /** Empty: the project's default. */
  pct?: number | string
  description?: string
  /** Added because a weld carries this line class; nobody has set its percentage yet. */
  auto?: boolean
}

export interface JointRuleRow {
  jointType: string
  /** Empty: every line class. */
  lineClass: string
  action: 'exclude' | 'method' | 'include'
  method: string
  pct: string
  reason: string
}

/** Which welds need heat treatment, a hardness test or PMI. */
export interface HeatRuleRow {
  off?: boolean
  label?: string
  pNos?: string
  lineClass?: string
  thkOver?: string
  pwht?: boolean
  pwhtTemp?: string
  pwhtHold?: string
  ht?: boolean
  htMax?: string
  htScale?: string
  /** Of the welds, in percent; empty: all. So is `pmiPct`. */
  htPct?: string
  pmi?: boolean
  pmiPct?: string
}
