// The dialog in which a welder and their qualifications are edited. Nothing is stored before Save.
import { db } from '../../kernel/window/database.ts'
import { uid } from '../../kernel/window/ids.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { commit } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { cancelButton, closeModal, modal } from '../../page/dialogs.ts'
import { $, formData, part } from '../../page/dom.ts'
import { field, textInput } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { showUndo, toast } from '../../page/toast.ts'
import type { QualificationRow, WelderRecord } from '../common/records.ts'
import { diaTip, docLink, removeButton } from './register-cells.ts'

const VERIFIED_TIP =
  "Last date the welder's continuity in this process was confirmed (company records). The due date rolls forward from the latest of this, the test date and any weld or continuity entry."

/** The grid's columns; whatever else a row holds is carried through a save unseen. */
const COLUMNS = [
  { key: 'process', label: 'Process', hint: 'GTAW' },
  { key: 'wpqNo', label: 'WPQ no.' },
  { key: 'maxThk', label: 'Max thickness (in)', hint: '0.75' },
  { key: 'diaQual', label: 'Diameter qualified', hint: '1.0 min' },
  { key: 'positions', label: 'Positions', hint: 'All' },
  { key: 'fNo', label: 'F-No' },
  { key: 'qualDate', label: 'Test date', type: 'date' },
  { key: 'contDate', label: 'Continuity verified to', type: 'date', tip: VERIFIED_TIP },
] as const

/** The rows as they were when the editor opened, by the number that each grid row carries. */
let rowsOpened: QualificationRow[] = []

/**
 * An id that matches no welder, such as "new", opens the dialog for adding one. The same id
 * travels on the Save button, where `saveWelder` makes the same distinction.
 */
export function editWelder(id: string): void {
  const welder = db.welders.find(other => other.id === id)
  rowsOpened = welder?.quals ?? []
  // A new welder starts with one blank row, while a known welder without qualifications gets an
  // empty grid. `map` passes each row's index as the second argument, which becomes its `data-at`.
  const rows = rowsOpened.length > 0 || welder ? rowsOpened.map(gridRow) : [gridRow()]
  modal({
    title: welder ? `Welder ${welder.stamp}` : 'Add welder',
    wide: true,
    body: html`<form class="fields" id="welderForm" data-draft>
        ${field('Stamp', textInput('stamp', welder?.stamp))}
        ${field('Name', textInput('name', welder?.name))}
        ${field('Company', textInput('company', welder?.company), true)}
      </form>
      <div class="section-head"><h3>Qualifications (WPQ)</h3></div>
      <div class="table-box"><table class="grid">
        <thead><tr>${COLUMNS.map(({ label }) => html`<th>${label}</th>`)}<th><span class="unseen">WPQ and removal</span></th></tr></thead>
        <tbody id="qualRows">${rows}</tbody>
      </table></div>
      <p><button class="button small" data-act="add-qual">+ Add process</button></p>`,
    foot: html`${welder && html`<button class="button danger apart" data-act="del-welder" data-id="${id}">Delete welder</button>`}
      ${cancelButton}<button class="button main-action" data-act="save-welder" data-id="${id}">Save</button>`,
  })
}

/**
 * Called without arguments it gives a blank row with no number, which `readRows` takes for a new
 * qualification.
 */
function gridRow(row?: QualificationRow, at?: number): Html {
  return html`<tr data-at="${at}">${COLUMNS.map(({ key, label, ...options }) => {
    const tip = key === 'diaQual' ? diaTip(row?.diaQual) : 'tip' in options ? options.tip : undefined
    return html`<td>${textInput(key, row?.[key], { ...options, label, tip })}</td>`
  })}<td>${docLink(row?.doc)}${removeButton('rm-row')}</td></tr>`
}

/**
 * The grid itself is the only copy of the edits, so this must run while the dialog is open.
 * Removed rows are simply no longer found.
 */
function readRows(): QualificationRow[] {
  return [...part('qualRows').querySelectorAll('tr')]
    .map(row => {
      // The inputs are named after the keys of the columns, so the typed values form a partial
      // record.
      const typed = Object.fromEntries(
        [...row.querySelectorAll('input')].map(input => [input.name, input.value.trim()]),
      )
      // The number points into `rowsOpened` and stays right when rows above are removed, as it is
      // not the row's present position. The first row passes the test too, because the text "0" is
      // truthy.
      const opened = row.dataset.at ? rowsOpened[Number(row.dataset.at)] : undefined
      // Typed values win over the opened ones, and fields without a column, such as `doc`, come
      // through from the opened row. A row whose process was left blank is dropped by the filter
      // below, whatever else it holds.
      return { ...opened, ...typed, process: (typed.process ?? '').toUpperCase() }
    })
    .filter(row => row.process)
}

/**
 * Everything is checked before anything changes, so a refused save leaves the dialog open with its
 * input. Stamps are compared in capitals: "ab1" clashes with "AB1" of another welder, but not with
 * the welder's own.
 */
function saveWelder(id: string): void {
  const { stamp: typed, name, company } = formData(part<HTMLFormElement>('welderForm')) as Record<string, string>
  const stamp = (typed ?? '').toUpperCase()
  if (!stamp) return toast('Stamp is required')
  if (db.welders.some(other => other.id !== id && other.stamp.toUpperCase() === stamp)) {
    return toast('That stamp already exists')
  }
  // Read before `closeModal`, since the grid is gone afterwards.
  const data = { stamp, name: name ?? '', company: company ?? '', quals: readRows() }
  let welder: WelderRecord | undefined = db.welders.find(other => other.id === id)
  // Changes the existing record in place, which keeps its id and any field that the dialog does
  // not show.
  if (welder) Object.assign(welder, data)
  else {
    welder = { id: uid(), ...data }
    db.welders.push(welder)
  }
  closeModal()
  commit(welder)
  toast('Welder saved')
}

/**
 * The undo step is taken while the welder is still in the list; taken later, it would have nothing
 * to bring back.
 */
function deleteWelder(id: string): void {
  takeUndo('Welder deleted')
  db.welders = db.welders.filter(welder => welder.id !== id)
  closeModal()
  commit()
  showUndo('Welder deleted')
}

export function installWelderEditor(): void {
  Object.assign(EXT.actions, {
    'add-welder': () => editWelder('new'),
    'edit-welder': (row: HTMLElement) => editWelder(row.dataset.id ?? ''),
    'add-qual': () => {
      // Adds the row straight to the page, so the other rows keep what has been typed but not
      // saved. The focus then goes to the new row's first field.
      part('qualRows').insertAdjacentHTML('beforeend', gridRow().toString())
      $('#qualRows > :last-child input')?.focus()
    },
    'rm-row': (button: HTMLElement) => button.closest('tr')?.remove(),
    'save-welder': (button: HTMLElement) => saveWelder(button.dataset.id ?? ''),
    'del-welder': (button: HTMLElement) => deleteWelder(button.dataset.id ?? ''),
  })
}
