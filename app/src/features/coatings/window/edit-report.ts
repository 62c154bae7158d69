// One coating inspection report as it is written: what it finds wrong follows every reading.
import { today } from '../../../base/kernel/common/days.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import type { Grid, Row } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { type AmbientCheck, type AmbientReading, checkAmbient, degreesOf } from '../../../trade/coating-weather.ts'
import { checkFilm } from '../../../trade/film-thickness.ts'
import { instruments } from '../../quality/window/instruments.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { myName } from '../../quality/window/user.ts'
import { checkCoating } from '../common/check-coating.ts'
import {
  COATING_RESULTS,
  type CoatingReportRecord,
  type CoatRecord,
  HOLIDAY_RESULTS,
  PREPS,
} from '../common/records.ts'
import { fromSystem } from '../common/systems.ts'
import { READINGS, SPOTS } from './readings.ts'

/**
 * Only undefined leaves the cell blank; a zero is a value and is shown.
 */
const judged = (value: number | undefined, isBad = false, unit = ''): Html | '' =>
  value === undefined ? '' : html`<span class="${isBad && 'bad-value'}">${value}${unit}</span>`

/**
 * The whole table goes to degreesOf, so the unit of one row is settled with all the others in
 * view. The empty limits mean that these cells go by the common limits; a report's own limits come
 * in through checkCoating.
 */
const weatherOf = (row: Row, rows: readonly Row[]): AmbientCheck => checkAmbient(row, {}, degreesOf(rows))

/** The headings say °F. */
const unlessF = ({ unit }: AmbientCheck): string => (unit === '°F' ? '' : ` ${unit}`)

function dewPointOf(row: Row, rows: readonly Row[]): Html | '' {
  const weather = weatherOf(row, rows)
  return judged(weather.dewPoint, false, unlessF(weather))
}

/**
 * The mark follows the verdict on the whole reading, not a comparison of the spread made here.
 */
function spreadOf(row: Row, rows: readonly Row[]): Html | '' {
  const weather = weatherOf(row, rows)
  return judged(weather.spread, !weather.ok, unlessF(weather))
}

const AMBIENT: Grid = {
  columns: [
    { k: 'time', label: 'Time', hint: '08:00' },
    { k: 'airF', label: 'Air °F' },
    { k: 'rh', label: 'RH %' },
    { k: 'steelF', label: 'Steel °F' },
    { k: 'dew', label: 'Dew point °F', result: dewPointOf },
    { k: 'spread', label: 'Steel − dew pt', result: spreadOf },
  ],
  add: 'Add reading',
  note: 'Steel must be at least 5 °F above the dew point; RH at most 85 % unless the product data sheet says otherwise.',
}

/**
 * A grid row may lack columns, so the blanks of NO_COAT are laid under it to give checkFilm a
 * complete coat. NO_COAT is declared further down, which works because it is read only when a row
 * is drawn, after the module has loaded.
 */
const coatOf = (row: Row): CoatRecord => ({ ...NO_COAT, ...row })

const COATS: Grid = {
  columns: [
    { k: 'name', label: 'Coat', hint: 'Primer' },
    { k: 'product', label: 'Product / batch' },
    { k: 'min', label: 'DFT min' },
    { k: 'max', label: 'DFT max' },
    {
      k: 'spots',
      label: 'Spot readings (mils) — readings in a spot separated by spaces, spots by |',
      hint: '4.2 4.5 4.8 | 5.0 4.9 5.1',
      asText: SPOTS,
    },
    {
      k: 'average',
      label: 'Average',
      // Any issue of the coat marks the average, so a single low spot shows here even if the
      // average itself lies within the range.
      result: row => {
        const { avg, issues } = checkFilm(coatOf(row))
        return judged(avg, issues.length > 0)
      },
    },
  ],
  add: 'Add coat',
}

/**
 * Rows to type into, in the preset of a new report; those left without a temperature or humidity
 * are dropped again on saving.
 */
const NO_READING: AmbientReading = { time: '', airF: '', rh: '', steelF: '' }
const NO_COAT: CoatRecord = { name: '', product: '', min: '', max: '', spots: [] }

/**
 * A dotted key reaches into a nested object: 'holiday.result' changes that one value and leaves
 * voltage and count as they were. READINGS and SPOTS turn the lists into text for typing and back.
 */
const FIELDS: readonly FieldDef<CoatingReportRecord>[] = [
  { k: 'ref', label: 'Report no.' },
  { k: 'date', label: 'Date', type: 'date' },
  { k: 'item', label: 'Item / area', full: true, hint: 'e.g. Tank T-101 shell, spools FGS-001 to 004' },
  { k: 'location', label: 'Drawing / location' },
  { k: 'spec', label: 'Coating spec', hint: 'client spec / section' },
  { k: 'system', label: 'Coating system', full: true, hint: 'e.g. zinc epoxy primer / epoxy / polyurethane' },
  { k: 'prep', label: 'Surface preparation', type: 'select', options: PREPS },
  { k: 'abrasive', label: 'Abrasive / method' },
  { k: 'profile.min', label: 'Profile required, min (mils)' },
  { k: 'profile.max', label: 'Profile required, max (mils)' },
  { k: 'profile.readings', label: 'Profile readings (mils)', hint: 'e.g. 2.5 3.0 2.8', asText: READINGS, full: true },
  { k: 'ambient', label: 'Ambient conditions', type: 'grid', grid: AMBIENT },
  { k: 'coats', label: 'Coats and dry film thickness', type: 'grid', grid: COATS },
  {
    k: 'holiday.voltage',
    label: 'Holiday test voltage / method',
    hint: 'e.g. 67.5 V wet sponge',
    tip: 'Wet sponge: 5 to 90 V, for films up to 20 mils. Thicker films: high-voltage spark test.',
  },
  { k: 'holiday.result', label: 'Holiday result', type: 'select', options: HOLIDAY_RESULTS },
  { k: 'holiday.count', label: 'Holidays found' },
  {
    k: 'gauges',
    label: 'Gauges used (IDs)',
    // A getter, so the instruments are asked for when the field is used, not once when the module
    // loads; gauges registered later are offered as well.
    get list() {
      return instruments()
    },
    holdsSeveral: true,
  },
  { k: 'inspector', label: 'Inspector', list: 'staffNames' },
  { k: 'result', label: 'Result', type: 'select', options: COATING_RESULTS },
  { k: 'notes', label: 'Notes / repairs', type: 'textarea', rows: 2, full: true },
]

/** Fills in what the system specifies; readings stay. */
const systemField = (report?: CoatingReportRecord): FieldDef<CoatingReportRecord> => ({
  k: 'sysId',
  label: 'Fill from a coating system',
  type: 'select',
  options: [
    ['', '— pick to fill prep, profile, coats and DFT ranges —'],
    ...db.coatSystems.map(({ id, name }) => [id, name] as const),
    // One that was deleted since.
    ...(report?.sysId && !db.coatSystems.some(({ id }) => id === report.sysId)
      ? [[report.sysId, report.system] as const]
      : []),
  ],
  full: true,
  // Gets the report as typed so far, because fromSystem merges the system into it and keeps its
  // spots and profile readings. The empty choice, or a system deleted since, finds nothing, and so
  // nothing is filled in.
  fills: (chosen, typed) => {
    const system = db.coatSystems.find(({ id }) => id === chosen)
    return system && fromSystem(system, typed)
  },
})

/**
 * Looks the report up among those of mine; without an id, or with one not found there, the form
 * starts a new report from the preset. The picker is left out while the library is empty. Resolves
 * to undefined when nothing was saved.
 */
export async function editReport(id?: string): Promise<CoatingReportRecord | undefined> {
  const report = mine('coatings').find(one => one.id === id)
  const saved = await editRecord({
    list: 'coatings',
    id: report && id,
    title: report ? `Coating report ${report.ref}` : 'New coating report',
    wide: true,
    fields: db.coatSystems.length > 0 ? [systemField(report), ...FIELDS] : FIELDS,
    preset: {
      ref: nextRef('CR', mine('coatings')),
      date: today(),
      prep: PREPS[0]!,
      profile: { min: '', max: '', readings: [] },
      ambient: [NO_READING, NO_READING, NO_READING],
      coats: [NO_COAT, NO_COAT],
      holiday: { voltage: '', result: '', count: '' },
      inspector: myName(),
    },
    // Works on the typed values, so the list of issues follows the form before anything is stored.
    // It only informs: a report with issues can still be saved, even as accepted, and then appears
    // among the findings.
    result: typed => {
      const issues = checkCoating(typed)
      return (
        issues.length > 0 &&
        html`<div class="problem"><b>Checks:</b><ul>${issues.map(issue => html`<li>${issue}</li>`)}</ul></div>`
      )
    },
    // The PDF button needs the id of a stored report, so a new one doesn't have it yet.
    extra: stored =>
      html`${staffNames()}${
        stored &&
        html`<p class="buttons"><button type="button" class="button small" data-act="coat-pdf" data-id="${stored.id}">Report PDF</button></p>`
      }`,
    deleted: 'Coating report deleted',
    check(values, before) {
      // An item missing from the values falls back to the stored one, whereas one cleared to an
      // empty string is refused. This is the only check here that stops a save.
      if (!(values.item ?? before?.item)) return { item: 'Say which item or area was coated' }
      // A time alone is no reading, and a product alone no coat.
      values.ambient &&= values.ambient.filter(({ airF, rh, steelF }) => airF || rh || steelF)
      // A named coat without readings stays, since it carries the specified range; so do readings
      // whose coat has no name.
      values.coats &&= values.coats.filter(({ name, spots }) => name || spots.length > 0)
      // sysId is optional, so the empty choice is passed on as no key at all instead of an empty
      // string.
      if (!values.sysId) delete values.sysId
      return undefined
    },
  })
  if (saved) toast('Coating report saved')
  return saved
}
