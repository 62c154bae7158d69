// The register of nonconformance reports: raised, sent to the client, dispositioned, and closed with evidence.
import { addDays, today, validDate } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { datesInOrder } from '../../../base/kernel/window/dates-in-order.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { datalist } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { Column } from '../../../base/page/register.ts'
import { registerScreen } from '../../../base/reports/window/register-screen.ts'
import { threadBlock } from '../../mail/window/thread-block.ts'
import { threadOf, threadState } from '../../mail/window/threads.ts'
import { targets } from '../../quality/common/plan.ts'
import { isValid, needSig, sigBadges, sigsFor } from '../../quality/window/signatures.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { myName } from '../../quality/window/user.ts'
import { weldChoices, weldNamed } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { placedWeld } from '../common/ncr-welds.ts'
import {
  CLIENT_APPROVALS,
  DISPOSITIONS,
  isLate,
  NCR_STATUSES,
  type NcrRecord,
  ncrFlags,
  needsClient,
} from '../common/ncrs.ts'

/** Other features add theirs. */
export const NCR_FIELDS: FieldDef<NcrRecord>[] = [
  { k: 'ref', label: 'NCR No.' },
  { k: 'date', label: 'Raised', type: 'date' },
  { k: 'title', label: 'Title', full: true },
  { k: 'weldNo', label: 'Weld no.', list: 'ncrWelds' },
  { k: 'location', label: 'Drawing / spool / location' },
  { k: 'requirement', label: 'Requirement not met (code, spec clause, drawing)', full: true },
  { k: 'description', label: 'Nonconformance found', type: 'textarea', full: true },
  { k: 'raisedBy', label: 'Raised by', list: 'staffNames' },
  { k: 'cause', label: 'Cause' },
  { k: 'disposition', label: 'Disposition', type: 'select', options: DISPOSITIONS },
  { k: 'clientApproval', label: 'Client approval', type: 'select', options: CLIENT_APPROVALS },
  { k: 'dispositionNote', label: 'Disposition details / repair procedure', type: 'textarea', full: true },
  { k: 'action', label: 'Corrective action to stop it happening again', type: 'textarea', full: true },
  { k: 'due', label: 'Close by', type: 'date' },
  { k: 'status', label: 'Status', type: 'select', options: NCR_STATUSES },
  { k: 'closedDate', label: 'Closed on', type: 'date' },
  { k: 'verification', label: 'Closure verification (inspection, NDE report no.)', type: 'textarea', full: true },
]

/**
 * The title cell falls back to the description because checkNcr accepts an NCR that has only one
 * of them. The Email cell is false for a closed NCR, so its thread is not looked up.
 */
const COLUMNS: readonly Column<NcrRecord>[] = [
  { label: 'NCR', cell: ({ ref }) => html`<b>${ref}</b>` },
  { label: 'Raised', cell: ({ date }) => date },
  { label: 'Title', cell: ({ title, description }) => title || description, style: 'wide' },
  { label: 'Weld', cell: placedWeld },
  { label: 'Disposition', cell: ({ disposition }) => disposition || '—' },
  {
    label: 'Client',
    // needsClient decides on the tag, not the text of the field. While approval is outstanding an
    // empty field reads "needed"; otherwise the value stands there plain, even when it is empty.
    cell: ncr =>
      needsClient(ncr) ? html`<span class="tag bad">${ncr.clientApproval || 'needed'}</span>` : ncr.clientApproval,
  },
  { label: 'Email', cell: ({ id, status }) => status !== 'Closed' && threadState(`ncr:${id}`), style: 'wide' },
  { label: 'Close by', cell: ({ due }) => due },
  {
    label: 'Status',
    // Lateness is tested first, so a late NCR shows "overdue" in place of its own status.
    cell: ncr =>
      isLate(ncr, today())
        ? html`<span class="tag bad">overdue</span>`
        : html`<span class="tag ${ncr.status === 'Closed' && 'good'}">${ncr.status}</span>`,
  },
]

/** The project can set the days to close one; none at all would make it late at once. */
export const dueFrom = (date: string): string => addDays(date, targets(proj()).findingCloseDays || 14)

/**
 * Drawing ISO-1 and spool 2 give "ISO-1 / 2", the drawing alone gives "ISO-1", and neither gives
 * an empty string. The drawing has to stay in this text: ncrsOf in weld-ncr.ts looks for it in the
 * location to tell welds of the same number apart.
 */
export const placeOf = ({ drawing, spool }: WeldRecord): string => [drawing, spool].filter(Boolean).join(' / ')

/** Closed, and nobody has signed for it as it is now. */
export const lacksSignature = ({ id, status }: NcrRecord): boolean =>
  status === 'Closed' && needSig('ncrClose') && !sigsFor('ncr', id).some(isValid)

/** Edits an NCR, or a new one that begins with what the caller proposes. */
export async function editNcr(id?: string, proposed: Partial<NcrRecord> = {}): Promise<NcrRecord | undefined> {
  const ncr = mine('ncrs').find(one => one.id === id)
  // An id that is no longer in the list ends here; going on would open a form titled "Raise NCR"
  // for a record that somebody meant to edit.
  if (id && !ncr) return undefined
  // The caller's proposal is spread last in the preset, so it wins over the defaults. The due day
  // is counted from today even if another date is proposed; a caller who proposes a date has to
  // propose the due day too.
  return editRecord({
    list: 'ncrs',
    id,
    title: ncr ? `${ncr.ref} — ${ncr.title || 'NCR'}` : 'Raise NCR',
    fields: NCR_FIELDS,
    preset: {
      ref: nextRef('NCR', mine('ncrs')),
      date: today(),
      status: 'Open',
      due: dueFrom(today()),
      raisedBy: myName(),
      ...proposed,
    },
    wide: true,
    extra: below,
    deleted: 'NCR deleted',
    check: checkNcr,
  })
}

/**
 * Signatures, the PDF and the email thread are all found by the id of the NCR, so a new one gets
 * only the hint to save first. The id "ncrWelds" has to match the list named by the weldNo field
 * in NCR_FIELDS.
 */
const below = (ncr: NcrRecord | undefined): Html => html`${staffNames()}
  ${datalist('ncrWelds', weldChoices(pWelds()))}
  ${
    ncr
      ? html`${sigBadges('ncr', ncr.id)}
        <p class="buttons"><button type="button" class="button small" data-act="ncr-pdf" data-id="${ncr.id}">NCR PDF</button>
          ${ncr.doc && html`<button type="button" class="button small" data-act="open-doc" data-doc="${ncr.doc}">Original document</button>`}
          ${lacksSignature(ncr) && html`<button type="button" class="button small" data-act="ncr-sign" data-id="${ncr.id}">Sign the closure</button>`}</p>
        ${threadBlock(`ncr:${ncr.id}`)}`
      : html`<p class="muted">Save the NCR, then open it again to email it to the client.</p>`
  }`

/**
 * Refuses by returning a message under the key of the field at fault. What it fills in or corrects
 * is written into the values it was given, so the caller must go on with that same object.
 */
async function checkNcr(values: Partial<NcrRecord>, before: NcrRecord | undefined) {
  // The rules need the whole record, while the values may hold just a part of it. This is a copy:
  // what is written to values further down does not appear in it.
  const now = { ...before, ...values } as NcrRecord
  if (!now.title && !now.description) return { title: 'Give the NCR a title or description' }
  if (now.status === 'Closed') {
    // An empty or impossible closing day becomes today, while a valid one that was typed is kept.
    if (!validDate(now.closedDate)) values.closedDate = today()
    const question = 'The client has not approved this disposition. Close the NCR anyway?'
    // The question appears only when approval is outstanding, and it holds up the save until it is
    // answered. A no leaves the message at the client's field.
    if (needsClient(now) && !(await askConfirm(question)))
      return { clientApproval: 'The client has not approved it yet' }
  } else if (before?.status === 'Closed') {
    // Closed again one day, it must not keep the day of its first closure.
    values.closedDate ??= ''
  }
  // Of two welds 4 on two drawings the list has "4 · ISO-1"; of a bare 4 nobody can tell which it is.
  const { weld } = weldNamed(now.weldNo ?? '', pWelds())
  // Choosing "4 · ISO-1" stores the bare number 4, and the next line puts ISO-1 into an empty
  // location so that the drawing is not lost. A location already filled in is kept, and a name
  // that fits no weld stays as typed.
  if (weld && weld.weldNo !== now.weldNo) values.weldNo = weld.weldNo
  if (weld && !now.location) values.location = placeOf(weld)
  // Values come first, since the day may have been set or emptied above, after the copy was made.
  // With ?? an emptied day counts as well, so a reopened NCR is not compared by its former closing
  // day.
  const closedDate = values.closedDate ?? now.closedDate
  const wrong = `Closed on ${closedDate}, before it was raised on ${now.date}`
  return datesInOrder({ ...now, closedDate }, before, ['date', 'closedDate'], wrong)
}

/**
 * The keys are the headings of the sheet. The columns listed in installNcrRegister repeat some of
 * them letter for letter, so rename both together. Emails is the number of messages in the thread.
 */
const ncrRow = (ncr: NcrRecord): SheetRow => ({
  NCR: ncr.ref,
  Raised: ncr.date,
  Title: ncr.title,
  Weld: ncr.weldNo,
  Location: ncr.location,
  Requirement: ncr.requirement,
  Description: ncr.description,
  Disposition: ncr.disposition,
  'Client approval': ncr.clientApproval,
  'Close by': ncr.due,
  Status: ncr.status,
  Closed: ncr.closedDate,
  Emails: threadOf(`ncr:${ncr.id}`).length,
})

/**
 * To be called once: another call would push a second flag function beside the first.
 */
export function installNcrRegister(): void {
  EXT.lists.ncrs = { labels: () => NCR_FIELDS, ofProject: 'NCR', always: { location: '' } }
  // The list and the day are read whenever the flags are asked for, so an NCR can become late
  // without being touched.
  EXT.flags.push(() => ncrFlags(mine('ncrs'), today()))
  registerScreen({
    screen: 'ncr',
    list: 'ncrs',
    label: 'NCRs',
    icon: 'ncr',
    section: 'Quality management',
    place: 80,
    heading: 'Nonconformance reports',
    text: () =>
      `Raise an NCR, email it to the client for disposition, track the reply and close it with evidence. ${mine('ncrs').filter(({ status }) => status !== 'Closed').length} open.`,
    add: 'Raise NCR',
    edit: editNcr,
    columns: COLUMNS,
    // The operands are swapped to put the highest number on top. toSorted makes a new array, so
    // the list that mine returns keeps its order.
    rows: () => mine('ncrs').toSorted((a, b) => NUMCMP(b.ref, a.ref)),
    empty: { text: 'No NCRs raised on this project.' },
    sheet: {
      what: 'NCR register',
      name: 'NCRs',
      row: ncrRow,
      columns: ['NCR', 'Raised', 'Title', 'Weld', 'Disposition', 'Client approval', 'Status', 'Closed'],
    },
  })
}
