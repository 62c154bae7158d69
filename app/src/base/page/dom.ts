// Small ways to reach the page.

export const $ = <E extends HTMLElement = HTMLElement>(selector: string, within: ParentNode = document): E | null =>
  within.querySelector<E>(selector)

/** An element that the page always has. */
export function part<E extends HTMLElement = HTMLElement>(id: string): E {
  const found = document.getElementById(id)
  if (!found) throw new Error(`The page has no part "${id}"`)
  return found as E
}

/** The form's named fields: a tick box gives true or false, any other its text without blanks around it. */
export function formData(form: HTMLFormElement): Record<string, string | boolean> {
  const data: Record<string, string | boolean> = {}
  for (const field of form.elements) {
    if (field instanceof HTMLInputElement && field.name && field.type === 'checkbox') data[field.name] = field.checked
    else if (isField(field) && field.name) data[field.name] = field.value.trim()
  }
  return data
}

/** Fills a field in as if it were typed, so that whatever follows typing follows this. */
export function typeInto(field: HTMLInputElement, text: string): void {
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

export type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

export const isField = (element: unknown): element is Field =>
  element instanceof HTMLInputElement || element instanceof HTMLSelectElement || element instanceof HTMLTextAreaElement

/** A day that lacks a part, or still has a year like 0202, reads as none. */
export const isHalfDay = ({ type, validity }: HTMLInputElement): boolean => type === 'date' && !validity.valid
