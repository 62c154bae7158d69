// Electronic signatures as they stand on records: who signed what, and whether the record is still as it was then.
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import type { Rec, State } from '../../../base/kernel/common/changes.ts'
import { localTime } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { takeIn, whenChanged } from '../../../base/kernel/window/changes.ts'
import { db, proj, replaceDb } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { registry } from '../../../base/page/registry.ts'
import type { SignatureRecord, SignatureRule } from '../common/records.ts'

interface Signable {
  /** Where its records lie; several are looked through in their order. Without one, what the caller gave is signed. */
  lists?: readonly string[]
  /** Each revision is signed anew, and only the last signature speaks for what is in force. */
  byRevision?: true
  label: (record: Record<string, string>) => string
}

/** What can be signed; each feature adds its own. */
export const SIG_TYPES = registry<Signable>('signable kind')

/** Fields that a signature covers, by scope. Without one it covers all. */
export const SIG_SCOPE = registry<readonly string[]>('scope of signatures')

/** They change without the record changing, as all do whose name begins with an underscore. */
export const VOLATILE = ['updated', 'sigIds', 'waivers']

/** Whether this sign-off needs a signature in the open project. */
export const needSig = (rule: SignatureRule): boolean => proj().settings.sigs?.[rule] !== false

export function sigRec(kind: string, id: string): Rec | undefined {
  const data = db as unknown as State
  for (const list of SIG_TYPES[kind]?.lists ?? []) {
    const record = ((data[list] ?? []) as Rec[]).find(one => one.id === id)
    if (record) return record
  }
  return undefined
}

export const sigsFor = (kind: string, id: string): SignatureRecord[] =>
  db.signatures.filter(({ recType, recId }) => recType === kind && recId === id)

/** How the signed thing is called; the kind itself when its record is gone. */
export function signedLabel(kind: string, id: string): string {
  const type = SIG_TYPES[kind]
  const record = sigRec(kind, id)
  if (!type) return kind
  return record || !type.lists ? type.label((record ?? {}) as unknown as Record<string, string>) : '(deleted record)'
}

/** The record as it is now, as a number that no other state of it has. */
export function recHash({
  recType,
  recId,
  extra,
  scope,
}: Pick<SignatureRecord, 'recType' | 'recId' | 'extra' | 'scope'>): string {
  const record = sigRec(recType, recId)
  const covered = SIG_SCOPE[scope]
  const fields = record
    ? Object.keys(record)
        .filter(field => (covered ? covered.includes(field) : !VOLATILE.includes(field) && !field.startsWith('_')))
        // Every computer sorts alike, whatever its language.
        .sort(new Intl.Collator('en').compare)
    : []
  const signed = record ? Object.fromEntries(fields.map(field => [field, record[field]])) : (extra ?? {})
  return bytesToHex(sha256(utf8ToBytes(JSON.stringify(signed))))
}

/** Results until their record changes. */
const checked = new Map<string, boolean>()

/** These records have changed, by the user or by a colleague. */
function checkAgain(records: readonly string[]): void {
  if (checked.size === 0) return
  const changed = new Set(records)
  for (const { id, recId } of db.signatures) if (changed.has(recId)) checked.delete(id)
}

/** False when the record was changed after signing. */
export function isValid(signature: SignatureRecord): boolean {
  const known = checked.get(signature.id)
  if (known !== undefined) return known
  const valid = !signature.hash || recHash(signature) === signature.hash
  checked.set(signature.id, valid)
  return valid
}

export const CHANGED = html`<span class="tag bad">record changed after signing</span>`

/** The signatures of a record as lines for its screen or form; nothing without one. */
export function sigBadges(kind: string, id: string): Html {
  const signatures = sigsFor(kind, id)
  const overtaken = broken(signatures)
  return html`${signatures.map(signature => {
    const { name, role, at, note, meaning, hash } = signature
    const valid = !overtaken.includes(signature)
    return html`<p class="signature${!valid && ' stale'}" title="Signature ID ${signature.id} · fingerprint ${hash.slice(0, 16)}…">
      <b>✓ ${meaning}</b> — e-signed by ${name}${role && ` (${role})`}, ${localTime(at)}${note && html` · <i>${note}</i>`}
      ${!valid && CHANGED}</p>`
  })}`
}

/** The same for a printed report. */
export function sigTable(kind: string, id: string): Html | '' {
  const signatures = sigsFor(kind, id)
  if (signatures.length === 0) return ''
  const overtaken = broken(signatures)
  return html`<h2>Electronic signatures</h2>
    <table><thead><tr><th>Meaning</th><th>Signed by</th><th>Role</th><th>Date and time</th><th>Signature ID</th></tr></thead>
    <tbody>${signatures.map(signature => {
      const { id, meaning, note, name, role, at, hash } = signature
      return html`<tr><td>${meaning}${note && html`<br><span class="muted">${note}</span>`}
          ${overtaken.includes(signature) && html`<br><b class="bad">Record changed after signing</b>`}</td>
        <td>${name}</td><td>${role}</td><td class="short">${localTime(at)}</td><td><code>${id}<br>${hash.slice(0, 24)}</code></td></tr>`
    })}</tbody></table>`
}

const changedAfterSigning = (): QcFlag[] =>
  broken(db.signatures)
    .filter(({ projectId }) => projectId === proj().id)
    .map(({ recType, recId, name, meaning }) => ({
      severity: 'medium',
      category: 'Signatures',
      message: `${sigRec(recType, recId) ? signedLabel(recType, recId) : recType} was changed after ${name} signed it (${meaning}) — review and re-sign`,
      view: 'audit',
    }))

/** Those whose record was changed since. Signed again, it needs no other look. */
function broken(signatures: readonly SignatureRecord[]): SignatureRecord[] {
  const step = ({ recType, recId, meaning }: SignatureRecord) =>
    SIG_TYPES[recType]?.byRevision ? recId : `${recId} ${meaning}`
  const latest = new Map(signatures.map(signature => [step(signature), signature]))
  return [...latest.values()].filter(signature => !isValid(signature))
}

export function installSignatures(): void {
  EXT.lists.signatures = { forever: true, always: { at: '', hash: '' } }
  EXT.flags.push(changedAfterSigning)
  Object.assign(SIG_TYPES, {
    weld: { lists: ['welds'], label: ({ weldNo }) => `Weld ${weldNo}` },
    turnover: { label: () => 'Turnover package' },
  } satisfies Record<string, Signable>)
  whenChanged.extend(next => changes => {
    checkAgain(changes.map(({ id }) => id))
    next(changes)
  })
  takeIn.extend(next => (records, ...others) => {
    checkAgain(records.map(([, id]) => id))
    next(records, ...others)
  })
  replaceDb.extend(next => (data, kind) => {
    checked.clear()
    next(data, kind)
  })
}
