// The inspection and test plan (ITP), its hold point register, and the requests for inspection.
import type { Day } from '../../../base/kernel/common/records.ts'

/** In the order in which screens offer them; empty: no point. */
export const POINTS = ['', 'H', 'W', 'R', 'S', 'I'] as const
export type Point = (typeof POINTS)[number]

export const POINT_NAMES: Readonly<Record<Exclude<Point, ''>, string>> = {
  H: 'Hold',
  W: 'Witness',
  R: 'Review',
  S: 'Surveillance',
  I: 'Inspect / perform',
}

/** One activity. */
export interface ItpRow {
  /** The key of the workbook that the client marks up, and of the hold records. */
  id: string
  /** Its place in the whole list, from 1. */
  step: number
  /** The section that it stands in. */
  phase: string
  activity: string
  specRef: string
  codeRef: string
  /** Acceptance criteria. */
  criteria: string
  /** Verifying record. */
  record: string
  extent: string
  notice: string
  /** What the contractor's QC, the client and the third party inspector do. */
  qc: Point
  client: Point
  tpi: Point
  source: 'spec' | 'code' | 'standard' | 'client' | 'added'
  comments: string
  clientComments?: string
  /** The client's last markup changed or added it. */
  clientChanged?: boolean
}

export type ItpStatus = 'draft' | 'issued' | 'returned' | 'approved'

export interface ItpRecord {
  id: string
  projectId: string
  /** Empty when built from the governing codes alone. */
  specId: string
  docNo: string
  title: string
  rev: string
  status: ItpStatus
  created: Day
  rows: ItpRow[]
  clientEmail: string
  cc: string
  /** The oldest first. */
  history: { rev: string; status: string; date: Day; note: string }[]
  issued?: Day
  /** What the host wrote at the last issue. */
  issuedFiles?: { eml: string; dir: string; files: string[] }
  returned?: Day
  approvedBy?: string
  approvedDate?: Day
  applied?: Day
  sigIds?: string[]
}

/** One time that the work reached a hold or witness point. */
export interface HoldRecord {
  id: string
  projectId: string
  itpId: string
  /** The ITP's row. */
  rowId: string
  status: 'Notified' | 'Released' | 'Waived'
  /** System, test package or location. */
  location: string
  /** Day of the activity; may be empty. */
  planned: Day
  notified: Day
  note: string
  releasedBy?: string
  releasedDate?: Day
  /** The inspection request that it came from. */
  requestId?: string
  sigIds?: string[]
}

export const REQUEST_RESULTS = ['Accepted', 'Accepted with comments', 'Rejected — re-inspect', 'Not attended'] as const

/** A party is asked to attend an inspection. */
export interface InspectionRequest {
  id: string
  projectId: string
  ref: string
  /** The ITP's row; empty when it is none. */
  rowId: string
  itpId?: string
  activity: string
  /** "Client H", "TPI W" … */
  point: string
  date: Day
  /** "hh:mm" */
  time: string
  location: string
  /** As the ITP asks: "24 h", "2 days". */
  notice: string
  status: string
  attendee: string
  result: string
  notes: string
  created: string
  /** Local "YYYY-MM-DDTHH:MM". */
  sentAt?: string
  confirmedAt?: string
  doneDate?: Day
  /** The schedule's activity that it was raised from. */
  schedId?: string
  sigIds?: string[]
}

export interface ItpRecords {
  itps: ItpRecord[]
  holds: HoldRecord[]
  requests: InspectionRequest[]
}

export interface ItpSettings {
  requests?: { defaultNoticeHrs: number; to: string; cc: string }
}

export interface ItpProjectRecords {
  /** The ITP that was applied to the project; empty when none is. */
  itpId?: string
}
