// Which inspection and test plan is open. None of it is saved.
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, toTop } from '../../../base/kernel/window/screen.ts'
import type { Html } from '../../../base/page/html.ts'
import type { ItpRecord, ItpRow } from '../common/records.ts'
import { numbered } from '../common/sections.ts'

interface ItpTab {
  key: string
  label: (itp: ItpRecord) => string
  draw: (itp: ItpRecord) => Html
}

/** The tabs of an open plan; other features add theirs. */
export const itpTabs: ItpTab[] = []

export const it = {
  /** The open plan; the list without one. */
  id: undefined as string | undefined,
  tab: 'itp',
  /** The client's markup that waits for acceptance. */
  markup: undefined as { of: string; file: string; rows: SheetRow[] } | undefined,
}

export const itpById = (): ItpRecord | undefined => mine('itps').find(({ id }) => id === it.id)

export const isEditable = ({ status }: ItpRecord): boolean => status === 'draft' || status === 'returned'

export const isApplied = ({ id }: ItpRecord): boolean => proj().itpId === id

export const ITP_STATUS: Readonly<Record<string, string>> = {
  draft: 'Draft',
  issued: 'Issued for approval',
  returned: 'Returned with comments',
  approved: 'Approved',
}

/** Why a form that was opened on a plan can't be saved: a colleague went on with it meanwhile. */
export function overtaken({ id, rev, status }: Pick<ItpRecord, 'id' | 'rev' | 'status'>): string | undefined {
  const now = mine('itps').find(itp => itp.id === id)
  if (!now) return 'This ITP was deleted meanwhile'
  return now.rev === rev && now.status === status
    ? undefined
    : `Meanwhile this ITP became Rev ${now.rev}, ${ITP_STATUS[now.status]!.toLowerCase()}`
}

export function showItp(id: string, tab = 'itp'): void {
  Object.assign(it, { id, tab })
  toTop()
}

/** An action of the open plan. */
export function onItp(name: string, run: (itp: ItpRecord, element: HTMLElement) => unknown): void {
  EXT.actions[name] = element => {
    const itp = itpById()
    return itp && run(itp, element)
  }
}

/** An action that changes its rows; a plan that was issued meanwhile is left alone. */
export function onRows(name: string, change: (rows: ItpRow[], element: HTMLElement) => ItpRow[] | undefined): void {
  onItp(name, (itp, element) => {
    const rows = isEditable(itp) && change(itp.rows, element)
    if (!rows) return
    itp.rows = numbered(rows)
    commit(itp)
  })
}

/** The activity that a hold record or an inspection request is about. */
export const activityOf = ({ itpId, rowId }: { itpId?: string; rowId?: string }): ItpRow | undefined =>
  db.itps.find(({ id }) => id === itpId)?.rows.find(({ id }) => id === rowId)
