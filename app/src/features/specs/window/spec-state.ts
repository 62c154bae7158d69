// Which specification is open, and how it is looked at. None of it is saved.
import { mine } from '../../../base/kernel/window/database.ts'
import type { Proposal } from '../common/proposal.ts'
import type { SpecRecord } from '../common/records.ts'
import type { CategoryName } from '../common/text/categories.ts'

export type SpecTab = 'setup' | 'checklist' | 'sections' | 'values'

/** Requirements drawn at a time. */
export const BATCH = 200

export const specView = {
  /** The open specification; the list without one. */
  id: undefined as string | undefined,
  tab: 'setup' as SpecTab,
  category: 'all' as CategoryName | 'all',
  status: 'all',
  search: '',
  limit: BATCH,
  /** Sections without quality content show as well. */
  allSections: false,
  /** Worked out once for each opened specification, with the user's ticks. */
  proposals: undefined as { of: string; list: Proposal[] } | undefined,
}

export const openSpec = (): SpecRecord | undefined => mine('specs').find(({ id }) => id === specView.id)

/** Those that no later revision has replaced. */
export const currentSpecs = (): SpecRecord[] => mine('specs').filter(({ superseded }) => !superseded)

export function showSpec({ id, applied, superseded }: SpecRecord): void {
  const tab = applied || superseded ? 'checklist' : 'setup'
  Object.assign(specView, { id, tab, category: 'all', status: 'all', search: '', limit: BATCH, proposals: undefined })
}
