// Clicks, typing and keys, for every window. Screens wire nothing: an element names its action in `data-act`,
// a field that saves as one types names its handler in `data-input`. A form names in `data-submit` what saves it;
// with more than one field it needs a button for Enter, inside the form or named to it by `form="…"`.
import { isField, isHalfDay } from './dom.ts'
import { closeMenus, toggleMenu, watchMenus } from './menus.ts'
import { noteTyping } from './patch.ts'
import { registry } from './registry.ts'
import { showFailure } from './toast.ts'

/** Gets the element that carries the action's name, and the click. */
export type Action = (element: HTMLElement, event: Event) => unknown

/** Gets the field that names it. */
type InputHandler = (field: HTMLInputElement, event: Event) => unknown

export const ACTIONS = registry<Action>('action')
export const INPUTS = registry<InputHandler>('input')

/** Nothing that the user asked for fails unseen; the support log gets the failure as well. */
async function perform<E extends HTMLElement>(
  table: Record<string, (element: E, event: Event) => unknown>,
  name: string,
  element: E,
  event: Event,
): Promise<void> {
  const run = table[name]
  if (!run) return console.warn(`Nothing answers "${name}"`)
  try {
    await run(element, event)
  } catch (failure) {
    showFailure(`That did not work: ${(failure as Error).message}`)
    throw failure
  }
}

/** Does what Enter in the form does, and waits for its end. */
export const submitForm = (form: HTMLFormElement): Promise<void> =>
  perform(ACTIONS, form.dataset.submit ?? '', form, new Event('submit'))

/** Starts an action as if its button had been clicked. */
export function fire(action: string): void {
  const button = document.createElement('button')
  button.hidden = true
  button.dataset.act = action
  document.body.append(button)
  button.click()
  button.remove()
}

export function installEvents(): void {
  ACTIONS.menu = toggleMenu
  watchMenus()

  const selectedText = () => String(getSelection())
  let selected = ''
  let pressed: Element | null = null
  const layerOf = (element: Element | null) => element?.closest('dialog, #drawer')
  let isHeld = false
  document.addEventListener('mouseup', () => {
    isHeld = false
  })
  // What the first click of a double click opened has the keyboard: the second must not take it away.
  document.addEventListener('mousedown', event => {
    isHeld = true
    const target = event.target as Element
    selected = selectedText()
    if (event.detail === 1) pressed = target
    else if (layerOf(target) !== layerOf(pressed) || (target.closest('[data-act]') && !isField(target)))
      event.preventDefault()
  })

  let clicked = ''
  document.addEventListener('click', event => {
    const element = (event.target as Element).closest<HTMLElement>('[data-act]')
    const name = element?.dataset.act ?? ''
    const what = `${name} ${element?.dataset.id}`
    if (event.detail === 1) clicked = what
    if (element) {
      // The button of a form acts by itself: it must not send the form as well.
      if (element instanceof HTMLButtonElement && element.form) event.preventDefault()
      // The first click of a double click may have brought another button under the mouse, or another row.
      if (event.detail > 1 && (what !== clicked || 'once' in element.dataset)) return
      // Whoever selects a text in a row wants to copy it, not to open the row.
      if (element.matches('tr') && event.detail === 1 && !['', selected].includes(selectedText())) return
      void perform(ACTIONS, name, element, event)
    }
    if (name !== 'menu') closeMenus()
  })

  document.addEventListener('submit', event => {
    event.preventDefault()
    const form = event.target as HTMLFormElement
    if (form.dataset.submit) void submitForm(form)
  })

  document.addEventListener('input', event => {
    const field = event.target as HTMLInputElement
    noteTyping(field)
    const name = field.dataset.input
    // It would take the place of the day that is being changed.
    if (name && !isHalfDay(field)) void perform(INPUTS, name, field, event)
  })

  // While a cell is typed into it keeps its width: to lay out its whole table at every key would take too long.
  document.addEventListener('focusin', event => {
    const field = event.target as HTMLElement
    if (field.matches('.grid input')) field.style.width = `${field.offsetWidth}px`
  })
  document.addEventListener('focusout', event => {
    const field = event.target as HTMLElement
    if (!field.matches('.grid input')) return
    const widen = () => {
      field.style.width = ''
    }
    // What is being clicked would move away from under the mouse.
    if (isHeld) document.addEventListener('mouseup', widen, { once: true })
    else widen()
  })

  // Over a number in use the wheel would change it unseen, in place of scrolling on.
  document.addEventListener(
    'wheel',
    ({ target }) => {
      if (target instanceof HTMLInputElement && target.type === 'number') target.blur()
    },
    { passive: true },
  )

  // A file dropped beside its place would open in a window of its own.
  for (const drag of ['dragover', 'drop']) document.addEventListener(drag, event => event.preventDefault())
}

/** The browser's own keys and menu would open a tab, print the window or throw it away. */
export function holdBrowserKeys(): void {
  document.addEventListener('contextmenu', event => {
    // Fields and selected text keep it, for copying and pasting.
    const inField = (event.target as Element).closest('input, textarea')
    if (!inField && !getSelection()?.toString()) event.preventDefault()
  })
  document.addEventListener(
    'keydown',
    event => {
      const chord = (event.ctrlKey || event.metaKey) && 'tnwrpsofjhdu'.includes(event.key.toLowerCase())
      if (chord || ['F5', 'F12', 'F1', 'F3', 'F7'].includes(event.key)) event.preventDefault()
    },
    { capture: true },
  )
}
