// A completed audit as its report.
import { today } from '../../../base/kernel/common/days.ts'
import { html } from '../../../base/page/html.ts'
import { paras, reportTable, rptShell, signBlock } from '../../../base/reports/window/report-page.ts'
import { FINDING_TYPES, isClosed, isOverdue } from '../common/actions.ts'
import type { ActionRecord, AuditRecord } from '../common/records.ts'
import { approver } from './user.ts'

/**
 * Takes the findings as the caller chose them and does not check that they belong to the audit.
 * Overdue marks depend on today, so a report made again later can differ though no record has
 * changed.
 */
export function auditReport(audit: AuditRecord, findings: readonly ActionRecord[]): string {
  const { ref, type, scope, auditee, auditor, criteria, planned, done, summary } = audit
  // Counts by the exact name of the type. A finding with no type, or one outside `FINDING_TYPES`,
  // is in the total above but in none of these: five findings, one of them untyped, add up to four
  // here.
  const counts = FINDING_TYPES.map(
    name => html`${name}: <b>${findings.filter(({ findingType }) => findingType === name).length}</b>`,
  )
  // "Open" takes in the overdue findings, as it counts whatever is not closed. Empty audit details
  // show a dash. The eight widths of the findings table belong to its eight headings in order and
  // add up to 100%, so a new column means sharing them out again. In the sign-off, the lead
  // auditor's name comes with the day the audit was performed, the auditee's line has only its
  // label, and the Quality Manager's has a name but no date.
  return rptShell({
    title: 'Audit Report',
    docNo: ref,
    meta: [
      ['Performed', done],
      ['Findings', String(findings.length)],
      ['Open', String(findings.filter(finding => !isClosed(finding)).length)],
    ],
    body: html`<h2>Audit details</h2>
      <table><tbody>${[
        ['Type', type],
        ['Scope / area', scope],
        ['Auditee', auditee],
        ['Lead auditor', auditor],
        ['Audit criteria', criteria],
        ['Planned', planned],
        ['Performed', done],
      ].map(([label, value]) => html`<tr><th>${label}</th><td>${value || '—'}</td></tr>`)}</tbody></table>
      <h2>Summary and conclusion</h2>${paras(summary)}
      <h2>Findings</h2><p>${counts.map((count, at) => html`${at > 0 && ' · '}${count}`)}</p>
      ${
        findings.length === 0
          ? html`<p>No findings were raised.</p>`
          : reportTable(
              ['No.', 'Type', 'Requirement', 'Finding', 'Corrective action', 'Owner', 'Due', 'Status'],
              findings.map(finding => [
                finding.ref,
                finding.findingType,
                finding.requirement,
                html`${finding.description}${
                  finding.rootCause && html`<br><span class="muted">Root cause: ${finding.rootCause}</span>`
                }`,
                finding.action,
                finding.owner,
                finding.due,
                isOverdue(finding, today())
                  ? html`<span class="bad">Overdue</span>`
                  : html`<span class="${isClosed(finding) && 'good'}">${finding.status}</span> ${finding.closedDate}`,
              ]),
              ['7%', '12%', '12%', '22%', '18%', '9%', '10%', '10%'],
            )
      }
      <h2>Sign-off</h2>${signBlock([
        ['Lead auditor', auditor, done],
        ['Auditee representative'],
        ['Quality Manager', approver()],
      ])}`,
  })
}
