// Rod ovens with their holding range and the readings of their thermometers.
import { NO_TIME, timeNow, timeOfDay, today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { emptyCard } from '../../../base/page/register.ts'
import { fahrenheit } from '../../../trade/measures.ts'
import type { InstrumentUse } from '../../instruments/common/records.ts'
import { INSTRUMENT_USES } from '../../instruments/window/uses.ts'
import { instruments } from '../../quality/window/instruments.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { myName } from '../../quality/window/user.ts'
import { CONSUMABLE_DEFAULTS, holdingRange, isOutOfRange, readingsOf } from '../common/electrode-control.ts'
import type { OvenReadingRecord, OvenRecord } from '../common/records.ts'

/** Of each oven. */
const READINGS_SHOWN = 8

/**
 * A function, so that each call reads the open project. Callers get the defaults if that project
 * has no settings of its own, and therefore never need to test for undefined.
 */
export const settings = () => proj().settings.consumables ?? CONSUMABLE_DEFAULTS

/**
 * Built anew for each form, because the labels quote the default range of the open project and the
 * thermometers come from the current equipment register.
 */
const ovenFields = (): FieldDef<OvenRecord>[] => [
  { k: 'name', label: 'Oven ID / name' },
  { k: 'location', label: 'Location' },
  { k: 'minF', label: `Holding min °F (default ${settings().ovenMinF})` },
  { k: 'maxF', label: `Holding max °F (default ${settings().ovenMaxF})` },
  { k: 'equip', label: 'Thermometer ID (equipment register)', list: instruments() },
]

/** "130 °C" as the register keeps it. */
const inFahrenheit = <Item extends object>(values: Item, ...fields: (keyof Item)[]): void => {
  for (const field of fields) {
    // A missing value becomes an empty text, which has no C in it and is left alone.
    const typed = String(values[field] ?? '')
    // Only a text with a C at the end of a word is converted, in place: "120 °C" becomes "248",
    // since 120 × 1.8 + 32 = 248. A plain number is taken as °F already. If fahrenheit can't read
    // the text, it stays as typed.
    if (/C\b/i.test(typed)) Object.assign(values, { [field]: String(fahrenheit(typed) ?? typed) })
  }
}

/**
 * With no id, or an unknown one, the form opens for a new oven, just as in editLot.
 */
function editOven(id?: string) {
  const oven = db.ovens.find(one => one.id === id)
  return editRecord({
    list: 'ovens',
    id: oven && id,
    title: oven ? `Rod oven ${oven.name}` : 'Add rod oven',
    fields: ovenFields(),
    deleted: 'Record deleted',
    check(values, before) {
      // Runs within the check so that the limits are converted before they are stored, and are
      // later compared with readings in the same unit.
      inFahrenheit(values, 'minF', 'maxF')
      // The stored name counts only if values has none at all. A name that was emptied is an empty
      // text, which ?? doesn't skip, so it is refused.
      return (values.name ?? before?.name) ? undefined : { name: 'Name the oven' }
    },
  })
}

const READING_DEFS: FieldDef<OvenReadingRecord>[] = [
  { k: 'date', label: 'Date', type: 'date' },
  { k: 'time', label: 'Time (hh:mm)' },
  { k: 'tempF', label: 'Temperature °F' },
  { k: 'by', label: 'Checked by', list: 'staffNames' },
]

/**
 * Opens nothing if the oven is unknown. The form has no field for the oven: its id gets into the
 * record through preset, which ties the reading to the oven.
 */
function logReading(ovenId: string) {
  const oven = db.ovens.find(({ id }) => id === ovenId)
  return (
    oven &&
    editRecord({
      list: 'ovenLogs',
      title: `Oven reading — ${oven.name}`,
      fields: READING_DEFS,
      preset: { ovenId, date: today(), time: timeNow(), by: myName() },
      extra: staffNames,
      check(values) {
        // The temperature is required; the conversion to °F only follows when there is something
        // to convert.
        if (!values.tempF) return { tempF: 'Enter the temperature' }
        inFahrenheit(values, 'tempF')
        // The time is stored as timeOfDay gives it, and a time that it can't read stops the save.
        values.time = timeOfDay(values.time)
        return values.time === undefined ? { time: NO_TIME } : undefined
      },
    })
  )
}

/**
 * The cards come in the order of the oven list, without sorting.
 */
export const ovensTab = (): Html =>
  db.ovens.length > 0
    ? html`<div class="cards">${db.ovens.map(ovenCard)}</div>`
    : emptyCard({ text: 'No rod ovens yet.' })

function ovenCard(oven: OvenRecord): Html {
  const { id, name, location, equip } = oven
  // The oven's own limits and the settings of the project together give the range, which serves
  // both the text on the card and the check of the last reading.
  const range = holdingRange(oven, settings())
  const readings = readingsOf(oven, mine('ovenLogs'))
  // Takes the first reading as the last one made, so it relies on readingsOf returning the newest
  // first. The same order makes the slice below show the latest eight.
  const [last] = readings
  const line = [location, `holding ${range.min}–${range.max} °F`, equip && `thermometer ${equip}`]
  return html`<section class="card"><div class="section-head"><h2>${name}</h2><div class="buttons">
      <button class="button small" data-act="oven-log" data-id="${id}">Log reading</button>
      <button class="button small" data-act="oven-edit" data-id="${id}">Edit</button></div></div>
    <p class="muted">${line.filter(Boolean).join(' · ')}</p>
    <p>${
      last
        ? html`Last: <b>${last.tempF} °F</b> at ${last.date} ${last.time}${last.by && ` by ${last.by}`}
          ${isOutOfRange(last, range) ? html`<span class="tag bad">out of range</span>` : html`<span class="tag good">ok</span>`}`
        : html`<span class="tag bad">no readings</span>`
    }</p>
    ${
      readings.length > 0 &&
      html`<div class="table-box"><table><tbody>${readings
        .slice(0, READINGS_SHOWN)
        .map(
          ({ date, time, tempF, by }) => html`<tr><td>${date} ${time}</td><td>${tempF} °F</td><td>${by}</td></tr>`,
        )}</tbody></table></div>`
    }</section>`
}

/**
 * A reading outlives the name of its oven: if the oven is no longer in the register, the column
 * stays empty and the row is kept.
 */
export const readingRow = ({ ovenId, date, time, tempF, by }: OvenReadingRecord): SheetRow => ({
  Oven: db.ovens.find(({ id }) => id === ovenId)?.name ?? '',
  Date: date,
  Time: time,
  'Temp F': tempF,
  By: by,
})

/** An oven has one thermometer for all its readings. */
const thermometerUses = (): InstrumentUse[] => {
  // A map by id saves a search through the ovens for each reading.
  const ovens = new Map(db.ovens.map(oven => [oven.id, oven]))
  // Goes through the readings of all projects, not only the open one, and passes each one's
  // projectId along.
  return db.ovenLogs.flatMap(({ ovenId, date, projectId }) => {
    // The empty object stands in for an oven that no longer exists, so that name and equip are
    // undefined instead of causing an error.
    const { name: ref, equip } = ovens.get(ovenId) ?? {}
    // A reading counts as a use only if its oven has both a name and a thermometer. The empty
    // array makes flatMap drop the others.
    return ref && equip
      ? { equip, kind: 'Rod oven reading', ref, date, projectId, opens: ['oven-edit', ovenId] as const }
      : []
  })
}

/**
 * Besides the actions, this adds the oven readings to the uses of instruments, so a thermometer
 * can be followed to the readings taken with it.
 */
export function installRodOvens(): void {
  INSTRUMENT_USES.push(thermometerUses)
  Object.assign(EXT.lists, { ovens: {}, ovenLogs: { ofProject: 'oven reading' } })
  EXT.actions['oven-new'] = () => editOven()
  EXT.actions['oven-edit'] = ({ dataset }) => editOven(dataset.id)
  EXT.actions['oven-log'] = ({ dataset }) => logReading(dataset.id ?? '')
}
