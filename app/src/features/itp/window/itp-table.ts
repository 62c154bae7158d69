// The activities of a plan as a table that is edited in place, with the mouse or the keyboard alone.
import { plural } from '../../../base/kernel/common/text.ts'
import { shortcuts } from '../../../base/kernel/window/commands.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $ } from '../../../base/page/dom.ts'
import { options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { type ItpRecord, type ItpRow, POINT_NAMES, POINTS } from '../common/records.ts'
import { moveRow, moveSection, newSectionName, type Section, sectionsOf } from '../common/sections.ts'
import { dragHandle, dropPlace } from './drag-rows.ts'
import { isEditable, itpById, onRows } from './itp-state.ts'

/** Columns of text, as they stand in the table. The points of the three parties follow the activity. */
const TEXTS = [
  ['notice', 'Notice'],
  ['specRef', 'Spec ref'],
  ['criteria', 'Acceptance criteria'],
  ['record', 'Verifying record'],
  ['extent', 'Extent'],
  ['codeRef', 'Code ref'],
] as const
/**
 * The keys name the fields of a row that activityRow reads and the itp-cell input writes, so a key
 * must match its field exactly.
 */
const PARTIES = [
  ['qc', 'QC'],
  ['client', 'Client'],
  ['tpi', '3rd party'],
] as const

/**
 * A source that isn't listed here is shown by activityRow as it stands.
 */
const SOURCE_TAG: Readonly<Record<string, string>> = {
  spec: 'client spec',
  code: 'code minimum',
  standard: 'good practice',
  client: 'added by client',
  added: 'added by QC',
}

/** While a section's name is typed, its rows stay together and apart from others that have the name already. */
let renamed: ReadonlySet<string> = new Set()

/**
 * Sections aren't stored; sectionsOf derives them from the rows each time the table is drawn. It
 * gets the rows in renamed as well, so that a half-typed name doesn't merge two sections under the
 * user's cursor. Numbers come from positions: the third row of the second section is 2.3.
 */
export function itpTable(itp: ItpRecord): Html {
  const canEdit = isEditable(itp)
  const sections = sectionsOf(itp.rows, renamed)
  const legend = Object.entries(POINT_NAMES).map(([point, name], at) => html`${at > 0 && ' · '}<b>${point}</b> ${name}`)
  // The bar names its place in two ways: data-s is the section it follows, the drop place is the
  // gap, one higher. With three sections the bars carry -1, 0, 1 and 2 for the gaps 0 to 3. The 13
  // columns are number, activity, three parties, six texts, source and buttons.
  const insertBar = (after: number) =>
    canEdit &&
    html`<tr class="insert-section" ${dropPlace('gap', after + 1)}><td colspan="13"><button class="link" data-act="itp-sec-add" data-s="${after}">+ Insert a section here</button></td></tr>`
  return html`<p class="between">${legend}. ${
    canEdit
      ? 'Edit any cell; rename, move or insert sections with the section bars, or drag sections and activities into place. Nothing is sent until you email it.'
      : 'Issued and approved revisions are locked — start a new revision to change it.'
  }</p>
  <div class="table-box long itp-table"><table class="${canEdit && 'grid'}"><thead><tr><th>#</th><th>Activity</th>${PARTIES.map(([, label]) => html`<th>${label}</th>`)}
      ${TEXTS.map(([, label]) => html`<th>${label}</th>`)}<th>Source</th>${canEdit && html`<th><span class="unseen">Move, insert, delete</span></th>`}</tr></thead>
    <tbody>${insertBar(-1)}${sections.map(
      (section, at) =>
        html`${sectionBar(itp, section, at, sections.length)}${itp.rows
          .slice(section.start, section.end)
          .map((row, place) => activityRow(row, `${at + 1}.${place + 1}`, canEdit))}${insertBar(at)}`,
    )}</tbody></table></div>
  ${
    canEdit &&
    html`<div class="buttons between"><button class="button small" data-act="itp-sec-add" data-s="${sections.length - 1}">+ Add a section at the end</button>
      <button class="button small" data-act="itp-add">+ Add activity at the end</button></div>`
  }`
}

/**
 * The buttons carry the section's position in data-s, while the name field carries the ids of its
 * rows in data-ids. Renaming thus reaches exactly the rows that were drawn under the bar, whatever
 * name they have by then.
 */
function sectionBar(itp: ItpRecord, { name, start, end }: Section, at: number, count: number): Html {
  const canEdit = isEditable(itp)
  // The itp-section input splits this list at the spaces, and itp-sec-add finds the field of a new
  // section by it, so the separator must stay the same in all three places.
  const ids = itp.rows.slice(start, end).map(({ id }) => id)
  const activities = plural(ids.length, 'activity', 'activities')
  const button = (action: string, label: string, sign: string, isOff = false) =>
    html`<button class="button small quiet" data-act="${action}" data-s="${at}" title="${label}" aria-label="${label}" ${isOff && html`disabled`}>${sign}</button>`
  // A locked table has no column of buttons: 1 and 11 make its 12 columns, against 1 and 12 when
  // it can be edited.
  if (!canEdit)
    return html`<tr class="section-bar"><td>${at + 1}</td><td colspan="11"><b>${name || 'General'}</b> <span class="muted">${activities}</span></td></tr>`
  return html`<tr class="section-bar" ${dropPlace('section', at)}><td>${dragHandle('Drag to move this section')}${at + 1}</td>
    <td colspan="12"><div class="line-up"><input data-input="itp-section" data-ids="${ids.join(' ')}" value="${name}" placeholder="Section name (e.g. Receiving inspection)" aria-label="Name of section ${at + 1}" autocomplete="off">
      <span class="muted">${activities}</span>
      ${button('itp-sec-up', 'Move section up', '↑', at === 0)}${button('itp-sec-down', 'Move section down', '↓', at === count - 1)}
      <button class="button small quiet" data-act="itp-sec-row" data-s="${at}" title="Add an activity at the end of this section">+ Activity</button>
      ${button('itp-sec-del', 'Delete this section', '✕')}</div></td></tr>`
}

/**
 * The row's id lets focusIn and the key handler find it again after a redraw; data-id leads the
 * actions and inputs back to the record. Both must stay on the tr.
 */
function activityRow(row: ItpRow, step: string, canEdit: boolean): Html {
  const { id, source, comments, clientComments, clientChanged } = row
  const text = (key: 'activity' | (typeof TEXTS)[number][0], label: string) =>
    canEdit
      ? html`<textarea data-input="itp-cell" data-k="${key}" rows="2" aria-label="${label} of ${step}">${row[key]}</textarea>`
      : row[key]
  // In a locked plan the choice is still drawn, but disabled, whereas the texts become plain text.
  const point = (key: (typeof PARTIES)[number][0], label: string) =>
    html`<td><select data-input="itp-cell" data-k="${key}" aria-label="${label} point of ${step}" ${!canEdit && html`disabled`}>${options(POINTS, row[key])}</select></td>`
  const button = (action: string, label: string, sign: string) =>
    html`<button class="button small quiet" data-act="${action}" title="${label}" aria-label="${label}">${sign}</button>`
  return html`<tr id="itp-${id}" data-id="${id}" class="${clientChanged && 'picked'}" ${canEdit && dropPlace('row', id)}>
    <td>${canEdit && dragHandle('Drag to move')}${step}</td>
    <td class="wrap">${text('activity', 'Activity')}</td>${PARTIES.map(([key, label]) => point(key, label))}
    ${TEXTS.map(
      ([key, label]) =>
        html`<td class="wrap">${text(key, label)}${key === 'criteria' && clientComments && html`<div class="small">Client: ${clientComments}</div>`}</td>`,
    )}
    <td class="wrap"><span class="tag ${source === 'client' && 'warn'}">${SOURCE_TAG[source] ?? source}</span>${comments && html`<div class="muted small">${comments}</div>`}</td>
    ${
      canEdit &&
      html`<td><div class="row-buttons">${button('itp-up', 'Move up (into the section above when it is the first)', '↑')}${button('itp-down', 'Move down (into the section below when it is the last)', '↓')}
        ${button('itp-add', 'Insert an activity below, in this section', '+')}${button('itp-del', 'Delete', '✕')}</div></td>`
    }</tr>`
}

/**
 * The phase puts the row into a section, so callers pass the name of the section it should join.
 * Step 0 is a placeholder: onRows numbers the rows before it stores them.
 */
const blankAct = (phase: string): ItpRow => ({
  id: `a-${uid()}`,
  step: 0,
  phase,
  activity: '',
  specRef: '',
  codeRef: '',
  criteria: '',
  record: '',
  extent: '',
  notice: '',
  qc: 'I',
  client: '',
  tpi: '',
  source: 'added',
  comments: '',
})

/**
 * Gives -1 for a button outside the rows, such as the one that adds an activity at the end.
 */
const rowAt = (rows: readonly ItpRow[], element: HTMLElement): number =>
  rows.findIndex(({ id }) => id === element.closest('tr')?.dataset.id)

/** Puts the keyboard where the work goes on; a moved row would lose it. */
function focusIn(id: string, field = 'activity'): void {
  // Finds nothing when the row isn't on screen; the calls below then do nothing.
  const element = $(`#itp-${id} [data-k="${field}"]`)
  element?.focus()
  element?.scrollIntoView({ block: 'nearest' })
}

/**
 * The handlers return a new list, or undefined to leave the plan as it is. onRows does the rest:
 * it checks that the plan can be edited, numbers the rows and commits.
 */
function installRowActions(): void {
  for (const [name, by] of [
    ['itp-up', -1],
    ['itp-down', 1],
  ] as const)
    onRows(name, (rows, element) => {
      // The position is taken before the move. The timer reads the id from the old list and runs
      // after onRows has committed, so it looks for the button in the row's new place.
      const at = rowAt(rows, element)
      // Where it lands, the same button goes on.
      setTimeout(() => $(`#itp-${rows[at]?.id} [data-act=${name}]`)?.focus())
      return moveRow(rows, at, by)
    })
  onRows('itp-add', (rows, element) => {
    const at = rowAt(rows, element)
    // Without a row the new one goes to the end: of 16 rows the last has index 15, and the
    // insertion is at 16. In an empty plan above is -1, the phase is empty and the insertion is at
    // 0.
    const above = at < 0 ? rows.length - 1 : at
    const added = blankAct(rows[above]?.phase ?? '')
    setTimeout(focusIn, 0, added.id)
    return rows.toSpliced(above + 1, 0, added)
  })
  onRows('itp-del', (rows, element) => {
    const at = rowAt(rows, element)
    if (at < 0) return undefined
    // The undo is taken while the plan still holds the row, and after the check above, so that a
    // click that finds no row leaves no undo behind.
    takeUndo('ITP activity deleted')
    showUndo('ITP activity deleted')
    return rows.toSpliced(at, 1)
  })
}

function installSectionActions(): void {
  const onSection = (name: string, change: (rows: ItpRow[], section: number) => ItpRow[] | undefined) =>
    onRows(name, (rows, element) => change(rows, Number(element.dataset.s)))
  // The target is a gap, numbered as in the insert bars, where gap n lies above section n. Section
  // 1 goes up into gap 0 and down into gap 3, beneath section 2; gap 2 would be its own lower
  // edge.
  onSection('itp-sec-up', (rows, section) => moveSection(rows, section, section - 1))
  onSection('itp-sec-down', (rows, section) => moveSection(rows, section, section + 2))
  onSection('itp-sec-add', (rows, section) => {
    const added = blankAct(newSectionName(rows))
    // The new section has a single row, so its data-ids is just that id. The name is selected so
    // that typing replaces it.
    setTimeout(() => $<HTMLInputElement>(`[data-input=itp-section][data-ids="${added.id}"]`)?.select(), 0)
    // -1 comes from the bar above the first section, or from the button at the end of an empty
    // plan, and inserts at 0. A position without a section falls back to the end of the rows.
    return rows.toSpliced(section < 0 ? 0 : (sectionsOf(rows)[section]?.end ?? rows.length), 0, added)
  })
  onSection('itp-sec-row', (rows, at) => {
    const section = sectionsOf(rows)[at]
    if (!section) return undefined
    const added = blankAct(section.name)
    setTimeout(focusIn, 0, added.id)
    // The end is exclusive, so it is also the index at which a row becomes the last of its
    // section.
    return rows.toSpliced(section.end, 0, added)
  })
  onSection('itp-sec-del', (rows, at) => {
    const section = sectionsOf(rows)[at]
    if (!section) return undefined
    takeUndo('ITP section deleted')
    showUndo('ITP section deleted')
    return rows.toSpliced(section.start, section.end - section.start)
  })
}

/** Alt with an arrow moves the activity in use, Ctrl+Enter adds one below it. */
function watchKeys(): void {
  shortcuts.push(
    { place: 62, keys: ['Alt', '↑', '↓'], meaning: 'Move an activity of an ITP up or down' },
    { place: 64, keys: ['Ctrl', 'Enter'], meaning: 'Add an activity to an ITP, below the one in use' },
  )
  document.addEventListener('keydown', event => {
    const field = event.target as HTMLElement
    // Section bars have no id, so the keys do nothing while a section name is edited.
    const id = field.closest<HTMLElement>('.itp-table tr[id]')?.dataset.id
    const itp = itpById()
    if (!id || !itp || !isEditable(itp)) return
    // The result is -1 or 1 for Alt with an arrow up or down, and otherwise false or undefined,
    // which leads on to the test for Enter.
    const by = event.altKey && { ArrowUp: -1, ArrowDown: 1 }[event.key]
    if (by) {
      itp.rows = moveRow(
        itp.rows,
        itp.rows.findIndex(row => row.id === id),
        by as 1 | -1,
      )
      commit(itp)
      // The keyboard returns to the same column of the moved row. A button has no data-k, and then
      // the activity field is taken.
      focusIn(id, field.dataset.k)
    } else if (event.key === 'Enter' && (event.ctrlKey || event.metaKey)) $(`#itp-${id} [data-act=itp-add]`)?.click()
    else return
    // Reached just for keys handled here; the others return above and keep their usual effect in
    // the field.
    event.preventDefault()
  })
}

/**
 * To be called once: a second call would register the document listeners again, and one Alt+arrow
 * would then move a row twice.
 */
export function installItpTable(): void {
  installRowActions()
  installSectionActions()
  watchKeys()
  EXT.inputs['itp-cell'] = field => {
    const itp = itpById()
    const row = itp?.rows.find(({ id }) => id === field.closest('tr')?.dataset.id)
    if (!itp || !row || !isEditable(itp)) return
    // The field's data-k is the name of the property that is written. The row is looked up by id
    // on each input, so typing into a row that is gone or locked changes nothing.
    Object.assign(row, { [field.dataset.k ?? '']: field.value })
    persist(itp)
  }
  EXT.inputs['itp-section'] = field => {
    const itp = itpById()
    if (!itp || !isEditable(itp)) return
    // Set before the phases change, so that a redraw in the middle of typing still keeps these
    // rows as a section of their own.
    renamed = new Set(field.dataset.ids?.split(' '))
    for (const row of itp.rows) if (renamed.has(row.id)) row.phase = field.value
    persist(itp)
  }
  // A section with the name of its neighbour joins it once the name is typed.
  document.addEventListener('focusout', event => {
    if (renamed.size === 0 || !(event.target as HTMLElement).matches('[data-input=itp-section]')) return
    // Cleared before the commit, so that the next drawing groups by name alone and equal
    // neighbours join. The commit waits for a timer, so it doesn't run in the middle of the focus
    // change.
    renamed = new Set()
    setTimeout(commit)
  })
}
