// Recording a calibration. An instrument that was found out of tolerance calls for a look at all that it measured
// since its last good one, and for a nonconformance report.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm, closeModal, modal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { editNcr } from '../../ncrs/window/ncrs.ts'
import { nameOf } from '../common/calibration-findings.ts'
import {
  type Calibration,
  fileCertificate,
  inDoubt,
  intervalProblem,
  lastGood,
  recordCalibration,
} from '../common/record-calibration.ts'
import { AS_FOUND, EQUIPMENT_STATUS, type EquipmentRecord, type InstrumentUse } from '../common/records.ts'
import { usesOf, usesTable } from './uses.ts'

/**
 * Looked up by id again after each wait, because the register can change while a dialog is open.
 */
const find = (id: string): EquipmentRecord | undefined => db.equipment.find(item => item.id === id)

/**
 * Leaves out empty and false parts, so a missing make or serial number leaves no stray separator.
 */
const joined = (parts: readonly (string | false)[], by: string): string => parts.filter(Boolean).join(by)

async function calibrate(id: string): Promise<void> {
  const shown = find(id)
  if (!shown) return
  const { number, type, make, model, serial, calInterval, calBy } = shown
  // The date has to be valid before the interval is looked at. A blank interval passes and gives a
  // calibration without a due date; "1 year" is turned down.
  const calibration = await askFields<Calibration>({
    title: `Record calibration — ${number}`,
    about: joined([type, make, model, serial && `S/N ${serial}`], ' · '),
    fields: [
      { k: 'date', label: 'Calibration date', type: 'date' },
      { k: 'interval', label: 'Interval (months)' },
      { k: 'by', label: 'Calibrated by (lab)' },
      { k: 'certNo', label: 'Certificate no.' },
      { k: 'asFound', label: 'As-found condition', type: 'select', options: AS_FOUND },
      { k: 'status', label: 'Status after', type: 'select', options: EQUIPMENT_STATUS },
    ],
    values: { date: today(), interval: calInterval || '12', by: calBy, asFound: AS_FOUND[0], status: 'In service' },
    extra: html`<p class="muted">You can attach the certificate (PDF or photo) after saving. “Out of tolerance” lists every record made with this item since its last good calibration, so you can decide which to re-check.</p>`,
    saveLabel: 'Save calibration',
    isThere: () => find(id) !== undefined,
    check: ({ date, interval }) =>
      validDate(date) ? { interval: intervalProblem(interval) } : { date: 'Give the calibration date' },
  })
  // The answer is applied to the instrument as it is now, not to the one that filled the form.
  // Writing to the earlier object could lose a calibration that a colleague saved meanwhile.
  const item = find(id)
  if (!calibration || !item) return
  const { date, asFound } = calibration
  // Has to come before recordCalibration. An instrument with calDate 2024-03-01 and no history
  // gives 2024-03-01 here; once the bad entry is recorded, the history is no longer empty, holds
  // no good day, and the answer would be empty.
  const since = lastGood(item, date)
  const isBad = asFound === 'Out of tolerance'
  const label = `${item.number} calibrated`
  // Taken before the first change to the item.
  takeUndo(label)
  recordCalibration(item, calibration)
  // The period is kept with the item so that the review and the NCR can find the records again by
  // id. The count stays as it was on this day, while those two work out their lists anew. A later
  // good calibration leaves this finding in place.
  if (isBad) item.oot = { found: date, since, count: inDoubt(usesOf(item), since, date).length }
  commit(item)
  // Read from the item after recording, so for an older certificate it names the due date of the
  // current calibration, not that of the one just typed.
  const said = `${label} — next due ${item.calDue || '(set an interval)'}`
  if (!isBad) showUndo(said)
  // Awaited whatever the answer, so the review of a bad finding opens after the certificate is
  // dealt with.
  if (await askConfirm('Attach the calibration certificate now?')) await attachCertificate(id, date)
  if (isBad) await reviewRecords(id)
}

/** A colleague's changes may have come in while the file was chosen. */
async function attachCertificate(id: string, date: string): Promise<void> {
  // Without a chosen file nothing is changed, and the calibration saved before stands.
  const file = await askHost('doc:attach', 'calibration')
  const item = find(id)
  if (!file || !item) return
  // The date leads back to the history entry; of two on the same day the later recorded one gets
  // the file. The register's own certificate changes too unless a newer calibration stands there.
  fileCertificate(item, date, file.stored)
  toast('Certificate attached')
  commit(item)
}

/**
 * Both callers stop first when there is no finding; the empty days merely satisfy the types.
 */
const recordsInDoubt = (item: EquipmentRecord): InstrumentUse[] =>
  inDoubt(usesOf(item), item.oot?.since ?? '', item.oot?.found ?? '')

/** What the instrument measured since its last good calibration. */
const reviewRecords = (id: string): Promise<void> =>
  modal(() => {
    // The window is built from the id, so the list reflects the register and the records at the
    // time of building.
    const item = find(id)
    if (!item?.oot) return null
    const { type, number, oot } = item
    const records = recordsInDoubt(item)
    // Empty when no good calibration is known; the sentence then simply leaves the date out.
    const since = oot.since && ` since its last good calibration on ${oot.since}`
    return {
      title: `${number} was out of tolerance — records to review`,
      wide: true,
      body:
        records.length > 0
          ? html`<p>${plural(records.length, 'record')}${since} used this ${!type || type === 'Other' ? 'item' : type}. Decide for each whether it must be repeated; raise an NCR for the evaluation.</p>${usesTable(records)}`
          : html`<p>No records used it since its last good calibration.</p>`,
      foot: html`<button class="button" data-act="close-modal">Close</button>
        ${records.length > 0 && html`<button class="button main-action" data-act="oot-ncr" data-id="${id}">Raise NCR for the evaluation</button>`}`,
    }
  })

/**
 * Passes a prepared draft to the NCR editor. The review is closed first, even if the instrument
 * has gone or has no finding.
 */
async function raiseNcr(id: string): Promise<void> {
  const item = find(id)
  closeModal()
  if (!item?.oot) return
  const { number, make, model, serial, oot } = item
  const device = joined([make, model, serial && `S/N ${serial}`], ' ')
  // Gives for example "HT Weld W-2 · HT-20 (2025-03-01)"; an undated record goes without the
  // brackets.
  const records = recordsInDoubt(item).map(({ kind, ref, date }) => `${kind} ${ref}${date && ` (${date})`}`)
  await editNcr(undefined, {
    title: `${nameOf(item)} found out of tolerance`,
    requirement: 'Measuring and test equipment must be calibrated and within tolerance (ISO 9001 7.1.5)',
    description: `${number}${device && ` (${device})`} was found out of tolerance at calibration on ${oot.found}. Records made with it since ${oot.since || 'its previous calibration'}: ${records.join('; ')}.`,
  })
}

/**
 * The keys are the data-act values of the buttons, and data-id carries the instrument's id.
 */
export function installCalibrate(): void {
  EXT.actions.calibrate = ({ dataset }) => calibrate(dataset.id ?? '')
  EXT.actions['oot-ncr'] = ({ dataset }) => raiseNcr(dataset.id ?? '')
}
