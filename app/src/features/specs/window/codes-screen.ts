// The codes and standards that govern the project, and what is required on each subject.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, render, screenHead } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { type InForceStatus, STATUS_TEXT, withUnit } from '../common/codes/in-force.ts'
import { detect } from '../common/codes/library.ts'
import type { CodeLibrary } from '../common/codes/records.ts'
import type { ProjectToSetUp } from '../common/project-setup.ts'
import type { SpecRecord } from '../common/records.ts'
import { codesChecklist } from './codes-checklist.ts'
import { gov, lib, requirementsInForce } from './codes-in-force.ts'
import { codesLibrary } from './codes-library.ts'
import { currentSpecs } from './spec-state.ts'

/**
 * Each entry serves both the chip and the drawing of its tab, so a new tab needs only a line here.
 * The drawing functions must remain function declarations: codes-checklist.ts imports from this
 * module in turn, and a constant there could be read here before it is set.
 */
const TABS: readonly [key: string, label: string, draw: () => Html][] = [
  ['force', 'Requirements in force', inForceTab],
  ['check', 'Code checklist', codesChecklist],
  ['library', 'Code library', codesLibrary],
]

/**
 * Kept outside the drawing function so that the chosen tab survives each redraw and a visit to
 * another screen.
 */
let tab = 'force'

/** "ASME B31.3-2024" */
export const shortName = ({ name, edition }: { name: string; edition: string }): string =>
  `${name}-${edition.split(' ')[0]}`

function codesView(): Html {
  const { codes, asOf } = lib()
  const governing = gov()
  // The assertion holds as long as the variable is one of the keys above. The click handler stores
  // the chip's value without a test, so the chips must be made from the same list.
  const [, , draw] = TABS.find(([key]) => key === tab)!
  return html`${screenHead(
    'Codes & standards',
    `Where the client spec addresses a subject and is at least as strict, the spec governs. Where it is silent or less strict, the minimum of the applicable code applies. Library as of ${asOf}.`,
    html`<button class="button" data-act="codes-detect">Detect from plan and specs</button>
      <button class="button main-action" data-act="codes-pdf">Requirements in force PDF</button>`,
  )}
  <section class="card"><h3>Governing codes for ${proj().name} — click to switch on or off</h3>
    <div class="chips between">${codes.map(
      code =>
        html`<button class="chip" data-act="codes-toggle" data-id="${code.id}" title="${code.title}" aria-pressed="${String(governing.includes(code.id))}">${shortName(code)}</button>`,
    )}</div></section>
  <div class="toolbar between">${chips(
    'codes-tab',
    tab,
    TABS.map(([key, label]) => [key, label]),
  )}</div>
  ${draw()}`
}

/**
 * Short words for the table, with the longer text in the tooltip. The record type requires an
 * entry for each status, so a new status does not compile until it has its words here. An empty
 * tag leaves the label plain.
 */
const STATUS_SHORT: Readonly<Record<InForceStatus, readonly [words: string, tag: string]>> = {
  code: ['code applies', ''],
  'spec-only': ['spec applies', ''],
  equal: ['spec = code', 'good'],
  spec: ['spec stricter', 'good'],
  'spec-below': ['spec below code', 'bad'],
}

function inForceTab(): Html {
  if (gov().length === 0)
    return html`<section class="card"><p>Select the governing codes above (or click “Detect from plan and specs”) to see the requirements in force.</p></section>`
  // The Fix button carries the position of its row, and fix looks up that position in
  // requirementsInForce again. Sorting or filtering the rows only here would make the button
  // change another subject.
  return html`<div class="table-box"><table><thead><tr><th>Subject</th><th>Client spec</th><th>Code minimum</th><th>Requirement in force</th><th>Project now</th><th>Status</th><th><span class="unseen">Fix</span></th></tr></thead>
    <tbody>${requirementsInForce().map(({ item, unit, spec, code, inForce, project, projectOk, status }, at) => {
      const [words, style] = STATUS_SHORT[status]
      const now = withUnit(project, unit)
      return html`<tr><td><b>${item}</b></td>
        <td class="wrap">${spec ? html`${withUnit(spec.value, unit)} <span class="muted">${spec.clause && `§${spec.clause}`}</span>` : html`<span class="muted">silent</span>`}</td>
        <td class="wrap">${code ? html`${withUnit(code.value, unit)} <span class="muted">${code.label}</span>` : html`<span class="muted">none</span>`}</td>
        <td class="wrap"><b>${withUnit(inForce.value, unit)}</b> <span class="muted">${inForce.source}</span></td>
        <td>${projectOk ? now : html`<span class="tag bad">${now}</span>`}</td>
        <td><span class="tag ${style}" title="${STATUS_TEXT[status]}">${words}</span></td>
        <td>${!projectOk && html`<button class="button small" data-act="codes-fix" data-i="${at}" title="Set the project to the requirement in force">Fix</button>`}</td></tr>`
    })}</tbody></table></div>
  <p class="muted between">NDE extent uses each line class's fluid service (set in Project rules). Test pressures, hold times and retention are checked by the inspector — they are in the code checklist and the inspector checklist PDF.</p>`
}

/** Every code that a project's quality plan and specifications name, once. */
export function codesNamed(library: CodeLibrary, { plan }: ProjectToSetUp, specs: readonly SpecRecord[]): string[] {
  // Line breaks keep the end of one text apart from the start of the next when they are searched
  // as one. A project without a plan contributes an empty text.
  const text = [plan?.codes ?? '', ...specs.flatMap(({ values }) => values.codes.map(code => code.text))]
  return [...new Set(detect(library, text.join('\n')).map(({ id }) => id))]
}

function detectCodes(): void {
  // Codes that govern already are left out before the list is extended, so none appears twice and
  // the message counts only new ones. With A and B governing and B and C named, C is added at the
  // end and the message says 1. Nothing that the user chose is removed.
  const found = codesNamed(lib(), proj(), currentSpecs()).filter(id => !gov().includes(id))
  proj().governingCodes = [...gov(), ...found]
  commit(proj())
  toast(
    found.length
      ? `Added ${found.length} governing code(s) found in the quality plan and client specs`
      : 'No further codes named in the quality plan or client specs',
  )
}

/**
 * Writes the value in force into the project's settings. A row with a line class sets the
 * percentage of that class's rule; a row without one sets the continuity months. Another kind of
 * subject without a line class would therefore overwrite the months and needs a branch of its own.
 */
function fix(at: number): void {
  const row = requirementsInForce()[at]
  // A position that no longer exists, or one that is not a number, finds no row and changes
  // nothing.
  if (!row) return
  const { item, lineClass, unit, inForce } = row
  const { settings } = proj()
  if (lineClass === undefined) settings.continuityMonths = inForce.value
  else {
    settings.lineClasses ??= []
    // Both names go through nameKey, so spellings that it treats as equal share one rule instead
    // of getting a second.
    let rule = settings.lineClasses.find(rule => nameKey(rule.lineClass) === nameKey(lineClass))
    if (!rule) {
      // The percentage of 0 is only a start and is overwritten below; with 10 in force, the new
      // rule ends at 10. An existing rule keeps its service, method and description. The pushed
      // object is the one changed afterwards, so the settings see the new percentage.
      rule = { lineClass, service: 'Normal', method: 'RT', pct: 0, description: 'Added from requirement in force' }
      settings.lineClasses.push(rule)
    }
    rule.pct = inForce.value
  }
  commit(proj())
  // The words come from the row as it was read before the change, so they name the requirement
  // that was applied even though the list may be worked out anew after the commit.
  toast(`${item} set to ${withUnit(inForce.value, unit)} (${inForce.source})`)
}

export function installCodesScreen(): void {
  // The key is also the view that the findings about codes name, so renaming it here alone would
  // leave them pointing nowhere.
  EXT.views.codes = {
    draw: codesView,
    label: 'Codes & standards',
    icon: 'codes',
    section: 'Quality management',
    place: 20,
  }
  EXT.actions['codes-tab'] = ({ dataset }) => {
    tab = dataset.v ?? 'force'
    render()
  }
  EXT.actions['codes-toggle'] = ({ dataset: { id = '' } }) => {
    // Switching off removes the id, and switching on puts it at the end. The order matters, since
    // the checklist shows its sections in it. Both ways assign a new array.
    proj().governingCodes = gov().includes(id) ? gov().filter(other => other !== id) : [...gov(), id]
    commit(proj())
  }
  EXT.actions['codes-detect'] = detectCodes
  EXT.actions['codes-fix'] = ({ dataset }) => fix(Number(dataset.i))
}
