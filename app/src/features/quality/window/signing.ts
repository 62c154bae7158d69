// Signing: a named signer types their PIN under a statement. The signed state, the signature and its fingerprint
// of the record come into the data together, so that none of them is ever there without the others.
import { today } from '../../../base/kernel/common/days.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { askConfirm, cancelButton, closeModal, modal } from '../../../base/page/dialogs.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { field, fieldError, select, textInput } from '../../../base/page/fields.ts'
import { html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { toast } from '../../../base/page/toast.ts'
import { missingCert, staffOf } from '../common/authority.ts'
import type { SignatureRecord, SignerRecord } from '../common/records.ts'
import { recHash, SIG_SCOPE, SIG_TYPES, signedLabel, sigRec } from './signatures.ts'
import { activeSigners, pinHash } from './signers.ts'
import { myName } from './user.ts'

interface SigningRequest {
  /** A kind of `SIG_TYPES`. */
  type: string
  id: string
  /** The statement that is signed. */
  meaning: string
  /** Begins the comment. */
  note?: string
  noteLabel?: string
  /** Signed in place of a record, for kinds that have none. */
  extra?: Record<string, unknown>
  /** Which fields the signature covers. */
  scope?: string
  /** Roles that may sign; all without it. */
  roles?: readonly string[]
  /** False once there is nothing left to sign, such as a hold point that a colleague has released. */
  isOpen?: () => boolean
  /** Writes the signed state into the record: only what it writes is covered by the signature. */
  onSigned?: (signature: SignatureRecord) => void
}

let pending: { request: SigningRequest; isSigning: boolean; signature?: SignatureRecord } | undefined

/** Answers the signature; nothing when the user cancels, or nobody can sign yet. */
export async function signFlow(request: SigningRequest): Promise<SignatureRecord | undefined> {
  const signers = activeSigners().filter(({ role }) => !request.roles || request.roles.includes(role))
  if (signers.length === 0) {
    await modal(nobodyYet)
    return undefined
  }
  const current: NonNullable<typeof pending> = { request, isSigning: false }
  const label = signedLabel(request.type, request.id)
  const closed = modal(() => (isOpen(request) ? signingDialog(request, signers) : null))
  pending = current
  await closed
  if (pending === current) pending = undefined
  if (!current.signature && !isOpen(request)) toast(`Not signed: a colleague was quicker with ${label}`)
  return current.signature
}

/** Colleagues go on while the dialog is open: they may sign first, or delete the record. */
const isOpen = ({ type, id, isOpen }: SigningRequest): boolean =>
  (!SIG_TYPES[type]?.lists || sigRec(type, id) !== undefined) && isOpen?.() !== false

const nobodyYet = () => ({
  title: 'Set up electronic signatures first',
  body: html`<p>No one can sign yet. Add the people who sign (name, role and a personal PIN) under <b>Audit trail &amp; signatures</b>.</p>`,
  foot: html`<button class="button" data-act="close-modal">Close</button>
    <button class="button main-action" data-act="go" data-v="audit" autofocus>Set up signers</button>`,
})

function signingDialog(
  { type, id, meaning, note = '', noteLabel = 'Comment (optional)' }: SigningRequest,
  signers: SignerRecord[],
) {
  const me = signers.find(({ name }) => name === myName()) ?? signers[0]!
  const choices = signers.map(({ id, name, role }) => [id, role ? `${name} — ${role}` : name] as const)
  return {
    title: `Sign: ${meaning}`,
    body: html`<form id="signForm" class="fields" data-draft="passing" data-submit="sig-go">
      <p class="wide muted">${signedLabel(type, id)}</p>
      ${field('Signer', select('signer', choices, me.id))}
      ${field('Your PIN', html`<input name="pin" type="password" inputmode="numeric" autocomplete="new-password" autofocus>`)}
      ${field(noteLabel, textInput('note', note), true)}
      <p class="wide muted">By signing you confirm the statement above. The signature records your name, role, the date and time, and a fingerprint of the record — if the record is changed later, the signature shows it.</p>
    </form>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="sig-go" form="signForm">Sign</button>`,
  }
}

async function sign(): Promise<void> {
  const current = pending
  if (!current || current.isSigning) return
  current.isSigning = true
  try {
    const form = part<HTMLFormElement>('signForm')
    const { signer: id, pin, note } = formData(form) as Record<'signer' | 'pin' | 'note', string>
    const signer = activeSigners().find(one => one.id === id)
    if (!signer || !pin) return fieldError(form, 'pin', 'Pick the signer and enter the PIN')
    if (!(await mayStand(signer, current.request.type, form))) return
    const hash = await pinHash(pin, signer.salt)
    // Cancelled meanwhile: nothing is signed.
    if (pending !== current) return
    const now = db.signers.find(one => one.id === id)
    if (!now || now.pinHash !== hash) return refuse(now, form)
    settle(form)
    current.signature = store(current.request, now, note)
    closeModal()
    toast(`Signed: ${current.request.meaning}`)
  } finally {
    current.isSigning = false
  }
}

/** Every wrong PIN reaches the audit trail as an entry of its own. */
function refuse(signer: SignerRecord | undefined, form: HTMLFormElement): void {
  if (signer) {
    signer.fails = (signer.fails ?? 0) + 1
    persist(signer)
  }
  fieldError(form, 'pin', 'Wrong PIN')
  // The next one is typed over it.
  form.querySelector<HTMLInputElement>('[name=pin]')?.select()
}

/** Whether the signer holds what the project asks for, or the user goes on without it. */
async function mayStand(signer: SignerRecord, kind: string, form: HTMLFormElement): Promise<boolean> {
  const authority = proj().settings.signAuth ?? { mode: 'warn', rules: [] }
  const need = missingCert(kind, staffOf(signer, db.staff)?.certs ?? [], authority, today())
  if (!need) return true
  if (authority.mode === 'block') {
    fieldError(form, 'signer', `This signature needs a current ${need}`)
    return false
  }
  return askConfirm(
    `The signer has no current ${need} on file, which this project requires for this signature. Sign anyway?`,
  )
}

function store(
  { type, id, meaning, extra, scope, onSigned }: SigningRequest,
  signer: SignerRecord,
  note: string,
): SignatureRecord {
  const signature: SignatureRecord = {
    id: `sig-${uid()}`,
    at: new Date().toISOString(),
    signerId: signer.id,
    name: signer.name,
    role: signer.role ?? '',
    meaning,
    note,
    recType: type,
    recId: id,
    projectId: proj().id,
    extra: extra ?? null,
    scope: scope ?? (type in SIG_SCOPE ? type : ''),
    hash: '',
  }
  onSigned?.(signature)
  signature.hash = recHash(signature)
  db.signatures.push(signature)
  const record = sigRec(type, id) as { sigIds?: string[] } | undefined
  if (record) record.sigIds = [...(record.sigIds ?? []), signature.id]
  if (signer.fails) signer.fails = 0
  commit()
  return signature
}

export function installSigning(): void {
  EXT.actions['sig-go'] = sign
}
