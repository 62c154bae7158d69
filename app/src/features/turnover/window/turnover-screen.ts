// "Turnover package": what the book covers, what is still missing, and section by section what it will hold.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, render, screenHead } from '../../../base/kernel/window/screen.ts'
import { modal } from '../../../base/page/dialogs.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { sigsFor } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { openWelds, pWelds, weldsById } from '../../welding/window/weld-list.ts'
import type { CompletenessCheck, Missing } from '../common/completeness.ts'
import { COVER, moved } from '../common/layout.ts'
import { SCOPES, type ScopeChoice } from '../common/scope.ts'
import { customParts, signedId } from './assemble.ts'
import {
  chosen,
  completeness,
  customSection,
  defaultName,
  layout,
  partsOf,
  scopeNow,
  sectionKeys,
} from './turnover-state.ts'

function turnoverView(): Html {
  const isSigned = sigsFor('turnover', signedId()).length > 0
  const { label, welds } = scopeNow()
  return html`${screenHead(
    'Turnover package',
    'Compiles the data book for the client: report pages built from the project records, followed by the filed PDFs (isometrics, NDE reports, MTRs, WPS/PQR, WPQs), all in one PDF with bookmarks.',
    html`<button class="button" data-act="to-sign">${isSigned ? 'Signed ✓ — sign again' : 'Sign off package'}</button>
      <button class="button main-action" data-act="to-build">Build turnover PDF</button>`,
  )}
  <div class="cards book-cards">
    <section class="card"><h2>Scope</h2>${scopeForm()}</section>
    <section class="card"><h2>Completeness — ${label}</h2>
      <p class="muted">${plural(welds.length, 'weld')} in scope. Gaps don't stop the build; they are listed in the package index.</p>
      <table class="completeness"><tbody>${completeness().map(checkRow)}</tbody></table></section>
  </div>
  <div class="section-head"><div><h2>Sections — order, names and custom sections</h2>
    <p>Untick to leave a section out, rename it as your client wants it in the index, move it up or down, or add your own section with the documents you file in it (design calculations, client forms, as-builts…). The order and names are kept for the project.</p></div></div>
  <div class="table-box"><table class="book-sections"><thead><tr><th>In</th><th>#</th><th>Section (as shown in the package)</th><th>What it will hold</th><th><span class="unseen">Order</span></th></tr></thead>
    <tbody>${sectionKeys().map(sectionRow)}</tbody></table></div>
  <div class="toolbar"><button class="button small" data-act="to-cadd">+ Custom section</button>
    <button class="button small" data-act="to-reset">Reset order and names</button></div>`
}

function scopeForm(): Html {
  const { scope, pack, system, drawings } = chosen
  const pick = (name: keyof ScopeChoice, choices: Html) =>
    html`<select data-input="to-scope" data-k="${name}">${choices}</select>`
  const packs = mine('testPacks').map(
    ({ id, number, system }) => [id, [number, system].filter(Boolean).join(' — ')] as const,
  )
  const systems = [...new Set(pWelds().map(({ system = '' }) => system))].filter(Boolean).sort()
  return html`<div class="fields">
    ${field('Package covers', pick('scope', options(SCOPES, scope)), true)}
    ${scope === 'pack' && field('Test pack', pick('pack', options([['', ''], ...packs], packs.some(([id]) => id === pack) ? pack : '')), true)}
    ${scope === 'system' && field('System', pick('system', options(['', ...systems], systems.includes(system) ? system : '')), true)}
    ${scope === 'drawings' && field('Drawings (comma separated)', html`<input data-input="to-scope" data-k="drawings" value="${drawings}">`, true)}
  </div>`
}

const checkRow = (check: CompletenessCheck, at: number): Html => {
  const { label, total, missing } = check
  const met =
    total === undefined ? '' : `${(total - missing.length).toLocaleString('en')}/${total.toLocaleString('en')}`
  return html`<tr><td>${label}</td><td class="number">${met}</td><td>${
    missing.length > 0
      ? html`<button type="button" class="tag bad" data-act="to-missing" data-v="${at}">${missing.length.toLocaleString('en')} missing</button>`
      : html`<span class="tag good">✓</span>`
  }</td></tr>`
}

/** Welds show in the weld log, where they are worked through. */
function showMissing(at: number): void {
  const { label, missing } = completeness()[at]!
  if (missing[0]?.opens?.[0] === 'open-weld') {
    const welds = weldsById()
    return openWelds(
      'Missing',
      `${label} — ${scopeNow().label}`,
      missing.flatMap(({ opens }) => welds.get(opens?.[1] ?? '') ?? []),
    )
  }
  void modal(() => ({
    title: `${label}: ${missing.length.toLocaleString('en')} missing`,
    body: html`<p class="missing">${missing.map(missingLink)}</p>`,
    foot: html`<button class="button main-action" data-act="close-modal" autofocus>Close</button>`,
  }))
}

const missingLink = ({ name, opens }: Missing): Html =>
  opens
    ? html`<button type="button" class="link" data-act="open-use" data-v="${opens[0]}" data-id="${opens[1]}">${name}</button> `
    : html`<span>${name}</span> `

function sectionRow(key: string, at: number, keys: readonly string[]): Html {
  const own = customSection(key)
  const isIn = !chosen.without.has(key)
  const button = (action: string, label: string, title: string, isOff = false, step = '') =>
    html`<button type="button" class="button small" data-act="${action}" data-k="${key}" data-v="${step}" title="${title}" ${isOff && html`disabled`}>${label}</button>`
  return html`<tr id="section-${key}"><td><input type="checkbox" data-input="to-tick" data-k="${key}" ${isIn && html`checked`} aria-label="In the book"></td>
    <td>${at + 1}</td>
    <td><input data-input="to-name" data-k="${key}" value="${own ? own.title : layout().names[key]}" placeholder="${defaultName(key)}" aria-label="Name of the section"></td>
    <td class="muted wrap">${isIn ? holds(key) : 'left out'}</td>
    <td><span class="row-buttons-in-line">${
      key === COVER
        ? html`<span class="muted">always first</span>`
        : html`${button('to-move', '↑', 'Move up', at === 1, '-1')}${button('to-move', '↓', 'Move down', at === keys.length - 1, '1')}${
            own &&
            html`${button('to-cfiles', 'Files…', 'Introduction and documents')}${button('to-cdel', '✕', 'Remove this section')}`
          }`
    }</span></td></tr>`
}

/** "214 welds · 31 filed documents" */
function holds(key: string): Value {
  if (key === COVER) return 'contents with page numbers, open items, acceptance'
  const own = customSection(key)
  const parts = own ? customParts(own) : partsOf(key)
  if (parts.length === 0) return own ? 'no documents yet: not in the book' : 'nothing in this scope: not in the book'
  const docs = parts.reduce((sum, part) => sum + part.docs.length, 0)
  const intro = own && parts[0]?.page && 'with an introduction page'
  return [parts[0]?.holds, docs > 0 && plural(docs, 'filed document'), intro].filter(Boolean).join(' · ')
}

/** The figures follow once the typing pauses. */
const PAUSE_MS = 350
let pause: ReturnType<typeof setTimeout> | undefined

function changeScope({ dataset, value }: HTMLInputElement): void {
  Object.assign(chosen, { [dataset.k ?? '']: value })
  clearTimeout(pause)
  pause = setTimeout(render, PAUSE_MS)
}

function rename({ dataset, value }: HTMLInputElement): void {
  const { k = '' } = dataset
  const name = value.trim()
  const own = customSection(k)
  if (own) own.title = name || own.title
  else if (name) layout().names[k] = name
  else delete layout().names[k]
  persist(proj())
}

async function signOff(): Promise<void> {
  const { label, welds } = scopeNow()
  const open = completeness().filter(({ missing }) => missing.length > 0).length
  await signFlow({
    ...{ type: 'turnover', id: signedId() },
    extra: { project: proj().id, scope: label, welds: welds.length, date: today() },
    meaning: `Turnover package reviewed and issued — ${label}`,
    noteLabel: 'Comment / exceptions',
    note: open > 0 ? `${plural(open, 'completeness item')} open at issue` : '',
  })
}

export function installTurnoverScreen(): void {
  EXT.views.turnover = {
    draw: turnoverView,
    ...{ label: 'Turnover package', icon: 'turnover', section: 'Field QC', place: 80 },
  }
  EXT.projects.push(({ settings }) => {
    settings.turnover ??= { order: [], names: {}, custom: [] }
    settings.turnover.order ??= []
    settings.turnover.names ??= {}
    settings.turnover.custom ??= []
  })
  EXT.actions['to-missing'] = ({ dataset }) => showMissing(Number(dataset.v))
  EXT.actions['to-sign'] = signOff
  EXT.actions['to-move'] = ({ dataset }) => {
    layout().order = moved(sectionKeys(), dataset.k ?? '', Number(dataset.v))
    commit(proj())
  }
  EXT.actions['to-reset'] = () => {
    Object.assign(layout(), { order: [], names: {} })
    commit(proj())
  }
  EXT.inputs['to-scope'] = changeScope
  EXT.inputs['to-name'] = rename
  EXT.inputs['to-tick'] = ({ dataset, checked }) => {
    chosen.without[checked ? 'delete' : 'add'](dataset.k ?? '')
    render()
  }
}
