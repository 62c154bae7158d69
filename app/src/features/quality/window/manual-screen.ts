// The QC manuals as a list, and one of them with its sections.
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { field } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { MANUAL_TEMPLATES } from '../common/manual-templates.ts'
import type { ManualRecord, ManualSection } from '../common/records.ts'
import { EVIDENCE } from './evidence.ts'
import { sigBadges } from './signatures.ts'
import { staffNames } from './staff-names.ts'

/**
 * A key with no entry in the table reads as Blank instead of failing, both in the list and under
 * the title of an open manual.
 */
const origin = ({ template }: ManualRecord): string => MANUAL_TEMPLATES[template]?.label ?? 'Blank'

const status = ({ status }: ManualRecord): Html =>
  html`<span class="tag ${status === 'Approved' && 'good'}">${status}</span>`

/**
 * A cell function receives the whole record, which is why origin and status can stand here
 * unwrapped.
 */
const COLUMNS: Column<ManualRecord>[] = [
  { label: 'Manual', cell: ({ title }) => html`<b>${title}</b>`, style: 'wide' },
  { label: 'Template', cell: origin, style: 'wide' },
  { label: 'Revision', cell: ({ rev }) => rev },
  { label: 'Status', cell: status },
  { label: 'Sections', cell: ({ sections }) => sections.length, style: 'number' },
  { label: 'Approved', cell: ({ approved }) => approved },
]

/**
 * The caller looks the manual up anew for each draw. An open manual that has since gone from the
 * database therefore arrives as undefined, and the screen falls back to the list.
 */
export const manualView = (manual: ManualRecord | undefined): Html => (manual ? openManual(manual) : manualList())

/**
 * The row and button names used here, man-open and man-new, are keys of EXT.actions that
 * installManual fills in; both sides must keep the same spelling.
 */
const manualList = (): Html => html`${screenHead(
  'QC manual',
  'Build your quality control manual from a template (ASME, National Board R, ISO 9001, B31.3), edit it section by section, and link each section to the records in Tolvex that show it is followed. Revisions are kept; the approved revision is e-signed.',
  html`<button class="button main-action" data-act="man-new">New QC manual</button>`,
)}
${register({
  id: 'manuals',
  label: 'QC manuals',
  columns: COLUMNS,
  rows: db.qcManuals,
  open: 'man-open',
  empty: { text: 'No manual yet.', buttons: [['New QC manual', 'man-new']] },
})}`

/**
 * The locked flag is worked out once and handed to each section card, while line works it out
 * again from the status. It only shapes what is drawn: the handlers in manual.ts test the status
 * themselves. The subtitle is a plain template string, so approved has to be an empty string on a
 * draft; undefined would be printed as a word. The history is turned round with toReversed, which
 * copies, because reversing in place would flip the stored order at every draw.
 */
function openManual(manual: ManualRecord): Html {
  const { id, title, rev, approved, sections } = manual
  const locked = manual.status === 'Approved'
  return html`${screenHead(
    title,
    `Revision ${rev} · ${manual.status}${approved && ` · approved ${approved}`} · ${origin(manual)}`,
    html`<button class="button" data-act="man-close">← All manuals</button>
      <button class="button" data-act="man-pdf">PDF</button>
      ${
        locked
          ? html`<button class="button" data-act="man-rev">Start new revision</button>`
          : html`<button class="button danger" data-act="man-del">Delete</button>
            <button class="button main-action" data-act="man-sign">Approve and sign</button>`
      }`,
  )}
  <section class="card"><div class="plan-head">
      ${line(manual, 'title', 'Title')}${line(manual, 'company', 'Company')}
      ${line(manual, 'manager', 'QC manager')}${line(manual, 'rev', 'Revision')}
    </div>
    <p class="muted">${
      locked
        ? 'This revision is approved and locked. Start a new revision to change it — the approved one stays in the history.'
        : '{company} and {manager} in the text are replaced in the PDF. Tick the records that show a section is followed — their live counts print under the section.'
    }</p>${staffNames()}</section>
  ${sections.map((section, at) => sectionCard(section, at, sections.length, locked))}
  ${!locked && html`<p><button class="button" data-act="man-ins" data-i="-1">+ Add section at the end</button></p>`}
  <div class="section-head"><h2>Revision history</h2></div>
  <div class="table-box"><table><thead><tr><th>Rev</th><th>Date</th><th>By</th><th>Description</th></tr></thead>
    <tbody>${manual.revs
      .toReversed()
      .map(
        entry =>
          html`<tr><td>${entry.rev}</td><td>${entry.date}</td><td>${entry.by}</td><td class="wrap">${entry.note}</td></tr>`,
      )}</tbody></table></div>
  ${sigBadges('manual', id)}`
}

/**
 * The key goes into data-k, and the input handler assigns what is typed to the property of that
 * name, so it must be a real field of the manual. Only the manager input refers to the staffNames
 * list, which openManual places on the page once for it.
 */
function line(manual: ManualRecord, key: 'title' | 'company' | 'manager' | 'rev', label: string): Html {
  const locked = manual.status === 'Approved'
  return field(
    label,
    html`<input data-input="manual" data-k="${key}" value="${manual[key]}" autocomplete="off"
      ${key === 'manager' && html`list="staffNames"`} ${locked && html`disabled`}>`,
  )
}

/**
 * A card carries two handles. The section's id names the element, so that it can be found again
 * after a redraw has changed its place. The index in data-i is what the handlers use to reach the
 * section, so it must equal the position in manual.sections, and the cards have to be redrawn
 * after a move, an insertion or a removal. Evidence kinds whose list is not registered get no
 * checkbox, but a key already in the record stays there.
 */
function sectionCard({ id, title, text, evidence }: ManualSection, at: number, count: number, locked: boolean): Html {
  // Shared by the title, the text and the checkboxes, so a card is locked as a whole.
  const fixed = locked && html`disabled`
  // Estimates the height of the text box by taking 110 characters to a row, with an empty line
  // counting as one. Lines of 250, 0 and 40 characters give 3 + 1 + 1 = 5 rows. The result is held
  // between 3 and 12 where it is used, so an empty text, which counts as one line, still gets 3
  // rows.
  const lines = text.split('\n').reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / 110)), 0)
  return html`<section class="card manual-section" id="section-${id}">
    <div class="manual-title"><b>${at + 1}.</b>
      <input data-input="manual-section" data-i="${at}" data-k="title" value="${title}" aria-label="Title of section ${at + 1}" autocomplete="off" ${fixed}>
      ${
        !locked &&
        html`<button class="button small" data-act="man-mv" data-id="${id}" data-i="${at}" data-d="-1" title="Move up" ${at === 0 && html`disabled`}>↑</button>
        <button class="button small" data-act="man-mv" data-id="${id}" data-i="${at}" data-d="1" title="Move down" ${at === count - 1 && html`disabled`}>↓</button>
        <button class="button small" data-act="man-ins" data-i="${at}" title="Add a section below this one">+ below</button>
        <button class="button small quiet only-icon" data-act="man-sdel" data-id="${id}" data-i="${at}" title="Delete this section">✕</button>`
      }</div>
    <textarea data-input="manual-section" data-i="${at}" data-k="text" rows="${Math.min(12, Math.max(3, lines))}"
      aria-label="Text of section ${at + 1}" ${fixed}>${text}</textarea>
    <div class="ticks">${Object.entries(EVIDENCE)
      .filter(([, { list }]) => EXT.lists[list])
      .map(
        ([
          key,
          { label },
        ]) => html`<label class="tick"><input type="checkbox" data-input="manual-evidence" data-i="${at}"
          value="${key}" ${evidence.includes(key) && html`checked`} ${fixed}>${label}</label>`,
      )}</div></section>`
}
