// The records behind the welds: drawings with their revisions, filler metal from its certificate to the oven,
// suppliers, and what came in through the gate. Numbers typed into forms stay text.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface RegisterRecords {
  drawings: DrawingRecord[]
  /** Lots of filler metal. Lots, ovens and suppliers belong to the company, all else to one project. */
  consumables: FillerLotRecord[]
  ovens: OvenRecord[]
  ovenLogs: OvenReadingRecord[]
  rodIssues: RodIssueRecord[]
  suppliers: SupplierRecord[]
  receiving: ReceivingRecord[]
  sourceInsp: SourceInspectionRecord[]
}

export const DRAW_TYPES = ['Isometric', 'P&ID', 'Spool', 'GA / plot plan', 'Support detail', 'Other']

/** Issued for construction, issued for review … */
export const DRAW_STATUS = ['IFC', 'IFR', 'Hold', 'As-built', 'Void']

export interface DrawingRecord {
  id: string
  projectId: string
  /** As written; no other drawing of the project has the same in normalised form. */
  number: string
  type: string
  /** Empty while nobody has set it. */
  rev: string
  revDate: Day
  status: string
  title: string
  notes: string
  /** Earlier revisions, oldest first. */
  history: EarlierRevision[]
  /** Stored path of the current revision's file. */
  doc: string
  docName?: string
  /** What changed in the latest revision issued. */
  lastChange?: string
  /** Revisions that a correction replaced: a weld that carries one raises the drawing to none of them again. */
  misread?: string[]
}

export interface EarlierRevision {
  rev: string
  date: Day
  doc: string
  status?: string
  superseded: Day
  /** What changed in the revision that replaced it. */
  note: string
}

export interface FillerLotRecord {
  id: string
  /** Welds and issues name the lot by it. */
  lot: string
  /** AWS classification, upper case. */
  cls: string
  sfa: string
  size: string
  maker: string
  received: Day
  qty: string
  unit: string
  expires: Day
  certNo: string
  po: string
  supplier: string
  notes: string
  /** Stored path of the certificate. */
  certDoc?: string
}

export interface OvenRecord {
  id: string
  name: string
  location: string
  /** Holding range in °F; empty: the project's. */
  minF: string
  maxF: string
  /** Its thermometer, by the number in the equipment register. */
  equip: string
}

export interface OvenReadingRecord {
  id: string
  projectId: string
  ovenId: string
  date: Day
  time: string
  tempF: string
  by: string
}

/** Electrodes or wire handed to a welder; out until they have a return date. */
export interface RodIssueRecord {
  id: string
  projectId: string
  stamp: string
  lot: string
  qty: string
  date: Day
  time: string
  issuedBy: string
  retDate?: Day
  retTime?: string
  retQty?: string
  disposition?: string
}

export const SUP_SCOPES = [
  'Pipe',
  'Fittings',
  'Flanges',
  'Valves',
  'Bolting',
  'Gaskets',
  'Filler metal',
  'Plate / structural',
  'Shop fabrication',
  'NDE services',
  'Coatings',
  'PWHT services',
  'Testing lab',
  'Other',
]

export interface SupplierRecord {
  id: string
  /** Receipts, source inspections, NCRs and filler lots name the supplier by it. */
  name: string
  location: string
  contact: string
  status: string
  approved: Day
  reviewDue: Day
  /** ISO 9001: "Yes", "No" or empty. */
  iso: string
  isoExpires: Day
  stamps: string
  basis: string
  notes: string
  /** In the order of `SUP_SCOPES`. */
  scopes: string[]
}

export interface ReceivingRecord {
  id: string
  projectId: string
  ref: string
  date: Day
  supplier: string
  po: string
  items: string
  heats: string
  spec: string
  form: string
  checks: string
  result: string
  inspector: string
  remarks: string
}

export interface SourceInspectionRecord {
  id: string
  projectId: string
  date: Day
  supplier: string
  scope: string
  result: string
  inspector: string
  report: string
  findings: string
}

/** What a project sets for these registers. */
export interface RegisterSettings {
  production?: ProductionSettings
  consumables?: ConsumableSettings
  perf?: PerformanceSettings
}

export interface ProductionSettings {
  /** Diameter inches or linear inches. */
  unit: string
  /** A weld's inches are shared among its welders, or each is credited with all of them. */
  split: string
  /** What averages are taken over: days with welding, Monday to Friday, or calendar days. */
  basis: string
  /** Inches a day for the whole job. */
  target: string
}

export interface ConsumableSettings {
  /** Hours that low-hydrogen electrodes may stay out of the oven. */
  lowHydExposureHrs: number | string
  /** The same for all other filler; 0: no limit. */
  otherExposureHrs: number | string
  ovenMinF: number | string
  ovenMaxF: number | string
  requireLotOnWeld: boolean
}

export interface PerformanceSettings {
  /** A welder whose repair rate is above this is an alert. */
  alertPct: number | string
  /** How many of the latest examined welds count for it. */
  window: number | string
  /** With fewer examined welds there is no alert. */
  minExamined: number | string
  action: string
}
