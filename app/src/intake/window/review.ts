// The dialog in which values that were read from documents are checked before anything is stored. Each document is a
// card: its fields, its rows, and the document itself one click away. What is typed goes into the items.
//
// An element that edits names what it is about: `data-i` the item, `data-row` its row, `data-k` the value.
import { EXT } from '../../kernel/window/registry.ts'
import { cancelButton, closeModal, modal, redrawDialog } from '../../page/dialogs.ts'
import { $ } from '../../page/dom.ts'
import { inputType, options } from '../../page/fields.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import { settle } from '../../page/patch.ts'
import { type Column, enterRecord, register } from '../../page/register.ts'
import { toast } from '../../page/toast.ts'
import type { SortedDocument } from '../common/channels.ts'
import { cardInSight, drawCardsInSight, installCardsInSight, showCard, startCards } from './cards-in-sight.ts'
import { untilNoDialog } from './in-turn.ts'
import { installPaper, paper, paperButton, showPaper } from './paper.ts'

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
  rows?: Row[]
  /** Of the document, from 1: where its values begin. */
  page?: number
}

export interface Review<Item extends ReviewItem> {
  title: () => string
  intro: Value
  items: Item[]
  card: (item: Item, at: number) => Html
  /** "Save 3 heats" */
  saveLabel: () => string
  /** Answers what is wrong, and in which item, and then stores nothing; else it stores the items that are included. */
  save: (included: Item[]) => Problem<Item> | undefined
  /** A row that is added by hand. */
  newRow?: (item: Item) => ReviewRow
  /** What a typed value changes besides itself. */
  edited?: (item: Item, key: string, row?: ReviewRow) => void
  /** Below the cards, such as lists that its fields suggest from. */
  extra?: () => Html
}

export interface Problem<Item> {
  item: Item
  /** The value that is missing. */
  key: string
  text: string
}

let open: Review<ReviewItem> | undefined
let reviews = 0

/** Ends when the dialog is closed, saved or not. */
export async function review<Item extends ReviewItem>(given: Review<Item>): Promise<void> {
  const shown = given as unknown as Review<ReviewItem>
  const { title, intro, items, card, saveLabel, extra } = shown
  // Reading may have taken a while.
  await untilNoDialog()
  // The second click of a double click must not save the next review, whose button comes under the mouse.
  const number = ++reviews
  startCards()
  const closed = modal(() => ({
    title: title(),
    wide: true,
    body: html`<p class="muted">${intro}</p>
      <form id="review" data-draft data-submit="review-save">${items.map((item, at) => cardInSight(at, () => card(item, at)))}</form>${paper(items.map(({ document }) => document))}${extra?.()}`,
    foot: html`<span class="muted apart">${items.some(({ rows }) => rows?.length) && KEYS}</span>
      ${paperButton(items.map(({ document }) => document))}${cancelButton}<button class="button main-action" data-act="review-save" data-id="${number}" title="Ctrl+Enter">${saveLabel()}</button>`,
  }))
  open = shown
  drawCardsInSight()
  showPaperOf(0)
  await closed
  if (open === shown) open = undefined
}

const KEYS = html`<kbd>↑</kbd> <kbd>↓</kbd> next row · <kbd>Space</kbd> tick · a letter chooses in a list · <kbd>Ctrl</kbd> <kbd>Enter</kbd> save`

function showPaperOf(at: number): void {
  const item = open?.items[at]
  if (item) showPaper(item.document, item.page)
}

/** How many records the save stores, of those that count. */
export const counted = <Row extends ReviewRow>(
  items: readonly ReviewItem<object, Row>[],
  counts: (row: Row) => boolean = () => true,
): number =>
  items
    .filter(({ include }) => include)
    .reduce((sum, { rows }) => sum + (rows?.filter(row => row.include && counts(row)).length ?? 1), 0)

export function reviewCard(item: ReviewItem, at: number, title: Value, status: Value, content: Value): Html {
  const { document, include } = item
  return html`<section class="card review" ${!include && html`data-left-out`}>
    <div class="review-head">
      <label class="tick"><input type="checkbox" ${bound(at, 'include')} ${include && html`checked`}>
        <b>${title || document.file}</b></label>
      ${status}<span class="muted">${document.file}</span>
      ${document.stored && html`<button type="button" class="button small" data-act="open-doc" data-doc="${document.stored}">Open file</button>`}
    </div>
    ${problemOf(document)}${content}${rawText(document)}
  </section>`
}

function problemOf({ error, sheets, text }: SortedDocument): Html | '' {
  if (error) return html`<p class="problem">This file could not be read (${error}).</p>`
  if (sheets || text?.trim()) return ''
  return html`<p class="problem">No text found — it looks like a scanned image. Open it and type the values, or leave it unticked.</p>`
}

const rawText = ({ text }: SortedDocument): Html | false =>
  Boolean(text?.trim()) && html`<details><summary>Text read from the file</summary><pre>${text}</pre></details>`

const bound = (at: number, key: string, row?: number): Html =>
  html`data-input="review" data-i="${at}" data-k="${key}" ${row !== undefined && html`data-row="${row}"`}`

export interface FieldShape {
  type?: 'date'
  choices?: readonly string[]
  /** Id of the datalist that it suggests from. */
  list?: string
  wide?: boolean
  /** Lines of a longer text. */
  lines?: number
}

/** A value of the document's own, marked when it was not found. */
export function reviewField(
  item: ReviewItem,
  at: number,
  key: string,
  label: string,
  { type, choices, list, wide, lines }: FieldShape = {},
): Html {
  const value = String((item.data as Record<string, unknown>)[key] ?? '')
  const isMissing = item.missing.has(key)
  const marked = html`${bound(at, key)} ${isMissing && html`class="needs-value"`}`
  const control = choices
    ? html`<select ${marked}>${options(choices, value)}</select>`
    : lines
      ? html`<textarea ${marked} rows="${lines}">${value}</textarea>`
      : html`<input ${marked} ${inputType(type)} value="${value}" autocomplete="off" spellcheck="false" ${list && html`list="${list}"`}>`
  return html`<label class="field${wide && ' wide'}"><span>${label}${isMissing && ' · not found'}</span>${control}</label>`
}

export interface RowColumn<Row> {
  label: string
  /** The value that is typed into; without it the cell only shows something. */
  key?: keyof Row & string
  cell?: (row: Row) => Value
  choices?: readonly (string | readonly [string, string])[]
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
): Html {
  const places = new Map(rows.map((row, place) => [row, place]))
  const cellOf =
    ({ key, cell, choices, list, type, label: name, doubt }: RowColumn<Row>) =>
    (row: Row): Value => {
      if (!key) return cell?.(row)
      const value = String(row[key] ?? '')
      const why = doubt?.(row)
      const marked = html`${bound(at, key, places.get(row))} aria-label="${name}" ${why && html`class="needs-value" title="${why}"`}`
      return choices
        ? html`<select ${marked} data-by-letter>${options(choices, value)}</select>`
        : html`<input ${marked} ${inputType(type)} value="${value}" autocomplete="off" spellcheck="false" ${list && html`list="${list}"`}>`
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
    label,
    rows,
    isGrid: true,
    mark: row => (row.include ? '' : 'left-out'),
    columns: [tick, ...columns.map(column => ({ label: column.label, style: column.style, cell: cellOf(column) }))],
    empty: { text: '' },
  })
}

export const addRowButton = (at: number, label: string): Html =>
  html`<button type="button" class="button small" data-act="review-add-row" data-i="${at}">+ ${label}</button>`

function addRow(button: HTMLElement): void {
  const at = Number(button.dataset.i)
  const item = open?.items[at]
  if (!item || !open?.newRow) return
  const row = open.newRow(item)
  item.rows = [...(item.rows ?? []), row]
  item.include = true
  redrawDialog()
  enterRecord(`review-${at}`, row.id)
  $(`#review-${at}-${row.id} :is(input:not([type=checkbox]), select)`)?.focus()
}

function edit(field: HTMLInputElement): void {
  const { i, k = '', row } = field.dataset
  const item = open?.items[Number(i)]
  if (!item) return
  const value = field.type === 'checkbox' ? field.checked : field.value
  const edited = row === undefined ? undefined : item.rows?.[Number(row)]
  if (edited) Object.assign(edited, { [k]: value })
  else if (k === 'include') item.include = field.checked
  else {
    Object.assign(item.data, { [k]: value })
    item.missing.delete(k)
  }
  open?.edited?.(item, k, edited)
  redrawDialog()
}

function save(): void {
  if (!open) return
  const problem = open.save(open.items.filter(({ include }) => include))
  if (!problem) return
  const at = open.items.indexOf(problem.item)
  problem.item.missing.add(problem.key)
  showCard(at)
  toast(problem.text)
  $(`#review [data-i="${at}"][data-k="${problem.key}"]`)?.focus()
}

/** Right before what was reviewed is stored. */
export function closeReview(): void {
  const form = $('#review')
  if (form) settle(form)
  closeModal()
}

export function installReview(): void {
  installCardsInSight()
  installPaper()
  document.addEventListener('focusin', event => {
    const card = (event.target as Element).closest('#review > section')
    if (card) showPaperOf([...card.parentElement!.children].indexOf(card))
  })
  EXT.inputs.review = edit
  EXT.actions['review-save'] = save
  EXT.actions['review-add-row'] = addRow
  document.addEventListener('keydown', event => {
    if (!open || event.key !== 'Enter' || !(event.ctrlKey || event.metaKey)) return
    event.preventDefault()
    save()
  })
}
