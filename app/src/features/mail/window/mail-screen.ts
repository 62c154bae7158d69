// Every thread of the project, those where the client waits for an answer first.
import { localTime } from '../../../base/kernel/common/days.ts'
import { plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render, screenHead } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import type { MailRecord } from '../common/records.ts'
import { waiting } from './ask-where.ts'
import { ourNamesField } from './our-names.ts'
import { openAtThread } from './thread-block.ts'
import { myOwners, type Owner, ownerBy, threadOf, threadState, waitingFor } from './threads.ts'

/**
 * The owner's fields with its emails added. `id` repeats the key, because the row hands it to
 * mail-go, which looks the owner up by it.
 */
interface Row extends Owner {
  id: string
  mails: readonly MailRecord[]
  /**
   * Never missing, as a record without emails gets no row.
   */
  last: MailRecord
}

/**
 * One row for each record with emails, the one with the newest email first: a and b are swapped in
 * the comparison.
 */
const rows = (): Row[] =>
  myOwners()
    .flatMap(owner => {
      const mails = threadOf(owner.key)
      // This relies on threadOf() giving the oldest email first.
      const last = mails.at(-1)
      return last ? { ...owner, id: owner.key, mails, last } : []
    })
    .sort((a, b) => plainOrder(b.last.date, a.last.date))

/**
 * A closed record appears under All alone, whoever wrote last. The first two counts therefore need
 * not add up to the third.
 */
const FILTERS: readonly [key: string, label: string, test: (row: Row) => boolean][] = [
  ['waiting', 'Reply needed', ({ isOpen, key }) => isOpen && waitingFor(key).who === 'us'],
  ['client', 'Waiting on client', ({ isOpen, key }) => isOpen && waitingFor(key).who === 'client'],
  ['all', 'All', () => true],
]

/**
 * Kept outside the view, so the choice outlasts a redraw and a visit to another screen. A new
 * window starts with the threads that need a reply.
 */
let filter = 'waiting'

const COLUMNS: readonly Column<Row>[] = [
  { label: 'Record', cell: ({ ref, label }) => html`<b>${ref}</b> <span class="muted">${label}</span>`, style: 'wide' },
  {
    label: 'About',
    cell: ({ title, last }) => html`${title} <span class="muted">${last.subject}</span>`,
    style: 'wide',
  },
  { label: 'Last email', cell: ({ last }) => localTime(last.date) },
  { label: 'From', cell: ({ last }) => (last.dir === 'in' ? last.from : 'Us') },
  { label: 'Emails', cell: ({ mails }) => mails.length, style: 'number' },
  {
    label: 'Status',
    // On a closed record the state of the thread no longer matters, so the tag takes its place.
    cell: ({ isOpen, key }) => (isOpen ? threadState(key) : html`<span class="tag good">Closed</span>`),
    style: 'wide',
  },
]

function mailView(): Html {
  // Gathered once for each drawing: the counts on the chips and the rows of the table come from
  // the same list. The toolbar depends on it too and is left out while there are no emails.
  const all = rows()
  // The `!` holds as long as `filter` is a key of FILTERS. The chips are made from that list, and
  // the fallback in mail-filter, `all`, is in it as well.
  const [, , test] = FILTERS.find(([key]) => key === filter)!
  return html`${screenHead(
    'Client mail',
    'Email threads on RFIs, NCRs, ITPs and client items. Drag emails from Outlook anywhere onto this window — each one goes to the record named in its subject.',
    html`${waiting.length > 0 && html`<button class="button" data-act="mail-ask">Choose the record of ${plural(waiting.length, 'email')}</button>`}
      <button class="button main-action" data-act="mail-add">Add emails or letters…</button>`,
  )}
  ${
    all.length > 0 &&
    html`<div class="toolbar">${chips(
      'mail-filter',
      filter,
      FILTERS.map(([key, label, test]) => [key, label, all.filter(test).length]),
    )}<span class="apart">${ourNamesField()}</span></div>`
  }
  ${register({
    id: 'threads',
    label: 'Client mail',
    columns: COLUMNS,
    rows: all.filter(test),
    open: 'mail-go',
    empty:
      all.length > 0
        ? { text: 'Nothing here.' }
        : {
            text: 'No emails yet. Drag a client email from Outlook onto this window, or use Email client on any RFI, NCR or ITP.',
            buttons: [['Add emails or letters…', 'mail-add']],
          },
  })}`
}

export function installMailScreen(): void {
  EXT.views.mail = { draw: mailView, label: 'Client mail', icon: 'mail', section: 'Quality management', place: 110 }
  EXT.actions['mail-filter'] = ({ dataset }) => {
    // Set before render(), which reads it to pick the rows and to mark the chip.
    filter = dataset.v ?? 'all'
    render()
  }
  EXT.actions['mail-go'] = ({ dataset }) => {
    // The record may be gone since the row was drawn; the click then does nothing.
    const owner = ownerBy(dataset.id ?? '')
    if (owner) openAtThread(owner)
  }
}
