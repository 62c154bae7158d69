// Labelled fields of forms, and what is wrong with them.
import { $, type Field, isField, isHalfDay } from './dom.ts'
import { type Html, html, type Value } from './html.ts'
import { unlessDrawn } from './patch.ts'

export const field = (label: Value, control: Html, wide = false): Html =>
  html`<label class="field${wide && ' wide'}"><span>${label}</span>${control}</label>`

/**
 * Fields that belong together, under a heading that folds them away; folded, it says `inShort` what they hold.
 * The Tab key passes an open one's heading by: it stands between two fields that are filled one after the other.
 */
export const formSection = (heading: string, fields: Value, open = true, inShort: Value = ''): Html =>
  html`<details class="form-section" ${open && html`open`}><summary ${open && html`tabindex="-1"`}>${heading} <span class="muted">${inShort}</span></summary>
    <div class="fields">${fields}</div></details>`

/** Says under a field why the form was not saved, and puts the keyboard there. The next key clears the message. */
export function fieldError(form: HTMLElement, name: string, text: string): void {
  const control = $(`[name="${name}"], [data-grid="${name}"] [data-k]`, form)
  if (!isField(control)) throw new Error(`The form has no field "${name}"`)
  errorAt(control, form, text)
}

/** Saving half a day would lose the one that stood there: says so in place of it. */
export function hasHalfDay(form: HTMLElement): boolean {
  const half = [...form.querySelectorAll('input')].find(isHalfDay)
  if (half) errorAt(half, form, half.validity.badInput ? 'This date is not complete' : 'Check the year of this date')
  return half !== undefined
}

let errors = 0

function errorAt(control: Field, form: HTMLElement, text: string): void {
  for (const earlier of form.querySelectorAll('.field-error')) earlier.remove()
  const line = document.createElement('span')
  // By its own id a redraw takes it for no other line.
  Object.assign(line, { className: 'field-error', id: `error-${++errors}`, textContent: text })
  line.setAttribute('role', 'alert')
  // Of several boxes no single one is wrong.
  const boxes = control.closest('.several')
  if (boxes) boxes.append(line)
  else control.after(line)
  control.closest('details')?.setAttribute('open', '')
  control.focus()
  ;(boxes ?? control).addEventListener('input', () => line.remove(), { once: true })
}

interface TextOptions {
  type?: 'text' | 'date' | 'number' | 'password'
  /** Id of the datalist that it suggests from. */
  list?: string
  /** It holds several of what it suggests, parted by commas. */
  holdsSeveral?: boolean
  hint?: string
  tip?: string
  /** Its name where no visible label belongs to it alone. */
  label?: string
  /** Why what stands in it needs another look: marks the field. */
  doubt?: string | false
}

/**
 * A date field writes days as the tables do. It takes its language from itself while it is made, not from the page.
 * Without a last day its year would take six digits, and "2026-12-30" in one go would become a day of the year 202612.
 */
export const inputType = (type = 'text'): Html =>
  html`type="${type}" ${type === 'date' && html`lang="en-CA" min="1900-01-01" max="2199-12-31"`}`

export const textInput = (
  name: string,
  value: Value,
  { type = 'text', list, holdsSeveral, hint, tip, label, doubt }: TextOptions = {},
): Html =>
  html`<input name="${name}" ${inputType(type)} value="${value}" autocomplete="${type === 'password' ? 'new-password' : 'off'}" spellcheck="false" ${
    list && html`list="${list}"`
  } ${holdsSeveral && html`data-holds="several"`} ${hint && html`placeholder="${hint}"`} ${(doubt || tip) && html`title="${doubt || tip}"`} ${doubt && html`class="needs-value"`} ${label && html`aria-label="${label}"`}>`

/** How a value is typed that is no plain text, such as readings with blanks between them. */
export interface AsText {
  show: (value: unknown) => string
  read: (typed: string) => unknown
}

export type Choice = string | readonly [value: string, label: string]

/** The options of a select; a stored value that is not among the choices is offered as one more. */
export function options(choices: readonly Choice[], chosen = ''): Html {
  const pairs = choices.map(choice => (typeof choice === 'string' ? ([choice, choice] as const) : choice))
  if (!pairs.some(([value]) => value === chosen)) pairs.push([chosen, chosen])
  return html`${pairs.map(
    ([value, label]) => html`<option value="${value}" ${value === chosen && html`selected`}>${label}</option>`,
  )}`
}

export const select = (name: string, choices: readonly Choice[], chosen = ''): Html =>
  html`<select name="${name}">${options(choices, chosen)}</select>`

export const tickBox = (name: string, label: Value, ticked: boolean | undefined): Html =>
  html`<label class="tick"><input type="checkbox" name="${name}" ${ticked && html`checked`}>${label}</label>`

/** Chips of which any number can be chosen. */
export const severalOf = (name: string, label: string, choices: readonly Choice[], chosen: readonly string[]): Html =>
  html`<fieldset class="wide several"><legend>${label}</legend>${choices.map(choice => {
    const [value, text] = typeof choice === 'string' ? [choice, choice] : choice
    return html`<label class="chip"><input type="checkbox" name="${name}" value="${value}" ${chosen.includes(value) && html`checked`}>${text}</label>`
  })}</fieldset>`

export const datalist = (id: string, choices: readonly Choice[]): Html =>
  unlessDrawn(
    id,
    html`<datalist id="${id}">${choices.map(choice =>
      typeof choice === 'string'
        ? html`<option value="${choice}">`
        : html`<option value="${choice[0]}">${choice[1]}</option>`,
    )}</datalist>`,
  )
