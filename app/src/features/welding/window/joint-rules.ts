// Joint types that the client's specification examines in another way, or not at all.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, render } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $ } from '../../../base/page/dom.ts'
import { datalist, options } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { NDE_METHODS } from '../../../trade/nde-methods.ts'
import { percent } from '../../../trade/typed-values.ts'
import { jointCode } from '../common/nde-rules.ts'
import type { JointRuleRow } from '../common/records.ts'
import { pWelds } from './weld-list.ts'

/**
 * The first of each pair is what the rule stores; only "method" opens the fields for method and
 * percentage.
 */
const JR_ACTIONS = [
  ['exclude', 'Exclude from NDE'],
  ['method', 'Specific method'],
  ['include', 'Line class rule'],
] as const

/**
 * Offered as suggestions beside a text field, so another code can still be typed.
 */
const JOINT_TYPES = [
  ['BW', 'Butt weld'],
  ['SW', 'Socket weld'],
  ['FW', 'Fillet weld'],
  ['BR', 'Branch connection'],
  ['SEAL', 'Seal weld'],
  ['ATT', 'Attachment / support'],
] as const

/**
 * Joint type, action and method in one value, which the add-jr action splits at the bars. An
 * exclusion names no method and gets the default one.
 */
const QUICK = [
  ['SW|method|PT', 'Socket welds by PT'],
  ['FW|method|MT', 'Fillet welds by MT'],
  ['SW|exclude', 'Exclude socket welds'],
  ['ATT|exclude', 'Exclude attachments'],
] as const

export function jointRulesCard(): Html {
  const rules = proj().settings.jointRules ?? []
  // Classes come from the project's rules and from the weld log, so one that only a weld has is
  // suggested too. The set drops exact repeats only; two spellings of a class both stay.
  const lineClasses = new Set(
    [...(proj().settings.lineClasses ?? []), ...pWelds()].map(({ lineClass }) => lineClass ?? '').filter(Boolean),
  )
  return html`<div class="section-head"><div><h2>Joint type NDE rules</h2>
      <p>When the client spec leaves a weld type out of the NDE lot, or wants it examined another way (for example socket welds by PT instead of RT), add it here. Excluded joints are not counted in any lot; a specific method puts those joints in their own lot. Leave line class blank to apply to every line class. A single weld can also be ticked <b>Excluded from NDE</b> on its record.</p></div></div>
    <div class="table-box"><table class="grid">
      <thead><tr><th>Joint type</th><th>Line class</th><th>Rule</th><th>Method</th><th class="number">%</th><th class="wide">Reason / spec clause</th><th class="number">Welds</th><th><span class="unseen">Removal</span></th></tr></thead>
      <tbody>${rules.map(ruleRow)}</tbody>
    </table>${rules.length === 0 && html`<p class="empty">No joint-type rules — every joint type follows its line class rule.</p>`}</div>
    <p class="between buttons"><button class="button small" data-act="add-jr">+ Add joint rule</button>
      <span class="muted">Quick add:</span>${QUICK.map(
        ([value, label]) => html`<button class="button small" data-act="add-jr" data-v="${value}">${label}</button>`,
      )}</p>
    ${datalist('jointTypes', JOINT_TYPES)}${datalist('jointLineClasses', [...lineClasses])}`
}

/**
 * The position is the row's only identity: the inputs and the removal button carry it, and the
 * handlers look the rule up by it. Rows must therefore be drawn in the stored order and anew after
 * each deletion.
 */
function ruleRow(rule: JointRuleRow, at: number): Html {
  // Names the property that the field edits and the rule it belongs to; one handler then serves
  // all the fields of the table.
  const mark = (key: keyof JointRuleRow, label: string) =>
    html`data-input="joint-rule" data-jr="${key}" data-i="${at}" aria-label="${label}"`
  // Anything but a method of its own locks the two fields. Their values stay in the rule and show
  // again when the action is changed back.
  const off = rule.action !== 'method' && html`disabled`
  return html`<tr>
    <td><input ${mark('jointType', 'Joint type')} value="${rule.jointType}" placeholder="e.g. SW" list="jointTypes"></td>
    <td><input ${mark('lineClass', 'Line class')} value="${rule.lineClass}" placeholder="All" list="jointLineClasses"></td>
    <td><select ${mark('action', 'Rule')}>${options(JR_ACTIONS, rule.action || 'exclude')}</select></td>
    <td><select ${mark('method', 'Method')} ${off}>${options(NDE_METHODS, rule.method || 'PT')}</select></td>
    <td class="number"><input type="number" min="0" max="100" ${mark('pct', 'Percentage')} value="${percent(rule.pct)}" placeholder="line" ${off}></td>
    <td><input ${mark('reason', 'Reason or clause')} value="${rule.reason}" placeholder="e.g. Client spec 6.4"></td>
    <td class="number">${weldsOf(rule).toLocaleString('en')}</td>
    <td class="number">${removeButton('del-jr', html`data-i="${at}"`)}</td></tr>`
}

/** Welds of that joint type and line class, whichever rule takes them in the end. */
function weldsOf(rule: JointRuleRow): number {
  const code = jointCode(rule.jointType)
  const lineClass = nameKey(rule.lineClass)
  // A rule without a joint type counts nothing, and one without a line class takes every class.
  // With three welds of the joint type, two of them in class A1, a rule for A1 shows 2 and a blank
  // one 3.
  return pWelds().filter(
    weld => code && jointCode(weld.jointType) === code && (!lineClass || nameKey(weld.lineClass) === lineClass),
  ).length
}

export function installJointRules(): void {
  EXT.actions['add-jr'] = button => {
    // The plain button has no value, which splits into one empty text: the rule gets no joint
    // type, the action "exclude" and the method PT. "SW|method|PT" fills all three.
    const [jointType = '', action = 'exclude', method = 'PT'] = (button.dataset.v ?? '').split('|')
    const rule: JointRuleRow = {
      jointType,
      lineClass: '',
      action: (action || 'exclude') as JointRuleRow['action'],
      method,
      pct: '',
      reason: '',
    }
    const { settings } = proj()
    // A project without rules gets its list here. The new rule goes last, so the positions of the
    // others hold.
    settings.jointRules = [...(settings.jointRules ?? []), rule]
    commit(proj())
    // Focus waits for the commit, since the row has to be on the page first. The quick rules
    // already have their joint type and leave the focus where it is.
    if (!jointType) $(`[data-jr][data-i="${settings.jointRules.indexOf(rule)}"]`)?.focus()
  }
  EXT.actions['del-jr'] = button => {
    // The undo is taken before the splice, while the rule is still in the list.
    takeUndo('Joint rule deleted')
    proj().settings.jointRules?.splice(Number(button.dataset.i), 1)
    commit(proj())
    showUndo('Joint rule deleted')
  }
  EXT.inputs['joint-rule'] = field => {
    const rule = proj().settings.jointRules?.[Number(field.dataset.i)]
    if (!rule) return
    // Whatever the property, the value is stored as trimmed text, the percentage too.
    Object.assign(rule, { [field.dataset.jr ?? '']: field.value.trim() })
    // Saved without a redraw here, so typing in a text field is not disturbed; a select does need
    // one, because it can lock or open its neighbours.
    persist(proj())
    // Method and percentage can be set only for a rule with a method of its own.
    if (field.matches('select')) render()
  }
}
