// The fields of the selected joint, which count as one types.
import { ACTIONS, INPUTS } from '../../../base/page/events.ts'
import { type Choice, field, options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import { KINDS, STATES, takenValue } from '../common/joint-values.ts'
import type { WeldMapJoint } from '../common/records.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import { shown } from './frame.ts'
import { editJoint } from './joint-edits.ts'
import { currentSheet } from './selection.ts'
import { renumber } from './sheet-work.ts'

/**
 * Builds the panel's HTML from two sources: the stored joint fills the fields, and its numbered
 * row supplies the computed weld number and client ID as placeholders. An empty override field
 * therefore still shows the number in force. Each control's name is the key that the input handler
 * hands to takenValue, and data-id on the outer element is where idOf finds the joint, so neither
 * can be renamed here alone.
 */
export function jointPanel(joint: WeldMapJoint, row: NumberedRow): Html {
  const text = (name: string, value = '', hint = '') =>
    html`<input data-input="joint" name="${name}" value="${value}" placeholder="${hint}" autocomplete="off" spellcheck="false">`
  const choice = (name: string, choices: readonly Choice[], chosen: string) =>
    html`<select data-input="joint" name="${name}">${options(choices, chosen)}</select>`
  const tick = (name: string, label: Value, isTicked = false) =>
    html`<label class="tick"><input type="checkbox" data-input="joint" name="${name}" ${isTicked && html`checked`}>${label}</label>`
  const button = (act: string, label: string, tip: string, v = '') =>
    html`<button class="button small" data-act="${act}" data-v="${v}" title="${tip}">${label}</button>`

  // The default stands in only for a missing status. The list then shows Open, but nothing is
  // written to the joint until somebody changes a field.
  const { weldNoOverride, clientIdOverride, kind, tag, size, status = 'Open', spool, tieIn, notes } = joint
  return html`<div class="panel" id="joint-${joint.id}" data-id="${joint.id}">
    <h2>Joint ${row.weldNo} <small class="muted">(${row.n} on sheet)</small></h2>
    <div class="fields">
      ${field('Tolvex weld no.', text('weldNoOverride', weldNoOverride, row.weldNo))}
      ${field('Client ID', text('clientIdOverride', clientIdOverride, row.clientId))}
      ${field('Type', choice('kind', KINDS, kind))}
      ${field('Drawing FW/FFW no.', text('tag', tag))}
      ${field('Size (in)', text('size', fmtNps(size ?? undefined)))}
      ${field('Status', choice('status', STATES, status))}
    </div>
    ${toConfirm(joint)}
    <div class="fields">
      ${field('Spool', text('spool', spool, 'Auto-spool fills this in'))}
      ${tick('spoolBreak', 'New spool starts here', joint.spoolBreak)}
      <div class="wide">${tick('hold', html`On HOLD ${joint.holdNote && html`<span class="muted">(${joint.holdNote})</span>`}`, joint.hold)}</div>
      ${field('Tie-in to', text('tieIn', tieIn), true)}
      ${field('Notes', html`<textarea data-input="joint" name="notes" rows="2">${notes}</textarea>`, true)}
    </div>
    <div class="buttons">${button('number-earlier', 'Earlier', 'One number earlier (E)')}${button('number-later', 'Later', 'One number later (L)')}
      ${button('first-joint', 'Make this joint 1', 'Renumber along the pipe from here')}
      <button class="button small danger" data-act="delete-joint" title="Delete">Delete</button></div>
  </div>`
}

/**
 * The two notes are independent and can both appear. The one about the size needs a sizeNote on a
 * size that is neither sure nor confirmed; the other one needs only the ai mark.
 */
function toConfirm({ sizeSure, sizeConfirmed, sizeNote, ai, confidence }: WeldMapJoint): Value {
  // Compared with undefined, so that a confidence of 0 still shows as 0%. A confidence of 0.876
  // shows as 88%.
  const sure = confidence !== undefined && ` (confidence ${Math.round(confidence * 100)}%)`
  return html`${
    !sizeSure &&
    !sizeConfirmed &&
    sizeNote &&
    html`<p class="note warn">Check size: ${sizeNote} <button class="button small" data-act="size-right" title="Confirm (C)">Size is right</button></p>`
  }${
    ai &&
    html`<p class="note warn">Placed by AI assist${sure}. <button class="button small" data-act="looks-right" title="Confirm (C)">Looks right</button></p>`
  }`
}

/**
 * Takes the joint from the panel around the control, not from the selection, so a value goes to
 * the joint whose field was typed into. A control outside an element with data-id throws here.
 */
const idOf = (control: HTMLElement): string => control.closest<HTMLElement>('[data-id]')!.dataset.id!

/** The field shows the joint's size again, however it was typed. What is none was not taken. */
function leaveSize(control: HTMLInputElement): void {
  // Read before the field is overwritten below, since the message has to quote what was typed.
  const text = control.value.trim()
  const joint = currentSheet()?.joints.find(({ id }) => id === idOf(control))
  control.value = fmtNps(joint?.size ?? undefined)
  // Tests for the key and not for its value: a result without size means that the text was
  // refused, while a size that is present but undefined counts as taken.
  if (!('size' in takenValue('size', text))) toast(`“${text}” is no pipe size`)
}

export function installJointPanel(): void {
  // The change event of a text field comes when its value is committed, not at each letter, so
  // rewriting the text does not disturb typing. Listening on the document spares attaching it anew
  // to each panel that is drawn.
  document.addEventListener('change', ({ target }) => {
    if (target instanceof HTMLInputElement && target.matches('[data-input=joint][name=size]')) leaveSize(target)
  })
  INPUTS.joint = control => {
    const { name, value, checked } = control
    const id = idOf(control)
    // Notes keep their outer blanks, or a space or line break just typed at the end would be lost
    // from the joint. The other fields are trimmed: “ S1 ” is taken as “S1”.
    const taken = takenValue(name, name === 'notes' ? value : value.trim(), checked)
    // Only the keys in taken are merged, so a refused value, which brings no key, leaves the joint
    // as it was.
    editJoint(joint => void Object.assign(joint, taken), id, name)
  }
  ACTIONS['first-joint'] = () => renumber(shown.joint)
}
