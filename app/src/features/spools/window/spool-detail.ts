// One spool: its steps with their sign-offs, what the shop has to know of it, and its welds.
import { byName } from '../../../base/kernel/common/text.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { qrOnScreen } from '../../../base/page/qr-code.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { withInchMark } from '../../../trade/measures.ts'
import { sigBadges } from '../../quality/window/signatures.ts'
import { madeWhere } from '../../welding/common/made-where.ts'
import { byDrawing, drawingText } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { otherExams } from '../../welding/common/results.ts'
import { spCode } from '../common/field-link.ts'
import { drawingsOf } from '../common/spool-welds.ts'
import { SP_GROUPS } from '../common/stages.ts'
import type { StepState } from '../common/steps-from-log.ts'
import type { Traveler, TravelerStep } from '../common/travelers.ts'
import { spTag } from './spool-tag.ts'

const QR_SIZE = 96

/**
 * Builds the whole page from one finished traveler and works out no status itself: step states,
 * texts and welds arrive ready made. The hold decides two things, the notice above the steps and
 * whether the head offers to place or release it.
 */
export function spoolDetail(traveler: Traveler): Html {
  const { spool, welds } = traveler
  const { id, spoolNo, hold } = spool
  // The id has to travel on the button, since actions such as sp-edit read the spool from it.
  const button = (action: string, label: string, look = '') =>
    html`<button class="button ${look}" data-act="${action}" data-id="${id}">${label}</button>`
  return html`<p><button class="link" data-act="sp-back">← Spool traveler</button></p>
    ${screenHead(
      html`Spool ${spoolNo} ${spTag(traveler)}`,
      factsOf(traveler),
      html`${button('sp-pdf', 'Traveler PDF')}${hold?.on ? button('sp-release', 'Release hold') : button('sp-hold', 'Place on hold')}
        ${button('sp-edit', 'Edit spool', 'main-action')}`,
    )}
    ${
      hold?.on &&
      html`<p class="problem between"><b>On hold:</b> ${hold.reason || 'no reason given'} — ${[hold.by, hold.date].filter(Boolean).join(', ')}</p>`
    }
    ${flow(traveler)}
    <div class="spool-detail"><div>${steps(traveler)}${sigBadges('spool', id)}</div>${sideCard(traveler)}</div>
    <div class="section-head"><h2>Welds on this spool (${welds.length})</h2>
      <p class="muted">Welds join the spool by the Spool column in the weld log.</p></div>
    ${register({
      id: 'spoolWelds',
      label: 'Welds on this spool',
      columns: WELD_COLUMNS,
      rows: byDrawing(byName(welds, ({ weldNo }) => weldNo)),
      open: 'open-weld',
      empty: { text: `No welds in the weld log carry spool number ${spoolNo} yet.` },
    })}`
}

/**
 * The drawing typed on the spool goes before those of its welds, which serve only when it is
 * blank. Blank facts drop out with their separators, as in "ISO-1 · class F1".
 */
export function factsOf({ spool, welds }: Traveler): string {
  const { drawing, system, lineClass, size, material } = spool
  const facts = [drawing || drawingsOf(welds), system, lineClass && `class ${lineClass}`, withInchMark(size), material]
  return facts.filter(Boolean).join(' · ')
}

const MARKS: Partial<Record<StepState, string>> = { done: '✓', na: '–', bad: '!' }

/**
 * Positions count the steps this project uses, so they shift when an optional step is switched
 * off.
 */
const flow = ({ steps }: Traveler): Html =>
  html`<ol class="spool-flow between">${steps.map(
    ({ stage, state }, at) =>
      html`<li class="${state}" title="${stage.label}"><b>${MARKS[state] ?? at + 1}</b> ${stage.short}</li>`,
  )}</ol>`

/**
 * The groups come in the order in which their first step occurs, so the order of the stages shapes
 * the table. A group whose steps are all switched off gets no heading.
 */
function steps(traveler: Traveler): Html {
  const groups = Map.groupBy(traveler.steps, ({ stage }) => stage.group)
  return html`<div class="table-box"><table class="spool-steps">${[...groups].map(
    ([group, ofGroup]) => html`<tbody><tr><th colspan="4">${SP_GROUPS[group]}</th></tr>
      ${ofGroup.map(step => stepRow(traveler, step))}</tbody>`,
  )}</table></div>`
}

/**
 * Unlike the marks above, this has to cover each state, so a new one will not compile until it has
 * a tag here.
 */
const STATES: Record<StepState, Html> = {
  done: html`<span class="tag good">✓ done</span>`,
  na: html`<span class="tag">n/a</span>`,
  partial: html`<span class="tag warn">in progress</span>`,
  bad: html`<span class="tag bad">issue</span>`,
  todo: html`<span class="tag">to do</span>`,
}

function stepRow(traveler: Traveler, step: TravelerStep): Html {
  const { stage, state, text, signed } = step
  // An unsigned step yields undefined for all five, and the lines below then print nothing for
  // them. The note is printed only with done, because the status text of an N/A mark already
  // contains its note.
  const { truck, dest, report, note, done } = signed ?? {}
  // Reads like "Truck/ticket 12 · to Site A", or just the half that was filled in.
  const loadout = [truck && `Truck/ticket ${truck}`, dest && `to ${dest}`].filter(Boolean).join(' · ')
  return html`<tr><td><b>${stage.label}</b> ${stage.fromLog && html`<small class="muted">from weld log</small>`}</td>
    <td>${STATES[state]}</td>
    <td class="wrap"><span class="${state === 'bad' ? 'bad-value' : 'muted'}">${text}</span>
      ${loadout && html`<div>${loadout}</div>`}${report && html`<div>Report ${report}</div>`}${done && note && html`<div><i>${note}</i></div>`}</td>
    <td>${stepButtons(traveler, step)}</td></tr>`
}

/**
 * What a step offers depends on how it got its state, and the order of the checks matters: a
 * signed step can only be undone, even if the log would call it done.
 */
function stepButtons({ id, now }: Traveler, { stage, state, signed }: TravelerStep): Html | false {
  const button = (action: string, label: string, tip = '', look = '') =>
    html`<button class="button small ${look}" data-act="${action}" data-id="${id}" data-k="${stage.k}" ${tip && html`title="${tip}"`}>${label}</button> `
  if (signed) return button('sp-undo', 'Undo', signed.done && 'Clear this sign-off')
  // Reached by unsigned steps alone, so done comes from the weld log here and there is nothing to
  // sign.
  if (state === 'done') return false
  // Highlights the first open step and those in progress. The highlight also guides the keyboard:
  // after a sign-off the focus goes to the first main-action button in this table.
  const isNext = state === 'partial' || stage === now
  // The ship step gets no N/A button, because a complete last step means that the spool has left,
  // and N/A counts as complete. Steps told by the log get an override in place of the plain
  // sign-off and are never highlighted.
  return html`${
    stage.fromLog
      ? button('sp-sign', 'Override…', 'Sign off with the weld log still open — the reason is recorded')
      : button('sp-sign', 'Sign off ✍', '', isNext ? 'main-action' : '')
  }${stage.k !== 'ship' && button('sp-na', 'N/A', 'This step does not apply to this spool')}`
}

function sideCard(traveler: Traveler): Html {
  const { id, location, priority, needBy, coating, weight, shipTo, notes } = traveler.spool
  // A weight without letters is taken as pounds: "850" shows as "850 lb", while "400 kg" stays as
  // typed. Blank entries are dropped with their labels, and if none is left the card offers the
  // edit form instead.
  const details = [
    ['Location', location],
    ['Priority', priority],
    ['Need by', needBy],
    ['Coating system', coating],
    ['Weight', /[a-z]/i.test(weight) ? weight : weight && `${weight} lb`],
    ['Ship to', shipTo],
    ['Notes', notes],
  ].filter(([, value]) => value)
  return html`<aside class="card">${qrOnScreen(spCode(traveler.spool, traveler.welds), QR_SIZE)}
    <p class="muted">Scan to open this spool in Tolvex Inspector. The same code prints on the traveler and the spool tag (Labels & photos).</p>
    ${
      details.length > 0
        ? html`<dl>${details.map(([label, value]) => html`<dt>${label}</dt><dd>${value}</dd>`)}</dl>`
        : html`<p>No details yet — <button class="link" data-act="sp-edit" data-id="${id}">add location, need-by date and coating</button></p>`
    }</aside>`
}

const WELD_COLUMNS: readonly Column<WeldRecord>[] = [
  {
    label: 'Weld',
    // The field tag follows madeWhere, so it is worked out from the weld instead of being read
    // from a column of its own.
    cell: weld =>
      html`<b>${weld.weldNo}</b> ${madeWhere(weld) && html`<span class="tag" title="Made on site">field</span>`}`,
    style: 'whole',
  },
  { label: 'Drawing', cell: drawingText },
  { label: 'Size', cell: ({ size }) => size },
  { label: 'Welder', cell: ({ welders }) => welders },
  { label: 'Fit-up', cell: ({ fitUp }) => fitUp },
  { label: 'Welded', cell: ({ weldDate }) => weldDate },
  { label: 'Visual', cell: ({ visual }) => (visual === 'Reject' ? html`<span class="tag bad">Reject</span>` : visual) },
  { label: 'NDE', cell: lotNde },
  { label: 'Other / PWHT', cell: otherExams, style: 'wide' },
  { label: 'Hold', cell: ({ hold }) => hold && html`<span class="tag bad">HOLD</span>` },
]

/**
 * Exclusion goes first, so a weld that is both excluded and selected reads as excluded. A selected
 * weld without a result shows its method and "pending", such as "RT pending".
 */
function lotNde({ ndeExcluded, ndeSelected, ndeMethod, ndeResult }: WeldRecord): Html | string {
  if (ndeExcluded) return html`<span class="muted">excluded</span>`
  // The trim removes the leading space where no method is given. Welds that are not selected stay
  // blank.
  return ndeSelected ? `${ndeMethod ?? ''} ${ndeResult || 'pending'}`.trim() : ''
}
