// Corrective and preventive actions, improvements and lessons learned, wherever they come from.
import { inDays, today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { datesInOrder } from '../../../base/kernel/window/dates-in-order.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { Column } from '../../../base/page/register.ts'
import { toast } from '../../../base/page/toast.ts'
import { registerScreen } from '../../../base/reports/window/register-screen.ts'
import { FINDING_TYPES, isClosed, isOverdue, settleAction } from '../common/actions.ts'
import { targets } from '../common/plan.ts'
import type { ActionRecord } from '../common/records.ts'
import { staffNames } from './staff-names.ts'

/**
 * Serves both as the form of the editor and, through `installActions`, as the labels of the list's
 * fields. Each `k` is a key of `ActionRecord`. The empty first option of the finding type and of
 * the effect lets them stay unanswered.
 */
const ACTION_DEFS: FieldDef<ActionRecord>[] = [
  { k: 'ref', label: 'No.' },
  { k: 'kind', label: 'Kind', type: 'select', options: ['Corrective', 'Preventive', 'Improvement', 'Lesson learned'] },
  {
    k: 'source',
    label: 'Source',
    type: 'select',
    options: ['Audit', 'NCR', 'Client', 'KPI', 'Management review', 'Field observation', 'Lesson learned', 'Other'],
  },
  { k: 'sourceRef', label: 'Source reference' },
  {
    k: 'findingType',
    label: 'Finding type (audits)',
    type: 'select',
    options: ['', ...FINDING_TYPES],
  },
  { k: 'requirement', label: 'Requirement / clause' },
  { k: 'description', label: 'Issue / lesson', type: 'textarea', full: true },
  { k: 'rootCause', label: 'Root cause', type: 'textarea', full: true },
  { k: 'action', label: 'Action to take', type: 'textarea', full: true },
  { k: 'owner', label: 'Owner', list: 'staffNames' },
  { k: 'raised', label: 'Raised', type: 'date' },
  { k: 'due', label: 'Due', type: 'date' },
  { k: 'status', label: 'Status', type: 'select', options: ['Open', 'Closed', 'Verified'] },
  { k: 'closedDate', label: 'Closed on', type: 'date' },
  { k: 'effective', label: 'Effective? (verified after closing)', type: 'select', options: ['', 'Yes', 'No'] },
  { k: 'evidence', label: 'Closure evidence / verification notes', type: 'textarea', full: true },
]

/** Findings of audits have numbers of their own. */
export const nextActionRef = (isFinding: boolean): string =>
  nextRef(
    isFinding ? 'AF' : 'CA',
    mine('actions').filter(({ auditId }) => Boolean(auditId) === isFinding),
  )

/** Edits an action, or a new one that begins with what the caller proposes. */
export async function editAction(id?: string, proposed: Partial<ActionRecord> = {}): Promise<ActionRecord | undefined> {
  // Without an id, or with one that is not in the list, this is undefined, and the form gets the
  // title of a new record.
  const action = mine('actions').find(one => one.id === id)
  // An existing record goes before the proposal. Whether there is an `auditId` decides the title
  // and the series of numbers: AF for findings, CA for all others.
  const isFinding = Boolean((action ?? proposed).auditId)
  // Set by `check` and read after saving, because `editRecord` hands back the record but not what
  // happened to it on the way.
  let reopened = false
  // `proposed` is spread last in the preset, so a caller's values replace the defaults: a lesson
  // brings its own kind, source, status and due date, but still gets the next number and today as
  // the day raised. Otherwise the due date follows from the project's target for closing findings.
  const saved = await editRecord({
    list: 'actions',
    id,
    title: action ? action.ref : isFinding ? 'Add audit finding' : 'New action',
    fields: ACTION_DEFS,
    preset: {
      ref: nextActionRef(isFinding),
      kind: 'Corrective',
      source: 'Other',
      status: 'Open',
      raised: today(),
      due: inDays(targets(proj()).findingCloseDays),
      ...proposed,
    },
    extra: staffNames,
    deleted: 'Record deleted',
    // Answers with a message under the name of the field that is wrong. It also alters `values` in
    // place, and that is how settled fields reach the saved record.
    async check(values, before) {
      if (values.description === '') return { description: 'Describe the issue or lesson' }
      // Rules about status and dates need the record as it will be, so the entered values are laid
      // over the earlier ones. The result is a copy: what `settleAction` changes in it does not
      // touch `values`.
      const whole = { ...before, ...values } as ActionRecord
      // Assigned anew at each check, so after a refused attempt the last one counts.
      reopened = settleAction(whole, today())
      const { status, closedDate, effective, raised } = whole
      // Carries the settled fields back from the copy; without this the record would be saved with
      // the status as typed, and the message about reopening would be untrue.
      Object.assign(values, { status, closedDate, effective })
      const wrong = `Closed on ${closedDate}, before it was raised on ${raised}`
      // Compared after settling, so that the closing date tested is the one to be saved, not the
      // one that was typed.
      return datesInOrder(whole, before, ['raised', 'closedDate'], wrong)
    },
  })
  // `reopened` may be true from a check although nothing was saved in the end, so both are needed.
  if (saved && reopened) toast('Not effective — action reopened')
  return saved
}

/** It is closed from the start, and so not among the open actions that the screen shows at first. */
async function recordLesson(): Promise<void> {
  const lesson = { kind: 'Lesson learned', source: 'Lesson learned', status: 'Closed', due: today() } as const
  const saved = await editAction(undefined, lesson)
  if (saved) toast(`${saved.ref} recorded under “Lessons learned”`)
}

/** How an action stands, on every screen that lists some. */
export function actionTag(action: ActionRecord): Html {
  // Tested before the status, since an overdue action would otherwise just show the status it is
  // stored with.
  if (isOverdue(action, today())) return html`<span class="tag bad">overdue</span>`
  return html`<span class="tag ${isClosed(action) && 'good'}">${action.status}</span>`
}

const COLUMNS: Column<ActionRecord>[] = [
  { label: 'No.', cell: ({ ref }) => html`<b>${ref}</b>` },
  { label: 'Kind', cell: ({ kind }) => kind },
  {
    label: 'Source',
    // Empty parts are left out before joining, so no stray dot appears: "AUD-02" and "Minor" give
    // "AUD-02 · Minor", and "AUD-02" alone stays as it is.
    cell: ({ source, sourceRef, findingType }) =>
      html`${source} <span class="muted">${[sourceRef, findingType].filter(Boolean).join(' · ')}</span>`,
    style: 'wide',
  },
  { label: 'Issue / lesson', cell: ({ description }) => description, style: 'wide' },
  { label: 'Root cause', cell: ({ rootCause }) => rootCause },
  { label: 'Owner', cell: ({ owner }) => owner },
  { label: 'Due', cell: ({ due }) => due },
  { label: 'Status', cell: actionTag },
  { label: 'Effective', cell: effect },
]

/**
 * An answer is shown whatever the status. Without one, a closed action reads "to verify" and one
 * still open leaves the cell empty.
 */
function effect(action: ActionRecord): Html | '' {
  if (action.effective)
    return html`<span class="tag ${action.effective === 'Yes' ? 'good' : 'bad'}">${action.effective}</span>`
  return isClosed(action) ? html`<span class="muted">to verify</span>` : ''
}

function bySource(): string {
  // Counts all of `mine('actions')`, whatever filter is chosen on the screen. A record without a
  // source falls in with "Other": NCR, none, NCR gives "NCR 2 · Other 1", in the order in which
  // the sources first occur.
  const sources = Map.groupBy(mine('actions'), ({ source }) => source || 'Other')
  return `By source: ${[...sources].map(([source, { length }]) => `${source} ${length}`).join(' · ') || '—'}`
}

/**
 * One row of the sheet. "OVERDUE" is worked out when the row is made and takes the place of the
 * stored status, so the same action can read differently on another day.
 */
export const actionRow = (action: ActionRecord): SheetRow => ({
  No: action.ref,
  Kind: action.kind,
  Source: action.source,
  'Source Ref': action.sourceRef,
  'Finding Type': action.findingType,
  Requirement: action.requirement,
  Issue: action.description,
  'Root Cause': action.rootCause,
  Action: action.action,
  Owner: action.owner,
  Raised: action.raised,
  Due: action.due,
  Status: isOverdue(action, today()) ? 'OVERDUE' : action.status,
  Closed: action.closedDate,
  Effective: action.effective,
})

/**
 * Importing this module registers nothing; the screen, the field labels and the button for lessons
 * depend on this call.
 */
export function installActions(): void {
  EXT.lists.actions = { ofProject: 'action', labels: () => ACTION_DEFS }
  EXT.actions['lesson-new'] = recordLesson
  registerScreen({
    screen: 'actions',
    list: 'actions',
    label: 'Improvement',
    icon: 'actions',
    section: 'Quality management',
    place: 120,
    heading: 'Continuous improvement',
    text: 'Corrective and preventive actions, improvements and lessons learned — from audits, NCRs, client feedback, KPIs and reviews. Closed actions are checked for effectiveness.',
    add: 'New action',
    // The `data-act` here has to match the key under which `recordLesson` is registered above.
    buttons: () => html`<button class="button" data-act="lesson-new">Record lesson learned</button>`,
    edit: editAction,
    columns: COLUMNS,
    // "~" comes after the digits, so actions without a due date go to the end. `toSorted` leaves
    // the stored order alone.
    rows: () => mine('actions').toSorted((a, b) => plainOrder(a.due || '~', b.due || '~')),
    filters: [
      { label: 'Open', test: action => !isClosed(action) },
      { label: 'Overdue', test: action => isOverdue(action, today()) },
      { label: 'Closed', test: isClosed },
      { label: 'Lessons learned', test: ({ kind }) => kind === 'Lesson learned' },
      { label: 'All', test: () => true },
    ],
    summary: bySource,
    empty: { text: 'No actions yet. Record what has to be corrected, and what was learned.' },
    sheet: { what: 'Action register', name: 'Actions', row: actionRow },
  })
}
