// Redrawing: the new markup replaces only what differs on the page, so that focus,
// caret, selection and scroll position stay where the user left them.
// - A field in use keeps its text.
// - In a form marked `data-draft`, every field that the user changed keeps it, until `settle`.
//   One that is made of several elements, or changes its kind, is marked `data-whole`.
//   `data-draft="passing"` keeps it as well, but nobody is asked to save it: a PIN, for example, is of no use later.
// - What is said to be wrong with a field stays, and so does a folded part of a form.
// - What stands in an element marked `data-drawn-apart` is left to whoever draws it.
import { Idiomorph } from 'idiomorph'
import type { Field } from './dom.ts'
import { type Html, html } from './html.ts'

/** Fields, or whole elements, whose text is the user's. */
const typed = new WeakSet<Element>()

/** Drafts in which a field was changed that keeps its text elsewhere. */
const touched = new WeakSet<Element>()

const DRAFT = 'form[data-draft]'

/** What is kept together with the field; nothing when the field keeps its text elsewhere. */
const kept = (field: Element): Element | null =>
  field.closest(`${DRAFT} [data-whole]`) ?? field.closest(`${DRAFT} [name]`)

/** Called for every input event of the page, and for rows that are added to a draft or removed. */
export function noteTyping(field: Element): void {
  const form = field.closest(DRAFT)
  if (form) (kept(field) ? typed : touched).add(kept(field) ?? form)
}

/** What was typed is stored, or dropped: the next redraw shows the stored values, also in the field in use. */
export function settle(form: Element): void {
  touched.delete(form)
  for (const part of partsOf(form)) typed.delete(part)
}

const partsOf = (form: Element): Element[] => [...form.querySelectorAll('[name], [data-whole]')]

const changedParts = (form: Element): Element[] => partsOf(form).filter(part => typed.has(part) && !showsStored(part))

/** The drafts that would be lost with `place`. */
export const unsavedIn = (place: Element): HTMLFormElement[] =>
  [...place.querySelectorAll<HTMLFormElement>(`${DRAFT}:not([data-draft="passing"])`)].filter(
    form => touched.has(form) || changedParts(form).length > 0,
  )

/** Names of the fields that the user changed. */
export const changedIn = (form: Element): Set<string> =>
  new Set(
    changedParts(form)
      .flatMap(part => [part, ...part.querySelectorAll('[name]')])
      .flatMap(part => part.getAttribute('name') ?? part.getAttribute('data-grid') ?? []),
  )

function showsStored(part: Element): boolean {
  if (part instanceof HTMLSelectElement) return part.selectedIndex === storedChoice(part)
  if (part instanceof HTMLTextAreaElement) return part.value === part.defaultValue
  if (!(part instanceof HTMLInputElement)) return false
  return part.type === 'checkbox' ? part.checked === part.defaultChecked : part.value === part.defaultValue
}

/**
 * In a draft only what was typed is kept: a value that arrived beside it must show, or saving would undo it. A tick is
 * stored as soon as it is made.
 */
const isInUse = (field: Element): boolean =>
  field === document.activeElement && !kept(field) && !field.matches('[type="checkbox"]')

/** The markup of parts that often stay as they are: as each stands on the page, and as it is being drawn. */
const drawnAs = new WeakMap<Element, string>()
const drawing = new Map<string, string>()

/**
 * Of a part that is on the page already as it should be, `patch` gets the id alone: nothing in a redraw takes the
 * browser longer than reading markup.
 */
export function unlessDrawn(id: string, markup: Html): Html {
  const part = document.getElementById(id)
  if (part && drawnAs.get(part) === markup.toString())
    return html`<${part.localName} id="${id}" data-as-drawn></${part.localName}>`
  drawing.set(id, markup.toString())
  return markup
}

export function patch(place: Element, markup: Html): void {
  holdDatalists()
  Idiomorph.morph(place, markup.toString(), {
    morphStyle: 'innerHTML',
    callbacks: {
      beforeNodeMorphed(old: Node, next: Node) {
        if (!(old instanceof Element && next instanceof Element)) return true
        if (next.hasAttribute('data-as-drawn')) {
          showStored(old)
          return false
        }
        const drawn = drawing.get(old.id)
        if (drawn) drawnAs.set(old, drawn)
        if (typed.has(old) || old.hasAttribute('data-drawn-apart')) return false
        // Comparing is far quicker than going through every part, and most parts are as they were.
        if (!old.isEqualNode(next)) return true
        showStored(old)
        return false
      },
      beforeNodeRemoved: node => !(node instanceof Element && node.matches('.field-error, [popover]')),
      beforeAttributeUpdated: (name, field) =>
        !(name === 'value' && isInUse(field)) &&
        !(name === 'style' && field === document.activeElement) &&
        !(name === 'open' && field.matches('details')),
    },
  })
  drawing.clear()
}

/** For a place that often stays as it is, and that nobody else changes. */
export function patchIfOther(place: Element, markup: Html): void {
  if (drawnAs.get(place) === markup.toString()) return
  patch(place, markup)
  drawnAs.set(place, markup.toString())
}

let held = false

/** Chromium's page crashes when `moveBefore` moves a datalist. Refused, it is moved in the old way. */
function holdDatalists(): void {
  if (held) return
  held = true
  const { moveBefore } = Element.prototype
  Element.prototype.moveBefore = function (node, child) {
    if (node instanceof HTMLDataListElement) throw new Error('A datalist is inserted anew.')
    moveBefore.call(this, node, child)
  }
}

// Markup that did not change can still stand under another text or tick.
function showStored(part: Element): void {
  const fields = part.matches('input, select, textarea') ? [part] : part.querySelectorAll('input, select, textarea')
  for (const field of fields as Iterable<Field>) {
    if (isInUse(field) || typed.has(kept(field) ?? field)) continue
    if (field instanceof HTMLSelectElement) showChosen(field)
    else if (field instanceof HTMLInputElement && field.type === 'checkbox') field.checked = field.defaultChecked
    else if (field.value !== field.defaultValue) field.value = field.defaultValue
  }
}

function showChosen(select: HTMLSelectElement): void {
  select.selectedIndex = storedChoice(select)
}

function storedChoice({ options }: HTMLSelectElement): number {
  const chosen = [...options].findIndex(option => option.defaultSelected)
  return chosen < 0 && options.length > 0 ? 0 : chosen
}
