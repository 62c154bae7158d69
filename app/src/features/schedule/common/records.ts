// The construction schedule as it was last imported, links to documents kept elsewhere, and transmittals.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface ScheduleRecords {
  schedule: ScheduleActivity[]
  links: DocumentLink[]
  transmittals: Transmittal[]
}

export interface ScheduleActivity extends PlannedWork {
  id: string
  projectId: string
  /** The name of its file. */
  source: string
}

/** One line of a schedule. What its file doesn't tell is empty. */
export interface PlannedWork {
  /** Its number in the schedule: "A1020". */
  code: string
  name: string
  start: Day
  finish: Day
}

export const LINK_KINDS = ['SharePoint', 'OneDrive', 'Google Drive', 'Document control system', 'Other'] as const

export interface DocumentLink {
  id: string
  projectId: string
  title: string
  /** Begins with https:// */
  url: string
  /** Where the document lives. */
  kind: (typeof LINK_KINDS)[number]
  /** The drawing, test pack or system that it is about. */
  ref: string
  added: Day
}

export const PURPOSES = [
  'For approval',
  'For review',
  'For information',
  'For construction',
  'As-built / record',
] as const

/** The documents that were sent to somebody, as they were then. */
export interface Transmittal {
  id: string
  projectId: string
  number: string
  date: Day
  to: string
  purpose: (typeof PURPOSES)[number]
  rows: SentDocument[]
}

export interface SentDocument {
  docNo: string
  title: string
  rev: string
  /** What it is: "Drawings (current revisions)". */
  type: string
}
