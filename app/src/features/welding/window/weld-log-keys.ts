// Working through the weld log from the keyboard.
import { isForScreen, shortcuts } from '../../../base/kernel/window/commands.ts'
import { isDrawerOpen } from '../../../base/kernel/window/drawer.ts'
import { render, view } from '../../../base/kernel/window/screen.ts'
import { leaving } from '../../../base/page/dialogs.ts'
import { $, part } from '../../../base/page/dom.ts'
import { scrollToRow } from '../../../base/page/rows-in-sight.ts'
import { openWeld } from './weld-drawer.ts'
import { shownWelds, weldList, weldLog } from './weld-list.ts'
import { markReached, WELD_TABLE } from './weld-rows.ts'

/** What a key does on the weld log; true when it did something. */
const ON_WELD_LOG: Record<string, () => boolean> = {
  ArrowDown: () => move(1),
  j: () => move(1),
  ArrowUp: () => move(-1),
  k: () => move(-1),
  Enter() {
    if (!shownWelds().some(({ id }) => id === weldLog.at)) return false
    openWeld(weldLog.at)
    render()
    return true
  },
}

function move(step: 1 | -1): boolean {
  const welds = shownWelds()
  const now = welds.findIndex(({ id }) => id === weldLog.at)
  const next = Math.max(0, Math.min(welds.length - 1, now < 0 ? 0 : now + step))
  const { id = '' } = welds[next] ?? {}
  // Whoever goes back to unsaved changes goes on from there.
  leaving(part('drawer'), () => {
    weldLog.at = id
    if (isDrawerOpen()) {
      openWeld(id)
      render()
    }
    // A button clicked before, such as "Add weld", would otherwise take the Enter that opens the row.
    else part('main').focus({ preventScroll: true })
    markReached()
    scrollToRow(WELD_TABLE, next)
  })
  return true
}

/** From a field of the open weld to the same one of its neighbour, so that results can be typed in a row. */
function toNeighbour({ key, ctrlKey, metaKey, target }: KeyboardEvent): boolean {
  const { name } = target as HTMLInputElement
  if (!(ctrlKey || metaKey) || !/^Arrow(Up|Down)$/.test(key) || !(target as Element).closest('#weldForm')) return false
  move(key === 'ArrowDown' ? 1 : -1)
  // Asked about unsaved changes, the user gets there with the answer.
  leaving(part('drawer'), () => {
    const field = name && $(`#weldForm [name="${name}"]`)
    if (!field) return
    field.closest('details')?.setAttribute('open', '')
    field.focus()
  })
  return true
}

function onKey(event: KeyboardEvent): void {
  if (view !== 'welds') return
  if (toNeighbour(event)) return event.preventDefault()
  if (!isForScreen(event)) return
  const { key } = event
  // A button, link or tick box in use keeps its own Enter.
  if (key === 'Enter' && (event.target as Element).closest('button, a, input')) return
  if (key === '/') $<HTMLInputElement>('#weldSearch')?.select()
  else if (weldList().length === 0 || !ON_WELD_LOG[key]?.()) return
  event.preventDefault()
}

function leaveSearch(event: KeyboardEvent): void {
  const box = event.target as HTMLElement
  if (event.key !== 'Escape' || box.id !== 'weldSearch') return
  event.preventDefault()
  box.blur()
}

export function installWeldLogKeys(): void {
  shortcuts.push(
    { place: 20, keys: ['/'], meaning: 'Search the weld log' },
    { place: 30, keys: ['↑', '↓'], meaning: 'Move through the weld log (the open weld follows)' },
    { place: 40, keys: ['Enter'], meaning: 'Open the highlighted weld' },
    { place: 42, keys: ['Ctrl', 'Enter'], meaning: 'Save the open weld; after a new one the next begins' },
    { place: 44, keys: ['Ctrl', '↑', '↓'], meaning: 'From a field of the open weld to the same one of the next' },
    { place: 60, keys: ['N'], meaning: 'New weld (on the weld log)' },
  )
  // Ahead of the browser, which would empty the box, and of the kernel, which would close the drawer.
  document.addEventListener('keydown', leaveSearch, { capture: true })
  document.addEventListener('keydown', onKey)
}
