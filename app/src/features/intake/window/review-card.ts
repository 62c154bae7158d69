// What a review consists of: a card for each document, with its fields, its rows, and the document itself one click away.
//
// An element that edits names what it is about: `data-i` the item, `data-row` its row, `data-k` the value.
import { readAt } from '../../../base/kernel/common/field-path.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { type Choice, inputType, options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import type { SortedDocument } from '../common/channels.ts'
import { paperOf } from './paper.ts'
import { type Change, whatStands } from './what-stands.ts'

export interface ReviewRow {
  /** Of the row in its table. */
  id: string
  include: boolean
}

export interface ReviewItem<Data extends object = object, Row extends ReviewRow = ReviewRow> {
  document: SortedDocument
  /** Whether it is saved. */
  include: boolean
  data: Data
  /** What the document did not give. */
  missing: Set<string>
  /** What to look at again, by the key of a value that may be another one. */
  doubts?: Map<string, string>
  /** Next to nothing was read. */
  empty?: boolean
  rows?: Row[]
  /** Of the document, from 1: where its values begin. */
  page?: number
}

export function reviewCard(item: ReviewItem, at: number, title: Value, status: Value, content: Value): Html {
  const { document, include, page, empty } = item
  return html`<section class="card review" ${paperOf(document, page)} ${!include && html`data-left-out`}>
    <div class="review-head">
      <label class="tick"><input type="checkbox" ${bound(at, 'include')} ${include && html`checked`}>
        <b>${title || document.file}</b></label>
      ${status}<span class="muted" title="${document.file}">${document.file}</span>
      ${document.stored && html`<button type="button" class="button small" data-act="open-doc" data-doc="${document.stored}">Open file</button>`}
    </div>
    ${problemOf(document, empty)}${content}${rawText(document)}
  </section>`
}

function problemOf({ error, sheets, text, unread }: SortedDocument, isEmpty = false): Html | '' {
  if (unread)
    return html`<p class="problem">${plural(unread, 'scanned page')} could not be read. Compare the file, or upload those pages by themselves.</p>`
  if (error) return html`<p class="problem">This file could not be read (${error}).</p>`
  if (isEmpty)
    return html`<p class="problem">Little or nothing could be read — open the file and type the values, or leave it unticked.</p>`
  if (sheets || text?.trim()) return ''
  return html`<p class="problem">No text found — it looks like a scanned image. Open it and type the values, or leave it unticked.</p>`
}

/** Whose text is unfolded. It can be long, and a key press must not wait for it on every card. */
export const unfolded = new WeakSet<SortedDocument>()

const rawText = (document: SortedDocument): Html | false =>
  Boolean(document.text?.trim()) &&
  html`<details data-text><summary>Text read from the file</summary>${unfolded.has(document) && html`<pre>${document.text}</pre>`}</details>`

export const bound = (at: number, key: string, row?: number): Html =>
  html`data-input="review" data-i="${at}" data-k="${key}" ${row !== undefined && html`data-row="${row}"`}`

export interface FieldShape {
  type?: 'date'
  choices?: readonly Choice[]
  /** Id of the datalist that it suggests from. */
  list?: string
  wide?: boolean
  /** Lines of a longer text. */
  lines?: number
  /** Of the record that the document names, if it is known. */
  change?: Change
}

/** A value of the document's own, by its path in the item's data, marked when it was not found. */
export function reviewField(
  item: ReviewItem,
  at: number,
  key: string,
  label: string,
  { type, choices, list, wide, lines, change }: FieldShape = {},
): Html {
  const value = String(readAt(item.data, key) ?? '')
  const doubt = item.missing.has(key) ? 'not found' : item.doubts?.get(key)
  const marked = html`${bound(at, key)} ${doubt && html`class="needs-value"`}`
  const control = choices
    ? html`<select ${marked}>${options(choices, value)}</select>`
    : lines
      ? html`<textarea ${marked} rows="${lines}">${value}</textarea>`
      : html`<input ${marked} ${inputType(type)} value="${value}" autocomplete="off" spellcheck="false" ${list && html`list="${list}"`}>`
  return html`<label class="field${wide && ' wide'}"><span>${label}${doubt && ` · ${doubt}`}</span>${control}${change && whatStands(change, key, value, choices)}</label>`
}

export interface RowColumn<Row> {
  label: string
  /** The value that is typed into; without it the cell only shows something. */
  key?: keyof Row & string
  cell?: (row: Row) => Value
  /** Whether a row is typed into; the others show the cell. */
  isTyped?: (row: Row) => boolean
  choices?: readonly Choice[]
  list?: string
  type?: 'date'
  /** Needs a look: marks the cell, and says why. */
  doubt?: (row: Row) => string | false | undefined
  style?: 'number' | 'wide'
}

/** The rows that a document gave, each with its tick. */
export function reviewRows<Row extends ReviewRow>(
  at: number,
  label: string,
  rows: readonly Row[],
  columns: readonly RowColumn<Row>[],
  changeOf?: (row: Row) => Change | undefined,
): Html {
  const places = new Map(rows.map((row, place) => [row, place]))
  const cellOf =
    ({ key, cell, isTyped, choices, list, type, label: name, doubt }: RowColumn<Row>) =>
    (row: Row): Value => {
      if (!key || isTyped?.(row) === false) return cell?.(row)
      const value = String(row[key] ?? '')
      const why = doubt?.(row)
      const change = changeOf?.(row)
      const marked = html`${bound(at, key, places.get(row))} aria-label="${name}" ${why && html`class="needs-value" title="${why}"`}`
      const control = choices
        ? html`<select ${marked} data-by-letter>${options(choices, value)}</select>`
        : html`<input ${marked} ${inputType(type)} value="${value}" autocomplete="off" spellcheck="false" ${list && html`list="${list}"`}>`
      return changeOf
        ? html`<div class="cell">${control}${change && whatStands(change, key, value, choices)}</div>`
        : control
    }
  const tick: Column<Row> = {
    label: 'Save',
    unseen: true,
    width: 34,
    cell: row =>
      html`<input type="checkbox" ${bound(at, 'include', places.get(row))} aria-label="Save this row" ${row.include && html`checked`}>`,
  }
  return register({
    id: `review-${at}`,
    label: `${label} of document ${at + 1}`,
    rows,
    isGrid: true,
    mark: row => (row.include ? '' : 'left-out'),
    columns: [tick, ...columns.map(column => ({ label: column.label, style: column.style, cell: cellOf(column) }))],
    empty: { text: '' },
  })
}

export const addRowButton = (at: number, label: string): Html =>
  html`<button type="button" class="button small" data-act="review-add-row" data-i="${at}">+ ${label}</button>`
