// The fields of a dialog, as a table names them: how each is drawn, read and filled in.
import { typeInto } from '../../page/dom.ts'
import { type AsText, type Choice, datalist, field, select, severalOf, textInput, tickBox } from '../../page/fields.ts'
import { type Grid, gridOf, type Row, readGrid, typeRows } from '../../page/grid.ts'
import { type Html, html } from '../../page/html.ts'
import { changedIn } from '../../page/patch.ts'
import { readAt, writeAt } from '../common/field-path.ts'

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

export const changedFields = <Item>(element: Element, fields: readonly FieldDef<Item>[]): FieldDef<Item>[] => {
  const changed = changedIn(element)
  return fields.filter(({ k }) => changed.has(k))
}

/** What the fields hold. The other parts of a field stay as they are. */
export function readFields<Item extends object>(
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

function readField<Item>(form: HTMLFormElement, { k, type, asText }: FieldDef<Item>): unknown {
  if (type === 'grid') return readGrid(form, k)
  if (type === 'several')
    return [...form.querySelectorAll<HTMLInputElement>(`[name="${k}"]:checked`)].map(({ value }) => value)
  const control = form.elements.namedItem(k) as HTMLInputElement
  return type === 'tick' ? control.checked : asText ? asText.read(control.value) : control.value.trim()
}

/** As if the user had typed it. */
export function fillIn<Item>(form: HTMLFormElement, fields: readonly FieldDef<Item>[], values: Partial<Item>): void {
  for (const def of fields) {
    const value = readAt(values, def.k)
    if (value === undefined) continue
    if (def.type === 'grid') typeRows(form, def.k, value as Row[])
    else typeInto(form.elements.namedItem(def.k) as HTMLInputElement, shown(def, value))
  }
}
