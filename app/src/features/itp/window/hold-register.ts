// Where the project's hold and witness points are released. Nothing gets past a signature that is asked for.
import { today } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { needSig, SIG_TYPES, sigBadges, sigsFor } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { myName } from '../../quality/window/user.ts'
import { holdsWork, isHoldRow, isLate, isWaivable } from '../common/hold-points.ts'
import type { HoldRecord, ItpRecord, ItpRow } from '../common/records.ts'
import { sectionSteps } from '../common/sections.ts'
import { activityOf, isApplied, itpTabs, onItp } from './itp-state.ts'

/**
 * Draws a card for each activity with a point, then a table of open holds that fit none of these
 * cards.
 */
function holdTab(itp: ItpRecord): Html {
  if (!isApplied(itp))
    return html`<p class="empty card">Apply this ITP to the project to start the hold point register.</p>`
  const ofProject = mine('holds')
  const rows = itp.rows.filter(isHoldRow)
  // Ids of the rows that still have a point. An open hold goes to the second list if its row is
  // not among them or it belongs to another plan. Holds already closed are not listed there.
  const shown = new Set(rows.map(({ id }) => id))
  // Their row was deleted, or their plan replaced; somebody still has to release them.
  const others = ofProject.filter(
    ({ status, itpId, rowId }) => status === 'Notified' && !(itpId === itp.id && shown.has(rowId)),
  )
  return html`<p class="between">Every activity with a Hold or Witness point. When the work reaches one, record the notification; a <b>Hold</b> must be released before work continues. A <b>Witness</b> can be waived if the party does not attend after notice.</p>
  ${rows.map(row =>
    holdCard(
      itp,
      row,
      ofProject.filter(({ itpId, rowId }) => itpId === itp.id && rowId === row.id),
    ),
  )}
  ${
    others.length > 0 &&
    html`<section class="card tight between"><div class="line"><div><b>Still open from other activities</b>
      <p class="muted">Their activity was deleted, or belongs to an ITP that was replaced.</p></div></div>${holdTable(others)}</section>`
  }`
}

function holdCard(itp: ItpRecord, row: ItpRow, holds: readonly HoldRecord[]): Html {
  const { id, activity, qc, client, tpi, notice } = row
  // Finds the row by identity, so it has to be the plan's own object and not a copy. The number is
  // the position in the whole plan: index 4 is shown as 5 and takes entry 4 of the section steps.
  const at = itp.rows.indexOf(row)
  return html`<section class="card tight between"><div class="line">
      <div><b>${at + 1}. ${activity}</b>
        <p class="muted">QC ${qc || '—'} · Client ${client || '—'} · 3rd party ${tpi || '—'}${notice && ` · notice ${notice}`} · ${sectionSteps(itp.rows)[at]} in the ITP</p></div>
      <button class="button" data-act="hold-new" data-row="${id}">Notify / request release</button></div>
    ${holds.length > 0 ? holdTable(holds, row) : html`<p class="line muted">Not reached yet.</p>`}</section>`
}

/** Whoever closes an inspection request signs that, and with it the release. */
function signed(id: string, requestId = ''): Html | '' {
  // Signatures of type "hold" can belong to the hold or to its inspection request, so both ids are
  // looked up. If neither has any, no extra table row is drawn.
  const signatures = [id, requestId].filter(one => sigsFor('hold', one).length > 0)
  // The span of 7 equals the number of columns in holdTable and has to change with it.
  return signatures.length > 0
    ? html`<tr><td colspan="7" class="wrap">${signatures.map(one => sigBadges('hold', one))}</td></tr>`
    : ''
}

/**
 * Release is offered while a hold is "Notified". Waive also needs the plan row, from which
 * isWaivable decides, so the table of leftover holds, drawn without a row, offers release alone.
 */
const holdTable = (holds: readonly HoldRecord[], row?: ItpRow): Html => html`<table>
  <thead><tr><th>System / location</th><th>Planned</th><th>Notified</th><th>Status</th><th>Released by / date</th><th>Notes</th><th><span class="unseen">Release</span></th></tr></thead>
  <tbody>${holds.map(hold => {
    const { id, requestId, location, planned, notified, status, releasedBy, releasedDate, note } = hold
    const late = isLate(hold, today())
    return html`<tr><td class="wrap">${location}</td><td>${planned}</td><td>${notified}</td>
      <td><span class="tag ${status === 'Released' ? 'good' : late && 'warn'}">${status}${late && ' — past planned date'}</span></td>
      <td>${[releasedBy, releasedDate].filter(Boolean).join(' · ')}</td><td class="wrap">${note}</td>
      <td>${
        status === 'Notified' &&
        html`<button class="button small" data-act="hold-release" data-id="${id}">Release</button>
          ${row && isWaivable(row) && html`<button class="button small" data-act="hold-waive" data-id="${id}">Waive</button>`}`
      }</td></tr>
      ${signed(id, requestId)}`
  })}</tbody></table>`

type Notification = Pick<HoldRecord, 'location' | 'planned' | 'notified' | 'note'>

async function notify(itpId: string, row: ItpRow): Promise<void> {
  // Read before the form opens, so the record belongs to the project in which the notification was
  // started.
  const projectId = proj().id
  const values = await askFields<Notification>({
    title: `Notify: ${row.activity}`,
    fields: [
      { k: 'location', label: 'System / test package / location', full: true },
      { k: 'planned', label: 'Planned date of the activity', type: 'date' },
      { k: 'notified', label: 'Date notified', type: 'date' },
      { k: 'note', label: 'Notes (who was notified, how)', type: 'textarea', full: true },
    ],
    values: { notified: today() },
    check: ({ location }) => (location ? undefined : { location: 'Say which system or location' }),
    saveLabel: 'Record notification',
  })
  if (!values) return
  // The form supplies only the four fields of Notification, so spreading it last cannot replace
  // the ids or the status.
  const hold: HoldRecord = { id: uid(), projectId, itpId, rowId: row.id, status: 'Notified', ...values }
  db.holds.push(hold)
  commit(hold)
}

/**
 * The one test for whether a hold can still be closed, used before, during and after signing. A
 * hold that a colleague has released or waived gives undefined, so it is not closed twice.
 */
const openHold = (id: string): HoldRecord | undefined =>
  db.holds.find(hold => hold.id === id && hold.status === 'Notified')

/**
 * Closes the hold at once under the user's own name if the project asks for no signature.
 * Otherwise the change waits for onSigned, and a signing that is broken off leaves the hold as
 * notified.
 */
async function release(id: string): Promise<void> {
  const hold = openHold(id)
  if (!hold) return
  if (!needSig('holdRelease')) {
    Object.assign(hold, { status: 'Released', releasedBy: myName(), releasedDate: today() })
    return commit(hold)
  }
  await signFlow({
    type: 'hold',
    id,
    meaning: 'Hold point released — work may proceed',
    noteLabel: 'Notes / record no.',
    isOpen: () => openHold(id) !== undefined,
    onSigned: ({ name, role, note }) => {
      // Fetched again because the hold found at the start may have been closed or replaced while
      // the dialog was open.
      const signed = openHold(id)
      if (!signed) return
      const releasedBy = role ? `${name}, ${role}` : name
      // Adds the signer's note to the one from the notification: "Phoned client" and "Record 12"
      // become "Phoned client · Record 12". An empty note is dropped along with its separator.
      const notes = [signed.note, note].filter(Boolean).join(' · ')
      Object.assign(signed, { status: 'Released', releasedBy, releasedDate: today(), note: notes })
    },
  })
}

/** Always signed, whatever the project asks of releases. */
async function waive(id: string): Promise<void> {
  if (!openHold(id)) return
  // Unlike release, there is no branch that goes round signFlow. The reason is proposed in advance
  // and can be seen in the signed note.
  await signFlow({
    type: 'hold',
    id,
    meaning: 'Witness point waived after notice',
    note: 'Notified; client did not attend',
    noteLabel: 'Reason',
    isOpen: () => openHold(id) !== undefined,
    onSigned: ({ name, note }) => {
      const signed = openHold(id)
      // The signed reason replaces the notification's note, whereas a release joins the two.
      if (signed) Object.assign(signed, { status: 'Waived', releasedBy: name, releasedDate: today(), note })
    },
  })
}

/**
 * Turns each overdue hold of the project into a warning.
 */
function lateHolds() {
  return mine('holds')
    .filter(hold => isLate(hold, today()))
    .map(hold => {
      // May be undefined if the activity no longer exists. The warning then has medium severity
      // and says "activity" in place of the name.
      const row = activityOf(hold)
      return {
        severity: row && holdsWork(row) ? 'high' : 'medium',
        category: 'ITP',
        view: 'itp',
        message: `Hold point "${row?.activity ?? 'activity'}" at ${hold.location} was planned for ${hold.planned} and is not released — work must not continue past it`,
      } as const
    })
}

export function installHoldRegister(): void {
  // One signature type covers both lists, so that signing an inspection request also counts as
  // signing the hold it releases.
  SIG_TYPES.hold = {
    lists: ['holds', 'requests'],
    // A request without a location is labelled by its reference number.
    label: ({ location, ref }) => `Hold point ${location || ref}`,
  }
  itpTabs.push({
    key: 'holds',
    label: itp => `Hold point register${isApplied(itp) ? '' : ' (after applying)'}`,
    draw: holdTab,
  })
  // Registers the function and not its result, so lateness is judged by the date on which the
  // warnings are gathered.
  EXT.flags.push(lateHolds)
  onItp('hold-new', (itp, { dataset }) => {
    const row = itp.rows.find(({ id }) => id === dataset.row)
    // If the row has been deleted since the button was drawn, no form opens.
    return row && notify(itp.id, row)
  })
  // These two bypass onItp, since a hold is found by its own id and may belong to a plan that was
  // replaced.
  EXT.actions['hold-release'] = ({ dataset }) => release(dataset.id ?? '')
  EXT.actions['hold-waive'] = ({ dataset }) => waive(dataset.id ?? '')
}
