// The procedure builder's three kinds of paper, and which of them is open.
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import type { PqrRecord, WpqRecord, WpsDocRecord } from '../common/records.ts'

export type Kind = 'wps' | 'pqr' | 'wpq'

export interface PaperOf {
  wps: WpsDocRecord
  pqr: PqrRecord
  wpq: WpqRecord
}

export const WB_LIST = { wps: 'wpsdocs', pqr: 'pqrs', wpq: 'wpqs' } as const

export const WB_NAME: Record<Kind, string> = { wps: 'WPS', pqr: 'PQR', wpq: 'Welder test (WPQ)' }

/** What the screen shows: the list of one kind, or the paper that is open. */
export const wb = { tab: 'wps' as Kind, kind: '' as Kind | '', id: '' }

export const papers = <K extends Kind>(kind: K): PaperOf[K][] => db[WB_LIST[kind]] as PaperOf[K][]

/** The open paper, if it is of this kind. */
export const openPaper = <K extends Kind>(kind: K): PaperOf[K] | undefined =>
  wb.kind === kind ? papers(kind).find(({ id }) => id === wb.id) : undefined

export const anyOpenPaper = (): PaperOf[Kind] | undefined => (wb.kind ? openPaper(wb.kind) : undefined)

/** The caller draws. */
export function showPaper(kind: Kind, id: string): void {
  Object.assign(wb, { tab: kind, kind, id })
}

export function showList(tab: Kind): void {
  Object.assign(wb, { tab, kind: '', id: '' })
}

/** The PQRs that a WPS rests on, in the order in which they were chosen. One to another code supports nothing. */
export const supportingPqrs = (wps: WpsDocRecord): PqrRecord[] =>
  (wps.pqrIds ?? []).flatMap(id => db.pqrs.find(pqr => pqr.id === id && codeOf(pqr) === codeOf(wps)) ?? [])

export function nameRows(paper: PaperOf[Kind]): void {
  const { processes, tension = [], bends = [] } = paper as PqrRecord
  for (const row of [...processes, ...tension, ...bends]) row.id ??= uid()
}

/** What is changed after its approval is not approved. The register holds the approved one until the next approval. */
export function withdrawApproval(paper: PaperOf[Kind]): void {
  if ('status' in paper && paper.status === 'Approved') Object.assign(paper, { status: 'Draft', approvedDate: '' })
}

export function wbStatus(kind: Kind, record: PaperOf[Kind]): Html {
  const state = kind === 'wps' ? (record as WpsDocRecord).status : (record as PqrRecord | WpqRecord).result || 'Testing'
  const [tag, tone] = STATUS[state ?? ''] ?? ['Draft', '']
  return html`<span class="tag ${tone}">${tag}</span>`
}

const STATUS: Record<string, [tag: string, tone: string]> = {
  Accepted: ['Qualified', 'good'],
  Rejected: ['Failed', 'bad'],
  Testing: ['Testing', ''],
  Approved: ['Approved', 'good'],
}
