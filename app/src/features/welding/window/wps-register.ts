// The welding procedures that every weld is checked against. Cells are stored as they are typed.
import { db } from '../../../base/kernel/window/database.ts'
import { docLink } from '../../../base/kernel/window/documents.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { deleteRecords } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, redrawWhenLeft, screenHead } from '../../../base/kernel/window/screen.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { options } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, type Empty, enterRecord, register } from '../../../base/page/register.ts'
import { inCodes } from '../../../trade/processes.ts'
import type { WpsRecord, WpsRevision } from '../common/records.ts'
import { limitDoubt } from '../common/weld-entry.ts'
import { replacedBy } from '../common/wps-revisions.ts'
import { diaTip } from './diameter-tip.ts'
import { LIMIT, lengthLabel } from './size-unit.ts'
import { WPS_BASIS } from './wps-editor.ts'

const LENGTHS: ReadonlySet<string> = new Set<keyof WpsRecord>(['thkMin', 'thkMax', 'diaQual'])

const cell =
  (key: keyof WpsRevision, label: string, more: Html | '' = '') =>
  (row: WpsRecord): Html =>
    html`<input data-input="wps" data-wps="${key}" value="${LENGTHS.has(key) ? LIMIT.show(row[key]) : row[key]}" aria-label="${label}" spellcheck="false" ${more}>`

const column = (key: keyof WpsRevision, label: string, more?: Html): Column<WpsRecord> => ({
  label,
  cell: cell(key, label, more),
})

const limit = (key: 'thkMin' | 'thkMax', label: string): Column<WpsRecord> => ({
  label: lengthLabel(label),
  cell: row => cell(key, lengthLabel(label), limitDoubt(row[key]) ? html`class="needs-value"` : '')(row),
  tip: row => limitDoubt(row[key]),
  style: 'number',
})

const columns = (): readonly Column<WpsRecord>[] => [
  column('number', 'WPS no.'),
  column('revision', 'Rev'),
  // Without one, no welder is tested against the WPS.
  column('process', 'Process', html`class="needed" placeholder="e.g. GTAW"`),
  column('pNos', 'P-Nos'),
  limit('thkMin', 'Min thk (in)'),
  limit('thkMax', 'Max thk (in)'),
  { ...column('diaQual', 'Diameter', html`placeholder="All"`), tip: row => diaTip(row.diaQual) },
  column('fNo', 'F-No'),
  column('positions', 'Positions'),
  {
    label: 'Qualified by',
    cell: row =>
      html`<select data-input="wps" data-wps="basis" aria-label="Qualified by">${options(WPS_BASIS, row.basis || 'PQR')}</select>`,
  },
  column('pqr', 'PQR / SWPS'),
  {
    label: 'WPS, all fields and removal',
    unseen: true,
    style: 'number',
    cell: row =>
      html`${docLink(row.doc)} <button type="button" class="button small quiet" data-act="edit-wps" data-id="${row.id}" title="All fields of the WPS">Edit</button>${removeButton('del-wps', html`data-id="${row.id}"`)}`,
  },
]

/** What stands in place of an empty register. */
export const firstWps = extendable(
  (): Empty => ({
    heading: 'No WPSs yet',
    text: 'Every weld is checked against its WPS: process, P-Nos and thickness range.',
    buttons: [['Add a WPS', 'add-wps']],
  }),
)

const wpsView = (): Html => html`${screenHead(
  'WPS register',
  "Every weld's WPS is checked against process, P-No and thickness range. Edits save as you type. A WPS can be qualified by a PQR, be an AWS Standard WPS used under ASME IX, or be prequalified under AWS D1.1 — none of the last two need lab tests.",
  html`<button class="button main-action" data-act="add-wps" data-once>Add WPS</button>`,
)}
  ${register({
    id: 'wps',
    label: 'WPS register',
    columns: columns(),
    rows: db.wps,
    isGrid: true,
    empty: firstWps(),
  })}`

/** As it was before its next revision was typed. */
let revised: WpsRecord | undefined

function keepRevised(): void {
  const row = db.wps.find(({ id }) => id === revised?.id)
  if (row && revised) persist(Object.assign(row, replacedBy(revised, row.revision)))
  revised = undefined
}

export function installWpsRegister(): void {
  EXT.views.wps = { draw: wpsView, label: 'WPS register', icon: 'wps', section: 'Welding QC', place: 60 }
  EXT.actions['add-wps'] = () => {
    const row = { id: uid(), number: '', process: '', pNos: '', thkMin: '', thkMax: '', diaQual: '', pqr: '' }
    db.wps.push(row)
    commit(row)
    enterRecord('wps', row.id)
  }
  EXT.actions['del-wps'] = button => deleteRecords('wps', [button.dataset.id ?? ''], 'WPS deleted')
  EXT.inputs.wps = field => {
    const row = db.wps.find(({ id }) => id === field.closest('tr')?.dataset.id)
    if (!row) return
    const key = field.dataset.wps ?? ''
    const text = field.value.trim()
    if (key === 'revision') {
      revised ??= { ...row }
      field.addEventListener('change', keepRevised, { once: true })
    }
    Object.assign(row, { [key]: key === 'process' ? inCodes(text) : LENGTHS.has(key) ? LIMIT.read(text) : text })
    persist(row)
    if (LENGTHS.has(key)) redrawWhenLeft(field)
  }
}
