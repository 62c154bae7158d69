// Signing off the steps of a spool: by hand, with an electronic signature where people are set up to sign.
import { today } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { focusFirstEmpty } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import type { Choice } from '../../../base/page/fields.ts'
import { html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { newestFirst } from '../../coatings/common/check-coating.ts'
import { SIG_SCOPE, SIG_TYPES } from '../../quality/window/signatures.ts'
import { activeSigners } from '../../quality/window/signers.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { myName } from '../../quality/window/user.ts'
import type { SignedStep, SpoolRecord } from '../common/records.ts'
import { SP_STAGES, type SpoolStage, type StageKey } from '../common/stages.ts'
import { isComplete, signedStep } from '../common/travelers.ts'
import { travelerOf } from './travelers.ts'

/**
 * Asked again after each dialog instead of keeping the record, since the spool may be gone by
 * then.
 */
const find = (id: string): SpoolRecord | undefined => mine('spools').find(spool => spool.id === id)

/** What the dialog asks; the reason only where the weld log is still open. */
interface SignOff {
  /**
   * Not stored under its own name: sign puts it in front of the note.
   */
  reason?: string
  /**
   * Truck and destination are asked for the ship step alone, the report for the coating inspection
   * alone.
   */
  truck?: string
  dest?: string
  report?: string
  /**
   * May be left blank, which sign takes as today.
   */
  date: string
  note: string
}

/**
 * Goes through up to four stops: the question about a hold, the form, a second look at whether the
 * step is still open, and then the signature. Nothing is written before the last one, so leaving
 * earlier changes nothing.
 */
async function sign(id: string, stage: SpoolStage): Promise<void> {
  // A hold does not block the sign-off; it only has to be confirmed.
  const held = find(id)?.hold
  if (held?.on) {
    const question = `Spool ${find(id)?.spoolNo} is on hold (${held.reason || 'no reason given'}). Sign off "${stage.label}" anyway?`
    if (!(await askConfirm(question))) return
  }
  const typed = await askSignOff(id, stage)
  if (!typed) return
  // What remains in others is truck, dest and report, which go onto the step unchanged.
  const { reason, date, note, ...others } = typed
  // The signer is left out because the name is known only at the end, from the user or from the
  // signature. A step that the weld log normally tells is marked as waived, which later shows as
  // "(override)". Reason and note become one text, such as "RFI 12 — client informed", or just one
  // of them if the other is blank.
  const step: Omit<SignedStep, 'by'> = {
    done: true,
    date: date || today(),
    note: [reason, note].filter(Boolean).join(' — '),
    ...(stage.fromLog && { waived: true }),
    ...others,
  }
  // A colleague may have signed it, or deleted the spool.
  const isOpen = () => isUnsigned(id, stage)
  const { name = '' } = travelerOf(id) ?? {}
  if (!isOpen()) return toast(`A colleague was quicker with ${stage.label}`)
  // Where nobody is set up to sign electronically, the user's name is enough and the step is
  // stored straight away.
  if (activeSigners().length === 0) {
    const spool = store(id, stage, { ...step, by: myName() || 'unnamed user' })
    if (spool) commit(spool)
    toNextStep()
    return toast(`${stage.label} signed off`)
  }
  // Signing takes time too, so the flow gets isOpen to ask again. The step is written in onSigned,
  // with the name and id of the signature.
  await signFlow({
    type: 'spool',
    id,
    meaning: `Spool ${name}: ${stage.label}${stage.fromLog ? ' (override)' : ''}`,
    note: step.note,
    scope: scopeOf(stage),
    isOpen,
    onSigned: signature => store(id, stage, { ...step, by: signature.name, sig: signature.id }),
  })
  toNextStep()
}

/** Where the button was that signed, one takes it back now: a second Enter would. */
const toNextStep = (): void => $('.spool-steps .main-action')?.focus()

/**
 * Gives undefined when the dialog is cancelled, the spool is gone, or the step is not among those
 * the project uses.
 */
async function askSignOff(id: string, stage: SpoolStage): Promise<SignOff | undefined> {
  const traveler = travelerOf(id)
  const at = traveler?.steps.findIndex(step => step.stage === stage) ?? -1
  if (!traveler || at < 0) return undefined
  const { shipTo } = traveler.spool
  // Open steps before this one are named in the dialog as a warning and do not prevent signing.
  const before = traveler.steps.slice(0, at).filter(step => !isComplete(step))
  // Deliberately not awaited here: the focus has to be set while the dialog is open, and the
  // promise is handed on afterwards.
  const asked = askFields<SignOff>({
    title: `${stage.label} — spool ${traveler.name}`,
    fields: [
      ...(stage.fromLog ? [{ k: 'reason', label: WHY, full: true, hint: traveler.steps[at]!.text } as const] : []),
      ...(stage.k === 'ship'
        ? ([
            { k: 'truck', label: 'Truck / load ticket no.' },
            { k: 'dest', label: 'Destination' },
          ] as const)
        : []),
      ...(stage.k === 'coatInsp' ? [{ k: 'report', label: 'Coating report', list: reports() } as const] : []),
      { k: 'date', label: 'Date', type: 'date' },
      { k: 'note', label: 'Note (optional)' },
    ],
    values: { date: today(), dest: shipTo, report: newestFirst(traveler.coatings)[0]?.ref },
    extra: html`${stage.hint && html`<p class="muted">${stage.hint}</p>`}${
      before.length > 0 &&
      html`<p class="note">Earlier steps still open: ${before
        .map(step => step.stage.short)
        .join(', ')
        .replace(/\.$/, '')}. You can still sign this one off.</p>`
    }`,
    saveLabel: activeSigners().length > 0 ? 'Continue to e-sign' : 'Sign off',
    isThere: () => find(id) !== undefined,
    // An override without a reason is refused; other steps need no reason.
    check: ({ reason }) => (stage.fromLog && !reason ? { reason: 'Give the reason for the override' } : undefined),
  })
  focusFirstEmpty('askedFields')
  return asked
}

const reports = (): Choice[] => mine('coatings').map(({ ref, item }) => [ref, item])

const WHY = 'Why sign off with the weld log still open? (concession, RFI, client approval)'

/**
 * False for a step that is signed or marked N/A, and also for a spool that no longer exists.
 */
const isUnsigned = (id: string, stage: SpoolStage): boolean => {
  const spool = find(id)
  return spool !== undefined && !signedStep(spool, stage)
}

/** The caller commits. */
function store(id: string, { k }: SpoolStage, step: SignedStep): SpoolRecord | undefined {
  const spool = find(id)
  if (!spool) return undefined
  spool[`st_${k}`] = step
  // A shipping date already on the spool is kept; otherwise it takes the date of the sign-off.
  if (k === 'ship') spool.shipped ||= step.date
  return spool
}

/**
 * Stores an N/A mark in the same field as a sign-off, so the two exclude each other and are undone
 * the same way.
 */
async function markNotNeeded(id: string, stage: SpoolStage): Promise<void> {
  const asked = find(id)
  if (!asked) return
  const answer = await askFields<{ note: string }>({
    title: `Mark "${stage.label}" not required`,
    fields: [{ k: 'note', label: `Spool ${asked.spoolNo} — reason (optional)`, full: true }],
    values: { note: stage.group === 'coat' && !asked.coating ? 'Ships bare' : '' },
    saveLabel: 'Mark N/A',
    isThere: () => find(id) !== undefined,
  })
  if (!answer) return
  if (!isUnsigned(id, stage)) return toast(`A colleague was quicker with ${stage.label}`)
  // The spool was found a line earlier with no wait in between, so store cannot come back empty
  // here.
  commit(store(id, stage, { na: true, note: answer.note, by: myName(), date: today() })!)
  toNextStep()
}

async function clear(id: string, { k, label }: SpoolStage): Promise<void> {
  const question = `Clear "${label}" on spool ${find(id)?.spoolNo}? Any e-signature stays in the audit trail.`
  if (!(await askConfirm(question))) return
  const spool = find(id)
  if (!spool) return
  // Removes the whole entry, since its mere presence counts as signed. The step then shows again
  // what the weld log or the coating reports say, or to do.
  delete spool[`st_${k}`]
  // Must go along with the sign-off, or the next one would keep the old shipping date.
  if (k === 'ship') delete spool.shipped
  commit(spool)
}

/**
 * Signing and registration both take the key from here, so that they cannot drift apart.
 */
const scopeOf = ({ k }: SpoolStage): string => `sp_${k}`

export function installSignStep(): void {
  SIG_TYPES.spool = { lists: ['spools'], label: ({ spoolNo }) => `Spool ${spoolNo}` }
  // For the ship step this gives sp_ship with spoolNo, drawing and st_ship. Stages that a project
  // has switched off are registered as well.
  for (const stage of SP_STAGES) SIG_SCOPE[scopeOf(stage)] = ['spoolNo', 'drawing', `st_${stage.k}`]
  const onStep = (action: string, run: (id: string, stage: SpoolStage) => Promise<void>) => {
    // The button carries spool and step in data-id and data-k. An unknown step or a spool outside
    // the current project does nothing.
    EXT.actions[action] = async ({ dataset }) => {
      const stage = SP_STAGES.find(({ k }) => k === (dataset.k as StageKey))
      if (stage && find(dataset.id ?? '')) await run(dataset.id!, stage)
    }
  }
  onStep('sp-sign', sign)
  onStep('sp-na', markNotNeeded)
  onStep('sp-undo', clear)
}
