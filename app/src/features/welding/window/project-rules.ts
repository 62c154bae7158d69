// The values that drive every check of a project. They are stored as they are typed.
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, screenHead } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $ } from '../../../base/page/dom.ts'
import { field, options } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { percent } from '../../../trade/typed-values.ts'
import { lotBy } from '../common/nde-lots.ts'
import { type LineClassRow, SERVICES } from '../common/records.ts'
import { jointRulesCard } from './joint-rules.ts'
import { lotByBar } from './lot-grouping.ts'

/**
 * Each input names its handler in data-input and the key it writes in a second data attribute. The
 * handlers store under that key as it stands, so it must match the property of the settings or the
 * row.
 */
function settingsView(): Html {
  const project = proj()
  const { settings } = project
  const of = (key: 'name' | 'client' | 'site', label: string, wide = false) =>
    field(label, html`<input data-input="project" data-proj="${key}" value="${project[key]}" autocomplete="off">`, wide)
  // The type "number" is more than looks: the 'project-rule' handler converts the value by it. The
  // default method below shares that handler without the type, and so stays text.
  const number = (key: 'defaultPct' | 'continuityMonths' | 'repairAlertPct', label: string, limits: Html) =>
    field(
      label,
      html`<input type="number" data-input="project-rule" data-set="${key}" value="${settings[key]}" ${limits}>`,
    )

  return html`${screenHead('Project rules', 'These values drive every check. Set them from the client spec; they override code defaults.')}
  <div class="cards">
    <section class="card"><h2>Project</h2><div class="fields">
      ${of('name', 'Project name', true)}${of('client', 'Client')}${of('site', 'Site')}
    </div></section>
    <section class="card"><h2>Defaults</h2><div class="fields">
      ${number('defaultPct', 'Default random NDE %', html`min="0" max="100"`)}
      ${field('Default NDE method', html`<input data-input="project-rule" data-set="defaultMethod" value="${settings.defaultMethod}">`)}
      ${number('continuityMonths', 'Welder continuity (months)', html`min="1"`)}
      ${number('repairAlertPct', 'Repair-rate alert above (%)', html`min="0"`)}
    </div></section>
  </div>
  <div class="section-head"><h2>NDE lots</h2></div>
  ${lotByBar(lotBy(project))}
  ${lineClassRules(settings.lineClasses ?? [])}
  ${jointRulesCard()}
  <div class="section-head"><h2>Delete</h2></div>
  <section class="card danger">
    <div><h3>Delete this project</h3>
      <p class="muted">Removes the project, its welds and its quality records. Welders, WPSs and the code library are kept.</p></div>
    <button class="button danger" data-act="del-project">Delete project…</button>
  </section>`
}

const lineClassRules = (rows: LineClassRow[]): Html => html`<div class="section-head"><div><h2>Line class rules</h2>
    <p>Set each line class's B31.3 fluid service: the code minimum for its NDE comes from it (normal 5%, Category M 20%, severe cyclic and high pressure 100%, Category D visual only). Line classes not listed use the defaults. Line classes found in the weld log are added here automatically — a blank % uses the project default until you set it.</p></div></div>
  <div class="table-box"><table class="grid">
    <thead><tr><th>Line class</th><th>Fluid service</th><th>NDE method</th><th class="number">Random %</th><th class="wide">Description</th><th><span class="unseen">Removal</span></th></tr></thead>
    <tbody>${rows.map(lineClassRow)}</tbody>
  </table></div>
  <p class="between"><button class="button small" data-act="add-lc">+ Add line class</button></p>`

/**
 * The index ties every control of the row to its place in settings.lineClasses. Adding or deleting
 * a row shifts those places, so the table has to be drawn again afterwards.
 */
function lineClassRow(row: LineClassRow, at: number): Html {
  // The percentage may be a number, as in a row just added, or typed text such as "20%"; both are
  // shown as text, and a missing value as an empty field.
  const text = (key: keyof LineClassRow, label: string, more: Html | '' = '') =>
    html`<td class="${key === 'pct' && 'number'}"><input data-input="line-class" data-lc="${key}" data-i="${at}" value="${String(row[key] ?? '')}" aria-label="${label}" ${more}></td>`
  // A row without a service shows Normal; the row itself is not changed by that.
  return html`<tr>${text('lineClass', 'Line class')}
    <td><select data-input="line-class" data-lc="service" data-i="${at}" aria-label="Fluid service">${options(SERVICES, row.service || 'Normal')}</select></td>
    ${text('method', 'NDE method')}
    ${text('pct', 'Random %', html`placeholder="default ${proj().settings.defaultPct}" class="${needsPercent(row) && 'needs-value'}"`)}
    ${text('description', 'Description')}
    <td class="number">${removeButton('del-lc', html`data-i="${at}"`)}</td></tr>`
}

/** A class found in the weld log waits for its percentage; text that is none would leave the default in force. */
function needsPercent({ pct, auto }: LineClassRow): boolean {
  // A blank is marked only in a row that was added automatically. In any other row it is a valid
  // choice and means the project default.
  if (String(pct ?? '').trim() === '') return auto === true
  // Text that percent cannot read becomes -1 and so fails the same range check as a number outside
  // 0 to 100: "all" is marked, "20%" is not.
  const share = percent(pct) ?? -1
  return share < 0 || share > 100
}

/**
 * Changes the row in place and redraws nothing, so the field being typed in stays as it is; that
 * is why the mark has to be switched by hand below.
 */
function editLineClass(input: HTMLInputElement): void {
  const row = proj().settings.lineClasses?.[Number(input.dataset.i)]
  if (!row) return
  const isPct = input.dataset.lc === 'pct'
  // The percentage keeps exactly what was typed, while the other fields lose the spaces around
  // them.
  Object.assign(row, { [input.dataset.lc ?? '']: isPct ? input.value : input.value.trim() })
  if (isPct) {
    // The flag must go before needsPercent is asked. Once the user has touched the field, emptying
    // it again means the project default, and it is no longer marked.
    delete row.auto
    input.classList.toggle('needs-value', needsPercent(row))
  }
}

export function installProjectRules(): void {
  EXT.views.settings = {
    draw: settingsView,
    label: 'Project rules',
    icon: 'settings',
    section: 'Welding QC',
    place: 130,
  }
  EXT.actions['add-lc'] = () => {
    const row = { lineClass: '', service: 'Normal', method: 'RT', pct: 5, description: '' }
    const { settings } = proj()
    // Makes a new list, which also covers a project that has none yet.
    settings.lineClasses = [...(settings.lineClasses ?? []), row]
    commit(proj())
    // Only after commit is the new row on the page to be focused. Its place is found by identity,
    // since several rows may look alike, and the first match in the row is the line class field.
    $(`[data-lc][data-i="${settings.lineClasses.indexOf(row)}"]`)?.focus()
  }
  EXT.actions['del-lc'] = button => {
    // Taken before the splice, while the row is still in the list.
    takeUndo('Line class deleted')
    proj().settings.lineClasses?.splice(Number(button.dataset.i), 1)
    commit(proj())
    showUndo('Line class deleted')
  }
  // Stores a number field as a number, "5" as 5, and anything else as text. It persists without
  // commit, which is kept for changes that add or remove rows.
  EXT.inputs['project-rule'] = ({ dataset, type, value }) => {
    Object.assign(proj().settings, { [dataset.set ?? '']: type === 'number' ? Number(value) : value })
    persist(proj())
  }
  EXT.inputs['line-class'] = input => {
    editLineClass(input)
    persist(proj())
  }
}
