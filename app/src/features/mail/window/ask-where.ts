// Asks where an e-mail belongs that names no record, or more than one; or makes a new record of it.

import { localTime, today } from '../../../base/kernel/common/days.ts'
import { NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { leftUndone } from '../../../base/kernel/window/saving.ts'
import { commit, render } from '../../../base/kernel/window/screen.ts'
import { closeModal, isDialogOpen, leaving, modal, redrawDialog } from '../../../base/page/dialogs.ts'
import { $, formData, part } from '../../../base/page/dom.ts'
import { field, select } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { toast } from '../../../base/page/toast.ts'
import { untilNoDialog } from '../../intake/window/in-turn.ts'
import { newPart } from '../common/new-part.ts'
import { bareSubject } from '../common/references.ts'
import { fileMail, type Incoming, putOn } from './file-mail.ts'
import { myOwners, type Owner, ownerBy, raiseButtons } from './threads.ts'

interface Waiting {
  mail: Incoming
  /** Keys of the threads that it names. */
  named: readonly string[]
  /** It is on a thread already, and leaves that one only for another. */
  moved?: string
}

/** A closed dialog leaves them here, until the user asks for them or the next e-mail comes in. */
export const waiting: Waiting[] = []

let asked: Waiting | undefined

export function askWhere(): void {
  if ($('#whereForm')) return redrawDialog()
  const [next] = waiting
  // In place of an open review, the question would end it with all that was checked in it.
  if (next) void (isDialogOpen() ? untilNoDialog().then(askWhere) : ask(next).then(() => tellUnasked(next)))
}

function tellUnasked(entry: Waiting): void {
  if (!waiting.includes(entry)) return
  toast('The email is on no record yet. You find it under Client mail.')
  render()
}

/** A message that was filed wrongly. Without an answer it stays where it is. */
export function move(id: string): void {
  const mail = db.mail.find(one => one.id === id)
  if (mail) leaving(part('modal'), () => void ask({ mail, named: [], moved: id }))
}

function ask(entry: Waiting): Promise<void> {
  asked = entry
  // A record that it names may have come meanwhile, and the e-mail joined its thread.
  return modal(() => (entry.moved || waiting.includes(entry) ? dialog(entry) : null))
}

const SHOWN = 1200

function dialog(entry: Waiting) {
  const { mail, named, moved } = entry
  const { subject, from, date, attachments, text, file } = mail
  // With the e-mail's own name a double click does not answer for the next one, too.
  const button = (action: string, label: string, more?: Html) =>
    html`<button class="button" data-act="${action}" data-id="${file}" ${more}>${label}</button>`
  const choices = choicesFor(entry)
  // Nothing tells that an e-mail that names no record is about the first one.
  const chosen = named[0] ?? (moved ? choices[0]?.key : '')
  const more = waiting.length - Number(waiting.includes(entry))
  const why =
    named.length > 0 ? 'It mentions more than one record.' : 'No RFI, NCR, ITP or client item number was found in it.'
  return {
    title: 'Which record is this email about?',
    wide: true,
    body: html`<p><b>${subject || '(no subject)'}</b><br>
        <span class="muted">${from} · ${localTime(date)}${attachments.length > 0 && ` · ${plural(attachments.length, 'attachment')}`}</span></p>
      <div class="mail-text" tabindex="0">${newPart(text).slice(0, SHOWN) || '(no text)'}</div>
      <p>${!moved && why}${more > 0 && ` ${more} more after this one.`}</p>
      <form class="fields" id="whereForm" data-draft data-submit="mail-ask-ok">${field(
        'Add to an existing record',
        select('key', [...(chosen ? [] : [['', '— choose —'] as const]), ...choices.map(choice)], chosen),
        true,
      )}</form>`,
    foot: html`<span class="apart buttons">${raiseButtons().map(({ label }, at) => button('mail-ask-new', label, html`data-v="${at}"`))}</span>
      ${button('mail-ask-skip', 'Skip')}
      <button class="button main-action" data-act="mail-ask-ok" data-id="${file}" form="whereForm" ${choices.length === 0 && html`disabled`}>Add to record</button>`,
  }
}

const choice = ({ key, ref, title, isOpen }: Owner) =>
  [key, `${ref} — ${title.slice(0, 80)}${isOpen ? '' : ' (closed)'}`] as const

/** Records of other projects only when the e-mail names them. */
function choicesFor({ named, moved }: Waiting): Owner[] {
  const now = db.mail.find(({ id }) => id === moved)?.recKey
  const own = myOwners()
    .filter(({ key }) => key !== now)
    .sort((a, b) => Number(b.isOpen) - Number(a.isOpen) || NUMCMP(a.ref, b.ref))
  const others = named.flatMap(key => ownerBy(key) ?? []).filter(({ key }) => !own.some(one => one.key === key))
  return [...others, ...own]
}

/** Files the e-mail, if anywhere, and goes on with the next one that waits. */
function answer(key?: string): void {
  const entry = asked
  if (!entry) return
  asked = undefined
  if (waiting.includes(entry)) waiting.splice(waiting.indexOf(entry), 1)
  const moved = db.mail.find(({ id }) => id === entry.moved)
  if (key && moved) putOn(moved, key)
  else if (key) fileMail(entry.mail, key)
  settle(part('whereForm'))
  closeModal()
  commit()
  askWhere()
}

function raise(at: number): void {
  const kind = raiseButtons()[at]
  if (!kind || !asked) return
  const { date, from, text, subject, docRef = '', docKind = '' } = asked.mail
  const id = kind.make({
    date: date.slice(0, 10) || today(),
    subject: bareSubject(subject) || '(no subject)',
    from,
    text: newPart(text).slice(0, 4000),
    docRef,
    docKind,
  })
  const key = `${kind.kind}:${id}`
  answer(key)
  toast(`${ownerBy(key)?.ref} created from the email`)
}

export function installAskWhere(): void {
  leftUndone.extend(next => () => [
    ...next(),
    ...(waiting.length > 0 ? [`${plural(waiting.length, 'email is', 'emails are')} on no record yet.`] : []),
  ])
  EXT.actions['mail-ask'] = askWhere
  EXT.actions['mail-ask-ok'] = () => {
    const { key } = formData(part('whereForm'))
    if (!key) return toast('Choose the record first')
    answer(String(key))
    toast('Email added to the thread')
  }
  EXT.actions['mail-ask-skip'] = () => answer()
  EXT.actions['mail-ask-new'] = button => raise(Number(button.dataset.v))
}
