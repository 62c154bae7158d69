// Menus that a button unfolds below itself. The mouse chooses from them, and so do the arrow keys with Enter.
import { part } from './dom.ts'

const openMenus = (): HTMLElement[] => [...document.querySelectorAll<HTMLElement>('.menu[id]:not([hidden])')]

const openerOf = (menu: HTMLElement): HTMLElement | null => document.querySelector(`[data-menu="${menu.id}"]`)

/** True when one was open. */
export function closeMenus(): boolean {
  const open = openMenus()
  for (const menu of open) {
    const isInUse = menu.contains(document.activeElement)
    showMenu(menu, false)
    if (isInUse) openerOf(menu)?.focus()
  }
  return open.length > 0
}

function showMenu(menu: HTMLElement, open: boolean): void {
  menu.hidden = !open
  openerOf(menu)?.setAttribute('aria-expanded', String(open))
}

/** Opens the menu of a button, or closes it. */
export function toggleMenu(opener: HTMLElement): void {
  const menu = part(opener.dataset.menu ?? '')
  const open = menu.hidden !== false
  closeMenus()
  showMenu(menu, open)
}

export function watchMenus(): void {
  // Before the screen, whose rows the arrows reach otherwise.
  document.addEventListener(
    'keydown',
    event => {
      const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
      const [menu] = openMenus()
      if (!menu || !step) return
      event.preventDefault()
      event.stopPropagation()
      const entries = [...menu.querySelectorAll<HTMLElement>('button:enabled')]
      const now = entries.indexOf(document.activeElement as HTMLElement)
      entries.at(now < 0 && step < 0 ? -1 : (now + step) % entries.length)?.focus()
    },
    { capture: true },
  )
}
