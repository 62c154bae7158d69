// The project's rules for heat treatment, hardness tests and PMI, as rows that save as one types.
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, redrawWhenLeft, render } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $ } from '../../../base/page/dom.ts'
import { options } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import type { HeatRuleRow } from '../../welding/common/records.ts'
import { limitDoubt } from '../../welding/common/weld-entry.ts'
import { LIMIT, lengthLabel } from '../../welding/window/size-unit.ts'
import { HEAT_PRESETS } from '../common/treatment-presets.ts'

/**
 * Gives the project's own list, so changing a row changes the project. Without a list the answer
 * is a new empty array, and pushing to that would be lost; addRule therefore assigns a whole list.
 */
export const heatRules = (): HeatRuleRow[] => proj().settings.heatRules ?? []

/** `covered` tells how many welds each rule covers. */
export const heatRulesCard = (covered: ReadonlyMap<HeatRuleRow, number>): Html =>
  html`<div class="section-head"><h2>Rules</h2></div>
  <div class="table-box"><table class="grid heat-rules">
    <thead><tr><th>Rule</th><th>P-Nos</th><th>${lengthLabel('Thicker than (in)')}</th><th>Line classes</th><th>PWHT</th><th>PWHT temperature / hold</th>
      <th>Hardness max / % of welds</th><th>PMI %</th><th class="number">Welds</th><th><span class="unseen">Switch and removal</span></th></tr></thead>
    <tbody>${heatRules().map((rule, at) => ruleRow(rule, at, covered.get(rule) ?? 0))}</tbody>
  </table>${
    heatRules().length === 0 &&
    html`<p class="empty">No rules yet — nothing is required. Add a rule, or start from a common one below and check it against your code edition and client spec.</p>`
  }</div>
  <p class="between buttons"><button class="button small" data-act="hr-add">+ Add rule</button>
    <select data-input="heat-preset" class="heat-preset" aria-label="Add a common rule"><option value="">Add a common rule…</option>${HEAT_PRESETS.map(
      ({ label }, at) => html`<option value="${at}">${label}</option>`,
    )}</select>
    <span class="muted">Starting points only: code tables change between editions (for example B31.3 Table 331.1.1) and client specs often add to them. Thickness is the weld's thickness in the weld log.</span></p>`

/**
 * Each control carries the rule's position as data-i, and the handlers below find the rule by it.
 * The positions hold only until a rule is removed, so the table must be redrawn after that.
 */
function ruleRow(rule: HeatRuleRow, at: number, welds: number): Html {
  // Ties a control to one field of one rule. The heat-rule handler writes to the field named in
  // data-rule, so the key must be the exact property name.
  const about = (key: keyof HeatRuleRow, label: string) =>
    html`data-input="heat-rule" data-rule="${key}" data-i="${at}" aria-label="${label}"`
  // An unused field is disabled but still shows its value, so switching PWHT off and on again
  // brings back the temperature and hold.
  const text = (key: keyof HeatRuleRow, label: string, hint = '', unused = false) => {
    // Thickness goes through LIMIT in both directions, show here and read in the handler. Other
    // fields are shown as stored, with a missing value as blank.
    const value = key === 'thkOver' ? LIMIT.show(rule.thkOver) : String(rule[key] ?? '')
    // A doubtful thickness is marked and explained in the title, but it is still stored.
    const doubt = key === 'thkOver' && limitDoubt(value)
    return html`<input ${about(key, label)} value="${value}" title="${doubt || value}" class="${doubt && 'needs-value'}" placeholder="${hint}" ${unused && html`disabled`}>`
  }
  const tick = (key: keyof HeatRuleRow, label: string) =>
    html`<input type="checkbox" ${about(key, label)} ${rule[key] === true && html`checked`}>`
  return html`<tr class="${rule.off && 'off'}">
    <td>${text('label', 'Rule')}</td><td>${text('pNos', 'P-Nos', 'any')}</td>
    <td>${text('thkOver', lengthLabel('Thicker than (in)'), 'any')}</td><td>${text('lineClass', 'Line classes', 'all')}</td>
    <td>${tick('pwht', 'PWHT required')}</td>
    <td><div class="one-below-other">${text('pwhtTemp', 'PWHT temperature', '1100–1200 °F', !rule.pwht)}${text('pwhtHold', 'Hold time', '1 hr/in', !rule.pwht)}</div></td>
    <td><div class="one-below-other"><div class="in-line">${tick('ht', 'Hardness test required')}${text('htMax', 'Highest hardness', '200', !rule.ht)}<select ${about('htScale', 'Hardness scale')} ${
      !rule.ht && html`disabled`
    }>${options(['HB', 'HV', 'HRC', 'HRB'], rule.htScale || 'HB')}</select></div>${text('htPct', 'Hardness: % of welds', '100', !rule.ht)}</div></td>
    <td><div class="in-line">${tick('pmi', 'PMI required')}${text('pmiPct', 'PMI %', '100', !rule.pmi)}</div></td>
    <td class="number">${welds.toLocaleString('en')}</td>
    <td class="number"><button class="button small" data-act="hr-toggle" data-i="${at}" title="${rule.off ? 'Turn on' : 'Turn off without deleting'}">${rule.off ? 'Off' : 'On'}</button>
      ${removeButton('hr-del', html`data-i="${at}"`)}</td></tr>`
}

/**
 * Stores a copy, because the rule may be a shared preset that later typing would otherwise change.
 */
function addRule(rule: HeatRuleRow): void {
  const { settings } = proj()
  settings.heatRules = [...heatRules(), { ...rule }]
  commit(proj())
  // Only works after the commit has drawn the new row. With three rules before, the list now has
  // four and the new label is at position 3. Nothing happens if the card is not on the screen.
  $<HTMLInputElement>(`[data-rule="label"][data-i="${settings.heatRules.length - 1}"]`)?.select()
}

export function installHeatRules(): void {
  // Gives a project without a list an empty one, and leaves an existing list as it is.
  EXT.projects.push(({ settings }) => {
    settings.heatRules ??= []
  })
  // The blank limits narrow nothing; the form shows them as "any" and "all". PWHT starts ticked,
  // so its temperature and hold can be typed at once.
  EXT.actions['hr-add'] = () => addRule({ label: 'New rule', pNos: '', thkOver: '', lineClass: '', pwht: true })
  EXT.actions['hr-toggle'] = ({ dataset }) => {
    const rule = heatRules()[Number(dataset.i)]
    if (!rule) return
    rule.off = !rule.off
    commit(proj())
  }
  EXT.actions['hr-del'] = ({ dataset }) => {
    // Taken before the removal, so that undo can bring the rule back.
    takeUndo('Heat rule deleted')
    proj().settings.heatRules?.splice(Number(dataset.i), 1)
    commit(proj())
    showUndo('Heat rule deleted')
  }
  EXT.inputs['heat-preset'] = field => {
    const preset = HEAT_PRESETS[Number(field.value)]
    // The text is tested as well as the preset: Number('') is 0, so the heading option would
    // otherwise add the first preset.
    if (field.value && preset) addRule(preset)
    // Back to the heading, so that picking the same preset again counts as a change.
    field.value = ''
  }
  EXT.inputs['heat-rule'] = field => {
    const rule = heatRules()[Number(field.dataset.i)]
    if (!rule) return
    // A checkbox is stored as true or false from checked; its value attribute says nothing about
    // its state.
    const isSwitch = field.type === 'checkbox'
    const key = field.dataset.rule ?? ''
    const text = key === 'thkOver' ? LIMIT.read(field.value) : field.value.trim()
    // Changes the rule in place, so its position and the other fields stay as they are.
    Object.assign(rule, { [key]: isSwitch ? field.checked : text })
    persist(proj())
    // Typing is not interrupted: the welds follow when the field is left.
    if (isSwitch || field.matches('select')) render()
    else redrawWhenLeft(field)
  }
}
