// The people who may sign. Each has a PIN of their own, which is stored only as a salted hash.
import { today } from '../../../base/kernel/common/days.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import type { SignerRecord } from '../common/records.ts'
import { myName } from './user.ts'

const ROLES = [
  'QC Inspector',
  'QC Manager',
  'Quality Manager',
  'Welding Inspector (CWI)',
  'Engineering Manager',
  'Construction Manager',
  'Client Representative',
  'Authorized Inspector',
]

/**
 * The count is not stored beside the hash. With another count the same PIN gives another hash, so
 * every PIN saved until then would stop matching.
 */
const ITERATIONS = 120_000

/** PBKDF2 with SHA-256, in hexadecimal. */
export async function pinHash(pin: string, salt: string): Promise<string> {
  const bytes = (text: string) => new TextEncoder().encode(text)
  // The PIN is imported as key material that cannot be exported again and serves only to derive
  // bits.
  const key = await crypto.subtle.importKey('raw', bytes(pin), 'PBKDF2', false, ['deriveBits'])
  const how = { name: 'PBKDF2', hash: 'SHA-256', salt: bytes(salt), iterations: ITERATIONS }
  // The 256 bits make 64 hexadecimal digits. The same PIN and salt give the same text, which is
  // what lets check compare hashes.
  return new Uint8Array(await crypto.subtle.deriveBits(how, key, 256)).toHex()
}

/** A team's QC manager may set a forgotten PIN anew. */
export const mayResetPins = extendable((): boolean => false)

/** What the dialog asks besides the record; it is never stored. */
interface Pins {
  current?: string
  pin?: string
  repeat?: string
}

/**
 * A new signer has no current PIN to prove and starts out active through the preset, so these two
 * fields appear only for an existing one.
 */
const fields = (isNew: boolean): FieldDef<SignerRecord & Pins>[] => [
  { k: 'name', label: 'Full name' },
  { k: 'role', label: 'Role', list: ROLES, hint: 'e.g. QC Inspector' },
  { k: 'initials', label: 'Initials' },
  ...(isNew ? [] : [{ k: 'current', label: 'Current PIN (to change it)', type: 'secret' } as const]),
  { k: 'pin', label: isNew ? 'PIN (4+ digits or characters)' : 'New PIN', type: 'secret' },
  { k: 'repeat', label: 'Repeat PIN', type: 'secret' },
  ...(isNew ? [] : [{ k: 'active', label: 'Active (can sign)', type: 'tick' } as const]),
]

/** Edits a signer, or a new one without an id. Nobody is ever deleted. */
async function editSigner(id?: string): Promise<void> {
  const signer = db.signers.find(one => one.id === id)
  // The cast hides the three PIN fields from the type that the editor expects; check removes them
  // from the values.
  const saved = await editRecord({
    list: 'signers',
    id,
    title: signer ? `Signer ${signer.name}` : 'Add signer',
    fields: fields(!signer) as FieldDef<SignerRecord>[],
    // The first is, as a rule, whoever sets it up.
    preset: { id: `sg-${uid()}`, active: true, added: today(), name: db.signers.length === 0 ? myName() : '' },
    extra: () =>
      html`<p class="muted">Each person keeps their own PIN. Signatures are stored with this project's data and copied with backups and team sharing. A signer who leaves is made inactive, never deleted, so their past signatures stay traceable.</p>`,
    check,
  })
  if (saved) toast('Signer saved')
}

/**
 * Answers the field at fault with its message, or undefined when the values may be saved. It also
 * alters the values on the way: the typed PINs go out, and a new salt and hash come in.
 */
async function check(values: Partial<SignerRecord & Pins>, signer: SignerRecord | undefined) {
  const { current = '', pin = '', repeat = '' } = values
  // This stands before the first return, so that the typed PINs are gone from the values whichever
  // way the check ends.
  for (const secret of ['current', 'pin', 'repeat'] as const) delete values[secret]
  if (values.name === '') return { name: 'Name is required' }
  // The values are laid over the stored signer, so that both a new name and a return to active are
  // checked. An inactive signer may share a name with an active one, but cannot be made active
  // while the other still is.
  const taken = sameName({ ...signer, ...values } as SignerRecord)
  if (taken) return { name: `${taken.name} is a signer already` }
  // An existing signer who leaves the PIN blank keeps the old hash and salt. For a new one a blank
  // PIN goes on and fails at the length.
  if (signer && !pin) return undefined
  if (pin.length < 4) return { pin: 'The PIN needs at least 4 characters' }
  if (pin !== repeat) return { repeat: 'The two PINs do not match' }
  // The current PIN is hashed with the stored salt, as only that can give the stored hash. Whoever
  // may reset PINs skips this. The slow hashing comes after the cheap checks.
  if (signer && !mayResetPins() && (await pinHash(current, signer.salt)) !== signer.pinHash)
    return { current: 'The current PIN is wrong' }
  // Each new PIN gets a new salt, so equal PINs of two people do not show as equal hashes. Salt
  // and hash are set together, because neither is of use with the other's predecessor.
  const salt = uid() + uid()
  Object.assign(values, { salt, pinHash: await pinHash(pin, salt) })
  return undefined
}

/** Whoever signs under a name stands for its certificates: an active one belongs to one person. */
const sameName = ({ id, name, active }: SignerRecord): SignerRecord | undefined =>
  active === false ? undefined : activeSigners().find(other => other.id !== id && nameKey(other.name) === nameKey(name))

/**
 * Only an explicit false makes a signer inactive; a record without the field counts as active.
 */
export const activeSigners = (): SignerRecord[] => db.signers.filter(({ active }) => active !== false)

export function signersCard(): Html {
  // Counts the signatures in the whole database, not just those of the open project. Inactive
  // signers keep their row and their count, though the heading leaves them out.
  const signed = Map.groupBy(db.signatures, ({ signerId }) => signerId)
  return html`<section class="card"><h2>Signers (${activeSigners().length})</h2>
    ${
      db.signers.length === 0
        ? html`<p class="muted">No signers yet. Add each person who releases hold points, closes NCRs or signs test packs, with a personal PIN only they know.</p>`
        : html`<div class="table-box"><table><thead><tr><th>Name</th><th>Role</th><th>Initials</th><th class="number">Signed</th><th><span class="unseen">Editing</span></th></tr></thead>
          <tbody>${db.signers.map(
            ({
              id,
              name,
              role,
              initials,
              active,
            }) => html`<tr><td class="wrap"><b>${name}</b> ${active === false && html`<span class="tag">inactive</span>`}</td>
              <td class="wrap">${role}</td><td>${initials}</td><td class="number">${signed.get(id)?.length ?? 0}</td>
              <td><button class="button small" data-act="signer-edit" data-id="${id}">Edit</button></td></tr>`,
          )}</tbody></table></div>`
    }</section>`
}

export function installSigners(): void {
  EXT.lists.signers = {}
  // A button without a data-id passes undefined, which opens the form for a new signer.
  EXT.actions['signer-edit'] = button => editSigner(button.dataset.id)
}
