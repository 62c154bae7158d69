// Every record that e-mails can be about has one thread of them. The record's own feature says how it is named,
// how it is opened, and what is written to the client about it.
import { daysBetween, today } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import type { ListKey } from '../../../base/kernel/window/registry.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { type Waiting, waitingOn } from '../common/messages.ts'
import type { MailRecord } from '../common/records.ts'
import { bareSubject, type Named } from '../common/references.ts'

/** A first e-mail about a record. */
export interface Letter {
  subject: string
  /** Between "Hello," and the signature. */
  paragraphs: readonly string[]
  /** A printed page that goes along as a PDF; `what` tells the user which. */
  report?: { what: string; name: string; html: string }
}

/** What a record can be made of that is raised from an e-mail. */
export interface Raised {
  date: Day
  subject: string
  from: string
  text: string
  /** The number and kind of a letter that was read from a document. */
  docRef: string
  docKind: string
}

interface AnyRecord {
  id: string
  projectId: string
}

interface ThreadKind<Item extends AnyRecord> {
  list: ListKey
  /** How the record is called and numbered; `label` names its kind. */
  name(record: Item): Named & { label: string; title: string; isOpen: boolean }
  open(id: string): void
  /** Where the client's address may stand. */
  contact?(record: Item): string
  letter(record: Item): Letter
  /** What the client's e-mail, or ours, changes in the record. */
  received?(record: Item): void
  sent?(record: Item, to: string): void
  /** Buttons that make a new record from an e-mail; each answers its id. */
  raise?: readonly { label: string; make(mail: Raised): string }[]
  /** More buttons over the thread. */
  buttons?(record: Item, thread: readonly MailRecord[]): Value
}

const kinds = new Map<string, ThreadKind<AnyRecord>>()

/** The key of a record's thread is the kind, a colon and the record's id. */
export function threadKind<Item extends AnyRecord>(kind: string, given: ThreadKind<Item>): void {
  kinds.set(kind, given)
}

/** Only for records that the user's role may add. */
export const raiseButtons = () =>
  [...kinds].flatMap(([kind, { list, raise = [] }]) => (mayWrite(list) ? raise.map(one => ({ kind, ...one })) : []))

export interface Owner extends Named {
  key: string
  kind: ThreadKind<AnyRecord>
  record: AnyRecord
  label: string
  title: string
  isOpen: boolean
}

const ownerOf = (name: string, kind: ThreadKind<AnyRecord>, record: AnyRecord): Owner => ({
  key: `${name}:${record.id}`,
  kind,
  record,
  ...kind.name(record),
})

/** Of all projects. */
export const owners = (): Owner[] =>
  [...kinds].flatMap(([name, kind]) =>
    ((db[kind.list] ?? []) as AnyRecord[]).map(record => ownerOf(name, kind, record)),
  )

export const myOwners = (): Owner[] => owners().filter(({ record }) => record.projectId === proj().id)

export function ownerBy(key: string): Owner | undefined {
  const at = key.indexOf(':')
  const kind = kinds.get(key.slice(0, at))
  const record = kind && ((db[kind.list] ?? []) as AnyRecord[]).find(({ id }) => id === key.slice(at + 1))
  return record && ownerOf(key.slice(0, at), kind, record)
}

/** Whether the user may change the record itself, and not only its thread. */
export const mayChange = ({ kind }: Owner): boolean => mayWrite(kind.list)

/** Oldest first. */
export const threadOf = (key: string): readonly MailRecord[] => threads().get(key) ?? []

const threads = (): Map<string, MailRecord[]> =>
  memoData('threads', () =>
    Map.groupBy(
      mine('mail').toSorted((a, b) => plainOrder(a.date, b.date)),
      ({ recKey }) => recKey,
    ),
  )

/** Whether we wrote to the client under this subject, in whichever project. */
export const hasWritten = (key: string, subject: string): boolean =>
  db.mail.some(mail => mail.recKey === key && mail.dir === 'out' && bareSubject(mail.subject) === subject)

/** A draft counts as ours, whatever it was marked as since; an automatic reply as nobody's. */
export const waitingFor = (key: string): Waiting =>
  waitingOn(threadOf(key).filter(({ dir, draft, isAuto }) => !isAuto && !(dir === 'in' && draft)))

const daysWaiting = ({ since }: Waiting): number => (since ? Math.max(0, daysBetween(since, today())) : 0)

/** Who owes the next message, and for how long; nothing on an empty thread. */
export function threadState(key: string): Html | '' {
  const waiting = waitingFor(key)
  if (!waiting.who) return ''
  const days = daysWaiting(waiting)
  const time = days === 0 ? 'today' : plural(days, 'day')
  return waiting.who === 'us'
    ? html`<span class="tag bad">Reply needed · ${time}</span>`
    : html`<span class="tag">Waiting on client · ${time}</span>`
}

/** Clients who wait for an answer. */
export const threadFlags = (): QcFlag[] =>
  myOwners()
    .filter(({ isOpen }) => isOpen)
    .map(({ ref, key }) => ({ ref, waiting: waitingFor(key) }))
    .filter(({ waiting }) => waiting.who === 'us' && daysWaiting(waiting) >= 2)
    .map(({ ref, waiting }) => {
      const days = daysWaiting(waiting)
      const message = `Client email on ${ref} not answered for ${days} days`
      return { severity: days >= 5 ? 'high' : 'medium', category: 'Client', view: 'mail', message }
    })
