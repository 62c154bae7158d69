// One client specification: what it changes in the project, and what inspectors verify of it.
import { plural } from '../../../base/kernel/common/text.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { drawFromTop, screenHead } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { slot } from '../../../base/page/slot.ts'
import { keyValueRows } from '../common/key-value-rows.ts'
import type { SpecRecord, VerificationStatus } from '../common/records.ts'
import { specTag } from '../common/spec-tag.ts'
import { checklistTab } from './checklist-tab.ts'
import { correctButton } from './correct-value.ts'
import { setUpTab } from './set-up-tab.ts'
import { type SpecTab, specView } from './spec-state.ts'

/** What others can do with a specification, beside its own buttons. */
export const specButtons = slot<[spec: SpecRecord]>()

/**
 * Each row holds the key kept in specView.tab, the label, and the function that draws the tab; the
 * order here is the order on screen. Labels are functions because two of them count something in
 * the specification.
 */
const TABS: readonly [SpecTab, (spec: SpecRecord) => string, (spec: SpecRecord) => Html][] = [
  ['setup', () => 'Set up project', setUpTab],
  ['checklist', ({ reqs }) => `Inspector checklist (${reqs.length})`, checklistTab],
  ['sections', ({ sections }) => `Quality sections (${sections.filter(({ quality }) => quality).length})`, sectionsTab],
  ['values', () => 'Key values', valuesTab],
]

export function specDetail(spec: SpecRecord): Html {
  // Files without scanned pages may lack the member scans, so it falls back to an empty list and
  // the warning below is left out.
  const { id, meta, file, stored, pages, scans = [], uploaded, superseded } = spec
  // The exclamation mark rests on each possible tab having a row in TABS. A key without a row
  // would make this line throw, so a new tab has to be added to the type and the table together.
  const [, , draw] = TABS.find(([key]) => key === specView.tab)!
  // For the warning, inRanges shortens the scanned pages. Of 3, 4, 5, 9 it drops 4, whose
  // neighbours are both there, writes ", 3", "–5" and ", 9", and cuts off the first two
  // characters, which leaves "3–5, 9". It never sorts, so the pages have to come in ascending
  // order.
  return html`<p><button class="link" data-act="spec-back">← Client specs</button></p>
  ${screenHead(
    meta.title || file,
    html`${specTag(spec)} · ${file} · ${plural(pages, 'page')} · uploaded ${uploaded}${superseded && html` · <b>superseded ${superseded}</b>`}
      <br><span id="specCounts">${countsLine(spec)}</span>`,
    html`<button class="button" data-act="open-doc" data-doc="${stored}">Open file</button>
      <button class="button" data-act="spec-edit">Edit details</button>
      <button class="button" data-act="spec-xlsx">Export checklist</button>
      ${specButtons(spec)}
      <button class="button main-action" data-act="spec-pdf">Inspector checklist PDF</button>`,
  )}
  ${scans.length > 0 && html`<p class="warning">Scanned pages were read by text recognition, which can mistake figures: check page ${inRanges(scans)} against the document.</p>`}
  <div class="toolbar">${chips(
    'spec-tab',
    specView.tab,
    TABS.map(([key, label]) => [key, label(spec)]),
  )}</div>
  <div data-id="${id}">${draw(spec)}</div>`
}

/** "3–5, 9" */
const inRanges = (pages: readonly number[]): string =>
  pages
    .filter(page => !(pages.includes(page - 1) && pages.includes(page + 1)))
    .map(page => (pages.includes(page - 1) ? `–${page}` : `, ${page}`))
    .join('')
    .slice(2)

/**
 * Asks for no more than the requirements, so it can be called without a whole specification. The
 * four statuses exclude each other, so the four counts add up to the total; only a count of not
 * compliant above zero is highlighted.
 */
export function countsLine({ reqs }: Pick<SpecRecord, 'reqs'>): Html {
  const count = (status: VerificationStatus) => reqs.filter(req => req.status === status).length
  const bad = count('Not compliant')
  return html`${reqs.length} requirements: ${count('Compliant')} compliant ·
    ${bad > 0 ? html`<span class="bad-value">${bad} not compliant</span>` : '0 not compliant'} ·
    ${count('N/A')} N/A · ${count('Not verified')} not verified`
}

function sectionsTab({ sections, pages, others = [] }: SpecRecord): Html {
  // A section without text is left out even when the box is ticked; the box only lets in those
  // that have text but no quality content.
  const shown = sections.filter(({ text, quality }) => text && (quality || specView.allSections))
  // Page numbers are shown only for documents of more than one page. The sentences in others stand
  // outside the sections and are listed whatever the box says.
  return html`<p class="between"><label class="tick"><input type="checkbox" data-input="spec-all-sections" ${specView.allSections && html`checked`}>
      Show sections with no quality content too</label></p>
  ${shown.length === 0 && html`<p class="empty card">No sections found. The file may be a scanned image.</p>`}
  ${shown.map(
    ({ num, title, page, cats, text }) => html`<section class="card spec-section">
      <h2>${num && `${num}. `}${title}</h2>
      <p>${pages > 1 && html`<span class="muted">page ${page}</span> `}${
        cats.length
          ? cats.map(cat => html`<span class="tag">${cat}</span> `)
          : html`<span class="muted">no quality content</span>`
      }</p>
      <p class="spec-text">${text}</p></section>`,
  )}
  ${
    others.length > 0 &&
    html`<section class="card spec-section"><h2>Not in the checklist</h2>
      <p class="muted">These sentences ask for something, but name no quality subject. Look whether one of them concerns you.</p>
      <ul>${others.map(({ clause, text }) => html`<li>${clause && html`<b>${clause}</b> `}${text}</li>`)}</ul></section>`
  }`
}

function valuesTab(spec: SpecRecord): Html {
  // The checklist PDF and the spreadsheet take their key values from the same function, so screen
  // and exports show the same rows. The value of each row is what its button hands on for
  // correction.
  const rows = keyValueRows(spec)
  return html`${
    rows.length === 0
      ? html`<p class="empty card">No key values found.</p>`
      : html`<div class="table-box"><table><thead><tr><th>Item</th><th>Requirement</th><th>Clause</th><th><span class="unseen">Correct</span></th></tr></thead><tbody>${rows.map(
          ({ item, requirement, clause, value }) =>
            html`<tr><td><b>${item}</b></td><td class="wrap"><span class="spec-text">${requirement}</span></td><td>${clause}</td><td>${correctButton(value)}</td></tr>`,
        )}</tbody></table></div>`
  }
  <p class="muted between">Values are read from the wording of the spec. Check them against the document before relying on them — the clause shows where each came from.</p>`
}

export function installSpecDetail(): void {
  // The chip carries the key of its tab, taken from TABS when the chips were drawn. The cast does
  // not check it, so keys must come from that table alone.
  EXT.actions['spec-tab'] = chip => {
    specView.tab = chip.dataset.v as SpecTab
    drawFromTop()
  }
  // Which sections appear is decided while drawing, so this box needs a redraw to take effect,
  // unlike the ticks on the set-up tab.
  EXT.inputs['spec-all-sections'] = box => {
    specView.allSections = box.checked
    drawFromTop()
  }
}
