// Redrawing: the new markup replaces only what differs on the page, so that focus,
// caret, selection and scroll position stay where the user left them.
// - A field in use keeps its text.
// - In a form marked `data-draft`, every field that the user changed keeps it, until `settle`.
//   One that is made of several elements, or changes its kind, is marked `data-whole`.
// - What is said to be wrong with a field stays, and so does a folded part of a form.
// - What stands in an element marked `data-drawn-apart` is left to whoever draws it.
import { Idiomorph } from 'idiomorph'
import type { Field } from './dom.ts'
import type { Html } from './html.ts'

const typed = new WeakSet<Element>()

const whole = (field: Element): Element => field.closest('[data-whole]') ?? field

/** Called for every input event of the page. Fields without a name keep their text elsewhere. */
export function noteTyping(field: Element): void {
  if (isOfDraft(field)) typed.add(whole(field))
}

/** What was typed is stored: the next redraw shows the stored values, also in the field in use. */
export function settle(form: Element): void {
  for (const field of form.querySelectorAll('[name], [data-whole]')) typed.delete(field)
}

const isOfDraft = (field: Element): boolean => field.matches('form[data-draft] [name]')

/** In a draft only what was typed is kept: a value that arrived beside it must show, or saving would undo it. */
const isInUse = (field: Element): boolean => field === document.activeElement && !isOfDraft(field)

export function patch(place: Element, markup: Html): void {
  Idiomorph.morph(place, markup.toString(), {
    morphStyle: 'innerHTML',
    callbacks: {
      beforeNodeMorphed(old: Node, next: Node) {
        if (!(old instanceof Element)) return true
        if (typed.has(old) || old.hasAttribute('data-drawn-apart')) return false
        // Comparing is far quicker than going through every part, and most parts are as they were.
        if (!old.isEqualNode(next)) return true
        showStored(old)
        return false
      },
      beforeNodeRemoved: node => !(node instanceof Element && node.matches('.field-error')),
      beforeAttributeUpdated: (name, field) =>
        !(name === 'value' && isInUse(field)) &&
        !(name === 'style' && field === document.activeElement) &&
        !(name === 'open' && field.matches('details')),
    },
  })
}

// Markup that did not change can still stand under another text or tick.
function showStored(part: Element): void {
  const fields = part.matches('input, select, textarea') ? [part] : part.querySelectorAll('input, select, textarea')
  for (const field of fields as Iterable<Field>) {
    if (isInUse(field) || typed.has(whole(field))) continue
    if (field instanceof HTMLSelectElement) showChosen(field)
    else if (field instanceof HTMLInputElement && field.type === 'checkbox') field.checked = field.defaultChecked
    else if (field.value !== field.defaultValue) field.value = field.defaultValue
  }
}

function showChosen(select: HTMLSelectElement): void {
  const chosen = [...select.options].findIndex(option => option.defaultSelected)
  select.selectedIndex = chosen < 0 && select.options.length > 0 ? 0 : chosen
}
