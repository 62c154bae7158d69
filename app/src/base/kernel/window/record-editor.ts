// The one editor of registers: a dialog whose fields a register names. While it is open a colleague's changes
// arrive in it, and at Save only what the user changed is written to the record as it is then.
import { cancelButton, closeModal, isDialogOpen, modal, redrawDialog } from '../../page/dialogs.ts'
import { part } from '../../page/dom.ts'
import { extendable } from '../../page/extendable.ts'
import { fieldError, hasHalfDay } from '../../page/fields.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import { settle, unsavedIn } from '../../page/patch.ts'
import { showUndo, toast } from '../../page/toast.ts'
import { clone, type Rec } from '../common/changes.ts'
import { freeRef } from '../common/references.ts'
import { db, mine, proj } from './database.ts'
import { uid } from './ids.ts'
import { changedFields, type Errors, type FieldDef, fieldsHtml, fillIn, firstOf, readFields } from './record-fields.ts'
import { EXT, type ListKey, type RecordOf } from './registry.ts'
import { commit } from './screen.ts'
import { takeUndo } from './undo.ts'

export type { Errors, FieldDef }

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
      if (fills) fillIn(part('recordForm'), form.fields, fills)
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

/** The record with what the user has typed so far. */
function typedRecord<Key extends ListKey>(form: RecordForm<Key>): RecordOf<Key> {
  const record = (recordOf(form) ?? form.preset ?? {}) as RecordOf<Key>
  const element = document.getElementById('recordForm') as HTMLFormElement | null
  return element ? { ...record, ...readFields(element, changedFields(element, form.fields), record) } : record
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
