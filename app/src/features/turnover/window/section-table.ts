// The sections of the book in their order, with what each will hold: ticked, named and moved by the user.
import { plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, render } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { COVER, moved } from '../common/layout.ts'
import { customParts } from './assemble.ts'
import { chosen, customSection, defaultName, layout, partsOf, sectionKeys } from './turnover-state.ts'

export const sectionTable = (): Html => html`<div class="table-box"><table class="book-sections">
    <thead><tr><th>In</th><th>#</th><th>Section (as shown in the package)</th><th>What it will hold</th><th><span class="unseen">Order</span></th></tr></thead>
    <tbody>${sectionKeys().map(sectionRow)}</tbody></table></div>`

/**
 * Called by map, so `at` is the place in the whole order and `keys` is that order. The cover takes
 * place 0, which is why "up" is already off at 1: nothing may move above the cover.
 */
function sectionRow(key: string, at: number, keys: readonly string[]): Html {
  const own = customSection(key)
  const isIn = !chosen.without.has(key)
  const button = (action: string, label: string, title: string, isOff = false, step = '') =>
    html`<button type="button" class="button small" data-act="${action}" data-k="${key}" data-v="${step}" title="${title}" ${isOff && html`disabled`}>${label}</button>`
  return html`<tr id="section-${key}"><td><input type="checkbox" data-input="to-tick" data-k="${key}" ${isIn && html`checked`} aria-label="In the book"></td>
    <td>${at + 1}</td>
    <td><input data-input="to-name" data-k="${key}" value="${own ? own.title : layout().names[key]}" placeholder="${defaultName(key)}" aria-label="Name of the section"></td>
    <td class="muted wrap">${isIn ? holds(key) : 'left out'}</td>
    <td><span class="inline-buttons">${
      key === COVER
        ? html`<span class="muted">always first</span>`
        : html`${button('to-move', '↑', 'Move up', at === 1, '-1')}${button('to-move', '↓', 'Move down', at === keys.length - 1, '1')}${
            own &&
            html`${button('to-cfiles', 'Files…', 'Introduction and documents')}${button('to-cdel', '✕', 'Remove this section')}`
          }`
    }</span></td></tr>`
}

/** "214 welds · 31 filed documents" */
function holds(key: string): string {
  // The cover has to be answered first, as it is neither a custom section nor looked up in
  // TO_SECTIONS.
  if (key === COVER) return 'contents with page numbers, open items, acceptance'
  const own = customSection(key)
  const parts = own ? customParts(own) : partsOf(key)
  if (parts.length === 0) return own ? 'no documents yet: not in the book' : 'nothing in this scope: not in the book'
  // The documents of all parts are added up, but the words before them come from the first part
  // alone. Parts with 2 and 3 documents give "5 filed documents"; with none, the `false` is
  // filtered out together with its dot.
  const docs = parts.reduce((sum, part) => sum + part.docs.length, 0)
  const intro = own && parts[0]?.page && 'with an introduction page'
  return [parts[0]?.holds, docs > 0 && plural(docs, 'filed document'), intro].filter(Boolean).join(' · ')
}

/**
 * An emptied name means something different for each kind. A custom section has no default to go
 * back to and keeps its last title; for the others the entry is deleted, so that the field is
 * blank again and shows the default name as its placeholder.
 */
function rename({ dataset, value }: HTMLInputElement): void {
  const { k = '' } = dataset
  const name = value.trim()
  const own = customSection(k)
  if (own) own.title = name || own.title
  else if (name) layout().names[k] = name
  else delete layout().names[k]
  persist(proj())
}

export function installSectionTable(): void {
  // Starts from the full list of keys and not from the saved order, which is empty until the first
  // move. The step comes as the text "-1" or "1".
  EXT.actions['to-move'] = ({ dataset }) => {
    layout().order = moved(sectionKeys(), dataset.k ?? '', Number(dataset.v))
    commit(proj())
  }
  // The custom sections stay, with their titles and documents, since these are kept in `custom`.
  EXT.actions['to-reset'] = () => {
    Object.assign(layout(), { order: [], names: {} })
    commit(proj())
  }
  EXT.inputs['to-name'] = rename
  // `without` lists what is unticked, hence ticking deletes. It is not part of the project, so a
  // redraw is enough to change the row to "left out" or back.
  EXT.inputs['to-tick'] = ({ dataset, checked }) => {
    chosen.without[checked ? 'delete' : 'add'](dataset.k ?? '')
    render()
  }
}
