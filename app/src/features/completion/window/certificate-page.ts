// The certificate of a system as the client signs it. The turnover book takes the same page.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { reportTable, rptShell, savePdf, signBlock } from '../../../base/reports/window/report-page.ts'
import { sigTable } from '../../quality/window/signatures.ts'
import type { CompletionCertificate, SystemCompletionRecord } from '../common/records.ts'
import { doneText } from '../common/systems.ts'
import { completionOf, mcStatus } from './completion-state.ts'

/**
 * Whether `ho` is there decides the title and the Handover entry, so the same function serves a
 * system before and after it is handed over. A check without a total, such as that of heat
 * treatment, has an empty Done cell but still counts its open items.
 */
export function certificatePage(record: SystemCompletionRecord): string {
  const { id, system, desc, mc, ho } = record
  return rptShell({
    title: ho ? 'Mechanical completion and handover certificate' : 'Mechanical completion certificate',
    docNo: `MC-${system}`,
    meta: [
      ['System', system],
      ['MC', mc?.date || 'open'],
      ['Handover', ho?.date || 'open'],
    ],
    body: html`<p>This certifies that system <b>${system}</b>${desc && ` (${desc})`} has been constructed, examined and tested in accordance with the drawings, specifications and the project quality plan, except as listed below.</p>
      <h2>Completion checks at signing</h2>
      ${reportTable(
        ['Check', 'Done', 'Open now'],
        mcStatus(system).map(check => [
          check.label,
          doneText(check),
          check.open.length > 0 ? html`<span class="bad">${check.open.length.toLocaleString('en')}</span>` : '—',
        ]),
      )}
      ${certificate('Mechanical completion', mc)}
      ${certificate('Handover', ho)}
      <h2>Signatures</h2>
      ${signBlock([['Contractor QC manager'], ['Construction manager'], ['Client / operations']])}
      ${sigTable('mc', id)}`,
  })
}

/**
 * Answers false for a certificate that is not signed, so that the page gets neither heading nor
 * table for it. A signed one without a list of exceptions is treated as having none and prints
 * "None".
 */
function certificate(heading: string, signed: CompletionCertificate | undefined): Html | false {
  if (!signed) return false
  const { date, by, to, exceptions = [] } = signed
  // An empty date or signer is dropped together with the dash: both give "2026-05-01 — Ann Lee",
  // one alone stands by itself. The row for the receiver appears only where `to` is filled.
  const rows: [label: string, value: Value][] = [
    ['Signed', [date, by].filter(Boolean).join(' — ')],
    ...(to ? [['Handed over to', to] as [string, Value]] : []),
    [
      'Accepted exceptions',
      exceptions.length > 0 ? html`<ul>${exceptions.map(exception => html`<li>${exception}</li>`)}</ul>` : 'None',
    ],
  ]
  return html`<h2>${heading}</h2>
    <table><colgroup><col style="width: 24%"><col></colgroup><tbody>${rows.map(([label, value]) => html`<tr><th>${label}</th><td>${value}</td></tr>`)}</tbody></table>`
}

export function installCertificatePage(): void {
  EXT.actions['mc-pdf'] = ({ dataset }) => {
    // An element without an id looks up the empty string. If no record is found, the action ends
    // before a page is built or a file saved.
    const record = completionOf(dataset.id ?? '')
    return record && savePdf(`MC certificate ${record.system}`, certificatePage(record))
  }
}
