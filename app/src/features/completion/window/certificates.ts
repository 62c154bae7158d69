// Signing that a system is mechanically complete, and that it is handed over. What is still open has to be cleared
// first, or accepted line by line as an exception that stands on the certificate.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import type { FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { toast } from '../../../base/page/toast.ts'
import { SIG_SCOPE, SIG_TYPES } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { myName } from '../../quality/window/user.ts'
import type { SystemCompletionRecord } from '../common/records.ts'
import { blocking, type SystemCheck } from '../common/systems.ts'
import {
  completionById,
  completionOf,
  criticalFindings,
  lackingLots,
  mcStatus,
  mcSystems,
  untestedWelds,
} from './completion-state.ts'

/**
 * The value doubles as the field of the completion record that the certificate is stored in, as
 * the scope of the signature and as the `data-v` of the buttons, so the two letters have to agree
 * in all these places.
 */
type Kind = 'mc' | 'ho'

interface Asked {
  to?: string
  exceptions?: string
}

const openText = ({ label, open }: SystemCheck): string => `${label}: ${open.length.toLocaleString('en')} open`

/**
 * Runs from the doubts through the dialog to the signature, and each stage can end it. The
 * certificate itself is written in `onSigned`, so a signing that is broken off leaves none behind.
 */
async function certify(system: string, kind: Kind): Promise<void> {
  if (kind === 'mc' && !(await isSoundToSign(system))) return
  const found = blocking(mcStatus(system), kind)
  // Mechanical completion with nothing blocking needs no dialog, and the empty object stands for
  // its answers. Handover asks even then, because the recipient has to be entered.
  const asked = kind === 'ho' || found.length > 0 ? await ask(system, kind, found) : {}
  if (!asked) return
  // One exception for each line that holds text: "Valve tag missing", an empty line and "  Paint
  // " give two exceptions, the second trimmed to "Paint".
  const exceptions = (asked.exceptions ?? '')
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
  const { to = '' } = asked
  // The signature refers to a record by its id, so one must exist before signing starts. If
  // signing is then broken off, the record stays without a certificate, and `completionOf` finds
  // it at the next attempt instead of beginning another.
  const { id } = completionOf(system) ?? begin(system)
  // Checks are compared by their key and not by their number of open items: a check that was
  // already listed in the dialog is known, while one that starts to block afterwards is news.
  // `news` reads the status again at each call, whereas `found` stays as the signer saw it.
  const isKnown = ({ k }: SystemCheck) => found.some(check => check.k === k)
  const news = () => blocking(mcStatus(system), kind).filter(check => !isKnown(check))
  // Both certificates are signed under the type `mc` on the same record, and the scope tells them
  // apart.
  const signature = await signFlow({
    ...{ type: 'mc', id, scope: kind },
    meaning:
      kind === 'mc' ? `System ${system} mechanically complete` : `System ${system} handed over${to && ` to ${to}`}`,
    note: exceptions.length > 0 ? `Exceptions: ${exceptions.join('; ')}` : '',
    // A colleague may find something, or sign, while the PIN is being typed.
    isOpen: () => isNext(completionById(id), kind) && news().length === 0,
    onSigned({ name, role }) {
      const by = [name, role].filter(Boolean).join(', ')
      // The computed key puts the certificate in `record.mc` or `record.ho`. For mechanical
      // completion `to` is an empty string, as that dialog has no such field.
      Object.assign(completionById(id) ?? {}, { [kind]: { date: today(), by, exceptions, to } })
      // This has to follow the assignment above, since it looks for the handover that was just
      // stored.
      endAssignments()
    },
  })
  // Breaking off without anything new stays silent, because then the signer knows why there is no
  // signature.
  if (!signature && news().length > 0)
    toast(`Not signed, as this came up meanwhile: ${news().map(openText).join('; ')}`)
}

/** With the last system the QC team's work is done: a certificate that expires years later says nothing of it. */
function endAssignments(): void {
  const { team = [] } = proj()
  // One system without a handover is enough to leave the team as it is, so signing a mechanical
  // completion ends nothing.
  if (!mayWrite('projects') || !mcSystems().every(system => completionOf(system)?.ho)) return
  // An assignment that already has an end keeps it; the others end today.
  for (const assignment of team) assignment.to ||= today()
}

/** What the certificate says, and no open item of the system contradicts. Whoever signs all the same is asked first. */
const DOUBTS: readonly ((system: string) => string | false)[] = [
  system => {
    // No such weld gives false and so no question. The text has no full stop, because
    // `isSoundToSign` adds it together with the question.
    const { length } = untestedWelds(system)
    const what = `${plural(length, 'weld')} of system ${system} ${length === 1 ? 'is' : 'are'} in no test pack`
    return length > 0 && `${what}: nothing here tells of their pressure test`
  },
  // What nobody has chosen for its lot yet is no open item.
  system => {
    const { length } = lackingLots(system)
    const what = `${plural(length, 'NDE lot')} with welds of system ${system} ${length === 1 ? 'lacks' : 'lack'}`
    return length > 0 && `${what} examinations that the project rules ask for`
  },
  system => {
    // With three findings the first is quoted and the other two are counted in brackets. A single
    // finding leaves `more` false, which is why the text falls back to an empty string.
    const [first, ...others] = criticalFindings(system)
    const more = others.length > 0 && ` (and ${plural(others.length, 'more critical finding')})`
    return first !== undefined && `System ${system} has a critical finding: ${first.message}${more || ''}`
  },
]

/**
 * Puts the doubts one after another, and the first refusal ends the signing without the later ones
 * being worked out.
 */
async function isSoundToSign(system: string): Promise<boolean> {
  for (const doubt of DOUBTS) {
    const text = doubt(system)
    if (text && !(await askConfirm(`${text}. Sign all the same?`, { ok: 'Sign' }))) return false
  }
  return true
}

/**
 * Keeps the order of the certificates: mechanical completion needs a record without one, handover
 * needs one that has `mc` and no `ho`. A record that is gone can take neither.
 */
const isNext = (record: SystemCompletionRecord | undefined, kind: Kind): boolean =>
  record !== undefined && (kind === 'mc' ? !record.mc : Boolean(record.mc && !record.ho))

/** What is signed says more than this. */
const TO_FILL_IN = 'to be completed by …'

/**
 * The fields follow the case: the recipient for a handover, the exceptions where something blocks.
 * The exceptions start with one line for each blocking check, ending in the words that the signer
 * must replace.
 */
function ask(system: string, kind: Kind, found: readonly SystemCheck[]): Promise<Asked | undefined> {
  const isBlocked = found.length > 0
  const recipient: FieldDef<Asked> = { k: 'to', label: 'Handed over to (client / operations)', full: true }
  const exceptions: FieldDef<Asked> = {
    k: 'exceptions',
    label: 'Accepted exceptions — one per line',
    ...{ type: 'textarea', rows: 4, full: true },
  }
  return askFields<Asked>({
    title: `${kind === 'mc' ? 'Mechanical completion' : 'Handover'} — ${system}`,
    about: isBlocked
      ? `Open items that block this certificate: ${found.map(openText).join(' · ')}. Clear them first, or — as QC manager — list each one you accept as an exception (with who does it and by when). Exceptions are printed on the certificate.`
      : 'No open items.',
    fields: [...(kind === 'ho' ? [recipient] : []), ...(isBlocked ? [exceptions] : [])],
    values: { exceptions: found.map(check => `${openText(check)} — ${TO_FILL_IN}`).join('\n') },
    // The answer maps a field to its message, and undefined lets the dialog pass. If two lines
    // were prefilled and one still has the placeholder, the whole field is refused.
    check({ exceptions = '' }) {
      if (!isBlocked) return undefined
      if (!exceptions.trim()) return { exceptions: 'List the exceptions, or clear the open items first' }
      return exceptions.includes(TO_FILL_IN) ? { exceptions: 'Say who completes each, and by when' } : undefined
    },
    saveLabel: isBlocked ? 'Sign with these exceptions' : 'Sign',
  })
}

function begin(system: string): SystemCompletionRecord {
  const record: SystemCompletionRecord = { id: uid(), projectId: proj().id, system }
  db.systemsMc.push(record)
  persist(record)
  return record
}

/** As long as the system is not handed over. The signature stays in the register. */
export async function withdraw(id: string): Promise<void> {
  if (!(await askConfirm('Withdraw the mechanical completion certificate? The signature stays in the register.')))
    return
  // Looked up after the question is answered, so the test below sees the record as it is by then,
  // including a handover signed in the meantime.
  const record = completionById(id)
  if (!record?.mc || record.ho) return
  const { mc, mcVoided = [] } = record
  // `by` comes after the spread and replaces the signer, so the entry names who withdrew the
  // certificate, while its date and exceptions are kept.
  record.mcVoided = [...mcVoided, { ...mc, voided: today(), by: myName() }]
  // Without `mc` the record meets `isNext` again, so the system can be certified anew on the same
  // record.
  delete record.mc
  commit(record)
}

export function installCertificates(): void {
  SIG_TYPES.mc = { lists: ['systemsMc'], label: ({ system }) => `System ${system}` }
  SIG_SCOPE.mc = ['system', 'mc']
  SIG_SCOPE.ho = ['system', 'mc', 'ho']
  EXT.actions['mc-cert'] = ({ dataset }) => certify(dataset.id ?? '', dataset.v as Kind)
}
