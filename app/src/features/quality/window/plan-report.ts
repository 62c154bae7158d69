// The quality plan as the document that a client receives.

import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Database, Project } from '../../../base/kernel/common/records.ts'
import { projectCode } from '../../../base/kernel/common/references.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { bullets, paras, reportTable, rptShell, signBlock } from '../../../base/reports/window/report-page.ts'
import { continuityMonths } from '../../welding/common/continuity.ts'
import { repairLimit } from '../../welding/common/lot-checks.ts'
import { lineRule } from '../../welding/common/nde-rules.ts'
import { isApproved, PLAN_SECTIONS, TARGETS, type TargetKey, targets } from '../common/plan.ts'
import type { AuditRecord, PlanSection, QualityPlan, StaffRecord } from '../common/records.ts'

/**
 * Works from its arguments alone and does not read the open project or the database. The staff
 * list is searched by the ids in the project's team, while the audits are narrowed to this
 * project. The body calls its sections one by one, so a new entry in PLAN_SECTIONS is not printed
 * until it is added here. Nine of them come before the targets, whose heading has its 10 typed in
 * and must follow if that count changes.
 */
export function planReport(
  project: Project,
  { staff, audits }: Pick<Database, 'staff' | 'audits'>,
  plan: QualityPlan,
): string {
  const { rev = '', date, approvedBy = '', approvedDate, preparedBy = '' } = plan
  // Takes the heading from the same table as the screen, so both show one wording. Objectives and
  // codes are printed as bullets, the other sections as paragraphs.
  const section = (key: PlanSection) => {
    const title = PLAN_SECTIONS.find(([other]) => other === key)?.[1]
    const write = key === 'objectives' || key === 'codes' ? bullets : paras
    return html`<h2>${title}</h2>${write(plan[key])}`
  }
  return rptShell({
    title: 'Project Quality Plan',
    cover: true,
    docNo: `QP-${projectCode(project)}`,
    meta: [
      ['Revision', rev],
      ['Issued', date],
      ['Status', isApproved(plan) ? 'Approved' : 'Draft — not approved'],
    ],
    body: html`
      ${section('scope')}${section('objectives')}${section('codes')}${section('strategy')}${section('organization')}
      <h3>Project QA/QC team</h3>${teamTable(project, staff)}
      <h3>Competence requirements</h3>
      ${reportTable(
        ['Role', 'Required certification'],
        (plan.roleReqs ?? []).filter(({ role }) => role).map(({ role, cert }) => [role, cert]),
      )}
      ${section('inspection')}
      <h3>Welding and NDE rules applied in the QC system</h3>${ndeRules(project)}
      ${section('documents')}${section('nonconformance')}${section('improvement')}
      <h3>Audit programme</h3>${auditTable(ofProject(audits, project.id))}
      <h2>10. Quality performance targets (KPIs)</h2>${targetTable(project)}
      ${revisions(plan)}
      <h2>Approval</h2>${signBlock([
        ['Prepared by', preparedBy, date],
        ['Approved by (Quality Manager)', approvedBy, approvedDate],
        ['Client acceptance'],
      ])}`,
  })
}

/**
 * Rows follow the order of the team. A member whose staff record is not found is dropped, so a
 * team of three with one unknown id gives two rows. The role given in the project wins over the
 * person's own role. When no member can be matched, the sentence replaces the table, just as for
 * an empty team.
 */
function teamTable({ team = [] }: Project, staff: readonly StaffRecord[]): Html {
  const rows = team.flatMap(({ staffId, role }) => {
    const person = staff.find(({ id }) => id === staffId)
    return person ? [[person.name, role || person.role, person.company, certificates(person)]] : []
  })
  return rows.length > 0
    ? reportTable(['Name', 'Role', 'Company', 'Certifications'], rows)
    : html`<p>No team members assigned.</p>`
}

/**
 * An expiry date is added only where there is one. The date is not compared with today, so a
 * certificate past it is still listed.
 */
const certificates = ({ certs }: StaffRecord): string =>
  certs.map(({ type, expires }) => (expires ? `${type} (exp. ${expires})` : type)).join(', ')

/**
 * The percentage of a line class is asked of lineRule instead of being read from the settings, as
 * are the continuity months and the repair limit from their own functions. The plan thus states
 * what the welding rules work out for this project. The last row covers the line classes that have
 * no entry of their own.
 */
function ndeRules(project: Project): Html {
  const { defaultMethod = '', defaultPct = '', lineClasses = [] } = project.settings
  return html`${reportTable(
    ['Line class', 'NDE method', 'Random examination'],
    [
      ...lineClasses.map(({ lineClass, method }) => [lineClass, method, `${lineRule(project, lineClass).pct}%`]),
      ['Other line classes', defaultMethod, `${defaultPct}%`],
    ],
  )}
  <p>Welder continuity: ${continuityMonths(project)} months. Repair-rate alert above ${repairLimit(project)}%. Progressive examination on rejects per the governing code.</p>`
}

/**
 * The filter comes before the sort for a second reason besides dropping cancelled audits: it makes
 * a new array, so sorting does not reorder the list that was passed in. If only cancelled audits
 * exist, the sentence is printed instead of an empty table.
 */
function auditTable(audits: readonly AuditRecord[]): Html {
  const planned = audits
    .filter(({ status }) => status !== 'Cancelled')
    .sort((a, b) => plainOrder(a.planned, b.planned))
    .map(({ ref, type, scope, planned, status }) => [ref, type, scope, planned, status])
  return planned.length > 0
    ? reportTable(['Audit', 'Type', 'Scope', 'Planned', 'Status'], planned)
    : html`<p>No audits scheduled yet.</p>`
}

/**
 * TARGETS decides the order, wording and direction, and targets supplies the number in force. A
 * target with side max, value 2 and unit % reads "≤ 2 %"; any other side gets "≥".
 */
function targetTable(project: Project): Html {
  const now = targets(project)
  return reportTable(
    ['KPI', 'Target'],
    Object.entries(TARGETS).map(([key, { label, side, unit }]) => [
      label,
      `${side === 'max' ? '≤' : '≥'} ${now[key as TargetKey]} ${unit}`,
    ]),
  )
}

/**
 * The history holds only revisions that have been replaced, so the current one is added as the
 * last row from the plan itself. Two past entries thus give three rows, oldest first. Without past
 * entries there is no section at all.
 */
const revisions = ({ history = [], rev, date, approvedBy }: QualityPlan): Html | false =>
  history.length > 0 &&
  html`<h2>Revision history</h2>${reportTable(
    ['Rev', 'Issued', 'Approved by', 'Reason for revision'],
    [
      ...history.map(entry => [entry.rev, entry.date, entry.approvedBy, entry.note]),
      [rev, date, approvedBy, 'Current revision'],
    ],
    ['10%', '16%', '24%', ''],
  )}`
