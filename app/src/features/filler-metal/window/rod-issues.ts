// Electrodes and wire handed to welders, and how long they were out of the oven.
import { localNow, NO_TIME, timeNow, timeOfDay, today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { deleteRecords, type Errors, editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { num, stampKey, stampsForNames } from '../../../trade/typed-values.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { myName } from '../../quality/window/user.ts'
import { welderByStamp } from '../../welding/common/registers.ts'
import { isSuspended } from '../../welding/common/suspension.ts'
import { hoursOut, issuedAt, latestFirst } from '../common/electrode-control.ts'
import { isLowHyd, lotFinder } from '../common/filler-metal.ts'
import type { FillerLotRecord, RodIssueRecord } from '../common/records.ts'
import { isExpired, lotChoices } from './filler-lots.ts'
import { settings } from './rod-ovens.ts'

const ISSUE_DEFS: FieldDef<RodIssueRecord>[] = [
  {
    k: 'stamp',
    label: 'Welder stamp',
    // A getter, so that the list has the welders as they are when the form reads it. Each entry
    // pairs the stamp, which is the value, with the name as its label.
    get list() {
      return db.welders.map(({ stamp, name }) => [stamp, name] as const)
    },
  },
  {
    k: 'lot',
    label: 'Lot',
    // Expired lots are not offered, but their number can still be typed. checkIssue then asks
    // before it accepts one.
    get list() {
      return lotChoices(db.consumables.filter(lot => !isExpired(lot)))
    },
  },
  { k: 'qty', label: 'Quantity (lb or rods)' },
  { k: 'date', label: 'Date', type: 'date' },
  { k: 'time', label: 'Time out (hh:mm)' },
  { k: 'issuedBy', label: 'Issued by', list: 'staffNames' },
]

/**
 * The fields of the second half of an issue. They belong to the same record as the fields above,
 * so a return completes the issue instead of making a new record.
 */
const RETURN_DEFS: FieldDef<RodIssueRecord>[] = [
  { k: 'retDate', label: 'Date returned', type: 'date' },
  { k: 'retTime', label: 'Time (hh:mm)' },
  { k: 'retQty', label: 'Quantity returned' },
  {
    k: 'disposition',
    label: 'Disposition',
    type: 'select',
    options: ['Back to oven', 'Re-baked', 'Scrapped', 'Used up'],
  },
]

/**
 * No id is passed, so this makes a new issue each time. Date, time and issuer are preset and can
 * be overtyped.
 */
const issueRods = () =>
  editRecord({
    list: 'rodIssues',
    title: 'Issue electrodes / wire',
    fields: ISSUE_DEFS,
    preset: { date: today(), time: timeNow(), issuedBy: myName() },
    extra: staffNames,
    check: checkIssue,
  })

/**
 * Checks run from cheap to costly: required fields and the time come first, and the questions to
 * the user only once those are in order. The function also writes the cleaned stamp and time back
 * into values, so these are what is stored.
 */
async function checkIssue(values: Partial<RodIssueRecord>): Promise<Errors<RodIssueRecord> | undefined> {
  // A typed name is turned into its stamp, and the stamp into its key form, so "d101" becomes
  // "D101". The lookup of the welder further down needs that form.
  values.stamp = stampKey(stampsForNames(db.welders)(values.stamp ?? ''))
  const { stamp, lot: number = '' } = values
  const missing = 'Welder and lot are required'
  if (!stamp) return { stamp: missing }
  if (!number) return { lot: missing }
  values.time = timeOfDay(values.time)
  // timeOfDay gives undefined for a text that it can't read as a time, and that stops the save.
  if (values.time === undefined) return { time: NO_TIME }
  const lot = lotFinder(db.consumables)(number)
  // A lot that isn't in the register passes without a question, as no expiry is known for it. The
  // table later marks it "not in lot register".
  if (lot && isExpired(lot)) {
    const expired = `Lot ${number} expired ${lot.expires}`
    // A refusal becomes an error on the lot field, so the form stays open with the reason beside
    // it. Saving again asks again.
    if (!(await askConfirm(`${expired}. Issue anyway?`))) return { lot: expired }
  }
  const welder = welderByStamp(db.welders).get(stamp)
  // Same pattern as for the expired lot: an unknown stamp passes, a suspended welder needs a yes.
  // If both apply, the user answers two questions, the lot's first.
  if (welder && isSuspended(welder)) {
    const suspended = `Welder ${stamp} is suspended`
    if (!(await askConfirm(`${suspended}. Issue anyway?`))) return { stamp: suspended }
  }
  return undefined
}

/**
 * Completes an open issue with the return fields. The record is looked up again after the dialog,
 * since it may have been deleted or replaced while the user was typing.
 */
async function returnRods(id: string): Promise<void> {
  const find = () => mine('rodIssues').find(issue => issue.id === id)
  const out = find()
  if (!out) return
  const returned = await askFields<RodIssueRecord>({
    title: `Return — ${out.stamp}, lot ${out.lot}`,
    fields: RETURN_DEFS,
    values: { retDate: today(), retTime: timeNow(), disposition: 'Back to oven' },
    // Lets the dialog find out whether the issue still exists while it is open.
    isThere: () => find() !== undefined,
    check(values) {
      values.retTime = timeOfDay(values.retTime)
      if (values.retTime === undefined) return { retTime: NO_TIME }
      // The typed return is laid over the issue to work out the hours. Issued at 10:00 and
      // returned at 08:00 on the same day gives -2, which is refused. If no hours can be worked
      // out, the 0 lets the return pass.
      const isBefore = (hoursOut({ ...out, ...values }) ?? 0) < 0
      return isBefore ? { retDate: `They were issued on ${out.date} ${out.time}` } : undefined
    },
  })
  const issue = find()
  if (!returned || !issue) return
  const said = `Lot ${issue.lot} returned by ${issue.stamp}`
  // Has to come before the assignment, while the issue is still without its return; undoing must
  // lead back to that state.
  takeUndo(said)
  Object.assign(issue, returned)
  commit(issue)
  showUndo(said)
}

/** Hours, also in a project that raises no findings for them. */
const lowHydLimit = (): number => num(settings().lowHydExposureHrs) || 4

/** Hours that filler of a lot may be out; nothing without a limit. */
const exposureLimit = (lot: FillerLotRecord | undefined): number | undefined =>
  isLowHyd(lot?.cls) ? lowHydLimit() : num(settings().otherExposureHrs) || undefined

/**
 * A function and not a constant, because the lot finder is made from the current register. It is
 * made once per drawing and shared by the cells that need the lot.
 */
function columns(): readonly Column<RodIssueRecord>[] {
  const lotOf = lotFinder(db.consumables)
  return [
    { label: 'Issued', cell: ({ date, time }) => `${date} ${time}` },
    { label: 'Welder', cell: ({ stamp }) => html`<b>${stamp}</b>` },
    {
      label: 'Lot',
      cell: ({ lot }) => html`${lot} <small class="muted">${lotOf(lot)?.cls ?? 'not in lot register'}</small>`,
      style: 'whole',
    },
    { label: 'Qty', cell: ({ qty }) => qty },
    {
      label: 'Returned',
      // An issue without a return date is out, the same rule that the number on the tab and the
      // Return button follow.
      cell: ({ retDate, retTime }) =>
        retDate ? `${retDate} ${retTime ?? ''}` : html`<span class="tag warn">out</span>`,
    },
    { label: 'Hours out', cell: issue => hours(issue, exposureLimit(lotOf(issue.lot))) },
    { label: 'Disposition', cell: ({ disposition }) => disposition },
    {
      label: 'Return and removal',
      unseen: true,
      stays: true,
      style: 'number',
      // The Return button goes away once there is a return date; removal stays possible either
      // way.
      cell: ({ id, retDate }) =>
        html`${!retDate && html`<button class="button small" data-act="rod-return" data-id="${id}">Return</button>`}
          ${removeButton('rod-del', html`data-id="${id}"`)}`,
    },
  ]
}

/**
 * Hours of an issue still out are counted up to now and set in italics. The tag needs more than
 * the limit: with 4 h, exactly 4 gets none, while 4.04 reads "4.0" and is tagged, as the unrounded
 * value is compared. Without a limit there is no tag. For a low-hydrogen lot an empty or zero
 * setting counts as 4, so it doesn't turn the tag off.
 */
function hours(issue: RodIssueRecord, limit: number | undefined): Html | '' {
  const out = hoursOut(issue, localNow())
  if (out === undefined) return ''
  const text = out.toFixed(1)
  return html`${issue.retDate ? text : html`<i>${text}</i>`} ${
    limit && out > limit && html`<span class="tag bad">over ${limit} h</span>`
  }`
}

export const issuesTab = (): Html => html`${register({
  id: 'rodIssues',
  label: 'Issue and return',
  columns: columns(),
  rows: mine('rodIssues').sort(latestFirst(issuedAt)),
  empty: { text: 'No electrodes issued yet.' },
})}
  <p class="muted between">Low-hydrogen electrodes out of the oven longer than ${lowHydLimit()} hours must be re-baked or scrapped (AWS D1.1 / ASME practice; set the limit from your WPS and client spec).</p>`

/**
 * trim drops the blank that is left over when a return has a date but no time. "Hours Out" stays
 * empty when hoursOut gives no number.
 */
export const issueRow = (issue: RodIssueRecord): SheetRow => ({
  Date: issue.date,
  Time: issue.time,
  Welder: issue.stamp,
  Lot: issue.lot,
  Qty: issue.qty,
  'Issued By': issue.issuedBy,
  Returned: issue.retDate && `${issue.retDate} ${issue.retTime ?? ''}`.trim(),
  'Hours Out': hoursOut(issue)?.toFixed(1),
  Disposition: issue.disposition,
})

/**
 * rod-return and rod-del get the issue's id from their button. With an empty id returnRods finds
 * no issue and opens nothing.
 */
export function installRodIssues(): void {
  EXT.lists.rodIssues = { ofProject: 'rod issue' }
  EXT.actions['rod-issue'] = issueRods
  EXT.actions['rod-return'] = ({ dataset }) => returnRods(dataset.id ?? '')
  EXT.actions['rod-del'] = ({ dataset }) => deleteRecords('rodIssues', [dataset.id ?? ''], 'Issue record deleted')
}
