// Working through the weld log from the keyboard.
import { isDrawerOpen } from '../../kernel/window/drawer.ts'
import { isPaletteOpen } from '../../kernel/window/palette.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { render, view } from '../../kernel/window/screen.ts'
import { isDialogOpen, isQuestionOpen, modal } from '../../page/dialogs.ts'
import { $, isField, part } from '../../page/dom.ts'
import { html } from '../../page/html.ts'
import { ui } from '../../welding/window/ui.ts'
import { addWeld, openWeld } from '../../welding/window/weld-drawer.ts'

const KEYS: [keys: string[], meaning: string][] = [
  [['Ctrl', 'K'], 'Search welds, welders, WPSs, screens and actions'],
  [['/'], 'Search the weld log'],
  [['↑', '↓'], 'Move through the weld log (the open weld follows)'],
  [['Enter'], 'Open the highlighted weld'],
  [['Esc'], 'Close the weld, a menu or a box'],
  [['N'], 'New weld (on the weld log)'],
  [['Right-click a screen'], 'Pin it to the top of the sidebar'],
  [['?'], 'This list'],
]

const showShortcuts = (): void =>
  modal({
    title: 'Keyboard shortcuts',
    body: html`<table class="keys"><tbody>${KEYS.map(
      ([keys, meaning]) =>
        html`<tr><td>${keys.map(key => html`<kbd>${key}</kbd> `)}</td><td class="wrap">${meaning}</td></tr>`,
    )}</tbody></table>`,
    foot: html`<button class="button main-action" data-act="close-modal" autofocus>Done</button>`,
  })

const rows = (): HTMLElement[] => [...document.querySelectorAll<HTMLElement>('#weldTable tbody tr')]

/** What a key does on the weld log; true when it did something. */
const ON_WELD_LOG: Record<string, () => boolean> = {
  ArrowDown: () => move(1),
  j: () => move(1),
  ArrowUp: () => move(-1),
  k: () => move(-1),
  Enter() {
    if (!rows().some(row => row.dataset.id === ui.at)) return false
    openWeld(ui.at)
    render()
    return true
  },
  n() {
    addWeld()
    return true
  },
  N: () => ON_WELD_LOG.n!(),
}

function move(step: 1 | -1): boolean {
  const all = rows()
  const now = all.findIndex(row => row.dataset.id === ui.at)
  const next = all[Math.max(0, Math.min(all.length - 1, now < 0 ? 0 : now + step))]
  ui.at = next?.dataset.id ?? ''
  if (isDrawerOpen()) {
    openWeld(ui.at)
    render()
  }
  // A button clicked before, such as "Add weld", would otherwise take the Enter that opens the row.
  else part('main').focus({ preventScroll: true })
  // Quicker than a redraw, which marks the row as well.
  for (const row of all) row.classList.toggle('at', row === next)
  next?.scrollIntoView({ block: 'nearest' })
  return true
}

function onKey(event: KeyboardEvent): void {
  if (event.ctrlKey || event.altKey || event.metaKey || event.defaultPrevented) return
  if (isDialogOpen() || isQuestionOpen() || isPaletteOpen()) return
  const target = event.target as HTMLElement
  const { key } = event
  if (isField(target) && target.type !== 'checkbox') return
  if (key === '?') showShortcuts()
  else if (view !== 'welds') return
  else if (key === '/') $<HTMLInputElement>('#weldSearch')?.select()
  // A button, link or tick box in use keeps its own Enter.
  else if (rows().length === 0 || (key === 'Enter' && target.closest('button, a, input'))) return
  else if (!ON_WELD_LOG[key]?.()) return
  event.preventDefault()
}

function leaveSearch(event: KeyboardEvent): void {
  const box = event.target as HTMLElement
  if (event.key !== 'Escape' || box.id !== 'weldSearch') return
  event.preventDefault()
  box.blur()
}

export function installShortcuts(): void {
  EXT.actions['g-shortcuts'] = showShortcuts
  // Ahead of the browser, which would empty the box, and of the kernel, which would close the drawer.
  document.addEventListener('keydown', leaveSearch, { capture: true })
  document.addEventListener('keydown', onKey)
}
