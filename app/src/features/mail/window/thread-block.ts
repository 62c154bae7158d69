// The correspondence of one record, in its editor or on its screen: what was written, and what can be done about it.
import { localTime } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { slot } from '../../../base/page/slot.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { addressIn } from '../common/messages.ts'
import { newPart } from '../common/new-part.ts'
import type { MailAttachment, MailRecord } from '../common/records.ts'
import { move } from './ask-where.ts'
import { markAddress } from './own-addresses.ts'
import { type Owner, ownerBy, threadOf, threadState } from './threads.ts'

/** What other features offer for an attachment. */
export const attachmentButtons = slot<[mail: MailRecord, attachment: MailAttachment]>()

/**
 * Caps the characters of the whole text shown in the fold; the new part above it is not cut.
 */
const MOST_QUOTED = 20_000

/** The thread that an open dialog shows: what is dropped belongs to it. */
export const openThread = (): string | undefined => $('#modal [data-thread]')?.dataset.thread

/**
 * The record is opened first, because `showLatest` looks for its thread on the page and does
 * nothing if it finds none.
 */
export function openAtThread({ key, kind, record }: Owner): void {
  kind.open(record.id)
  showLatest(key)
}

/** A long form would hide it. */
export const showLatest = (key: string): void =>
  $(`[data-thread="${key}"] > .mail:last-child`)?.scrollIntoView({ block: 'nearest' })

/**
 * Draws the thread that `threadOf` gives, oldest first; a key whose kind or record is gone yields
 * empty markup. Whose turn it is shows just for a record that is still open.
 */
export function threadBlock(key: string): Html {
  const owner = ownerBy(key)
  if (!owner) return html``
  const mails = threadOf(key)
  const { ref, kind, record, isOpen } = owner
  // `openThread` and `showLatest` find the block by `data-thread`. The e-mails must stay the last
  // elements in the section, since `showLatest` picks `.mail:last-child`; on an empty thread the
  // hint stands there instead and nothing scrolls.
  return html`<section class="thread" data-thread="${key}">
    <div class="thread-head"><h3>Correspondence</h3>
      ${mails.length > 0 && html`<span class="muted">${plural(mails.length, 'email')}</span>`} ${isOpen && threadState(key)}
      <span class="buttons apart">${kind.buttons?.(record, mails)}
        <button type="button" class="button small" data-act="mail-add" data-key="${key}">Add email or letter…</button>
        <button type="button" class="button small" data-act="mail-new" data-key="${key}">Email client</button></span></div>
    ${mails.map(message)}
    ${
      mails.length === 0 &&
      html`<p class="muted">No emails yet. Drag a reply from Outlook onto this window, or click Email client — the subject will carry ${ref} so the answer lands here.</p>`
    }
  </section>`
}

/**
 * An automatic reply is labelled as such whichever way it went; "Draft created" can appear only on
 * an outgoing e-mail. The two links at the head that depend on direction and the Reply button
 * follow `dir`, so a flip changes them too.
 */
function message(mail: MailRecord): Html {
  const { id, dir, draft, isAuto, from, to, date, subject, text, attachments, file } = mail
  const isIn = dir === 'in'
  // What the writer added, without the quoted history; the fold below is offered when the whole
  // text is more than 20 characters longer. With 100 new characters, a whole of 120 shows no fold
  // and one of 121 does.
  const own = newPart(text)
  const whole = text.trim()
  const link = (action: string, label: string) =>
    html`<button type="button" class="link" data-act="${action}" data-id="${id}">${label}</button>`
  return html`<article class="mail ${isIn && 'from-client'}">
    <div class="mail-head"><span class="tag ${isIn && !isAuto && 'warn'}">${isAuto ? 'Automatic reply' : isIn ? 'From client' : draft ? 'Draft created' : 'Sent'}</span>
      <b>${isIn ? from : to || from}</b> <span class="muted">${localTime(date)}</span>
      <span class="apart">${file && html`<button type="button" class="link" data-act="open-doc" data-doc="${file}">Open</button>`}
        ${link('mail-flip', isIn ? 'Sent by us?' : 'From the client?')} ${link('mail-move', 'Move')} ${link('mail-del', 'Remove')}</span></div>
    <p><b>${subject}</b></p>
    <div class="mail-text" tabindex="0">${own || '(no text)'}</div>
    ${
      whole.length > own.length + 20 &&
      html`<details><summary>Earlier messages quoted in this email</summary><div class="mail-text" tabindex="0">${whole.slice(0, MOST_QUOTED)}</div></details>`
    }
    ${attachments.length > 0 && html`<p class="mail-files">${attachments.map(attachment => fileLink(mail, attachment))}</p>`}
    ${isIn && html`<button type="button" class="button small" data-act="mail-reply" data-id="${id}">Reply</button>`}
  </article>`
}

/**
 * A size of 0 is left out rather than shown, as `sizeText` would call it 1 KB.
 */
const fileLink = (mail: MailRecord, attachment: MailAttachment): Html =>
  html`<span><button type="button" class="link" data-act="open-doc" data-doc="${attachment.stored}">${attachment.name}</button>
    ${attachment.size > 0 && html`<span class="muted">${sizeText(attachment.size)}</span>`} ${attachmentButtons(mail, attachment)}</span> `

const MB = 1024 * 1024

/**
 * Small files round up to 1 KB: 300 bytes give 0.29, rounded 0, shown as 1. Exactly 1 MB still
 * reads "1024 KB", and 1,572,864 bytes read "1.5 MB".
 */
const sizeText = (size: number): string =>
  size > MB ? `${(size / MB).toFixed(1)} MB` : `${Math.max(1, Math.round(size / 1024))} KB`

/**
 * Corrects the direction of this one e-mail and teaches the program its sender: turned to "out",
 * the address joins our own addresses; turned back to "in", it leaves them. Other e-mails from
 * that address keep their direction.
 */
function flip(mail: MailRecord): void {
  mail.dir = mail.dir === 'in' ? 'out' : 'in'
  // Must follow the change above, because it reads the new direction.
  markAddress(addressIn(mail.from), mail.dir === 'out')
  commit(mail)
}

function remove({ id }: MailRecord): void {
  // Taken while the e-mail is still in `db.mail`; the offer to undo is shown after the commit.
  takeUndo('Email removed from the thread')
  db.mail = db.mail.filter(mail => mail.id !== id)
  commit()
  showUndo('Email removed from the thread')
}

export function installThreadBlock(): void {
  // The e-mail is looked up by id at the click, so a button left over from one already removed
  // does nothing.
  const onMail = (name: string, run: (mail: MailRecord) => void) => {
    EXT.actions[name] = ({ dataset }) => {
      const mail = db.mail.find(({ id }) => id === dataset.id)
      if (mail) run(mail)
    }
  }
  onMail('mail-flip', flip)
  onMail('mail-del', remove)
  onMail('mail-move', ({ id }) => move(id))
}
