// What the welding screens remember while the window is open. None of it is saved.
import type { Severity } from '../../kernel/common/records.ts'
import type { ExamEntry, WeldRecord } from '../common/records.ts'

/** Rows of the weld log that are drawn at a time. */
export const WL_BATCH = 300

export type WeldFilter = 'all' | 'flagged' | 'nde' | 'excl' | 'reject' | 'hold'

/** A weld being made; it has the id "new" until it is stored. */
export type NewWeld = WeldRecord & { prefilledFrom?: string }

export const ui = {
  /** Severity chip of the dashboard. */
  sev: 'all' as Severity | 'all',
  weldFilter: 'all' as WeldFilter,
  search: '',
  wlLimit: WL_BATCH,
  /** The weld open in the drawer, or "new". */
  drawerWeld: null as string | null,
  newWeld: null as NewWeld | null,
  /** The additional examinations as edited, and those that the weld had when the editing began. */
  examDraft: null as { weldId: string; list: ExamEntry[]; known: Set<string>; touched: boolean } | null,
  /** Selected welds, also those that the filter hides. */
  sel: new Set<string>(),
  /** The start of a Shift range. */
  lastPick: null as string | null,
  /** The weld whose row the arrow keys have reached. */
  at: '',
}

/** Another filter starts again with one batch of rows. */
export function showFiltered(filter: WeldFilter): void {
  ui.weldFilter = filter
  ui.wlLimit = WL_BATCH
}
