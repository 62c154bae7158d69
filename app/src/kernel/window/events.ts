// Clicks, typing and keys. Screens wire nothing: an element names its action in `data-act`,
// and the page as a whole finds it. A form names in `data-submit` what Enter does.
import { closeModal, isDialogOpen, isQuestionOpen } from '../../page/dialogs.ts'
import { part } from '../../page/dom.ts'
import { noteTyping } from '../../page/patch.ts'
import { toast } from '../../page/toast.ts'
import { closeDrawer, isDrawerOpen } from './drawer.ts'
import { type Action, EXT } from './registry.ts'
import { render } from './screen.ts'

function run(element: HTMLElement, event: Event): void {
  const name = element.dataset.act ?? ''
  const action = EXT.actions[name]
  if (!action) return console.warn(`Nothing answers the action "${name}"`)
  // A button inside a form must not send it.
  if (element.matches('form button')) event.preventDefault()
  void perform(action, element, event)
}

/** Nothing that the user asked for fails unseen; the support log gets the failure as well. */
async function perform(action: Action, element: HTMLElement, event: Event): Promise<void> {
  try {
    await action(element, event)
  } catch (failure) {
    toast(`That did not work: ${(failure as Error).message}`)
    throw failure
  }
}

/** Starts an action as if its button had been clicked. */
export function fire(action: string, values: Record<string, string> = {}): void {
  const button = document.createElement('button')
  button.hidden = true
  Object.assign(button.dataset, values, { act: action })
  document.body.append(button)
  button.click()
  button.remove()
}

function closeMenus(): void {
  for (const menu of openMenus()) showMenu(menu, false)
}

const openMenus = () => document.querySelectorAll<HTMLElement>('.menu[id]:not([hidden])')

function showMenu(menu: HTMLElement, open: boolean): void {
  menu.hidden = !open
  document.querySelector(`[data-menu="${menu.id}"]`)?.setAttribute('aria-expanded', String(open))
}

export function installEvents(): void {
  EXT.actions['close-modal'] = closeModal
  EXT.actions.menu = opener => {
    const menu = part(opener.dataset.menu ?? '')
    const open = menu.hidden !== false
    closeMenus()
    showMenu(menu, open)
  }

  document.addEventListener('click', event => {
    const clicked = event.target as Element
    const element = clicked.closest<HTMLElement>('[data-act]')
    if (element) run(element, event)
    if (element?.dataset.act !== 'menu') closeMenus()
  })

  document.addEventListener('submit', event => {
    event.preventDefault()
    const form = event.target as HTMLElement
    const action = EXT.actions[form.dataset.submit ?? '']
    if (action) void perform(action, form, event)
  })

  document.addEventListener('input', event => {
    const field = event.target as HTMLElement
    noteTyping(field)
    for (const handle of EXT.inputs) if (handle(field, event)) return
  })

  document.addEventListener('keydown', event => {
    // A dialog closes itself, and nothing below it acts on the key.
    if (event.key !== 'Escape' || event.defaultPrevented || isDialogOpen() || isQuestionOpen()) return
    const menuOpen = openMenus().length > 0
    closeMenus()
    if (menuOpen || !isDrawerOpen()) return
    closeDrawer()
    render()
  })

  // While a cell is typed into it keeps its width: to lay out its whole table at every key would take too long.
  document.addEventListener('focusin', event => {
    const field = event.target as HTMLElement
    if (field.matches('.grid input')) field.style.width = `${field.offsetWidth}px`
  })
  document.addEventListener('focusout', event => {
    const field = event.target as HTMLElement
    if (field.matches('.grid input')) field.style.width = ''
  })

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
