// The welding procedures that every weld is checked against. Cells are stored as they are typed.
import { db } from '../../kernel/window/database.ts'
import { uid } from '../../kernel/window/ids.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { persist } from '../../kernel/window/saving.ts'
import { commit, render, screenHead } from '../../kernel/window/screen.ts'
import { $ } from '../../page/dom.ts'
import { options } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { redrawOnScroll, rowsInSight } from '../../page/rows-in-sight.ts'
import type { WpsRecord } from '../common/records.ts'
import { diaTip, docLink, removeButton } from './register-cells.ts'

/**
 * The order here is the order of the columns. Headings, cells and the hidden widest row are all
 * built from this list, and the literal keys give cell() its type, so a key added here must be a
 * field of WpsRecord.
 */
const WPS_COLS = [
  ['number', 'WPS no.'],
  ['revision', 'Rev'],
  ['process', 'Process'],
  ['pNos', 'P-Nos'],
  ['thkMin', 'Min thk (in)'],
  ['thkMax', 'Max thk (in)'],
  ['diaQual', 'Diameter qualified'],
  ['fNo', 'F-No'],
  ['positions', 'Positions'],
  ['basis', 'Qualified by'],
  ['pqr', 'PQR / SWPS'],
] as const

const WPS_BASIS = ['PQR', 'SWPS', 'Prequalified']

/** The stylesheet gives every row this height. */
const TABLE = { id: 'wpsTable', rowHeight: 33 }

/**
 * The id of the box is repeated in TABLE, through which the rows in sight are found, so the two
 * must change together.
 */
function wpsView(): Html {
  return html`${screenHead(
    'WPS register',
    "Every weld's WPS is checked against process, P-No and thickness range. Edits save as you type. A WPS can be qualified by a PQR, be an AWS Standard WPS used under ASME IX, or be prequalified under AWS D1.1 — none of the last two need lab tests.",
    html`<button class="button main-action" data-act="add-wps">Add WPS</button>`,
  )}
  <div class="table-box fill" id="wpsTable"><table class="grid wps-grid">
    <thead><tr>${WPS_COLS.map(([key, label]) => html`<th class="col-${key}">${label}</th>`)}
      <th><span class="unseen">WPS and removal</span></th></tr></thead>
    ${wpsRows()}
  </table>
  ${db.wps.length === 0 && html`<p class="empty">No WPS yet. Add one by hand.</p>`}</div>`
}

/**
 * Every record gets a table row, but just those in sight get cells: with from 10 and to 40, rows
 * 10 to 39. The bare rows keep their ids, so a new WPS far down can still be found and scrolled
 * to.
 */
function wpsRows(): Html {
  const { from, to } = rowsInSight(TABLE)
  // The row that holds the focus keeps its cells even when it is scrolled away. Otherwise a redraw
  // would remove the field that someone is typing in.
  const rowInUse = document.activeElement?.closest('tr')?.id
  const hasCells = (id: string, at: number) => (at >= from && at < to) || rowInUse === `wps-${id}`
  return html`<tbody>${db.wps.map((row, at) =>
    hasCells(row.id, at) ? wpsRow(row) : html`<tr id="wps-${row.id}" data-id="${row.id}"></tr>`,
  )}</tbody>
  <tfoot aria-hidden="true">${db.wps.length > 0 && wpsRow(widest())}</tfoot>`
}

/** The longest text of every column. Nobody sees its row, which keeps the columns from moving while others scroll by. */
function widest(): WpsRecord {
  // Length is counted in characters, a missing value counts as empty text, and of two equally long
  // texts the earlier stays. Without a start value reduce throws on an empty list, so wpsRows asks
  // for this row when there is at least one WPS.
  const longest = (key: keyof WpsRecord) =>
    db.wps.map(row => String(row[key] ?? '')).reduce((found, text) => (text.length > found.length ? text : found))
  return { ...Object.fromEntries(WPS_COLS.map(([key]) => [key, longest(key)])), id: 'widest' } as WpsRecord
}

const wpsRow = (row: WpsRecord): Html => html`<tr id="wps-${row.id}" data-id="${row.id}">
    ${WPS_COLS.map(([key, label]) => html`<td>${cell(row, key, label)}</td>`)}
    <td class="number">${docLink(row.doc)}${removeButton('del-wps', html`data-id="${row.id}"`)}</td>
  </tr>`

/**
 * The attributes tie a field to its record: data-input leads to the wps handler below, data-wps
 * names the property to set, and the id comes from the table row around it.
 */
function cell(row: WpsRecord, key: (typeof WPS_COLS)[number][0], label: string): Html {
  if (key === 'basis') {
    // A record without a basis, such as one just added, shows PQR, but nothing is stored until a
    // choice is made.
    return html`<select data-input="wps" data-wps="basis" aria-label="${label}">${options(WPS_BASIS, row.basis || 'PQR')}</select>`
  }
  const more = key === 'diaQual' && html`placeholder="All" title="${diaTip(row.diaQual)}"`
  return html`<input data-input="wps" data-wps="${key}" value="${row[key]}" aria-label="${label}" spellcheck="false" ${more}>`
}

export function installWpsRegister(): void {
  EXT.views.wps = { draw: wpsView, label: 'WPS register', icon: 'wps', section: 'Welding QC', place: 60 }
  redrawOnScroll(TABLE, render)
  EXT.actions['add-wps'] = () => {
    const row = { id: uid(), number: '', process: '', pNos: '', thkMin: '', thkMax: '', diaQual: '', pqr: '' }
    db.wps.push(row)
    commit(row)
    // In a long register its cells are drawn once it is in sight.
    $(`#wps-${row.id}`)?.scrollIntoView({ block: 'nearest' })
    // The second draw comes after the scroll, when the new row counts as in sight and gets its
    // cells. Before that there may be no input to focus.
    render()
    $(`#wps-${row.id} input`)?.focus()
  }
  EXT.actions['del-wps'] = button => {
    db.wps = db.wps.filter(row => row.id !== button.dataset.id)
    commit()
  }
  EXT.inputs.wps = field => {
    // The hidden widest row has the id 'widest', which matches no record, so nothing would be
    // stored from it.
    const row = db.wps.find(({ id }) => id === field.closest('tr')?.dataset.id)
    if (!row) return
    // Values stay text, thicknesses included, and lose the spaces around them: ' 0.5 ' is stored
    // as '0.5'.
    Object.assign(row, { [field.dataset.wps ?? '']: field.value.trim() })
    persist(row)
  }
}
