// The governing codes, verified clause by clause.
import { today } from '../../../base/kernel/common/days.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patch } from '../../../base/page/patch.ts'
import { whoChecks } from '../../quality/window/user.ts'
import type { CheckItem } from '../common/codes/checklist.ts'
import { type CodeCheck, VERIFICATION_STATUSES, type VerificationStatus } from '../common/records.ts'
import { STATUS_STYLE } from './checklist-tab.ts'
import { checkItems, checkOf, gov, governingCodes } from './codes-in-force.ts'
import { shortName } from './codes-screen.ts'

/**
 * Draws one table for each governing code, in the order in which the codes were chosen, and skips
 * a code that has no clauses in the checklist. Each table row carries the id of its clause. The
 * input handlers depend on it: they climb from a field to its row and read the id there to find
 * the check.
 */
export function codesChecklist(): Html {
  if (gov().length === 0) return html`<p class="empty card">Select the governing codes first.</p>`
  const items = checkItems()
  const silent = items.filter(({ specCovers }) => !specCovers).length
  return html`<p class="between">${items.length} code requirements from the governing codes. <b>${silent}</b> are subjects the client spec does not address, so the code minimum is the requirement. The others are covered by the spec; check them with the spec's inspector checklist and use this as the floor.</p>
  ${governingCodes().map(code => {
    const ofCode = items.filter(item => item.code === code.id)
    return (
      ofCode.length > 0 &&
      html`<div class="section-head"><div><h2>${shortName(code)}</h2><p>${code.title}</p></div></div>
        <div class="table-box long"><table class="grid checklist-table"><thead><tr><th>Clause</th><th>Minimum requirement</th><th>Client spec</th><th>Status</th><th>Notes</th></tr></thead>
        <tbody>${ofCode.map(item => html`<tr data-id="${item.id}">${row(item)}</tr>`)}</tbody></table></div>`
    )
  })}`
}

/**
 * Gives the cells without the row element around them, because the status handler patches them
 * into the row that already stands on the page, where the id has to survive.
 */
function row(item: CheckItem): Html {
  const { clause, title, summary, verified, specCovers } = item
  const { status = 'Not verified', note, by, date } = checkOf(item)
  return html`<td><b>${clause}</b></td>
    <td class="wrap"><b>${title}.</b> ${summary} ${
      !verified &&
      html`<span class="muted" title="Not checked against a public source — read the clause in your copy of the code">(confirm in code)</span>`
    }</td>
    <td>${specCovers ? html`<span class="tag">spec addresses</span>` : html`<span class="tag warn">code minimum applies</span>`}</td>
    <td><select data-input="code-status" aria-label="Status of ${clause}" class="${STATUS_STYLE[status]}">${options(VERIFICATION_STATUSES, status)}</select>
      <div class="muted small">${[by, date].filter(Boolean).join(' · ')}</div></td>
    <td><input data-input="code-note" value="${note}" placeholder="evidence…" aria-label="Notes on ${clause}" autocomplete="off"></td>`
}

/** The check of the field's row, made when nobody has looked at the clause yet. */
function checkOfRow(field: HTMLElement): CodeCheck {
  const { id = '' } = field.closest('tr')!.dataset
  // The copy also serves a project that has no checks yet, since spreading undefined gives an
  // empty object. It is shallow: the checks of other clauses stay the same objects.
  const checks = { ...proj().codeChecks }
  proj().codeChecks = checks
  // An own-property test, as in checkOf, so that an id that happens to match an inherited name
  // such as "constructor" is not taken for an existing check.
  if (!Object.hasOwn(checks, id)) checks[id] = {}
  return checks[id]!
}

export function installCodesChecklist(): void {
  EXT.inputs['code-status'] = select => {
    const check = checkOfRow(select)
    // Going back to "Not verified" also empties the name and the date, so an open clause never
    // shows who checked it. The note is not among the assigned fields and stays.
    const isOpen = select.value === 'Not verified'
    const status = select.value as VerificationStatus
    Object.assign(check, { status, by: isOpen ? '' : whoChecks(), date: isOpen ? '' : today() })
    persist(proj())
    const line = select.closest('tr')!
    // Only this row is drawn again. The count and the grouping above depend on the specification
    // and the codes, not on a status, so they remain right. If the clause has left the checklist
    // meanwhile, the row is left as it stands.
    const item = checkItems().find(({ id }) => id === line.dataset.id)
    if (item) patch(line, row(item))
  }
  // Nothing is redrawn here, as the field already shows what was typed. A note leaves the status,
  // name and date alone.
  EXT.inputs['code-note'] = field => {
    checkOfRow(field).note = field.value
    persist(proj())
  }
}
