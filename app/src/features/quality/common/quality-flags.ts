// What the quality system itself finds: an unapproved plan, missing certificates, late audits, actions and answers.
import { daysBetween, validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Day, Project, QcFlag } from '../../../base/kernel/common/records.ts'
import { isClosed, isOverdue } from './actions.ts'
import { isComplaint, isLateAnswer } from './client-items.ts'
import { competence } from './competence.ts'
import { fmtTarget, fmtVal, type Kpi, offTarget, type QualityData } from './kpis.ts'
import { isApproved, targets } from './plan.ts'
import type { ActionRecord, AuditRecord, ClientItemRecord } from './records.ts'

/**
 * What a check decides for itself; `about` adds the category and the view, so the checks below
 * need not know where their flags are shown.
 */
type Found = Pick<QcFlag, 'severity' | 'message'>

/**
 * Runs every check for one project and joins the results in the order written here, not by
 * severity. `figures` must come worked out by the caller, and only the KPI check reads them; the
 * other checks work from `data`, `project` and `day`. With nothing to report the list is empty.
 */
export function qualityFlags(data: QualityData, project: Project, day: Day, figures: readonly Kpi[]): QcFlag[] {
  const about = (category: string, view: string, found: readonly Found[]): QcFlag[] =>
    found.map(flag => ({ ...flag, category, view }))
  return [
    ...about('Quality plan', 'plan', plan(project)),
    ...about('Competence', 'team', people(data, project, day)),
    ...about(
      'Audit',
      'audits',
      ofProject(data.audits, project.id).flatMap(audit => lateAudit(audit, day)),
    ),
    ...about(
      'Corrective action',
      'actions',
      ofProject(data.actions, project.id).flatMap(action => openAction(action, day)),
    ),
    ...about(
      'Client',
      'client',
      ofProject(data.client, project.id).flatMap(item => lateAnswer(item, day)),
    ),
    ...about('KPI', 'kpis', offTarget(figures).map(missedTarget)),
    ...about('Management review', 'kpis', lateReview(data, project, day)),
  ]
}

function plan({ plan }: Project): Found[] {
  if (isApproved(plan)) return []
  return [{ severity: 'medium', message: 'The project quality plan is not approved yet' }]
}

/**
 * A missing team and an empty one give the same single flag, and certificates are then not looked
 * at.
 */
function people({ staff }: QualityData, project: Project, day: Day): Found[] {
  if (!project.team?.length)
    return [{ severity: 'medium', message: 'No QA/QC team members are assigned to this project' }]
  return competence(project, staff, day).flatMap(({ name, role, cert, status, expires }): Found[] => {
    if (status === 'missing') return [{ severity: 'high', message: `${name} (${role}) has no ${cert} on record` }]
    if (status === 'expired') return [{ severity: 'critical', message: `${name}'s ${cert} expired ${expires}` }]
    if (status === 'current') return []
    // Reached by any status but the three above, so a new status of `competence` would be worded
    // as a coming expiry unless it gets its own line. The days run from `day` to the expiry: on 1
    // May, a certificate that ends on 11 May has 10 days.
    return [{ severity: 'medium', message: `${name}'s ${cert} expires ${expires} (${daysBetween(day, expires)} days)` }]
  })
}

/**
 * An audit planned for `day` itself is not late yet. `validDate` has to come before the
 * comparison, as an empty date sorts before any day and would count as late.
 */
export const isLateAudit = ({ status, planned }: AuditRecord, day: Day): boolean =>
  status === 'Planned' && validDate(planned) && planned < day

function lateAudit(audit: AuditRecord, day: Day): Found[] {
  if (!isLateAudit(audit, day)) return []
  const { ref, scope, type, planned } = audit
  return [
    { severity: 'high', message: `Audit ${ref} (${scope || type}) was planned for ${planned} and is not completed` },
  ]
}

function openAction(action: ActionRecord, day: Day): Found[] {
  const { ref, status, auditId, effective, due, description, findingType, owner } = action
  if (isClosed(action)) {
    // Of the closed actions only findings of audits are flagged, and only while the status is
    // "Closed" with no answer about their effect. Any answer, "No" included, ends the reminder.
    if (status !== 'Closed' || !auditId || effective) return []
    return [{ severity: 'info', message: `${ref || 'Action'} is closed but its effectiveness has not been verified` }]
  }
  // Comes before the check for missing details, so an overdue action without an owner gives one
  // flag, not two.
  if (isOverdue(action, day)) {
    const severity = /major/i.test(findingType) ? 'critical' : 'high'
    return [{ severity, message: `${ref} is ${daysBetween(due, day)} days overdue: ${description}` }]
  }
  // One gap at a time: with neither owner nor due date, only the owner is named, and the due date
  // follows once an owner is entered. With both present this is false and no flag results.
  const missing = !owner ? 'owner' : !validDate(due) && 'due date'
  return missing ? [{ severity: 'medium', message: `${ref} has no ${missing}: ${description}` }] : []
}

function lateAnswer(item: ClientItemRecord, day: Day): Found[] {
  const { ref, type, subject, due } = item
  if (!isLateAnswer(item, day)) return []
  const severity = isComplaint(item) ? 'critical' : 'high'
  // An item without a type reads "Client item …" in the message.
  const kind = type.toLowerCase() || 'item'
  return [{ severity, message: `Client ${kind} ${ref} "${subject}" was due ${due} and has no response` }]
}

const missedTarget = (kpi: Kpi): Found => ({
  severity: 'medium',
  message: `${kpi.label} is ${fmtVal(kpi)} against a target of ${fmtTarget(kpi)}`,
})

function lateReview({ reviews }: QualityData, project: Project, day: Day): Found[] {
  const { team = [] } = project
  // A project whose assignments have all ended needs no more reviews. The length is tested because
  // `every` is true for an empty team, and one assignment without a valid end date keeps the
  // reminder going.
  const isOver = team.length > 0 && team.every(({ to }) => validDate(to) && to < day)
  if (isOver) return []
  const last = ofProject(reviews, project.id)
    .map(({ date }) => date)
    .filter(validDate)
    .sort()
    .at(-1)
  // Without a review the count starts when the project was created; if that date is unusable too,
  // it starts at `day`, which makes 0 days passed.
  const since = last ?? (validDate(project.created) ? project.created : day)
  const passed = daysBetween(since, day)
  const interval = targets(project).reviewIntervalDays
  // At an interval of 90 days, day 90 raises nothing and day 91 does. In this form a figure that
  // is not a number raises nothing either, while `passed <= interval` would let it through to the
  // flag.
  if (!(passed > interval)) return []
  const message = last
    ? `Last management review was ${last}, over ${interval} days ago`
    : `No management review held in the ${passed} days since the project started`
  return [{ severity: 'medium', message }]
}
