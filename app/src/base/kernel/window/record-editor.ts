// The one editor of registers: a dialog whose fields a register names. While it is open a colleague's changes
// arrive in it, and at Save only what the user changed is written to the record as it is then.
import { cancelButton, closeModal, isDialogOpen, modal, redrawDialog } from '../../page/dialogs.ts'
import { part, typeInto } from '../../page/dom.ts'
import { extendable } from '../../page/extendable.ts'
import {
  type AsText,
  type Choice,
  datalist,
  field,
  fieldError,
  hasHalfDay,
  select,
  severalOf,
  textInput,
  tickBox,
} from '../../page/fields.ts'
import { type Grid, gridOf, type Row, readGrid, typeRows } from '../../page/grid.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import { changedIn, settle, unsavedIn } from '../../page/patch.ts'
import { showUndo, toast } from '../../page/toast.ts'
import { clone, type Rec } from '../common/changes.ts'
import { readAt, writeAt } from '../common/field-path.ts'
import { freeRef } from '../common/references.ts'
import { db, mine, proj } from './database.ts'
import { uid } from './ids.ts'
import { EXT, type ListKey, type RecordOf } from './registry.ts'
import { commit } from './screen.ts'
import { takeUndo } from './undo.ts'

/** One field of a record, and how it is edited. */
export interface FieldDef<Item> {
  /** A part of a field by its path: "profile.min". */
  k: (keyof Item & string) | `${keyof Item & string}.${string}`
  label: string
  /** One line of text without it. A tick stores true or false, several choices a list, a grid a list of rows. */
  type?: 'secret' | 'date' | 'select' | 'several' | 'textarea' | 'tick' | 'grid'
  /** What can be chosen, as it is stored; of a select, an empty one is a blank choice. */
  options?: readonly Choice[]
  /** Of a text area: lines in sight. */
  rows?: number
  /** Takes a whole row of the form. */
  full?: boolean
  /** What a line of text suggests: choices, or the id of a datalist that stands in `extra`. */
  list?: string | readonly Choice[]
  /** It holds several of them, parted by commas. */
  holdsSeveral?: boolean
  /** An example, such as "e.g. GTAW". */
  hint?: string
  tip?: string
  grid?: Grid
  asText?: AsText
  /** What a choice fills in besides, from the record as it is typed. */
  fills?: (chosen: string, typed: Item) => Partial<Item> | undefined
  /** Begins a part of the form with this heading. */
  section?: string
}

/** What is wrong, by field. The first is shown. */
export type Errors<Item> = Partial<Record<keyof Item & string, string>>

/** The field that is wrong, and why. */
export const firstOf = <Item>(errors: Errors<Item> = {}): [field: string, problem: string] | undefined =>
  Object.entries<string | undefined>(errors).find((error): error is [string, string] => Boolean(error[1]))

type Checked<Item> = Errors<Item> | undefined | Promise<Errors<Item> | undefined>

interface RecordForm<Key extends ListKey> {
  list: Key
  /** A new record without it. */
  id?: string
  title: string
  /** A line above the form. */
  about?: string
  fields: readonly FieldDef<RecordOf<Key>>[]
  /** What a new record begins with, beside its fields as well. */
  preset?: Partial<RecordOf<Key>>
  /** May complete or correct the values before they are stored. With an error nothing is. */
  check?: (values: Partial<RecordOf<Key>>, record: RecordOf<Key> | undefined) => Checked<RecordOf<Key>>
  /** What stands below the form. */
  extra?: (record: RecordOf<Key> | undefined) => Html
  /** What follows from the record as it is typed. It stands below the form as well. */
  result?: (typed: RecordOf<Key>) => Value
  /** "Save" without it. */
  saveLabel?: string
  /** With it the record can be deleted, and this is said then: "NCR deleted". */
  deleted?: string
  /** "Delete" without it. */
  deleteLabel?: string
  /** Deletes it in place of `deleteRecords`, where more goes with the record. */
  remove?: (id: string) => void
  wide?: boolean
}

/** What others do once a record was stored; `before` is the record as it was, unless it is new. */
export const afterRecordSave = extendable((_list: ListKey, _record: Rec, _before: Rec | undefined): void => {})

let editing: { save: () => Promise<void>; remove: () => void; type: (field: HTMLInputElement) => void } | undefined

/** Answers the record once it is saved; nothing when the user cancels or deletes it. */
export async function editRecord<Key extends ListKey>(form: RecordForm<Key>): Promise<RecordOf<Key> | undefined> {
  let saved: RecordOf<Key> | undefined
  let isSaving = false
  const current = {
    async save() {
      // A second click must not save twice.
      if (isSaving) return
      isSaving = true
      try {
        await save(form, record => {
          saved = record
        })
      } finally {
        isSaving = false
      }
    },
    remove() {
      closeModal()
      if (form.remove) form.remove(form.id ?? '')
      else deleteRecords(form.list, [form.id ?? ''], form.deleted)
    },
    type(field: HTMLInputElement) {
      const fills = form.fields.find(({ k }) => k === field.name)?.fills?.(field.value, typedRecord(form))
      if (fills) fillIn(form.fields, fills)
      if (form.result) redrawDialog()
    },
  }
  const closed = modal(() => draw(form))
  if (form.id === undefined) focusFirstEmpty('recordForm')
  editing = current
  await closed
  if (editing === current) editing = undefined
  return saved
}

/** Number and day are filled in already. */
export function focusFirstEmpty(form: string): void {
  const fields = part(form).querySelectorAll<HTMLInputElement>('input:not([type="checkbox"]), textarea')
  for (const field of fields) if (!field.value) return field.focus()
}

const recordOf = <Key extends ListKey>({ list, id }: RecordForm<Key>): RecordOf<Key> | undefined =>
  id === undefined ? undefined : (db[list] as RecordOf<Key>[]).find(record => record.id === id)

function draw<Key extends ListKey>(form: RecordForm<Key>) {
  const record = recordOf(form)
  if (form.id !== undefined && !record) {
    toast('This record was deleted meanwhile')
    return null
  }
  const {
    title,
    about,
    fields,
    preset,
    extra,
    result,
    saveLabel = 'Save',
    deleted,
    deleteLabel = 'Delete',
    wide,
  } = form
  return {
    title,
    wide,
    body: html`${about && html`<p class="muted">${about}</p>`}<form class="fields" id="recordForm" data-draft data-submit="save-record">
        ${fieldsHtml(fields, record ?? preset ?? {})}
      </form>${result?.(typedRecord(form))}${extra?.(record)}`,
    foot: html`${record && (deleted || form.remove) && html`<button class="button danger apart" data-act="delete-record">${deleteLabel}</button>`}
      ${cancelButton}<button class="button main-action" data-act="save-record" form="recordForm">${saveLabel}</button>`,
  }
}

/** The fields alone, for a form that is put together by hand. */
export const fieldsHtml = <Item>(fields: readonly FieldDef<Item>[], record: Partial<Item>): Html =>
  html`${fields.map(def => html`${def.section && html`<h3>${def.section}</h3>`}${fieldHtml(def, readAt(record, def.k))}`)}`

function fieldHtml<Item>(def: FieldDef<Item>, value: unknown): Html {
  const { k, label, type, options = [], rows = 3, full, list, holdsSeveral, hint, tip, grid } = def
  const text = shown(def, value)
  if (type === 'grid') return gridOf(k, label, grid!, (value ?? []) as Record<string, unknown>[])
  if (type === 'several') return severalOf(k, label, options, (value ?? []) as string[])
  if (type === 'tick') return html`<div class="wide">${tickBox(k, label, value === true)}</div>`
  const suggested = typeof list === 'object' && datalist(`${k}List`, list)
  const control =
    type === 'select'
      ? select(k, options, text)
      : type === 'textarea'
        ? html`<textarea name="${k}" rows="${rows}" ${hint && html`placeholder="${hint}"`}>${text}</textarea>`
        : textInput(k, text, {
            type: type === 'secret' ? 'password' : (type ?? 'text'),
            list: suggested ? `${k}List` : (list as string),
            holdsSeveral,
            hint,
            tip,
          })
  return html`${field(label, control, full)}${suggested}`
}

const shown = <Item>({ asText }: FieldDef<Item>, value: unknown): string =>
  asText ? asText.show(value) : String(value ?? '')

/** The record with what the user has typed so far. */
function typedRecord<Key extends ListKey>(form: RecordForm<Key>): RecordOf<Key> {
  const record = (recordOf(form) ?? form.preset ?? {}) as RecordOf<Key>
  const element = document.getElementById('recordForm') as HTMLFormElement | null
  return element ? { ...record, ...readFields(element, changedFields(element, form.fields), record) } : record
}

const changedFields = <Item>(element: Element, fields: readonly FieldDef<Item>[]): FieldDef<Item>[] => {
  const changed = changedIn(element)
  return fields.filter(({ k }) => changed.has(k))
}

/** What the fields hold. The other parts of a field stay as they are. */
function readFields<Item extends object>(
  element: HTMLFormElement,
  fields: readonly FieldDef<Item>[],
  record: Partial<Item> = {},
): Partial<Item> {
  const values: Record<string, unknown> = {}
  for (const def of fields) {
    const [whole = '', part] = def.k.split('.')
    if (part) values[whole] ??= { ...(record[whole as keyof Item] as object | undefined) }
    writeAt(values, def.k, readField(element, def))
  }
  return values as Partial<Item>
}

/** As if the user had typed it. */
function fillIn<Item>(fields: readonly FieldDef<Item>[], values: Partial<Item>): void {
  const form = part<HTMLFormElement>('recordForm')
  for (const def of fields) {
    const value = readAt(values, def.k)
    if (value === undefined) continue
    if (def.type === 'grid') typeRows(form, def.k, value as Row[])
    else typeInto(form.elements.namedItem(def.k) as HTMLInputElement, shown(def, value))
  }
}

async function save<Key extends ListKey>(form: RecordForm<Key>, answer: (saved: RecordOf<Key>) => void): Promise<void> {
  const element = part<HTMLFormElement>('recordForm')
  if (hasHalfDay(element)) return
  const opened = recordOf(form)
  // An untouched field of an older record keeps its value, also one that the field cannot show.
  const written = opened ? changedFields(element, form.fields) : form.fields
  const values = readFields(element, written, opened)
  const wrong = firstOf(await form.check?.(values, opened))
  if (wrong) {
    fieldError(element, ...wrong)
    return
  }
  // The check can take a while: the dialog may be closed, or the record another one.
  const record = recordOf(form)
  if (!element.isConnected || (opened && !record)) return
  const before = record && (clone(record) as unknown as Rec)
  const stored = (record ? Object.assign(record, values) : add(form, values)) as RecordOf<Key>
  answer(stored)
  settle(element)
  closeModal()
  commit(stored)
  afterRecordSave(form.list, stored as unknown as Rec, before)
}

function readField<Item>(form: HTMLFormElement, { k, type, asText }: FieldDef<Item>): unknown {
  if (type === 'grid') return readGrid(form, k)
  if (type === 'several')
    return [...form.querySelectorAll<HTMLInputElement>(`[name="${k}"]:checked`)].map(({ value }) => value)
  const control = form.elements.namedItem(k) as HTMLInputElement
  return type === 'tick' ? control.checked : asText ? asText.read(control.value) : control.value.trim()
}

/** The fields in which records carry the number that a new one is given. */
const NUMBERS = ['ref', 'number', 'tag'] as const

function add<Key extends ListKey>({ list, preset }: RecordForm<Key>, values: Partial<RecordOf<Key>>): RecordOf<Key> {
  const owner = EXT.lists[list]?.ofProject && { projectId: proj().id }
  const record = { id: uid(), ...owner, ...preset, ...values } as RecordOf<Key>
  for (const key of NUMBERS) {
    const of = (one: object | undefined) => (one as Record<string, string> | undefined)?.[key]
    const given = of(preset)
    // A colleague may have taken it meanwhile. A number that the user typed stays as it is.
    if (!given || of(record) !== given) continue
    const others = (mine(list) as object[]).map(one => ({ ref: of(one) }))
    Object.assign(record, { [key]: freeRef(given, others) })
  }
  ;(db[list] as RecordOf<Key>[]).push(record)
  return record
}

/** Saves and closes the editor that is open; false when what was typed cannot be saved. */
export async function saveOpenRecord(): Promise<boolean> {
  if (unsavedIn(document.body).length > 0) await editing?.save()
  else closeModal()
  return !isDialogOpen()
}

/** Deletes records of one list, with Undo at hand. Whoever extends it takes along what cannot stay without them. */
export const deleteRecords = extendable((list: ListKey, ids: readonly string[], said = 'Record deleted'): void => {
  takeUndo(said)
  const gone = new Set(ids)
  Object.assign(db, { [list]: (db[list] as unknown as Rec[]).filter(({ id }) => !gone.has(id)) })
  commit()
  showUndo(said)
})

export function installRecordEditor(): void {
  EXT.actions['save-record'] = () => editing?.save()
  EXT.actions['delete-record'] = () => editing?.remove()
  document.addEventListener('input', ({ target }) => {
    if ((target as Element).closest('#recordForm')) editing?.type(target as HTMLInputElement)
  })
}
