// Client interface: every quality exchange with the client, and whether each was answered in time.
import { daysTaken, inDays, today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { datesInOrder } from '../../../base/kernel/window/dates-in-order.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import type { Column } from '../../../base/page/register.ts'
import { slot } from '../../../base/page/slot.ts'
import { registerScreen } from '../../../base/reports/window/register-screen.ts'
import { isComplaint, isLateAnswer, nextClientRef, originOf, settleItem } from '../common/client-items.ts'
import { targets } from '../common/plan.ts'
import type { ClientItemRecord } from '../common/records.ts'
import { editAction } from './actions.ts'

const CLIENT_DEFS: FieldDef<ClientItemRecord>[] = [
  { k: 'ref', label: 'No.' },
  {
    k: 'type',
    label: 'Type',
    type: 'select',
    options: ['Comment', 'Submittal', 'RFI', 'Instruction', 'Meeting', 'Complaint', 'Compliment', 'Witness notice'],
  },
  { k: 'origin', label: 'Raised by', type: 'select', options: ['Client', 'Us'] },
  { k: 'subject', label: 'Subject', full: true },
  { k: 'from', label: 'From / to (client contact)' },
  { k: 'date', label: 'Date received / sent', type: 'date' },
  { k: 'details', label: 'Details', type: 'textarea', full: true },
  { k: 'due', label: 'Response due', type: 'date' },
  { k: 'responded', label: 'Date answered', type: 'date' },
  { k: 'response', label: 'Our response', type: 'textarea', full: true },
  { k: 'status', label: 'Status', type: 'select', options: ['Open', 'Closed'] },
]

/** What other features show below an item's fields, such as its e-mails. */
export const clientItemExtras = slot<[item: ClientItemRecord]>()

/** How an open item's correspondence stands, in the register. */
export const clientItemState = slot<[item: ClientItemRecord]>()

/** Edits an item, or a new one that begins with what the caller proposes. */
export async function editClientItem(
  id?: string,
  proposed: Partial<ClientItemRecord> = {},
): Promise<ClientItemRecord | undefined> {
  // No `id` means a new item, whereas an `id` that is not found means that the item is gone. The
  // second case opens nothing, so that a stale link does not turn into an empty new item.
  const item = db.client.find(one => one.id === id)
  if (id !== undefined && !item) return undefined
  // Kept for the whole time the form is open, because `check` compares with it to see whether the
  // user typed a number of their own.
  const first = nextClientRef(mine('client'), 'CI')
  const { type = 'Comment' } = proposed
  // `proposed` is spread last in the preset, so a caller can override any of it. With only the
  // type RFI proposed, the item starts as raised by “Us”, dated today, and due after the number of
  // days in the project's targets. Without a type it starts as a Comment raised by the client.
  return editRecord({
    list: 'client',
    id,
    title: item ? `${item.type === 'RFI' ? 'RFI' : 'Client item'} ${item.ref}` : 'Log client item',
    fields: CLIENT_DEFS,
    preset: {
      ref: first,
      type,
      origin: type === 'RFI' ? 'Us' : 'Client',
      status: 'Open',
      date: today(),
      due: inDays(targets(proj()).clientResponseDays),
      ...proposed,
    },
    extra: record =>
      record
        ? clientItemExtras(record)
        : html`<p class="muted">Save the item, then open it again to email the client about it.</p>`,
    deleted: 'Record deleted',
    // The steps build on each other: the subject is required first, then the status is settled,
    // then the number is chosen, and last the dates are compared.
    async check(values, before) {
      if (values.subject === '') return { subject: 'Subject is required' }
      // A merged copy, since the rules need the fields that were not typed as well. `settleItem`
      // works on this copy, and only the status is carried back into `values`.
      const whole = { ...before, ...values } as ClientItemRecord
      settleItem(whole)
      // Also over a typed "Open": an item that keeps its answer is closed again.
      if (whole.status !== (values.status ?? before?.status)) values.status = whole.status
      // A new item is offered a number of the CI series before its type is final. If it is saved
      // as an RFI and that number was left untouched, it gets the next RFI number instead. A
      // number typed by hand stays, and so does that of an item saved before, even if its type
      // changes. Items from the “New RFI” button take this path too.
      if (!before && whole.type === 'RFI' && values.ref === first) values.ref = nextClientRef(mine('client'), 'RFI')
      const { date, responded } = whole
      // An answer cannot well come before the item it answers. The stored item goes along, so the
      // dates can be compared with what they were.
      return datesInOrder(whole, before, ['date', 'responded'], `Answered on ${responded}, before its date, ${date}`)
    },
  })
}

/**
 * The Email cell stays empty for a closed item, so `clientItemState` is asked only about items
 * whose correspondence can still matter.
 */
const COLUMNS: Column<ClientItemRecord>[] = [
  { label: 'No.', cell: ({ ref }) => html`<b>${ref}</b>` },
  { label: 'Date', cell: ({ date }) => date },
  { label: 'Type', cell: item => (isComplaint(item) ? html`<span class="tag bad">${item.type}</span>` : item.type) },
  { label: 'Subject', cell: ({ subject }) => subject, style: 'wide' },
  { label: 'Client contact', cell: ({ from }) => from },
  { label: 'Due', cell: ({ due }) => due },
  { label: 'Answered', cell: ({ responded }) => responded },
  { label: 'Days', cell: ({ date, responded }) => daysTaken(date, responded), style: 'number' },
  { label: 'Email', cell: item => item.status !== 'Closed' && clientItemState(item) },
  {
    label: 'Status',
    // A late answer hides the stored status: the item reads “overdue” instead of “Open”. Only
    // Closed is green.
    cell: item =>
      isLateAnswer(item, today())
        ? html`<span class="tag bad">overdue</span>`
        : html`<span class="tag ${item.status === 'Closed' && 'good'}">${item.status}</span>`,
  },
  {
    label: 'Action',
    unseen: true,
    stays: true,
    // The button is there for a complaint that no action points to yet. Once `client-ca` has saved
    // one with this item's id as `clientId`, the next drawing leaves the button out, which keeps a
    // complaint from getting a second action by the same way. Other types are ruled out before the
    // actions are searched.
    cell: item =>
      isComplaint(item) &&
      !db.actions.some(({ clientId }) => clientId === item.id) &&
      html`<button class="button small" data-act="client-ca" data-id="${item.id}">Raise action</button>`,
  },
]

/**
 * The sheet has the full details and the response, which the table on the screen leaves out for
 * want of room.
 */
const row = (item: ClientItemRecord): SheetRow => ({
  No: item.ref,
  Date: item.date,
  Type: item.type,
  Subject: item.subject,
  Contact: item.from,
  Details: item.details,
  Due: item.due,
  Answered: item.responded,
  Response: item.response,
  Status: item.status,
})

export function installClientLog(): void {
  EXT.lists.client = { ofProject: 'client log item', always: { type: '' } }
  // Fills in who raised an item where the record does not say. `||=` leaves an origin that is
  // already set, so running it again changes nothing.
  EXT.ensure.push(({ client }) => {
    for (const item of client) item.origin ||= originOf(item)
  })
  EXT.actions['client-rfi'] = () => editClientItem(undefined, { type: 'RFI' })
  // `clientId` ties the new action to the complaint and is what the Action column looks for. The
  // subject and number are copied as they are now; a later change to the item does not reach them
  // through this code.
  EXT.actions['client-ca'] = async ({ dataset }) => {
    const item = db.client.find(({ id }) => id === dataset.id)
    if (!item) return
    const description = `Client complaint: ${item.subject}`
    await editAction(undefined, { clientId: item.id, source: 'Client', sourceRef: item.ref, description })
  }
  registerScreen({
    screen: 'client',
    list: 'client',
    label: 'Client interface',
    icon: 'client',
    section: 'Quality management',
    place: 100,
    heading: 'Client interface',
    // A function, not a fixed text, so that the number of open items can be counted afresh.
    // Whatever is not Closed counts as open, including an item without a status.
    text: () =>
      `Every quality exchange with the client — comments, submittals, RFIs, instructions, meetings and complaints — with response tracking. ${mine('client').filter(({ status }) => status !== 'Closed').length} open.`,
    add: 'Log item',
    buttons: () => html`<button class="button" data-act="client-rfi">New RFI</button>`,
    edit: editClientItem,
    columns: COLUMNS,
    // Latest date first, by swapped arguments, in a new array.
    rows: () => mine('client').toSorted((a, b) => plainOrder(b.date, a.date)),
    empty: { text: 'Nothing logged yet.' },
    sheet: { what: 'Client log', name: 'Client Log', row },
  })
}
