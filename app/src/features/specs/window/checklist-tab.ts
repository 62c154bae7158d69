// Where inspectors verify a specification, requirement by requirement.
import { today } from '../../../base/kernel/common/days.ts'
import { forSearch } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { beforeClosing, persist } from '../../../base/kernel/window/saving.ts'
import { render } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { $ } from '../../../base/page/dom.ts'
import { options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { icon } from '../../../base/page/icons.ts'
import { patch } from '../../../base/page/patch.ts'
import { whoChecks } from '../../quality/window/user.ts'
import {
  type CheckedRequirement,
  type SpecRecord,
  VERIFICATION_STATUSES,
  type VerificationStatus,
} from '../common/records.ts'
import { CAT_NAMES, type CategoryName } from '../common/text/categories.ts'
import { codeRefHtml } from './code-tables.ts'
import { countsLine } from './spec-detail.ts'
import { BATCH, openSpec, specView } from './spec-state.ts'

/**
 * The numbers on the category chips count all requirements of the specification, whatever the
 * search and the status leave over. The id of each requirement is put on its table row, where
 * requirementOf reads it back when a field changes.
 */
export function checklistTab(spec: SpecRecord): Html {
  const shown = matching(spec)
  const ofCategory = (category: CategoryName) => spec.reqs.filter(({ cat }) => cat === category).length
  // The count itself serves as the test, so a category with no requirements gets no chip.
  const categories = CAT_NAMES.filter(ofCategory).map(name => [name, name, ofCategory(name)] as const)
  return html`<div class="toolbar">
      <label class="search">${icon('search')}<input type="search" data-input="spec-search" value="${specView.search}"
        placeholder="Search requirements, clause, notes…" aria-label="Search the requirements"></label>
      <select data-input="spec-status" aria-label="Status">${options([['all', 'All statuses'], ...VERIFICATION_STATUSES], specView.status)}</select>
    </div>
    <div class="toolbar">${chips('spec-cat', specView.category, [['all', 'All', spec.reqs.length], ...categories])}</div>
    <div class="table-box long"><table class="grid checklist-table"><thead><tr><th>Clause</th><th>Page</th><th>Category</th><th>Requirement</th><th>Status</th><th>Inspector / date</th><th>Notes</th></tr></thead>
      <tbody>${shown.slice(0, specView.limit).map(req => html`<tr id="req-${req.id}" data-id="${req.id}">${row(req, spec.pages)}</tr>`)}</tbody></table>
      ${shown.length === 0 && html`<p class="empty">No requirements match.</p>`}</div>
    ${
      shown.length > specView.limit &&
      html`<div class="after-table">Showing ${specView.limit} of ${shown.length} requirements <button class="button small" data-act="spec-more">Show more</button></div>`
    }
    <p class="muted between">Setting a status records who and when. "Not compliant" raises a high flag on the dashboard; use Improvement to raise the corrective action.</p>`
}

function matching({ reqs }: SpecRecord): CheckedRequirement[] {
  const wanted = forSearch(specView.search.trim())
  // All three tests must hold. The text comparison comes last, so it is made only for requirements
  // that pass the two cheap ones.
  return reqs.filter(
    ({ cat, status, text, clause, note }) =>
      (specView.category === 'all' || cat === specView.category) &&
      (specView.status === 'all' || status === specView.status) &&
      forSearch(`${text} ${clause} ${note}`).includes(wanted),
  )
}

/**
 * A status without an entry has no style of its own, hence the Partial.
 */
export const STATUS_STYLE: Partial<Record<string, string>> = { 'Not compliant': 'bad-value', Compliant: 'good-value' }

/**
 * Gives the cells without their `<tr>`, because setStatus puts them into a row that is already on
 * the page.
 */
const row = (
  { clause, page, cat, text, status, by, date, note }: CheckedRequirement,
  pages: number,
): Html => html`<td><b>${clause}</b></td>
  <td>${pages > 1 ? page : '—'}</td><td>${cat}</td>
  <td class="wrap">${text}${codeRefHtml(text)}</td>
  <td><select data-input="req-status" aria-label="Status of ${clause}" class="${STATUS_STYLE[status]}">${options(VERIFICATION_STATUSES, status)}</select></td>
  <td>${[by, date].filter(Boolean).join(' · ')}</td>
  <td><input data-input="req-note" value="${note}" placeholder="evidence, report no.…" aria-label="Notes on ${clause}" autocomplete="off"></td>`

/**
 * Undefined when no specification is open, or when the field stands in no row of the open one; the
 * callers then change nothing.
 */
const requirementOf = (field: HTMLElement): CheckedRequirement | undefined =>
  openSpec()?.reqs.find(({ id }) => id === field.closest('tr')?.dataset.id)

/** Only its row and the counts are drawn, so that the inspector keeps the place in a long list. */
function setStatus(select: HTMLInputElement): void {
  const spec = openSpec()
  const req = requirementOf(select)
  const line = select.closest('tr')
  if (!spec || !req || !line) return
  req.status = select.value as VerificationStatus
  // Going back to "Not verified" also takes away the name and the date, so that neither stands
  // beside a status nobody has given.
  const isOpen = req.status === 'Not verified'
  Object.assign(req, { by: isOpen ? '' : whoChecks(), date: isOpen ? '' : today() })
  persist(spec)
  // The whole row is drawn anew, with its note field. Text still waiting for its pause is not lost
  // by this, since typeNote has already put it into the requirement.
  patch(line, row(req, spec.pages))
  const counts = $('#specCounts')
  if (counts) patch(counts, countsLine(spec))
}

/**
 * Each change of a filter starts again with the first batch: the limit comes last in the
 * assignment and so replaces the one that "Show more" had raised.
 */
function filter(change: Partial<typeof specView>): void {
  Object.assign(specView, change, { limit: BATCH })
  render()
}

/** What is typed without a pause is one change: a long specification takes a moment to compare. */
const PAUSE_MS = 300

/**
 * The one note not yet stored. It holds ids and not the records, so that storeNote can look them
 * up afresh in the database.
 */
let note: { specId: string; reqId: string; text: string } | undefined
let pause: ReturnType<typeof setTimeout> | undefined

/** Stores the note that is being typed, also when the data were replaced since. */
function storeNote(): void {
  clearTimeout(pause)
  // With no note waiting the id is undefined and nothing is found, so a call too many does no
  // harm.
  const spec = db.specs.find(({ id }) => id === note?.specId)
  const req = spec?.reqs.find(({ id }) => id === note?.reqId)
  if (!spec || !req || !note) return
  // Set again although typeNote did so, because the record found now may be another object than
  // the one typed into.
  req.note = note.text
  note = undefined
  persist(spec)
}

function typeNote(field: HTMLInputElement): void {
  const spec = openSpec()
  const req = requirementOf(field)
  if (!spec || !req) return
  // There is room for one waiting note only, so that of another requirement is stored before this
  // one takes its place.
  if (note && note.reqId !== req.id) storeNote()
  req.note = field.value
  note = { specId: spec.id, reqId: req.id, text: field.value }
  clearTimeout(pause)
  // Each keystroke starts the pause anew: keys at 0, 100 and 200 ms lead to one save at about 500
  // ms.
  pause = setTimeout(storeNote, PAUSE_MS)
}

/**
 * Separate from the timer of the notes, so that typing in the search field does not cancel a note
 * that waits to be stored.
 */
let searching: ReturnType<typeof setTimeout> | undefined

export function installChecklistTab(): void {
  EXT.actions['spec-cat'] = chip => filter({ category: chip.dataset.v as CategoryName | 'all' })
  EXT.actions['spec-more'] = () => {
    // Raises the limit directly, as filter() would set it back to one batch.
    specView.limit += BATCH
    render()
  }
  EXT.inputs['spec-search'] = ({ value }) => {
    clearTimeout(searching)
    // Waits 150 ms, half the pause of a note. The object after the delay is handed to filter as
    // its argument.
    searching = setTimeout(filter, PAUSE_MS / 2, { search: value })
  }
  EXT.inputs['spec-status'] = ({ value }) => filter({ status: value })
  EXT.inputs['req-status'] = setStatus
  EXT.inputs['req-note'] = typeNote
  // The waiting note is stored before the next step of closing runs; otherwise what was typed in
  // the last 300 ms would never reach persist.
  beforeClosing.extend(next => () => {
    storeNote()
    next()
  })
}
