// Suppliers, what came in through the gate, and what was inspected at their shops.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface SupplierRecords {
  /** They belong to the company, all else to one project. */
  suppliers: SupplierRecord[]
  receiving: ReceivingRecord[]
  sourceInsp: SourceInspectionRecord[]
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
  /** The day on which it was suspended or turned down: what came before stays good. */
  barredSince?: Day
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
