// The changes that would set the project up to a specification. Nothing changes until the user applies them.
import { today } from '../../../base/kernel/common/days.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, toTop } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { otherExtents } from '../common/applicable-extents.ts'
import { applyProposal } from '../common/apply-proposal.ts'
import { conflicts } from '../common/conflicts.ts'
import { extentInWords } from '../common/extent-words.ts'
import type { Proposal } from '../common/proposal.ts'
import { proposals } from '../common/proposals.ts'
import type { SpecRecord } from '../common/records.ts'
import { differenceInWords, SINGLE_NAMES, SINGLE_VALUES, singleValue } from '../common/single-value-fields.ts'
import { adjustToCode } from './codes-in-force.ts'
import { correctButton } from './correct-value.ts'
import { openSpec, specView } from './spec-state.ts'

export function setUpTab(spec: SpecRecord): Html {
  // The proposals can come from an earlier drawing, ticks included, while the shortfalls below are
  // worked out against the project each time the tab is drawn.
  const list = proposalsFor(spec)
  const fallsShort = conflicts(spec, proj())
  const { applied, superseded } = spec
  return html`${
    fallsShort.length > 0 &&
    html`<h3>The project currently falls short of this spec:</h3>
      <section class="card tight">${fallsShort.map(
        ({ severity, message }) =>
          html`<div class="flag"><span class="tag ${severity}">${severity}</span><span class="category">Client spec</span><span>${message}</span></div>`,
      )}</section>`
  }
  ${differences(spec)}
  ${superseded && html`<section class="card"><p>This revision is superseded. Apply the current revision instead.</p></section>`}
  ${
    list.length > 0
      ? proposalTable(spec, list)
      : html`<section class="card"><p>The project already matches everything this spec sets that the app can apply.${applied && ` Last applied ${applied}.`}</p></section>`
  }
  ${notApplied(spec)}`
}

/** Each may hold for its own lines, or one was forgotten when another changed. */
function differences({ values }: SpecRecord): Html | '' {
  // A value is listed only where differenceInWords has something to say; the same words then fill
  // the middle column.
  const all = SINGLE_NAMES.filter(at => differenceInWords(values, at))
  if (all.length === 0) return ''
  // Only undefined is shown as a dash, so a value of 0 still appears with its unit.
  return html`<p class="between">This spec gives several values here. One of them counts, unless you choose another.</p>
    <div class="table-box"><table><thead><tr><th>Value</th><th>The clauses say</th><th>Counts</th><th><span class="unseen">Choose</span></th></tr></thead>
      <tbody>${all.map(at => {
        const { item, unit } = SINGLE_VALUES[at]
        const value = singleValue(values, at)
        return html`<tr><td>${item}</td><td class="wrap">${differenceInWords(values, at)}</td>
          <td>${value === undefined ? '—' : html`<b>${value}${unit}</b>`}</td><td>${correctButton(at, 'Choose')}</td></tr>`
      })}</tbody></table></div>`
}

/**
 * Works the proposals out once per specification and keeps them in specView, since the user's
 * ticks are stored on these very objects and a new list would lose them. In return, whatever
 * changes the specification or the project has to clear specView.proposals, as apply and the edit
 * dialog do.
 */
function proposalsFor(spec: SpecRecord): Proposal[] {
  if (specView.proposals?.of !== spec.id) {
    // Proposals that would change nothing are dropped only after adjustToCode, so that the
    // adjusted proposal is the one judged.
    specView.proposals = { of: spec.id, list: adjustToCode(proposals(spec, proj())).filter(({ noop }) => !noop) }
  }
  return specView.proposals.list
}

/**
 * Each box carries the position of its proposal in the list, and the input handler finds the
 * proposal by that number. The rows must therefore be drawn from the stored list itself, neither
 * sorted nor filtered again.
 */
const proposalTable = (
  { applied, superseded }: SpecRecord,
  list: readonly Proposal[],
): Html => html`<p class="between">These changes would set this project up to the spec. Untick anything you don't want, then apply. Nothing changes until you do.</p>
  <div class="table-box long"><table><thead><tr><th><span class="unseen">Apply</span></th><th>Change</th><th>Now</th><th>From the spec</th><th>Clause</th><th><span class="unseen">Correct</span></th></tr></thead>
    <tbody>${list.map(
      (proposal, at) => html`<tr>
        <td><input type="checkbox" data-input="spec-proposal" data-i="${at}" aria-label="${proposal.label}" ${proposal.checked && html`checked`}></td>
        <td class="wrap">${proposal.label}${proposal.conflict && html` <span class="tag bad">project is less strict</span>`}
          ${proposal.text && html`<p class="spec-source">${proposal.text}</p>`}</td>
        <td class="wrap">${proposal.from || '—'}</td>
        <td class="wrap">${newState(proposal)}</td>
        <td>${proposal.clause}</td>
        <td>${correctButton(proposal.value)}</td></tr>`,
    )}</tbody></table></div>
  ${applied && html`<p class="muted between">Last applied ${applied}. Applying again replaces this spec's text in the plan instead of adding it twice.</p>`}
  <p class="between"><button class="button main-action" data-act="spec-apply" ${superseded && html`disabled`}>Apply selected to ${proj().name}</button></p>`

/**
 * The two early returns leave only the plan proposals for the last line, and only there does the
 * type let the code read data.lines. Those lines are folded away under "show".
 */
function newState(proposal: Proposal): Html {
  if (proposal.kind === 'codes') return html`<span class="spec-text">${proposal.to}</span>`
  if (proposal.kind !== 'plan') return html`<b>${proposal.to}</b>`
  return html`${proposal.to} <details><summary>show</summary><ul>${proposal.data.lines.map(line => html`<li>${line}</li>`)}</ul></details>`
}

function notApplied({ values }: SpecRecord): Html | '' {
  // Different extents can read the same in words; the Set names each wording once.
  const extents = new Set(otherExtents(values.nde).map(extentInWords))
  if (extents.size === 0) return ''
  return html`<p class="muted between">Not applied automatically (no line class or joint type to attach it to): ${[...extents].join('; ')}. These are in the inspector checklist and in the plan's inspection section.</p>`
}

/**
 * Applies the ticked proposals to the project, dates the specification and moves on to the
 * checklist. Without an open specification, with a superseded one or with nothing ticked it leaves
 * before the undo step, so no empty step is recorded.
 */
function apply(): void {
  const spec = openSpec()
  const chosen = specView.proposals?.list.filter(({ checked }) => checked) ?? []
  // The button is drawn disabled for a superseded revision, and the action itself holds to the
  // same rule.
  if (!spec || spec.superseded) return
  if (chosen.length === 0) return toast('Nothing selected')
  takeUndo('Specification applied')
  for (const proposal of chosen) applyProposal(proj(), proposal)
  spec.applied = today()
  // The list was worked out against the project as it was before, so it is cleared and built anew
  // when the tab is next opened. Object.assign changes the shared object in place, which other
  // modules import.
  Object.assign(specView, { proposals: undefined, tab: 'checklist' })
  // Both records have changed: the specification has its date, the project the applied values.
  commit(spec, proj())
  toTop()
  showUndo(
    `Applied ${chosen.length} change(s) to ${proj().name} — next: Build ITP to draft the inspection plan from this spec`,
  )
}

export function installSetUpTab(): void {
  EXT.actions['spec-apply'] = apply
  // Writes the tick straight into the stored proposal, where apply reads it. Nothing is redrawn,
  // as the browser already shows the box as ticked. If the list has been cleared or has no such
  // position, the tick is ignored.
  EXT.inputs['spec-proposal'] = box => {
    const proposal = specView.proposals?.list[Number(box.dataset.i)]
    if (proposal) proposal.checked = box.checked
  }
}
