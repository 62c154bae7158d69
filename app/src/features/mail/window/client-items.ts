// The correspondence on what the client and the company ask each other: RFIs, comments, submittals …
import { addDays, today, validDate } from '../../../base/kernel/common/days.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { saveOpenRecord } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { closeModal, isDialogOpen } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { nextClientRef, originOf } from '../../quality/common/client-items.ts'
import { targets } from '../../quality/common/plan.ts'
import type { ClientItemRecord } from '../../quality/common/records.ts'
import { clientItemExtras, clientItemState, editClientItem } from '../../quality/window/client-log.ts'
import { withAnswer } from '../common/answers.ts'
import { newPart } from '../common/new-part.ts'
import type { MailRecord } from '../common/records.ts'
import { isOurs } from './our-names.ts'
import { threadBlock } from './thread-block.ts'
import { type Raised, threadKind, threadOf, threadState } from './threads.ts'

/** The project can set the days to answer; none at all would make the item late at once. */
export const answerDue = (date: string): string => addDays(date, targets(proj()).clientResponseDays || 7)

/** A form keeps its own number, unless an item has it already. */
const raise =
  (type: 'RFI' | 'Comment') =>
  ({ date, subject, from, text, docRef, docKind }: Raised): string => {
    // The number on the paper is kept if it can be the item's own. A letter's reference never is,
    // and an RFI needs rfi or tq in it: TQ-7 stays, while PO-12 on a form raised as an RFI gives
    // way to the next free number.
    const isOwn = docRef !== '' && docKind !== 'Letter' && (type !== 'RFI' || /rfi|tq/i.test(docRef))
    const isFree = isOwn && !mine('client').some(({ ref }) => ref === docRef)
    const item: ClientItemRecord = {
      id: uid(),
      projectId: proj().id,
      ref: isFree ? docRef : nextClientRef(mine('client'), type === 'RFI' ? 'RFI' : 'CI'),
      type,
      origin: isOurs(from) ? 'Us' : 'Client',
      subject,
      from,
      date,
      details: text,
      due: answerDue(date),
      responded: '',
      response: '',
      status: 'Open',
    }
    // The item is put in the list but not committed here; the id goes back so that the caller can
    // build the key of its thread.
    db.client.push(item)
    return item.id
  }

function letter({ type, origin, subject, details, due }: ClientItemRecord) {
  // An RFI of ours is the one case where the email carries the details and the reply date. For the
  // rest, compose() puts just a greeting and the signature around an empty letter.
  const isOurRfi = type === 'RFI' && origin === 'Us'
  return {
    subject: [type, subject].filter(Boolean).join(' — '),
    paragraphs: isOurRfi ? [details, due && `Please reply by ${due}.`].filter(Boolean) : [],
  }
}

/** The message that answers the item: the client's last one to what we raised, ours to what the client did. */
const answerTo = (item: ClientItemRecord): MailRecord | undefined =>
  threadOf(`client:${item.id}`).findLast(
    ({ dir, isAuto }) => !isAuto && dir === (originOf(item) === 'Us' ? 'in' : 'out'),
  )

/** Somebody wrote again after the item was answered. */
const isAnsweredAgain = (item: ClientItemRecord): boolean =>
  validDate(item.responded) && (answerTo(item)?.date ?? '').slice(0, 10) > item.responded

function closing(item: ClientItemRecord): string {
  if (item.status === 'Closed') return 'Take the latest email as the answer'
  return originOf(item) === 'Us' ? 'Client has answered — close' : 'We have answered — close'
}

/**
 * Takes the answering message from the thread into the item and closes it. Without such a message
 * the response stays as it was and today becomes the day of the answer.
 */
function closeAnswered(id: string): void {
  const item = db.client.find(one => one.id === id)
  if (!item) return
  const answer = answerTo(item)
  const day = answer?.date.slice(0, 10) ?? ''
  // The cut to 2000 characters comes before the "Client: " prefix, so the stored text can be a
  // little longer.
  const words = newPart(answer?.text ?? '').slice(0, 2000)
  const response = words && (originOf(item) === 'Us' ? `Client: ${words}` : words)
  // This has to run before `responded` is set, as isAnsweredAgain() compares with the old day.
  // Answered on 2026-03-02 with a message of 2026-05-04, the new words go on top of the former
  // ones. A message of the same day is not a later answer, and then `||=` leaves a response that
  // somebody has already written.
  if (response && isAnsweredAgain(item)) item.response = withAnswer(item.response, response, day) ?? item.response
  else item.response ||= response
  item.responded = validDate(day) ? day : today()
  item.status = 'Closed'
  if (isDialogOpen()) closeModal()
  commit(item)
  toast(`${item.ref} closed`)
}

export function installClientMail(): void {
  threadKind<ClientItemRecord>('client', {
    list: 'client',
    name: ({ ref, type, subject, status }) => ({
      ref,
      word: type === 'RFI' ? 'RFI' : '',
      label: type || 'Client item',
      title: `${type || 'Item'}: ${subject}`,
      isOpen: status !== 'Closed',
    }),
    open(id) {
      go('client')
      void editClientItem(id)
    },
    contact: ({ from }) => from,
    letter,
    // The first recipient becomes the contact of an item that has none, and recipientOf() finds
    // him there for the next email. A contact that is there stays.
    sent(item, to) {
      item.from ||= to
    },
    raise: [
      { label: 'New RFI from this email', make: raise('RFI') },
      { label: 'New client item', make: raise('Comment') },
    ],
    // A closed item offers the button again once a later answer has come in; closing() then words
    // it differently.
    buttons: (item, thread) =>
      thread.length > 0 &&
      (item.status !== 'Closed' || isAnsweredAgain(item)) &&
      html`<button type="button" class="button small" data-act="mail-answered" data-id="${item.id}">${closing(item)}</button>`,
  })
  // The key `client:` plus the id is also what the emails carry in `recKey`; the two must be built
  // alike, or the item shows no thread.
  clientItemExtras.add(({ id }) => threadBlock(`client:${id}`))
  clientItemState.add(({ id }) => threadState(`client:${id}`))
  EXT.actions['mail-answered'] = async ({ dataset }) => {
    // What is typed in the open form goes into the record first. If that save does not succeed,
    // the item is not closed.
    if (await saveOpenRecord()) closeAnswered(dataset.id ?? '')
  }
}
