// The NCR as it is printed, and as it goes to the client.
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import { paras, rptShell, savePaper, signBlock } from '../../../base/reports/window/report-page.ts'
import { sigTable } from '../../quality/window/signatures.ts'
import { approver } from '../../quality/window/user.ts'
import type { NcrRecord } from '../common/ncrs.ts'

/**
 * The test beside this file reads the PDF back with parseNCR, so a label or heading renamed here
 * can break the reading. Empty rows are printed with a dash instead of being dropped, and a
 * missing disposition reads "To be agreed". The closure section appears only once the status is
 * "Closed". The client's approval line gets no name or date, unlike the one of whoever raised the
 * NCR.
 */
export function ncrHtml(ncr: NcrRecord): string {
  const { id, ref, status, disposition, dispositionNote, raisedBy, date, closedDate } = ncr
  const rows = [
    ['Title', ncr.title],
    ['Raised', date],
    ['Raised by', raisedBy],
    ['Weld', ncr.weldNo],
    ['Location', ncr.location],
    ['Requirement not met', ncr.requirement],
  ]
  return rptShell({
    title: 'Nonconformance Report',
    docNo: ref,
    meta: [
      ['Status', status],
      ['Close by', ncr.due],
    ],
    body: html`<table><tbody>${rows.map(
      ([label, value]) => html`<tr><td class="muted" style="width: 26%">${label}</td><td>${value || '—'}</td></tr>`,
    )}</tbody></table>
      <h2>Nonconformance</h2>${paras(ncr.description)}
      <h2>Cause</h2>${paras(ncr.cause)}
      <h2>Proposed disposition</h2><p><b>${disposition || 'To be agreed'}</b></p>${dispositionNote && paras(dispositionNote)}
      <h2>Corrective action</h2>${paras(ncr.action)}
      ${sigTable('ncr', id)}
      <h2>Approval</h2>${signBlock([
        ['Raised by (Contractor QC)', raisedBy, date],
        ['Contractor QC Manager', approver()],
        ['Client approval of disposition'],
      ])}
      ${status === 'Closed' && html`<h2>Closure</h2>${paras(ncr.verification)}<p>Closed on <b>${closedDate}</b></p>`}`,
  })
}

export function installNcrReport(): void {
  EXT.actions['ncr-pdf'] = async ({ dataset }) => {
    // The button carries only the id, and the record is looked up in db.ncrs. If it is gone by
    // then, nothing is printed.
    const ncr = db.ncrs.find(({ id }) => id === dataset.id)
    if (ncr) await savePaper(`${ncr.ref}.pdf`, ncrHtml(ncr))
  }
}
