// The library of codes: editions, requirements in short, and the user's own changes to both.
import { db } from '../../kernel/window/database.ts'
import { today, uid } from '../../kernel/window/ids.ts'
import { qc } from '../../kernel/window/qc.ts'
import { type FieldDef, fieldsHtml } from '../../kernel/window/record-editor.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { commit, render } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { askConfirm, cancelButton, closeModal, modal } from '../../page/dialogs.ts'
import { formData, part } from '../../page/dom.ts'
import { fieldError } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { showFailure, showUndo, toast } from '../../page/toast.ts'
import { withUnit } from '../common/codes/in-force.ts'
import { patternOf } from '../common/codes/library.ts'
import {
  type CodeLibEdits,
  type CodeRecord,
  PROVISION_TOPICS,
  PROVISION_UNITS,
  type Provision,
} from '../common/codes/records.ts'
import { libraryFile, mergedLibrary } from '../common/codes/share-library.ts'
import { gov, lib } from './code-hooks.ts'

/**
 * Id of the code whose requirements are unfolded, or '' when none is. One string holds it, so
 * opening a second card folds the first.
 */
let open = ''

/**
 * Draws one card per code from the merged library, so built-in codes and the user's own appear
 * alike. Each button only names an action in data-act; installCodesLibrary binds those names to
 * the functions below.
 */
export function codesLibrary(): Html {
  const { codes } = lib()
  return html`<p class="between">The library holds each code's current edition and a short summary of each minimum requirement with its clause number, not the code's text. Read a summary against the edition that you purchased. Items marked “confirm in code” were not compared with a public source. Edit values where your edition or the contract's differs, and share your updates by export and import.</p>
  <div class="buttons between"><button class="button" data-act="lib-add-code">Add code or standard</button>
    <button class="button" data-act="lib-export">Export library updates</button>
    <button class="button" data-act="lib-import">Import library updates</button>
    <button class="button danger" data-act="lib-reset">Reset to built-in library</button></div>
  ${codes.map(codeCard)}`
}

/**
 * The requirement count comes from the merged library, while the table itself is drawn only for
 * the card whose id equals `open`. Parts of the subtitle that are empty, such as a missing
 * publication date, are filtered out so that no stray separator is left.
 */
function codeCard(code: CodeRecord): Html {
  const { id, name, title, edition, published, kind, note, custom } = code
  const provisions = lib().provisions.filter(provision => provision.code === id)
  const about = [
    `Edition ${edition}`,
    published && `published ${published}`,
    kind,
    `${provisions.length} requirement(s)`,
    custom && 'added by you',
  ]
  return html`<section class="card tight between"><div class="line">
      <div><b>${name}</b> ${title} ${gov().includes(id) && html`<span class="tag good">governs this project</span>`}
        <p class="muted">${about.filter(Boolean).join(' · ')}</p>${note && html`<p class="muted">${note}</p>`}</div>
      <div class="buttons"><button class="button small" data-act="lib-edit-code" data-id="${id}">Edit edition</button>
        <button class="button small" data-act="lib-open" data-id="${id}" aria-expanded="${String(open === id)}">${open === id ? 'Hide' : 'Requirements'}</button></div>
    </div>${open === id && provisionTable(id, provisions)}</section>`
}

/**
 * Takes the code's id besides its requirements because the add button must carry it even when the
 * list is empty. A value is compared with null, not tested for truth, so that a minimum of 0 is
 * still printed.
 */
const provisionTable = (
  code: string,
  provisions: readonly Provision[],
): Html => html`<table><thead><tr><th>Clause</th><th>Requirement</th><th>Value</th><th>Source</th><th><span class="unseen">Edit</span></th></tr></thead>
  <tbody>${provisions.map(
    ({
      id,
      clause,
      service,
      title,
      summary,
      value,
      unit,
      verified,
      edited,
    }) => html`<tr><td>${clause}${service && html`<div class="muted small">${service}</div>`}</td>
      <td class="wrap"><b>${title}.</b> ${summary}</td><td>${value !== null && withUnit(value, unit)}</td>
      <td>${
        verified
          ? html`<span class="tag good" title="Checked against public sources ${lib().asOf}">checked</span>`
          : html`<span class="tag" title="Not checked against a public source — read the clause in your copy of the code">confirm in code</span>`
      } ${edited && html`<span class="tag warn">edited</span>`}</td>
      <td><button class="button small" data-act="lib-edit-prov" data-id="${id}">Edit</button></td></tr>`,
  )}</tbody></table>
  <p class="line"><button class="button small" data-act="lib-add-prov" data-id="${code}">+ Add requirement</button></p>`

/** With every member that a change needs. */
function edits(): CodeLibEdits &
  Required<Omit<CodeLibEdits, 'asOf'>> & { added: Required<NonNullable<CodeLibEdits['added']>> } {
  // Missing members are filled in and the result is stored back in db before it is returned.
  // Callers can therefore push to its lists or assign to its keys, and the change lands in the
  // database. Without the write-back, the first edit to an empty library would go to an object
  // that nobody keeps.
  const { codes = {}, provisions = {}, added, removed = [], asOf } = db.codeLibEdits ?? {}
  const all = {
    codes,
    provisions,
    added: { codes: added?.codes ?? [], provisions: added?.provisions ?? [] },
    removed,
    ...(asOf && { asOf }),
  }
  db.codeLibEdits = all
  return all
}

/**
 * What one kind of entry supplies to the shared dialog: its fields, the values to begin with and
 * how to store them.
 */
interface Editor<Item> {
  title: string
  fields: readonly FieldDef<Item>[]
  item: Partial<Item>
  /** Answers the field and what is wrong with it; nothing once it is stored. */
  save: (values: Record<string, string>) => [field: keyof Item & string, error: string] | undefined
  /**
   * Absent where the entry cannot be deleted; the dialog then shows no Delete button.
   */
  remove?: () => void
}

/**
 * Handlers of the dialog opened last. The lib-save and lib-remove actions are registered once and
 * reach the current entry through this variable, so each call of edit replaces it.
 */
let editor: { save: () => void; remove: () => void } | undefined

/**
 * Opens the dialog for any kind of entry and keeps its closures in `editor`. Submitting the form
 * and pressing Save both run lib-save. A save that answers with a field and a message leaves the
 * dialog open and commits nothing; otherwise the dialog closes and the change is committed.
 */
function edit<Item>({ title, fields, item, save, remove }: Editor<Item>): void {
  editor = {
    save() {
      const form = part<HTMLFormElement>('libraryForm')
      const wrong = save(formData(form) as Record<string, string>)
      if (wrong) return fieldError(form, ...wrong)
      closeModal()
      commit()
    },
    // The undo point is taken before the entry is removed, since it has to capture the library
    // with the entry still in it. The offer to undo follows once the removal is committed.
    remove() {
      closeModal()
      takeUndo('Removed from the library')
      remove?.()
      commit()
      showUndo('Removed from the library')
    },
  }
  void modal(() => ({
    title,
    body: html`<form class="fields" id="libraryForm" data-draft data-submit="lib-save">${fieldsHtml(fields, item)}</form>`,
    foot: html`${remove && html`<button class="button danger apart" data-act="lib-remove">Delete</button>`}${cancelButton}
      <button class="button main-action" data-act="lib-save" form="libraryForm">Save</button>`,
  }))
}

const KINDS = [
  'Piping',
  'Pressure vessels',
  'Structural',
  'Pipeline',
  'Welding qualification',
  'NDE',
  'NDE personnel',
  'Inspection',
  'Coatings',
  'Quality system',
  'Other',
]

const NEW_CODE: readonly FieldDef<CodeRecord>[] = [
  { k: 'name', label: 'Name (e.g. API 570)' },
  { k: 'edition', label: 'Edition' },
  { k: 'title', label: 'Title', full: true },
  { k: 'kind', label: 'Kind', type: 'select', options: KINDS },
  { k: 'published', label: 'Published' },
]

/**
 * Name and title are left out, so an existing code can change only in these three fields.
 */
const EDITION: readonly FieldDef<CodeRecord>[] = [
  { k: 'edition', label: 'Edition' },
  { k: 'published', label: 'Published' },
  { k: 'note', label: 'Note (e.g. contract edition, next revision)', type: 'textarea', full: true },
]

/**
 * The keys match the names that cleanProv reads from the form. The empty first options let a
 * requirement have no subject or no fluid service.
 */
const PROV_DEFS: readonly FieldDef<Provision>[] = [
  { k: 'clause', label: 'Clause / paragraph' },
  { k: 'title', label: 'Title' },
  { k: 'summary', label: 'Requirement (your summary, not code text)', type: 'textarea', full: true },
  { k: 'topic', label: 'Subject', type: 'select', options: ['', ...PROVISION_TOPICS] },
  {
    k: 'service',
    label: 'Fluid service (NDE extent)',
    type: 'select',
    options: ['', 'Normal', 'Category D', 'Category M', 'Severe cyclic', 'High pressure'],
  },
  { k: 'value', label: 'Value (number, optional)' },
  { k: 'unit', label: 'Unit' },
]

/**
 * Only the name is required. It also yields the pattern stored with the code. Setting `open` to
 * the new id unfolds the new card, where its first requirement can be added.
 */
const addCode = (): void =>
  edit<CodeRecord>({
    title: 'Add code or standard',
    fields: NEW_CODE,
    item: { kind: 'Other' },
    save(values) {
      const { name = '', edition = '', title = '', kind = '', published = '' } = values
      if (!name) return ['name', 'Name is required']
      const code = { id: `u-${uid()}`, name, edition, title, kind, published, note: '', pattern: patternOf(name) }
      edits().added.codes.push(code)
      open = code.id
      return undefined
    },
  })

/**
 * Stores the form's values under the code's id, beside the library and not in it, for built-in and
 * added codes alike. Delete is offered only for codes that the user added.
 */
function editCode(id: string): void {
  const code = lib().codes.find(code => code.id === id)
  if (!code) return
  edit<CodeRecord>({
    title: `${code.name} — edition`,
    fields: EDITION,
    item: code,
    // The values are edition, published and note, the fields of EDITION.
    save(values) {
      edits().codes[id] = values
      return undefined
    },
    ...(code.custom && { remove: () => removeCode(id) }),
  })
}

/**
 * Takes the code's added requirements with it and strikes its id from the governing codes of every
 * project, not just the open one. Otherwise projects would go on listing an id that the library no
 * longer has.
 */
function removeCode(id: string): void {
  const { added } = edits()
  added.codes = added.codes.filter(code => code.id !== id)
  added.provisions = added.provisions.filter(provision => provision.code !== id)
  for (const project of db.projects)
    project.governingCodes = project.governingCodes?.filter(other => other !== id) ?? []
}

const REQUIRED = 'Clause and requirement are required'

/** Values are typed as text; the subject tells unit and stricter direction. */
function cleanProv(values: Record<string, string>): Omit<Provision, 'id' | 'code'> | undefined {
  // Answers undefined when clause or summary is empty, and the callers turn that into a message at
  // the field.
  const { clause = '', title = '', summary = '', topic = '', service = '', value = '', unit = '' } = values
  if (!clause || !summary) return undefined
  const usual = PROVISION_UNITS[topic]
  // Number('') is 0, so an empty field is made NaN first and ends as null, meaning no value. Thus
  // '0.125' is stored as 0.125 and '0' as 0, while '' and '1/8' both become null.
  const number = value === '' ? Number.NaN : Number(value)
  // A typed unit wins over the subject's usual one. `verified` is false whatever it was before, so
  // a built-in requirement shows “confirm in code” once it has been edited.
  return {
    clause,
    title,
    summary,
    topic,
    ...(service && { service }),
    value: Number.isFinite(number) ? number : null,
    unit: unit || (usual?.unit ?? ''),
    ...(usual && { better: usual.better }),
    verified: false,
    check: true,
  }
}

const addProvision = (code: string): void =>
  edit<Provision>({
    title: 'Add requirement',
    fields: PROV_DEFS,
    item: { topic: 'other' },
    // The clause is checked first: with both fields empty the message stands at the clause, and
    // with only the summary empty it stands at the summary.
    save(values) {
      const provision = cleanProv(values)
      if (!provision) return [values.clause ? 'summary' : 'clause', REQUIRED]
      edits().added.provisions.push({ id: `u-${uid()}`, code, ...provision })
      return undefined
    },
  })

/**
 * Requirements of the user's own are changed in the list of additions. Built-in ones are never
 * altered themselves: a replacement is kept under their id.
 */
function editProvision(id: string): void {
  const provision = lib().provisions.find(provision => provision.id === id)
  if (!provision) return
  const { code, clause, custom } = provision
  edit<Provision>({
    title: `${lib().codes.find(({ id }) => id === code)?.name ?? ''} ${clause}`,
    fields: PROV_DEFS,
    item: provision,
    save(values) {
      const changed = cleanProv(values)
      if (!changed) return [values.clause ? 'summary' : 'clause', REQUIRED]
      // The form has no fields for id and code, so both are put back here.
      const whole = { id, code, ...changed }
      const all = edits()
      if (custom) all.added.provisions = all.added.provisions.map(other => (other.id === id ? whole : other))
      else all.provisions[id] = whole
      return undefined
    },
    // A requirement of the user's own leaves the list. A built-in one cannot, so its id is noted
    // as removed, and the Set keeps an id from being noted twice.
    remove() {
      const all = edits()
      if (custom) all.added.provisions = all.added.provisions.filter(other => other.id !== id)
      else all.removed = [...new Set([...all.removed, id])]
    },
  })
}

/**
 * Closing the file picker without a choice ends quietly, whereas a file that cannot be merged
 * brings a failure message and no commit.
 */
async function importLibrary(): Promise<void> {
  const file = await qc.openLibrary()
  if (!file) return
  const merged = mergedLibrary(edits(), file)
  if (!merged) return showFailure('That file is not a code library export')
  db.codeLibEdits = merged
  commit()
  toast(`Library updates imported (as of ${lib().asOf})`)
}

/**
 * An empty object is enough, as edits() fills in the members at the next change. The undo point
 * must come before the replacement, or there would be nothing to go back to.
 */
async function reset(): Promise<void> {
  if (!(await askConfirm('Discard all library edits and additions, and go back to the built-in library?'))) return
  takeUndo('Library reset')
  db.codeLibEdits = {}
  commit()
  showUndo('Library reset')
}

/**
 * Must run before the library's buttons can do anything. Unfolding a card only renders, because
 * `open` is screen state and nothing in the database changes.
 */
export function installCodesLibrary(): void {
  EXT.actions['lib-open'] = ({ dataset: { id = '' } }) => {
    open = open === id ? '' : id
    render()
  }
  EXT.actions['lib-save'] = () => editor?.save()
  EXT.actions['lib-remove'] = () => editor?.remove()
  EXT.actions['lib-add-code'] = addCode
  EXT.actions['lib-edit-code'] = ({ dataset }) => editCode(dataset.id ?? '')
  EXT.actions['lib-add-prov'] = ({ dataset }) => addProvision(dataset.id ?? '')
  EXT.actions['lib-edit-prov'] = ({ dataset }) => editProvision(dataset.id ?? '')
  // The message waits for saveLibrary's answer, so no success is reported when nothing was saved.
  EXT.actions['lib-export'] = async () => {
    if (await qc.saveLibrary(libraryFile(edits(), today(), lib().asOf))) toast('Library updates exported')
  }
  EXT.actions['lib-import'] = importLibrary
  EXT.actions['lib-reset'] = reset
}
