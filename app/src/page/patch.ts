// Redrawing: the new markup replaces only what differs on the page, so that focus,
// caret, selection and scroll position stay where the user left them.
// - A field in use keeps its text.
// - In a form marked `data-draft`, every field that the user changed keeps it, until `settle`.
import { Idiomorph } from 'idiomorph'
import type { Html } from './html.ts'

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

const typed = new WeakSet<Element>()

/** Called for every input event of the page. */
export function noteTyping(field: Element): void {
  if (field.closest('form[data-draft]')) typed.add(field)
}

/** What was typed is stored, or given up: the next redraw shows the stored values. */
export function settle(form: Element | null): void {
  for (const field of form?.querySelectorAll('input, select, textarea') ?? []) typed.delete(field)
}

export const wasTyped = (field: Element): boolean => typed.has(field)

export function patch(place: Element, markup: Html): void {
  Idiomorph.morph(place, markup.toString(), {
    morphStyle: 'innerHTML',
    callbacks: {
      beforeNodeMorphed(old: Node, next: Node) {
        if (!(old instanceof Element)) return true
        if (typed.has(old)) return false
        // Comparing is far quicker than going through every part, and most parts are as they were.
        if (!old.isEqualNode(next)) return true
        showStored(old)
        return false
      },
      beforeAttributeUpdated: (name, field) => name !== 'value' || field !== document.activeElement,
    },
  })
}

// Markup that did not change can still stand under another text or tick.
function showStored(part: Element): void {
  const fields = part.matches('input, select, textarea') ? [part] : part.querySelectorAll('input, select, textarea')
  for (const field of fields as Iterable<Field>) {
    if (field === document.activeElement || typed.has(field)) continue
    if (field instanceof HTMLSelectElement) showChosen(field)
    else if (field instanceof HTMLInputElement && field.type === 'checkbox') field.checked = field.defaultChecked
    else if (field.value !== field.defaultValue) field.value = field.defaultValue
  }
}

function showChosen(select: HTMLSelectElement): void {
  const chosen = [...select.options].findIndex(option => option.defaultSelected)
  select.selectedIndex = chosen < 0 && select.options.length > 0 ? 0 : chosen
}
