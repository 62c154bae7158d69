// The way of an inspection request: e-mailed, confirmed, attended and signed.
import { hoursBetween, localNow, today } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { needSig } from '../../quality/window/signatures.ts'
import { activeSigners } from '../../quality/window/signers.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { myName } from '../../quality/window/user.ts'
import { isWaivable } from '../common/hold-points.ts'
import { type HoldRecord, type InspectionRequest, type ItpSettings, REQUEST_RESULTS } from '../common/records.ts'
import { noticeHrs, plannedAt } from '../common/requests.ts'
import { activityOf } from './itp-state.ts'

/**
 * Relies on the defaults that installRequests fills in for projects without these settings.
 */
export const requestSettings = (): NonNullable<ItpSettings['requests']> => proj().settings.requests!

const find = (id: string): InspectionRequest | undefined => mine('requests').find(request => request.id === id)

/**
 * Set while the host writes a draft, so that a second click doesn't open another one.
 */
let isWriting = false

/**
 * Asks about short notice first, then has the draft written, and marks the request as sent at the
 * end. If the user declines or the host fails, the request stays as it was.
 */
async function send(id: string): Promise<void> {
  const request = find(id)
  if (!request || isWriting) return
  const { ref, activity, date, notice } = request
  const planned = plannedAt(request)
  if (!planned) return toast(`Give ${ref} a planned date first`)
  const left = hoursBetween(localNow(), planned)
  const asked = noticeHrs(notice)
  // Without a notice period or a known time left there is no question. With 24 hours asked and 5.6
  // left it says 6 hours; for a time already past it says 0 rather than a negative number.
  if (asked && left !== undefined && left < asked) {
    const hours = Math.max(0, Math.round(left))
    const question = `Only ${hours} hours until the inspection; the ITP asks for ${notice} notice. Send anyway?`
    if (!(await askConfirm(question))) return
  }
  const { to, cc } = requestSettings()
  isWriting = true
  try {
    const subject = `Inspection request ${ref} — ${activity} — ${date}`
    await askHost('mail:draft', { to, cc, subject, body: letter(request) })
  } catch (failure) {
    // The finally block still runs after this return, so a failure doesn't block the next attempt.
    return showFailure(`Could not create the email: ${(failure as Error).message}`)
  } finally {
    isWriting = false
  }
  // Looked up again, as the request may have been deleted while the draft was being written.
  const sent = db.requests.find(request => request.id === id)
  if (!sent) return
  sent.sentAt = localNow()
  // A postponed request starts over. The old confirmation has to go, because it is earlier than
  // the new sentAt and would give a negative response time.
  if (sent.status === 'Postponed') {
    sent.status = 'Requested'
    delete sent.confirmedAt
  }
  commit(sent)
  toast('Email draft opened — send it from your mail program. No Send? Choose Forward.')
}

function letter({ ref, activity, point, date, time, location }: InspectionRequest): string {
  // The wording depends on the point: with an H in it the letter says that work stops, without one
  // that it may go on. A missing time is left out, a missing location becomes a dash.
  const { name, client } = proj()
  const isHold = point.includes('H')
  // A third party, such as the notified body, is not the client.
  return `${client && !point.startsWith('TPI') ? `Dear ${client} QC,` : 'Hello,'}

Please attend the following inspection on ${name}:

Request: ${ref}
Activity: ${activity}
Inspection point: ${point}
When: ${date}${time ? ` at ${time}` : ''}
Where / scope: ${location || '—'}

${
  isHold
    ? 'This is a HOLD point: work will not proceed past it until released.'
    : 'This is a witness point: work may proceed if not attended after this notice.'
}

Please confirm attendance by reply.

${myName()}`
}

type Closing = Pick<InspectionRequest, 'result' | 'attendee' | 'notes'>

/**
 * Asks for the result, works out the outcome and the hold it touches, and then either finishes at
 * once or leaves that to the signature. Where a signature is required, request and hold keep their
 * status until it is given.
 */
async function close(id: string): Promise<void> {
  const request = find(id)
  if (!request) return
  const closing = await askFields<Closing>({
    title: `Close ${request.ref}`,
    fields: [
      { k: 'result', label: 'Result', type: 'select', options: REQUEST_RESULTS },
      { k: 'attendee', label: 'Attended by' },
      { k: 'notes', label: 'Comments', type: 'textarea', full: true },
    ],
    values: { result: 'Accepted', attendee: request.attendee, notes: request.notes },
    saveLabel: 'Close and sign',
  })
  // The dialog may have been open for long, so the request is read again and the answers are
  // applied to its present state.
  const now = find(id)
  if (!closing || !now) return
  const { status } = now
  const outcome = outcomeOf(now, closing.result)
  const hold = outcome === 'Postponed' ? undefined : holdOf(now, closing)
  // Runs at once or after signing, so it looks up both records by id then instead of keeping
  // references. A request without a hold ends after its own update.
  const finish = () => {
    const done = db.requests.find(request => request.id === id)
    if (done) Object.assign(done, closing, { status: outcome, doneDate: today() })
    const held = db.holds.find(({ id }) => id === hold?.id)
    if (!held) return
    const releasedBy = closing.attendee || myName()
    const note = `${now.ref}: ${closing.notes || closing.result}`
    Object.assign(held, {
      status: outcome === 'Waived' ? 'Waived' : 'Released',
      releasedBy,
      releasedDate: today(),
      note,
    })
  }

  const canSign = activeSigners().length > 0
  // A waiver is always signed, a release where the project asks for it: until then all stays open.
  const mustSign = canSign && hold !== undefined && (outcome === 'Waived' || needSig('holdRelease'))
  if (!mustSign) finish()
  // Also needed when nothing is finished yet, since holdOf may have added a hold record.
  commit()
  if (!canSign) return toast(`${now.ref} is closed, but not signed: add signers under Audit trail & signatures`)
  const meaning = `${now.ref} ${closing.result.toLowerCase()} — ${now.activity}`
  // Compares with the status from before signing: if the request went from Requested to Confirmed
  // meanwhile, it no longer counts as open here.
  const isOpen = () => find(id)?.status === status
  // The signature is asked for even where it isn't required; in that case the request is already
  // finished and declining changes nothing.
  const signature = await signFlow({ type: 'hold', id, meaning, ...(mustSign && { isOpen, onSigned: finish }) })
  if (mustSign && !signature) toast(`${now.ref} stays open: it is not signed`)
}

/** A missed hold is no release: the inspection is still to come. */
function outcomeOf(request: InspectionRequest, result: string): 'Done' | 'Waived' | 'Postponed' {
  // The order matters: a rejection postpones whatever the point is, and the point counts just for
  // "Not attended". Missing a witness point waives it, unless its activity in the plan can't be
  // waived.
  if (result.includes('Rejected')) return 'Postponed'
  if (result !== 'Not attended') return 'Done'
  const row = activityOf(request)
  return request.point.includes('H') || (row && !isWaivable(row)) ? 'Postponed' : 'Waived'
}

/** The hold point of the project's ITP that the request was about, told of already. */
function holdOf(request: InspectionRequest, { notes }: Closing): HoldRecord | undefined {
  const { id, projectId, itpId, rowId, location, activity, date, sentAt = '' } = request
  // A request that was raised by hand, or from a plan other than the applied one, touches no hold.
  if (!rowId || !itpId || itpId !== proj().itpId) return undefined
  // If an earlier closing was left unsigned, its record is still there and is used again instead
  // of adding a second one.
  const known = db.holds.find(({ requestId, status }) => requestId === id && status === 'Notified')
  if (known) return known
  const hold: HoldRecord = {
    id: uid(),
    projectId,
    itpId,
    rowId,
    status: 'Notified',
    location: location || activity,
    planned: date,
    notified: sentAt.slice(0, 10),
    note: notes,
    requestId: id,
  }
  // Stored right away, because finish looks the hold up by its id.
  db.holds.push(hold)
  return hold
}

export function installRequestSteps(): void {
  EXT.actions['req-send'] = ({ dataset }) => send(dataset.id ?? '')
  EXT.actions['req-done'] = ({ dataset }) => close(dataset.id ?? '')
  EXT.actions['req-confirm'] = ({ dataset }) => {
    const request = find(dataset.id ?? '')
    if (!request) return
    // This time ends the response time that the register shows; sentAt begins it.
    Object.assign(request, { confirmedAt: localNow(), status: 'Confirmed' })
    commit(request)
  }
}
