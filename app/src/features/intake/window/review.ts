// The dialog in which values that were read from documents are checked before anything is stored. What is typed goes
// into the items.
import { writeAt } from '../../../base/kernel/common/field-path.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { cancelButton, closeModal, modal, redrawDialog } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { enterRecord } from '../../../base/page/register.ts'
import { toast } from '../../../base/page/toast.ts'
import { cardInSight, drawCardsInSight, installCardsInSight, showCard, startCards } from './cards-in-sight.ts'
import { untilNoDialog } from './in-turn.ts'
import { installPaper, paper, paperButton, showPaper } from './paper.ts'
import { type ReviewItem, type ReviewRow, unfolded } from './review-card.ts'

export interface Review<Item extends ReviewItem, Common = unknown> {
  title: () => string
  intro: Value
  items: Item[]
  /** What the cards tell of all items together. It is worked out once for all cards that are drawn. */
  inCommon?: () => Common
  card: (item: Item, at: number, inCommon: Common) => Html
  /** "Save 3 heats" */
  saveLabel: () => string
  /** Answers what is wrong, and in which item, and then stores nothing; else it stores the items that are included. */
  save: (included: Item[]) => Problem<Item> | undefined
  /** A row that is added by hand, with what its button presets; it may also be one that the item has. */
  newRow?: (item: Item, preset: DOMStringMap) => ReviewRow
  /** What a typed value changes besides itself. */
  edited?: (item: Item, key: string, row?: ReviewRow) => void
  /** Below the cards, such as lists that its fields suggest from. */
  extra?: () => Html
}

export interface Problem<Item> {
  item: Item
  /** The value that is missing or wrong. */
  key: string
  text: string
}

let open: Review<ReviewItem> | undefined
let reviews = 0

/** Ends when the dialog is closed, saved or not. */
export async function review<Item extends ReviewItem, Common = unknown>(given: Review<Item, Common>): Promise<void> {
  const shown = given as unknown as Review<ReviewItem>
  const { title, intro, items, inCommon, card, saveLabel, extra } = shown
  const documents = items.map(({ document }) => document)
  // Reading may have taken a while.
  await untilNoDialog()
  // The second click of a double click must not save the next review, whose button comes under the mouse.
  const number = ++reviews
  startCards()
  const cards = () => {
    const common = inCommon?.()
    return items.map((item, at) => cardInSight(at, () => card(item, at, common)))
  }
  const closed = modal(() => ({
    title: title(),
    wide: true,
    body: html`<p class="muted">${intro}</p>
      <form id="review" data-draft data-submit="review-save">${cards()}</form>${paper(documents)}${extra?.()}`,
    foot: html`<span class="muted apart">${items.some(({ rows }) => rows?.length) && KEYS}</span>
      ${paperButton(documents)}${cancelButton}<button class="button main-action" data-act="review-save" data-id="${number}" title="Ctrl+Enter">${saveLabel()}</button>`,
  }))
  open = shown
  drawCardsInSight()
  showPaper()
  await closed
  if (open === shown) open = undefined
}

const KEYS = html`<kbd>↑</kbd> <kbd>↓</kbd> next row · <kbd>Space</kbd> tick · a letter chooses in a list · <kbd>Ctrl</kbd> <kbd>Enter</kbd> save`

/** The one whose card the element stands in. */
function itemAround(element: EventTarget | null): ReviewItem | undefined {
  const card = (element as Element).closest('#review > section')
  return card ? open?.items[[...card.parentElement!.children].indexOf(card)] : undefined
}

/** How many records the save stores, of those that count. */
export const counted = <Row extends ReviewRow>(
  items: readonly ReviewItem<object, Row>[],
  counts: (row: Row) => boolean = () => true,
): number =>
  items
    .filter(({ include }) => include)
    .reduce((sum, { rows }) => sum + (rows?.filter(row => row.include && counts(row)).length ?? 1), 0)

function addRow(button: HTMLElement): void {
  const at = Number(button.dataset.i)
  const item = open?.items[at]
  if (!item || !open?.newRow) return
  const row = open.newRow(item, button.dataset)
  if (!item.rows?.includes(row)) item.rows = [...(item.rows ?? []), row]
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
    writeAt(item.data, k, value)
    item.missing.delete(k)
    item.doubts?.delete(k)
  }
  open?.edited?.(item, k, edited)
  redrawDialog()
}

function save(): void {
  if (!open) return
  const problem = open.save(open.items.filter(({ include }) => include))
  if (!problem) return
  const at = open.items.indexOf(problem.item)
  const { data, missing } = problem.item
  if (!(data as Record<string, unknown>)[problem.key]) missing.add(problem.key)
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
  document.addEventListener(
    'toggle',
    ({ target }) => {
      const isText = target instanceof HTMLDetailsElement && target.matches('#review [data-text]')
      const item = isText && target.open && itemAround(target)
      if (!item) return
      unfolded.add(item.document)
      redrawDialog()
    },
    { capture: true },
  )
  EXT.inputs.review = edit
  EXT.actions['review-save'] = save
  EXT.actions['review-add-row'] = addRow
  document.addEventListener('keydown', event => {
    if (!open || event.key !== 'Enter' || !(event.ctrlKey || event.metaKey)) return
    event.preventDefault()
    // Held down, it would save the next review unseen.
    if (!event.repeat) save()
  })
}
