// Writes to the client about a record: a draft with the record's number in its subject opens in the user's own mail
// program, and joins the thread.
import { today } from '../../../base/kernel/common/days.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { saveOpenRecord } from '../../../base/kernel/window/record-editor.ts'
import { type FieldDef, fieldsHtml } from '../../../base/kernel/window/record-fields.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, view } from '../../../base/kernel/window/screen.ts'
import { cancelButton, closeModal, isDialogOpen, modal, redrawDialog } from '../../../base/page/dialogs.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { fieldError } from '../../../base/page/fields.ts'
import { html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { approver } from '../../quality/window/user.ts'
import type { Draft, PickedFile } from '../common/channels.ts'
import { addressIn, quoted } from '../common/messages.ts'
import type { MailRecord } from '../common/records.ts'
import { outSubject } from '../common/references.ts'
import { openAtThread } from './thread-block.ts'
import { type Letter, mayChange, type Owner, ownerBy, threadOf } from './threads.ts'

/**
 * The keys are the names of the form's fields in FIELDS. send() casts the form data to this type
 * without a check, so a key renamed in one place must be renamed in both.
 */
interface Typed {
  to: string
  cc: string
  subject: string
  body: string
}

const FIELDS: readonly FieldDef<Typed>[] = [
  { k: 'to', label: 'To', full: true },
  { k: 'cc', label: 'Cc', full: true },
  { k: 'subject', label: 'Subject', full: true },
  { k: 'body', label: 'Message', type: 'textarea', rows: 12, full: true },
]

/**
 * The state of one open dialog. Its files are changed in place, and redrawDialog() then draws the
 * chips from them.
 */
interface Composing {
  key: string
  report?: Letter['report']
  files: PickedFile[]
  isWriting: boolean
}

/**
 * The actions get no more than the clicked element, so they reach the open dialog through this
 * variable. It is undefined while nobody writes.
 */
let composing: Composing | undefined

/** A reply with the `answered` message, else a first e-mail; `text` takes the place of the proposed one. */
export async function compose(key: string, answered?: MailRecord, text?: string): Promise<void> {
  // The client reads what was typed into the record just now.
  if (!(await saveOpenRecord())) return
  // The owner is looked up after the save, so that the letter is made from the saved record. A key
  // without a record ends here without a word.
  const owner = ownerBy(key)
  if (!owner) return
  // A reply takes neither the paragraphs nor the report of the record's letter, just the subject
  // and text of the message that it answers.
  const letter = answered ? undefined : owner.kind.letter(owner.record)
  // In the body `+` binds tighter than `??`: a given `text` replaces the greeting, the signature
  // and the quoted message together, even if it is empty.
  const values: Typed = {
    to: recipientOf(owner),
    cc: '',
    subject: outSubject(owner, answered?.subject ?? letter?.subject ?? '', answered !== undefined),
    body:
      text ?? ['Hello,', ...(letter?.paragraphs ?? []), signature()].join('\n\n') + (answered ? quoted(answered) : ''),
  }
  const current: Composing = { key, report: letter?.report, files: [], isWriting: false }
  const from = view
  // The promise is kept and awaited further down, because the state has to be set and the caret
  // placed while the dialog is open.
  const closed = modal(() => dialog(current, owner, values, answered !== undefined))
  composing = current
  // Without an address the user has to fill in To first, so the caret is not moved to the message.
  if (answered && values.to) startWriting()
  await closed
  // Another compose() may have put its own state here in the meantime, and that one must stay.
  if (composing === current) composing = undefined
  // Whoever went elsewhere meanwhile is left there.
  if (view === from && !isDialogOpen()) openAtThread(owner)
}

/** In a reply all else is there: the caret stands behind "Hello,". */
function startWriting(): void {
  const message = part<HTMLFormElement>('mailForm').elements.namedItem('body') as HTMLTextAreaElement
  // In "Hello,\n\nRegards," the first line break is at 6, which is the place right behind the
  // comma.
  const greeting = message.value.indexOf('\n')
  message.focus()
  message.setSelectionRange(greeting, greeting)
}

/** The client's last address, else that of the record, else any that the project knows. */
function recipientOf({ key, kind, record }: Owner): string {
  // Each source that yields no address lets the next one try. If all of them fail, To stays empty
  // and send() asks for it.
  const last = threadOf(key).findLast(({ dir }) => dir === 'in')
  return addressIn(last?.from ?? '') || addressIn(kind.contact?.(record) ?? '') || clientAddress()
}

/** The first that the client log knows. */
export const clientAddress = (): string =>
  mine('client')
    .map(({ from }) => addressIn(from ?? ''))
    .find(Boolean) ?? ''

/**
 * Without a name the second line falls away and "Regards," stands alone.
 */
const signature = (): string => ['Regards,', approver()].filter(Boolean).join('\n')

function dialog({ report, files }: Composing, { ref }: Owner, values: Typed, isReply: boolean) {
  return {
    title: `${isReply ? 'Reply' : 'Email client'} · ${ref}`,
    wide: true,
    body: html`<form class="fields" id="mailForm" data-draft data-submit="mail-send">${fieldsHtml(FIELDS, values)}</form>
      <div class="chips">${report && html`<span class="chip">${report.name} <small>${report.what}</small></span>`}
        ${files.map(
          ({ name }, at) =>
            html`<span class="chip">${name} <button type="button" class="link" data-act="mail-unattach" data-v="${at}" aria-label="Remove ${name}">✕</button></span>`,
        )}<button type="button" class="button small" data-act="mail-attach">Attach files…</button></div>
      <p class="muted">Opens as a draft in your mail program, ready to send. Keep [${ref}] in the subject — when the client replies, drag their email into Tolvex and it goes straight to this thread.</p>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="mail-send" form="mailForm">Create email draft</button>`,
  }
}

/**
 * Checks the form, has the host write the draft, logs it on the thread and closes the dialog.
 * After a failure the dialog stays open with what was typed.
 */
async function send(): Promise<void> {
  const current = composing
  // The host takes a while: a second click must not make a second draft.
  if (!current || current.isWriting) return
  const form = part<HTMLFormElement>('mailForm')
  // Read before the wait, so that the logged email matches the draft even if somebody types on
  // meanwhile.
  const typed = formData(form) as unknown as Typed
  // An @ anywhere will do, so names with addresses and lists of several pass.
  if (!typed.to.includes('@')) return fieldError(form, 'to', 'Enter the client email address')
  const { report, files } = current
  // The flag belongs to this dialog and not to the module, so a new dialog is not held up by an
  // old draft. The finally block clears it, and after a failure the button works again.
  current.isWriting = true
  try {
    const draft = await askHost('mail:draft', {
      ...typed,
      paths: files.map(({ path }) => path),
      pdfs: report ? [{ name: report.name, html: report.html, landscape: false }] : [],
    })
    // Reached once the host has made the draft; a failure leaves nothing on the thread. The key
    // comes from `current`, as the dialog may be gone by now.
    logDraft(current.key, typed, draft)
    toast('Email draft opened in your mail program — press Send there. No Send? Choose Forward.')
    // Files that cannot be read do not stop the draft; they are named afterwards.
    const { skipped } = draft
    if (skipped.length > 0) showFailure(`Not attached, as they could not be read: ${skipped.join(', ')}`)
  } catch (failure) {
    return showFailure(`Could not create the email: ${(failure as Error).message}`)
  } finally {
    current.isWriting = false
  }
  // The user may have closed this dialog or opened another during the wait, and closeModal() would
  // then shut the wrong one.
  if (composing !== current) return
  settle(form)
  closeModal()
}

/** Keeps a draft that the app wrote on the record's thread. */
export function logDraft(
  key: string,
  { to, cc, subject, body }: Typed,
  { file, attachments }: Pick<Draft, 'file' | 'attachments'>,
): void {
  // The email takes the project of its record, which need not be the open one.
  const owner = ownerBy(key)
  const mail: MailRecord = {
    id: uid(),
    projectId: owner?.record.projectId ?? proj().id,
    recKey: key,
    dir: 'out',
    draft: true,
    date: new Date().toISOString(),
    from: '',
    to,
    cc,
    subject,
    text: body,
    attachments,
    file,
    added: today(),
  }
  db.mail.push(mail)
  // The hook may change the record, as it does for a client item without a contact, so it runs
  // before the commit that takes both.
  if (owner && mayChange(owner)) owner.kind.sent?.(owner.record, to)
  commit(mail, ...(owner ? [owner.record] : []))
}

export function installCompose(): void {
  EXT.actions['mail-new'] = ({ dataset }) => compose(dataset.key ?? '')
  // The key is read from the message itself, so a reply to one that was moved goes to the thread
  // where it is now.
  EXT.actions['mail-reply'] = ({ dataset }) => {
    const mail = db.mail.find(({ id }) => id === dataset.id)
    return mail && compose(mail.recKey, mail)
  }
  EXT.actions['mail-send'] = send
  EXT.actions['mail-attach'] = async () => {
    // Held before the file picker opens: the files go to the dialog that asked for them, whatever
    // is open when the picker returns.
    const current = composing
    const files = await askHost('mail:attach-pick')
    current?.files.push(...files)
    redrawDialog()
  }
  EXT.actions['mail-unattach'] = ({ dataset }) => {
    // `v` is the position from the last drawing. With three files, removing 0 moves the second one
    // to 0, so the chips must be redrawn before the next click.
    composing?.files.splice(Number(dataset.v), 1)
    redrawDialog()
  }
}
