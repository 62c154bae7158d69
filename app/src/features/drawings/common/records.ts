// Drawings with their revisions.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface DrawingRecords {
  drawings: DrawingRecord[]
}

export const DRAW_TYPES = ['Isometric', 'P&ID', 'Spool', 'GA / plot plan', 'Support detail', 'Other']

export const AS_BUILT = 'As-built'

export const DRAW_STATUS = ['IFC', 'IFR', 'Hold', AS_BUILT, 'Void']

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
  /**
   * The revision that its welds were made to, where the current one is an as-built and was drawn after them. Empty: each
   * is in order as it was made.
   */
  builtTo?: string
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

interface EarlierRevision {
  rev: string
  date: Day
  doc: string
  status?: string
  superseded: Day
  /** What changed in the revision that replaced it. */
  note: string
}
