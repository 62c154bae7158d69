// The audit programme and its results. Each finding is an improvement action with an owner and a due date.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { deleteRecords, editRecord, type FieldDef, saveOpenRecord } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { Column } from '../../../base/page/register.ts'
import { registerScreen } from '../../../base/reports/window/register-screen.ts'
import { savePdf } from '../../../base/reports/window/report-page.ts'
import { isClosed } from '../common/actions.ts'
import { isLateAudit } from '../common/quality-flags.ts'
import type { ActionRecord, AuditRecord } from '../common/records.ts'
import { actionRow, actionTag, editAction } from './actions.ts'
import { auditReport } from './audit-report.ts'
import { staffNames } from './staff-names.ts'

/**
 * The fields of the form. `installAudits` also hands them out as `labels`, so a new label here
 * changes how the audit trail words a change, for past entries too.
 */
const AUDIT_DEFS: FieldDef<AuditRecord>[] = [
  { k: 'ref', label: 'Audit no.' },
  {
    k: 'type',
    label: 'Type',
    type: 'select',
    options: ['Internal', 'Contractor', 'Supplier / vendor', 'Client', 'Third party', 'Surveillance'],
  },
  { k: 'scope', label: 'Scope / area', full: true },
  { k: 'auditee', label: 'Auditee' },
  { k: 'auditor', label: 'Lead auditor', list: 'staffNames' },
  { k: 'criteria', label: 'Audit criteria', full: true },
  { k: 'planned', label: 'Planned date', type: 'date' },
  { k: 'done', label: 'Date performed', type: 'date' },
  { k: 'status', label: 'Status', type: 'select', options: ['Planned', 'Completed', 'Cancelled'] },
  { k: 'summary', label: 'Summary / conclusion', type: 'textarea', full: true },
]

/**
 * The link is kept on the action alone, as `auditId`; an audit holds no list of its findings.
 * Counts and tables therefore come from `db.actions` each time and cannot fall out of step with
 * it.
 */
export const findingsOf = (auditId: string): ActionRecord[] => db.actions.filter(action => action.auditId === auditId)

const openFindings = (auditId: string): number => findingsOf(auditId).filter(action => !isClosed(action)).length

/**
 * Without an `id` the search finds nothing, and the form opens for a new audit with the next
 * number, today as planned date and status Planned.
 */
async function editAudit(id?: string): Promise<void> {
  const audit = db.audits.find(one => one.id === id)
  await editRecord({
    list: 'audits',
    id,
    title: audit ? `Audit ${audit.ref}` : 'Plan audit',
    fields: AUDIT_DEFS,
    preset: { ref: nextRef('AUD', mine('audits')), type: 'Internal', status: 'Planned', planned: today() },
    // Findings need the id of a saved audit to point to, so a new one shows none and offers no
    // button to add any. The staff names are there in both cases, for the Lead auditor field.
    extra: record => html`${record && findings(record)}${staffNames()}`,
    deleted: 'Record deleted',
    wide: true,
    // Returns the message under the key of the field it belongs to, or undefined to let the save
    // go on. It may also fill in `values` on the way.
    check(values, before) {
      if (values.ref === '') return { ref: 'Audit number is required' }
      // Typed values are spread last, so they win over the stored ones. An audit stored as Planned
      // with no date, now set to Completed, gives Completed with no valid date, and `done` becomes
      // today. A valid date is left as it is.
      const { status, done } = { ...before, ...values }
      if (status === 'Completed' && !validDate(done)) values.done = today()
      return undefined
    },
  })
}

/**
 * A row and the button below the table share the action `finding-edit`. The row carries the id of
 * its finding and opens it; the button carries only the audit's id, which means a new finding.
 */
const findings = ({ id }: AuditRecord): Html => html`<div class="section-head"><h3>Findings</h3></div>
  ${
    findingsOf(id).length === 0
      ? html`<p class="muted">No findings recorded.</p>`
      : html`<div class="table-box"><table><thead><tr><th>No.</th><th>Type</th><th>Finding</th><th>Owner</th><th>Due</th><th>Status</th></tr></thead>
        <tbody>${findingsOf(id).map(
          action => html`<tr data-act="finding-edit" data-id="${action.id}" data-audit="${id}"><td><b>${action.ref}</b></td><td>${action.findingType}</td>
            <td class="wrap">${action.description}</td><td>${action.owner}</td><td>${action.due}</td><td>${actionTag(action)}</td></tr>`,
        )}</tbody></table></div>`
  }
  <p><button type="button" class="button small" data-act="finding-edit" data-audit="${id}">+ Add finding</button></p>`

/** What was typed into the audit is saved first; afterwards it opens again with the finding. */
async function editFinding(auditId: string, id?: string): Promise<void> {
  // If the audit could not be saved, its form stays in charge and no finding is opened.
  if (!(await saveOpenRecord())) return
  // Looked up after the save, so that `sourceRef` gets the audit number as it now stands, even if
  // it was just changed.
  const audit = db.audits.find(one => one.id === auditId)
  if (!audit) return
  const saved = await editAction(id, { auditId, source: 'Audit', sourceRef: audit.ref, findingType: 'Minor NC' })
  // Nothing saved can also mean that the finding was deleted, which shows by its absence from
  // `db.actions`. In both cases the audit opens again with its new list. If the finding was
  // neither saved nor deleted, the audit does not reopen.
  const isDeleted = id !== undefined && !db.actions.some(action => action.id === id)
  if (saved || isDeleted) await editAudit(auditId)
}

const COLUMNS: Column<AuditRecord>[] = [
  { label: 'Audit', cell: ({ ref }) => html`<b>${ref}</b>` },
  { label: 'Type', cell: ({ type }) => type },
  { label: 'Scope', cell: ({ scope }) => scope, style: 'wide' },
  {
    label: 'Auditee / auditor',
    cell: ({ auditee, auditor }) => html`${auditee} <span class="muted">${auditor}</span>`,
    style: 'wide',
  },
  { label: 'Planned', cell: ({ planned }) => planned },
  { label: 'Performed', cell: ({ done }) => done },
  {
    label: 'Status',
    // Lateness is asked first and hides the stored status: a late audit reads “overdue” instead of
    // “Planned”. Otherwise the status is shown, in green only for Completed.
    cell: audit =>
      isLateAudit(audit, today())
        ? html`<span class="tag bad">overdue</span>`
        : html`<span class="tag ${audit.status === 'Completed' && 'good'}">${audit.status}</span>`,
  },
  { label: 'Findings', cell: ({ id }) => findingsOf(id).length, style: 'number' },
  {
    label: 'Open',
    // Counted once and used twice, as each count goes through all actions. Zero is shown plain,
    // without the warning style.
    cell({ id }) {
      const open = openFindings(id)
      return open > 0 ? html`<b class="warn-value">${open}</b>` : 0
    },
    style: 'number',
  },
  {
    label: 'Report',
    unseen: true,
    stays: true,
    cell: ({ id, status }) =>
      status === 'Completed' &&
      html`<button class="button small" data-act="pdf-audit" data-id="${id}">Report PDF</button>`,
  },
]

const row = (audit: AuditRecord): SheetRow => ({
  Audit: audit.ref,
  Type: audit.type,
  Scope: audit.scope,
  Auditee: audit.auditee,
  Auditor: audit.auditor,
  Planned: audit.planned,
  Performed: audit.done,
  Status: audit.status,
  Findings: findingsOf(audit.id).length,
  Open: openFindings(audit.id),
})

export function installAudits(): void {
  // `placeInWords` of the audit trail reads these labels: a change to `planned` is told there as
  // “Planned date”, as in the form.
  EXT.lists.audits = { ofProject: 'audit', labels: () => AUDIT_DEFS }
  EXT.actions['finding-edit'] = ({ dataset }) => editFinding(dataset.audit ?? '', dataset.id)
  EXT.actions['pdf-audit'] = async ({ dataset }) => {
    const audit = db.audits.find(({ id }) => id === dataset.id)
    // Its findings have eight columns.
    if (audit) await savePdf(`Audit Report ${audit.ref}`, auditReport(audit, findingsOf(audit.id)), true)
  }
  // The findings of an audit go with it, and come back with Undo.
  deleteRecords.extend(next => (list, ids, said) => {
    // Actions that belong to no audit stay, whatever is deleted. Deleting audits A and B takes out
    // the actions whose `auditId` is A or B, before `next` deletes the audits themselves.
    if (list === 'audits') db.actions = db.actions.filter(({ auditId }) => !auditId || !ids.includes(auditId))
    next(list, ids, said)
  })
  registerScreen({
    screen: 'audits',
    list: 'audits',
    label: 'Audits',
    icon: 'audits',
    section: 'Quality management',
    place: 90,
    heading: 'Audits',
    text: 'Audit programme and results. Findings become corrective actions with owners and due dates.',
    add: 'Plan audit',
    edit: editAudit,
    columns: COLUMNS,
    // The arguments are swapped to put the latest planned date first. `toSorted` gives a new
    // array, so the list that `mine` returned keeps its order.
    rows: () => mine('audits').toSorted((a, b) => plainOrder(b.planned, a.planned)),
    empty: { text: 'No audits yet. Plan the audit programme from the quality plan.' },
    sheet: {
      what: 'Audit register',
      name: 'Audits',
      row,
      // The second sheet goes by the source of an action, not by `auditId`. Findings added from an
      // audit have the source preset; an action entered elsewhere with the source Audit is listed
      // too.
      more: () => [
        {
          name: 'Findings',
          rows: mine('actions')
            .filter(({ source }) => source === 'Audit')
            .map(actionRow),
        },
      ],
    },
  })
}
