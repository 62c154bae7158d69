// The library of coating systems, which all projects share.
import { db, mine } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { toast } from '../../../base/page/toast.ts'
import { type CoatingSystemRecord, PREPS } from '../common/records.ts'
import { STARTERS } from '../common/systems.ts'

/**
 * The grid holds the specified range of each coat but no spots, as measurements belong to reports.
 */
const FIELDS: readonly FieldDef<CoatingSystemRecord>[] = [
  { k: 'name', label: 'System name', full: true },
  { k: 'spec', label: 'Coating spec / section' },
  { k: 'prep', label: 'Surface preparation', type: 'select', options: PREPS },
  { k: 'profMin', label: 'Profile min (mils)' },
  { k: 'profMax', label: 'Profile max (mils)' },
  { k: 'holiday', label: 'Holiday test (voltage / method)', full: true },
  {
    k: 'coats',
    label: 'Coats, in the order in which they are applied',
    type: 'grid',
    grid: {
      columns: [
        { k: 'name', label: 'Coat', hint: 'Primer' },
        { k: 'product', label: 'Product' },
        { k: 'min', label: 'DFT min (mils)' },
        { k: 'max', label: 'DFT max (mils)' },
      ],
      add: 'Add coat',
    },
  },
]

/**
 * Without an id, or with one the library no longer holds, system is undefined and the same form
 * adds a new system from the preset.
 */
function editSystem(id?: string) {
  const system = db.coatSystems.find(one => one.id === id)
  return editRecord({
    list: 'coatSystems',
    id: system && id,
    title: system ? system.name : 'Add coating system',
    fields: FIELDS,
    preset: { prep: PREPS[0]!, coats: [{ name: '', product: '', min: '', max: '' }] },
    deleted: 'Record deleted',
    check(values, before) {
      // Drops rows without a name, so the blank row of the preset isn't stored. The assignment
      // runs only when coats are among the values passed in.
      values.coats &&= values.coats.filter(({ name }) => name)
      // A name that is absent from the values falls back to the stored one, but a name cleared to
      // an empty string does not, and is refused.
      return (values.name ?? before?.name) ? undefined : { name: 'Name the system' }
    },
  })
}

/**
 * '3' and '5' give '3–5'; with one end empty the other stands alone without a dash, and two empty
 * ends give an empty text.
 */
const range = (min: string, max: string): string => [min, max].filter(Boolean).join('–')

/**
 * Counts the reports that mine returns, not all in the database. A report matches by the id it was
 * filled from or by the same system name, so one with the name typed by hand counts too, and one
 * that matches both ways counts once.
 */
const reportsOf = ({ id, name }: CoatingSystemRecord): number =>
  mine('coatings').filter(({ sysId, system }) => sysId === id || system === name).length

const COLUMNS: readonly Column<CoatingSystemRecord>[] = [
  { label: 'System', cell: ({ name }) => html`<b>${name}</b>`, style: 'wide' },
  { label: 'Spec', cell: ({ spec }) => spec },
  { label: 'Surface prep', cell: ({ prep }) => prep, style: 'wide' },
  { label: 'Profile (mils)', cell: ({ profMin, profMax }) => range(profMin, profMax) },
  {
    label: 'Coats (DFT mils)',
    // Reads like 'Primer 3–5, Finish 2–3'.
    cell: ({ coats }) => coats.map(({ name, min, max }) => `${name} ${range(min, max)}`).join(', '),
    style: 'wide',
  },
  { label: 'Holiday test', cell: ({ holiday }) => holiday || '—' },
  { label: 'Reports', cell: system => reportsOf(system) || '', style: 'number' },
]

/**
 * The rows come straight from the database, not through mine, since the library belongs to no
 * single project.
 */
export const systemsTab = (): Html =>
  register({
    id: 'coatingSystems',
    label: 'Coating systems',
    columns: COLUMNS,
    rows: db.coatSystems,
    open: 'csys-edit',
    empty: {
      text: 'No coating systems yet. A system holds the specified prep, profile, coats with DFT ranges and holiday test, and fills a new report in one pick.',
      buttons: [
        ['Add coating system', 'csys-new'],
        ['Add common starting systems', 'csys-starters'],
      ],
    },
  })

function addStarters(): void {
  // Each starter is cloned with its nested coats, so that editing a stored system can't alter the
  // shared constants. Ids are made anew on every call.
  const systems = STARTERS.map(system => ({ ...structuredClone(system), id: uid() }))
  db.coatSystems.push(...systems)
  commit(systems)
  toast('Starting systems added — set each one to your coating spec')
}

export function installCoatingSystems(): void {
  EXT.lists.coatSystems = {
    labels: () => FIELDS,
    always: {
      ...{ name: '', spec: '', prep: '', profMin: '', profMax: '', holiday: '' },
      coats: [{ name: '', product: '', min: '', max: '' }],
    },
  }
  // These keys must match the action names used in the markup: the empty register's buttons, the
  // heading button of the screen, and the register's open setting. Editing takes the id from the
  // clicked element's dataset.
  EXT.actions['csys-new'] = () => editSystem()
  EXT.actions['csys-edit'] = ({ dataset }) => editSystem(dataset.id)
  EXT.actions['csys-starters'] = addStarters
}
