// Management reviews: the figures of the day, what was discussed and decided, and the actions that follow.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import type { Severity } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { datesInOrder } from '../../../base/kernel/window/dates-in-order.ts'
import { allFlags } from '../../../base/kernel/window/flags.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { summary } from '../../welding/common/evaluate.ts'
import { BLANK_ACTION, isClosed, isOverdue } from '../common/actions.ts'
import { isComplaint } from '../common/client-items.ts'
import { resultsInWords } from '../common/kpis.ts'
import { newActions } from '../common/new-actions.ts'
import type { ActionRecord, ReviewRecord, ReviewSnapshot } from '../common/records.ts'
import { nextActionRef } from './actions.ts'
import { finalFigures } from './quality-figures.ts'
import { staffNames } from './staff-names.ts'
import { approver } from './user.ts'

/**
 * Serves the form for a new review, the form for a recorded one and the labels of the list. The
 * snapshot and the action numbers are not among the fields, so neither form lets anybody type over
 * them.
 */
const REVIEW_DEFS: FieldDef<ReviewRecord>[] = [
  { k: 'ref', label: 'Review no.' },
  { k: 'date', label: 'Date held', type: 'date' },
  { k: 'periodFrom', label: 'Period from', type: 'date' },
  { k: 'periodTo', label: 'Period to', type: 'date' },
  { k: 'chair', label: 'Chaired by', list: 'staffNames' },
  { k: 'attendees', label: 'Attendees', full: true },
  {
    k: 'inputs',
    label: 'Discussion — results, audits, client feedback, resources, risks',
    type: 'textarea',
    rows: 5,
    full: true,
  },
  { k: 'decisions', label: 'Decisions and conclusions', type: 'textarea', rows: 4, full: true },
]

/**
 * The values are laid over the review as it was, so both dates are compared even when only one of
 * them is among the values.
 */
const checkPeriod = (values: Partial<ReviewRecord>, before?: ReviewRecord) => {
  const review = { ...before, ...values } as ReviewRecord
  const wrong = `The period ends on ${review.periodTo}, before it begins`
  return datesInOrder(review, before, ['periodFrom', 'periodTo'], wrong)
}

/**
 * Offered only when a review is first recorded. The later form leaves it out, as raise runs once,
 * straight after recording.
 */
const NEW_ACTIONS: FieldDef<ReviewRecord> = {
  k: 'newActions',
  label: 'New actions — one per line as "action | owner | due YYYY-MM-DD" (added to Improvement)',
  type: 'textarea',
  rows: 3,
  full: true,
}

/** The project's figures as they are now. */
function snapshot(): ReviewSnapshot {
  // Overdue actions are counted from this same list, so they are a part of the open ones: 5 open
  // and 2 overdue are 5 actions, not 7.
  const actions = mine('actions').filter(action => !isClosed(action))
  const audits = (status: string) => mine('audits').filter(audit => audit.status === status).length
  const flags: Partial<Record<Severity, number>> = {}
  // Two high findings and a medium one give { high: 2, medium: 1 }.
  for (const { severity } of allFlags()) flags[severity] = (flags[severity] ?? 0) + 1
  // Takes finalFigures and not qualityFigures, which may still answer with figures from before the
  // last change. What is stored here is kept for good.
  return {
    kpis: finalFigures(),
    counts: {
      welds: summary(db, proj().id),
      openActions: actions.length,
      overdueActions: actions.filter(action => isOverdue(action, today())).length,
      auditsDone: audits('Completed'),
      auditsPlanned: audits('Planned'),
      clientOpen: mine('client').filter(({ status }) => status !== 'Closed').length,
      complaints: mine('client').filter(isComplaint).length,
      flags,
    },
  }
}

/** What the discussion begins with. */
const startingText = ({ kpis, counts }: ReviewSnapshot): string =>
  [
    `KPI results: ${resultsInWords(kpis)}.`,
    `Audits: ${counts.auditsDone} completed, ${counts.auditsPlanned} planned.`,
    `Actions: ${counts.openActions} open, ${counts.overdueActions} overdue.`,
    `Client: ${plural(counts.clientOpen ?? 0, 'open item')}, ${plural(counts.complaints ?? 0, 'complaint')} to date.`,
  ].join('\n')

/**
 * Takes the figures once, before the form opens, and uses them both for the opening text and for
 * the record, so the two agree. Changes made to the project while the form is open are not in
 * them. The actions come last, because they carry the number of the saved review.
 */
async function holdReview(): Promise<void> {
  const taken = snapshot()
  const { team = [], created } = proj()
  // A new period begins where the latest one ended; a review without an end counts by its date.
  // Ends of 2025-12-31 and 2026-03-31 give 2026-03-31, since dates written this way sort correctly
  // as text. Invalid dates are dropped first, as they could sort to the end, and without any valid
  // one the project's creation date is used.
  const ended = mine('reviews').map(({ periodTo, date }) => periodTo || date)
  const review = await editRecord({
    list: 'reviews',
    title: 'Management review',
    saveLabel: 'Record review',
    wide: true,
    fields: [...REVIEW_DEFS, NEW_ACTIONS],
    preset: {
      ref: nextRef('MR', mine('reviews')),
      date: today(),
      chair: approver(),
      attendees: team.flatMap(({ staffId }) => db.staff.find(({ id }) => id === staffId)?.name ?? []).join(', '),
      periodFrom: ended.filter(validDate).sort().at(-1) ?? created,
      periodTo: today(),
      inputs: startingText(taken),
      snapshot: taken,
      actionRefs: [],
    },
    check: checkPeriod,
    extra: () =>
      html`<p class="muted">The KPI results and counts shown on this screen are saved with the review, so the report always shows the numbers as they were on the day.</p>${staffNames()}`,
  })
  // A form closed without saving ends here, before any action is raised.
  if (!review) return
  const added = raise(review)
  toast(`Review ${review.ref} recorded${added > 0 ? ` with ${plural(added, 'new action')}` : ''}`)
}

/** Answers how many actions the review raised. */
function raise(review: ReviewRecord): number {
  // The day is both the date of raising and the base for due dates that were not typed, so it has
  // to be a valid one.
  const day = validDate(review.date) ? review.date : today()
  const actions = newActions(review.newActions, day).map((typed): ActionRecord => {
    // The typed parts are spread last, so they win over the blank action and the defaults above
    // them.
    const action = {
      ...BLANK_ACTION,
      id: uid(),
      projectId: proj().id,
      ref: nextActionRef(false),
      kind: 'Improvement',
      source: 'Management review',
      sourceRef: review.ref,
      raised: day,
      ...typed,
    }
    // Each action is stored before the next one is built, so that nextActionRef can see its number
    // and go on from there. Collecting them first and storing them afterwards could give several
    // the same number.
    db.actions.push(action)
    return action
  })
  // The numbers are set before the commit, so that the review is committed with them, together
  // with its actions. Without actions there is nothing to add to what the editor has saved.
  review.actionRefs = actions.map(({ ref }) => ref)
  if (actions.length > 0) commit(review, actions)
  return actions.length
}

/**
 * Changes the text and dates of a recorded review, while its figures and its actions stay as they
 * are. An id that no review has does nothing.
 */
async function editReview(id?: string): Promise<void> {
  const review = db.reviews.find(one => one.id === id)
  if (!review) return
  await editRecord({
    list: 'reviews',
    id,
    title: `Management review ${review.ref}`,
    fields: REVIEW_DEFS,
    extra: () =>
      html`${review.actionRefs.length > 0 && html`<p class="muted">Actions raised: ${review.actionRefs.join(', ')}</p>`}${staffNames()}`,
    deleted: 'Record deleted',
    check: checkPeriod,
    wide: true,
  })
}

/**
 * The newest comes first, because b is compared with a. The sorted list is a copy.
 */
export const reviewsByDate = (): ReviewRecord[] => mine('reviews').toSorted((a, b) => plainOrder(b.date, a.date))

/**
 * With only one of the two dates, that date stands alone without "to"; with neither, the text is
 * empty.
 */
export const periodOf = ({ periodFrom, periodTo }: ReviewRecord): string =>
  [periodFrom, periodTo].filter(Boolean).join(' to ')

export function installReviews(): void {
  // Other code here reads snapshot.kpis and actionRefs without asking whether they are there, so
  // the list names empty values for them.
  EXT.lists.reviews = {
    labels: () => REVIEW_DEFS,
    ofProject: 'management review',
    always: { decisions: '', snapshot: { kpis: [], counts: {} }, actionRefs: [] },
  }
  EXT.actions['review-new'] = holdReview
  EXT.actions['review-edit'] = row => editReview(row.dataset.id)
}
