// What a user can start from anywhere: a button names it in `data-act`, the palette lists it, a key may reach it.
import { isDialogOpen, isQuestionOpen } from '../../page/dialogs.ts'
import { isField } from '../../page/dom.ts'
import { type Action, fire } from '../../page/events.ts'
import type { IconName } from '../../page/icons.ts'
import { EXT } from './registry.ts'
import { go, view } from './screen.ts'

export interface Command {
  name: string
  label: string
  icon: IconName
  /** Its order in the palette. */
  place: number
  /** Works outside fields and dialogs, and only on the command's screen where it has one. */
  key?: string
  /** Opened first, when the palette starts the command on another one. */
  screen?: string
  /** What it is about at the moment; without an answer the palette leaves it out. */
  hint?: () => string | undefined
  /** Without it the action is registered by itself. */
  run?: Action
}

export const commands: Command[] = []

/** What the list of keyboard shortcuts says. */
export const shortcuts: { place: number; keys: string[]; meaning: string }[] = [
  { place: 10, keys: ['Ctrl', 'K'], meaning: 'Search welds, welders, WPSs, screens and actions' },
  { place: 50, keys: ['Esc'], meaning: 'Close the weld, a menu or a box' },
  { place: 70, keys: ['Right-click a screen'], meaning: 'Pin it to the top of the sidebar' },
]

export function command(added: Command): void {
  if (added.run) EXT.actions[added.name] = added.run
  commands.push(added)
  commands.sort((a, b) => a.place - b.place)
}

export function start({ name, screen }: Command): void {
  if (screen && view !== screen) go(screen)
  fire(name)
}

/** Whether a key without Ctrl, Alt or Cmd is meant for the screen, and not for a field or something above it. */
export function isForScreen(event: KeyboardEvent): boolean {
  return !(event.ctrlKey || event.altKey || event.metaKey) && isOverScreen(event)
}

/** Whether keys of any kind are pressed outside fields and dialogs. */
export function isOverScreen({ target, defaultPrevented }: KeyboardEvent): boolean {
  if (defaultPrevented || isDialogOpen() || isQuestionOpen()) return false
  // Other dialogs, such as the palette, are modal, too.
  if (document.querySelector('dialog:modal')) return false
  return !isField(target) || target.type === 'checkbox'
}

export function installCommands(): void {
  document.addEventListener('keydown', event => {
    if (!isForScreen(event)) return
    const pressed = event.key.toLowerCase()
    const found = commands.find(({ key, screen }) => key === pressed && (!screen || screen === view))
    if (!found) return
    event.preventDefault()
    start(found)
  })
}
