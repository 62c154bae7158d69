// The user's own codes and requirements in the library, and changes of the built-in ones.
import { askFields, type FieldsToAsk } from '../../../base/kernel/window/ask-fields.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import type { FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { closeModal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { SERVICES } from '../../welding/common/records.ts'
import { patternOf } from '../common/codes/library.ts'
import {
  type CodeLibEdits,
  type CodeRecord,
  PROVISION_TOPICS,
  PROVISION_UNITS,
  type Provision,
} from '../common/codes/records.ts'
import { lib } from './codes-in-force.ts'

/**
 * The date asOf is left out because it can be absent even after edits() has filled in the rest.
 */
type AllEdits = Required<Omit<CodeLibEdits, 'asOf' | 'added'>> & { added: Required<NonNullable<CodeLibEdits['added']>> }

/** With every member that a change needs. */
export function edits(): AllEdits {
  const { codes = {}, provisions = {}, added, removed = [], asOf } = db.codeLibEdits ?? {}
  // Lists that exist are taken over as they are and only missing ones are replaced by empty ones,
  // so a caller can push or assign without checking first.
  const all = { codes, provisions, added: { codes: added?.codes ?? [], provisions: added?.provisions ?? [] }, removed }
  // The filled-in object is stored before it is returned, so that what callers change in it is a
  // change of the database. The member asOf is written only when there was one.
  db.codeLibEdits = { ...all, ...(asOf && { asOf }) }
  return db.codeLibEdits as AllEdits
}

/**
 * What the Delete button of the dialog does. The button reaches its action by name alone and
 * cannot carry a function, so askOrRemove leaves the function here for removeAsked to run.
 */
let remove = (): void => {}

/** Asks for the values; with `removal`, what is edited can be deleted. */
function askOrRemove<Item extends object>(asked: FieldsToAsk<Item>, removal?: () => void): Promise<Item | undefined> {
  // Without a removal the earlier function stays here, but that dialog is then shown without the
  // Delete button that would run it.
  remove = removal ?? remove
  const apart = html`<button class="button danger apart" data-act="lib-remove">Delete</button>`
  return askFields<Item>({ ...asked, ...(removal && { apart }) })
}

/**
 * Shared by codes and requirements. The undo step has to be taken before the stored function
 * changes the library, and commit has to follow that change.
 */
function removeAsked(): void {
  closeModal()
  takeUndo('Removed from the library')
  remove()
  commit()
  showUndo('Removed from the library')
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

/** Answers the id of the new code. */
export async function addCode(): Promise<string | undefined> {
  const values = await askFields<CodeRecord>({
    title: 'Add code or standard',
    fields: NEW_CODE,
    values: { kind: 'Other' },
    // Answers an object with the message under the key of the field it belongs to, or undefined
    // when the input will do.
    check: ({ name }) => (name ? undefined : { name: 'Name is required' }),
  })
  if (!values) return undefined
  // The id, the empty note and the pattern stand after the typed values and so win over them. The
  // pattern is derived from the name, which the check above has made sure is there.
  const code = { ...values, id: `u-${uid()}`, note: '', pattern: patternOf(values.name) }
  edits().added.codes.push(code)
  commit()
  return code.id
}

const EDITION: readonly FieldDef<CodeRecord>[] = [
  { k: 'edition', label: 'Edition' },
  { k: 'published', label: 'Published' },
  { k: 'note', label: 'Note (e.g. contract edition, next revision)', type: 'textarea', full: true },
]

async function editCode(id: string): Promise<void> {
  const code = lib().codes.find(code => code.id === id)
  if (!code) return
  const asked = { title: `${code.name} — edition`, fields: EDITION, values: code }
  // Only a code the user added can be deleted. For a built-in one no removal is passed, so the
  // dialog offers no Delete button.
  const values = await askOrRemove<CodeRecord>(asked, code.custom ? () => removeCode(id) : undefined)
  if (!values) return
  // Kept under the id, apart from the code itself, for the user's own codes too. A later edit
  // replaces the whole entry.
  edits().codes[id] = values
  commit()
}

function removeCode(id: string): void {
  // Takes the requirements of the code along with it, and its id out of every project, not just
  // the current one, because the library edits are shared by all projects. Otherwise ids would be
  // left that lead to no code.
  const { added } = edits()
  added.codes = added.codes.filter(code => code.id !== id)
  added.provisions = added.provisions.filter(provision => provision.code !== id)
  for (const project of db.projects)
    project.governingCodes = (project.governingCodes ?? []).filter(other => other !== id)
}

/** As typed. */
type TypedProvision = Record<'clause' | 'title' | 'summary' | 'topic' | 'service' | 'value' | 'unit', string>

const PROV_DEFS: readonly FieldDef<TypedProvision>[] = [
  { k: 'clause', label: 'Clause / paragraph' },
  { k: 'title', label: 'Title' },
  { k: 'summary', label: 'Requirement (your summary, not code text)', type: 'textarea', full: true },
  { k: 'topic', label: 'Subject', type: 'select', options: ['', ...PROVISION_TOPICS] },
  {
    k: 'service',
    label: 'Fluid service (NDE extent)',
    type: 'select',
    options: ['', ...SERVICES],
  },
  { k: 'value', label: 'Value (number, optional)' },
  { k: 'unit', label: 'Unit' },
]

/**
 * Reports one error at a time, the clause first: with both fields empty only the clause is marked,
 * and the summary follows once the clause is filled in.
 */
const required = ({ clause, summary }: TypedProvision) => {
  const error = 'Clause and requirement are required'
  return clause ? (summary ? undefined : { summary: error }) : { clause: error }
}

/** The subject tells unit and stricter direction. Whoever edits a requirement has to read it in the code again. */
function cleanProv({ service, value, unit, ...texts }: TypedProvision): Omit<Provision, 'id' | 'code'> {
  // Undefined for a subject without an entry in the table; such a requirement gets no stricter
  // direction, and its unit is just what was typed.
  const usual = PROVISION_UNITS[texts.topic]
  // "10 %", "6 months", "1,5": a minimum that is lost would be missed.
  const number = Number.parseFloat(value.replace(',', '.'))
  // With "1,5" the comma becomes a point and the value is 1.5; "6 months" gives 6, because
  // parseFloat stops at the first character that does not fit. An empty field gives NaN, which is
  // stored as null, meaning no number. A typed unit wins over the usual one of the subject.
  return {
    ...texts,
    ...(service && { service }),
    value: Number.isFinite(number) ? number : null,
    unit: unit || (usual?.unit ?? ''),
    ...(usual && { better: usual.better }),
    verified: false,
    check: true,
  }
}

async function addProvision(code: string): Promise<void> {
  const asked = { title: 'Add requirement', fields: PROV_DEFS, values: { topic: 'other' }, check: required }
  const values = await askFields<TypedProvision>(asked)
  if (!values) return
  edits().added.provisions.push({ id: `u-${uid()}`, code, ...cleanProv(values) })
  commit()
}

async function editProvision(id: string): Promise<void> {
  const provision = lib().provisions.find(provision => provision.id === id)
  if (!provision) return
  // The dialog deals in text only, so a missing service is shown as an empty choice and a null
  // value as an empty field. cleanProv turns both back on the way out, so saving without a change
  // adds neither.
  const { code, clause, title, summary, topic, service = '', value, unit, custom } = provision
  const asked = {
    title: `${lib().codes.find(({ id }) => id === code)?.name ?? ''} ${clause}`,
    fields: PROV_DEFS,
    values: { clause, title, summary, topic, service, value: String(value ?? ''), unit },
    check: required,
  }
  // The user's own requirement is dropped from the added ones. A built-in one is not part of the
  // edits, so its id is noted as removed instead; the Set keeps an id from being noted twice.
  const values = await askOrRemove<TypedProvision>(asked, () => {
    const all = edits()
    if (custom) all.added.provisions = all.added.provisions.filter(other => other.id !== id)
    else all.removed = [...new Set([...all.removed, id])]
  })
  if (!values) return
  // Built whole, not merged with the old record, so that a service or value the user has cleared
  // really goes.
  const whole = { id, code, ...cleanProv(values) }
  // Fetched only now that the dialog has been answered, so that the change goes into the edits as
  // they stand at this moment.
  const all = edits()
  if (custom) all.added.provisions = all.added.provisions.map(other => (other.id === id ? whole : other))
  else all.provisions[id] = whole
  commit()
}

export function installLibraryEdits(): void {
  EXT.actions['lib-remove'] = removeAsked
  EXT.actions['lib-edit-code'] = ({ dataset }) => editCode(dataset.id ?? '')
  EXT.actions['lib-add-prov'] = ({ dataset }) => addProvision(dataset.id ?? '')
  EXT.actions['lib-edit-prov'] = ({ dataset }) => editProvision(dataset.id ?? '')
}
