// The register of measuring and test equipment: what is due for calibration, and what each instrument was used for.
import { daysBetween, today, validDate } from '../../../base/kernel/common/days.ts'
import type { Day, SheetRow } from '../../../base/kernel/common/records.ts'
import { nameKey, plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { redrawWhenLeft, tile } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { Column } from '../../../base/page/register.ts'
import { registerScreen } from '../../../base/reports/window/register-screen.ts'
import { calibrationOn } from '../common/calibration.ts'
import { dueAfter, intervalProblem, statusFrom } from '../common/record-calibration.ts'
import { type CalibrationEntry, EQUIPMENT_STATUS, EQUIPMENT_TYPES, type EquipmentRecord } from '../common/records.ts'
import { projectName, usesOf, usesTable } from './uses.ts'

/**
 * The same array serves the editor's form and, through `labels`, the list set up in
 * installEquipment, so a key added here reaches both. calHistory has no field: checkEquipment
 * appends to it when a new calibration day is typed.
 */
const FIELDS: FieldDef<EquipmentRecord>[] = [
  { k: 'number', label: 'ID / tag no.' },
  { k: 'type', label: 'Type', type: 'select', options: EQUIPMENT_TYPES },
  { k: 'make', label: 'Make' },
  { k: 'model', label: 'Model' },
  { k: 'serial', label: 'Serial no.' },
  { k: 'range', label: 'Range / accuracy' },
  { k: 'calDate', label: 'Calibrated', type: 'date' },
  { k: 'calInterval', label: 'Calibration interval (months)' },
  { k: 'calDue', label: 'Calibration due (blank = calibrated + interval)', type: 'date' },
  { k: 'calBy', label: 'Calibrated by (lab)' },
  { k: 'certNo', label: 'Calibration cert no.' },
  { k: 'location', label: 'Location / assigned to' },
  { k: 'status', label: 'Status', type: 'select', options: EQUIPMENT_STATUS },
]

/** So many uses an editor shows; the workbook has all. */
const MOST_USES = 60

/**
 * Serves the certificate of the item itself and that of each history entry. With nothing stored it
 * gives an empty string, so the cell stays blank.
 */
const certificate = (stored: string | undefined): Html | '' =>
  stored
    ? html`<button type="button" class="button small" data-act="open-doc" data-doc="${stored}" title="Calibration certificate">Cert</button>`
    : ''

/**
 * An id that is not in the register is dropped by `item && id`, so the editor then opens as for a
 * new record. The number only prefills the form, for an instrument that another record names.
 */
function editEquipment(id?: string, number?: string): Promise<EquipmentRecord | undefined> {
  const item = db.equipment.find(one => one.id === id)
  return editRecord({
    list: 'equipment',
    id: item && id,
    title: item ? `Equipment ${item.number}` : 'Add equipment',
    fields: FIELDS,
    preset: { number, type: 'Pressure gauge', calInterval: '12', status: 'In service', calHistory: [] },
    // While a record is being added there is nothing saved, so neither its history nor its uses
    // are asked for.
    extra: saved => html`${saved && html`${history(saved)}${usedOn(saved)}`}`,
    deleted: 'Record deleted',
    check: checkEquipment,
  })
}

/**
 * Returns a message under the key of the field at fault, or undefined when the record may be
 * saved. It also writes into `values`: the due date, what follows from the status, and the
 * history. Those writes come after the checks, so a refused record is left as it was typed.
 */
function checkEquipment(values: Partial<EquipmentRecord>, before: EquipmentRecord | undefined) {
  // What was typed goes over what is stored, so the checks see the record as it would be saved.
  // Below, `values` tells what was entered now and these names tell how it ends up.
  const { number, calDate, calInterval, calDue } = { ...before, ...values } as EquipmentRecord
  if (!number) return { number: 'Give the equipment an ID or tag number' }
  // The record itself is left out by its id, or saving it again would find its own number taken. A
  // new record has no id to leave out and is compared with the whole register.
  const isTaken = db.equipment.some(one => one.id !== before?.id && nameKey(one.number) === nameKey(number))
  // Only a number that was entered now is refused. A record that shares its number already can
  // still have its other fields changed.
  if (values.number && isTaken) return { number: `${number} is in the register already` }
  const problem = intervalProblem(calInterval)
  if (values.calInterval && problem) return { calInterval: problem }
  // A new calibration day without a new due date leaves the due date of the calibration before.
  // With 2024-03-01 and due 2025-03-01 on record, typing 2025-03-10 alone has the due date worked
  // out anew from that day and the interval. A due date typed along with it stands, and a change
  // of the interval alone leaves the one on record.
  const hasOldDue = values.calDate && values.calDue === undefined
  if (calDate && calInterval && (!calDue || hasOldDue)) values.calDue = dueAfter(calDate, calInterval)
  if (values.status) Object.assign(values, statusFrom(before ?? {}, values.status, today()))
  // Has to come after the due date is set, as lastOf copies calDue into the history entry;
  // earlier, the entry would carry the old one. A new array is built, so the stored history is not
  // changed before the record is saved.
  if (isCalibratedAgain(values.calDate, before?.calDate))
    values.calHistory = [...knownCalibrations(before), lastOf({ ...before, ...values })]
  return undefined
}

/**
 * Makes a history entry from the flat fields of the record, with blanks for what is not given. How
 * the instrument was found is fixed here, since FIELDS has no entry for it.
 */
function lastOf(item: Partial<EquipmentRecord>): CalibrationEntry {
  const { calDate: date = '', calBy: by = '', certNo = '', calDue: due = '' } = item
  return { date, by, certNo, asFound: 'In tolerance', due }
}

/** Of an instrument that came from a list only the last one is known. */
const knownCalibrations = (item: EquipmentRecord | undefined): CalibrationEntry[] =>
  item && item.calHistory.length === 0 && validDate(item.calDate) ? [lastOf(item)] : (item?.calHistory ?? [])

/** Many type each year's calibration over that of the last. A day that is moved a little is a correction. */
const isCalibratedAgain = (day: Day | undefined, before: Day = ''): boolean =>
  validDate(day) && (!validDate(before) || daysBetween(before, day!) > 30)

/**
 * Entries are appended as they are made, so the reversed copy shows the latest on top and leaves
 * the stored order alone. Gives false, and so no heading, when there are none.
 */
const history = ({ calHistory }: EquipmentRecord): Html | false =>
  calHistory.length > 0 &&
  html`<h3>Calibration history</h3>
    <div class="table-box"><table>
      <thead><tr><th>Date</th><th>By</th><th>Cert</th><th>As found</th><th>Due after</th><th><span class="unseen">Certificate</span></th></tr></thead>
      <tbody>${calHistory.toReversed().map(
        ({ date, by, certNo, asFound, due, doc }) =>
          html`<tr><td>${date}</td><td>${by}</td><td>${certNo}</td>
              <td>${asFound === 'Out of tolerance' ? html`<span class="tag bad">out of tolerance</span>` : asFound}</td>
              <td>${due}</td><td class="number">${certificate(doc)}</td></tr>`,
      )}</tbody></table></div>`

/**
 * The heading counts all uses while the table stops at MOST_USES. As usesOf gives the newest
 * first, an instrument with 75 uses shows "75" above its latest 60.
 */
function usedOn(item: EquipmentRecord): Html {
  const uses = usesOf(item)
  if (uses.length === 0) return html`<p class="muted">Not named on any test pack or reading yet.</p>`
  return html`<h3>Used on (${uses.length.toLocaleString('en')})</h3>${usesTable(uses.slice(0, MOST_USES))}`
}

/** Days before its due date from which on an instrument is marked. */
const warnDays = (): number => Number(proj().settings.calWarnDays) || 30

/**
 * 0 on the due date itself, -1 the day after. Without a valid due date it is NaN, which fails
 * every comparison, so callers that must tell this case apart have to test for it.
 */
const daysLeft = ({ calDue }: EquipmentRecord): number =>
  validDate(calDue) ? daysBetween(today(), calDue) : Number.NaN

const isUsable = ({ status }: EquipmentRecord): boolean => status === 'In service'
/**
 * Asks calibrationOn, as calibrationProblem in install.ts does, so the register and the check of a
 * record's instrument go by one judgement.
 */
const isOverdue = (item: EquipmentRecord): boolean => !calibrationOn(item, today()).ok

/**
 * The status goes first: an item that is not in service shows that, whatever its due date. With a
 * warning of 30 days, 0 to 30 days left are marked with their number, 31 is current and -1 is
 * overdue.
 */
function calibrationTag(item: EquipmentRecord): Html {
  if (!isUsable(item))
    return html`<span class="tag ${item.status === 'Quarantined' && 'bad'}">${item.status.toLowerCase()}</span>`
  const days = daysLeft(item)
  // Must stand before the comparisons. NaN is neither below 0 nor within the warning, so an item
  // without a date would otherwise fall through to "current".
  if (Number.isNaN(days)) return html`<span class="tag bad">no due date</span>`
  if (days < 0) return html`<span class="tag bad">overdue</span>`
  if (days <= warnDays()) return html`<span class="tag warn">${plural(days, 'day')}</span>`
  return html`<span class="tag good">current</span>`
}

const COLUMNS: readonly Column<EquipmentRecord>[] = [
  { label: 'ID', cell: ({ number }) => html`<b>${number}</b>` },
  { label: 'Type', cell: ({ type }) => type, style: 'wide' },
  { label: 'Make / model', cell: ({ make, model }) => [make, model].filter(Boolean).join(' '), style: 'wide' },
  { label: 'Serial', cell: ({ serial }) => serial },
  { label: 'Range', cell: ({ range }) => range },
  { label: 'Calibrated', cell: ({ calDate }) => calDate },
  { label: 'Every', cell: ({ calInterval }) => calInterval && `${calInterval} mo` },
  { label: 'Due', cell: ({ calDue }) => calDue },
  { label: 'Status', cell: calibrationTag },
  { label: 'Location', cell: ({ location }) => location, style: 'wide' },
  { label: 'Used on', cell: item => usesOf(item).length || '', style: 'number' },
  {
    label: 'Calibration and certificate',
    unseen: true,
    stays: true,
    style: 'number',
    cell: ({ id, certDoc }) =>
      html`${certificate(certDoc)}<button class="button small" data-act="calibrate" data-id="${id}" title="Record a calibration or check">Calibrate</button>`,
  },
]

/**
 * Counts only what is in service. The tile at the end of installEquipment leaves out just "Out of
 * service", so its number can be higher by the quarantined items.
 */
function overdueNote(): Html | false {
  const { length } = db.equipment.filter(item => isUsable(item) && isOverdue(item))
  return length > 0 && html`<p class="problem">${plural(length, 'item')} out of calibration.</p>`
}

/**
 * The keys are the column headings of the sheet. "Times Used" counts uses in all projects and is
 * not cut at MOST_USES.
 */
const equipmentRow = (item: EquipmentRecord): SheetRow => ({
  'ID / Tag': item.number,
  Type: item.type,
  Make: item.make,
  Model: item.model,
  Serial: item.serial,
  Range: item.range,
  Calibrated: item.calDate,
  'Interval (months)': item.calInterval,
  'Cal Due': item.calDue,
  'Cal By': item.calBy,
  'Cert No': item.certNo,
  Location: item.location,
  Status: item.status,
  'Times Used': usesOf(item).length,
})

/**
 * One row for each calibration, so an item without a history has none here.
 */
const historyRows = (): SheetRow[] =>
  db.equipment.flatMap(({ number, type, calHistory }) =>
    calHistory.map(({ date, by, certNo, asFound, due }) => ({
      ...{ 'ID / Tag': number, Type: type, Date: date, By: by },
      ...{ 'Cert No': certNo, 'As Found': asFound, 'Due After': due },
    })),
  )

/**
 * One row for each use, newest first within an instrument. A project that cannot be found gives a
 * blank cell instead of the word "undefined".
 */
const usageRows = (): SheetRow[] =>
  db.equipment.flatMap(item =>
    usesOf(item).map(({ date, kind, ref, projectId }) => ({
      ...{
        'ID / Tag': item.number,
        Date: date,
        Record: kind,
        Item: ref,
        Project: String(projectName(projectId) ?? ''),
      },
    })),
  )

/**
 * To be called once: the list, the action and the input are set by name, but the tile is pushed,
 * and a second call would show it twice.
 */
export function installEquipment(): void {
  EXT.lists.equipment = {
    labels: () => FIELDS,
    always: {
      ...{ number: '', type: '', make: '', model: '', serial: '', calDate: '', calDue: '', status: 'In service' },
      calHistory: [{ date: '', due: '', asFound: 'In tolerance' }],
    },
  }
  registerScreen({
    screen: 'equipment',
    list: 'equipment',
    label: 'Equipment & calibration',
    icon: 'equipment',
    section: 'Field QC',
    place: 70,
    heading: 'Equipment & calibration',
    text: 'Gauges and instruments used for inspection and testing. Record each calibration with its certificate; the due date follows the interval. Only in-date equipment can be picked for a pressure test, PWHT chart, hardness or PMI reading. If an item is found out of tolerance, Tolvex lists every record made with it since its last good calibration.',
    above: overdueNote,
    add: 'Add equipment',
    // Passes the id alone, since a second argument would be taken for the number to prefill.
    edit: id => editEquipment(id),
    columns: COLUMNS,
    // Sorts a copy, so the order of the stored list stays as it is.
    rows: () => db.equipment.toSorted((a, b) => plainOrder(a.calDue, b.calDue)),
    filters: [
      { label: 'All', test: () => true },
      {
        // A getter, so the project's setting is read when the label is shown and not at
        // installation, and a changed number of days appears in it.
        get label() {
          return `Due within ${plural(warnDays(), 'day')}`
        },
        // Both ends count, the same range that calibrationTag marks with days. An item without a
        // valid date fails both comparisons and is listed under the next filter.
        test: item => isUsable(item) && daysLeft(item) >= 0 && daysLeft(item) <= warnDays(),
      },
      { label: 'Overdue / no date', test: item => isUsable(item) && isOverdue(item) },
      { label: 'Quarantined / out of service', test: item => !isUsable(item) },
    ],
    summary: () =>
      html`<label>Warn <input type="number" min="1" class="short" data-input="cal-warn" value="${warnDays()}"> days before due</label>`,
    empty: { text: 'No equipment yet. Add each gauge, recorder and instrument with its calibration interval.' },
    sheet: {
      what: 'Equipment register',
      name: 'Equipment',
      row: equipmentRow,
      more: () => [
        { name: 'Calibration history', rows: historyRows() },
        { name: 'Usage', rows: usageRows() },
      ],
    },
  })
  // From a record that names an instrument which is not in the register yet.
  EXT.actions['equipment-add'] = ({ dataset }) => editEquipment(undefined, dataset.v)
  // Kept as the text that was typed; warnDays turns it into a number, and an empty field or 0
  // falls back to 30.
  EXT.inputs['cal-warn'] = field => {
    proj().settings.calWarnDays = field.value
    persist(proj())
    redrawWhenLeft(field)
  }
  // An empty register shows no tile. Once there is equipment the tile stays, with a plain 0 when
  // all of it is in date.
  EXT.tiles.push(() => {
    const { length } = db.equipment.filter(item => item.status !== 'Out of service' && isOverdue(item))
    return db.equipment.length > 0 ? tile('Out of calibration', length, length > 0 ? 'bad' : '') : ''
  })
}
