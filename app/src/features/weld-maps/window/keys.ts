// The keys of the builder: each starts an action, as its button does. All that the mouse can do on a drawing has one.
import { isDialogOpen, isQuestionOpen } from '../../../base/page/dialogs.ts'
import { isField } from '../../../base/page/dom.ts'
import { fire } from '../../../base/page/events.ts'
import { formSection } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { isDrawingsShown, shown } from './frame.ts'

/** Of the Drawings tab. Those without a meaning belong to the line above them. */
const DRAWING_KEYS: readonly (readonly [key: string, action: string, name?: string, meaning?: string])[] = [
  ['ArrowDown', 'next-joint', '↓ ↑', 'Next or previous joint'],
  ['ArrowUp', 'previous-joint'],
  ['n', 'next-to-check', 'N', 'Next joint to check'],
  ['c', 'confirm-joint', 'C', 'Confirm it'],
  ['F2', 'type-joint', 'F2', 'Type into its fields; Esc leaves them'],
  ['e', 'number-earlier', 'E L', 'Number it earlier or later'],
  ['l', 'number-later'],
  ['Ctrl+ArrowUp', 'joint-up', 'Ctrl + arrows', 'Move it'],
  ['Ctrl+ArrowDown', 'joint-down'],
  ['Ctrl+ArrowLeft', 'joint-left'],
  ['Ctrl+ArrowRight', 'joint-right'],
  ['Delete', 'delete-joint', 'Del', 'Delete it'],
  ['Backspace', 'delete-joint'],
  ['Insert', 'add-joint-here', 'Ins', 'Add a joint after it'],
  ['a', 'toggle-mode', 'A', 'Add joints by clicking, or stop'],
  ['Escape', 'select-nothing'],
  ['PageDown', 'next-sheet', 'PgDn PgUp', 'Next or previous sheet'],
  ['PageUp', 'previous-sheet'],
  ['+', 'zoom-in', '+ − 0', 'Zoom, or fit the width'],
  ['=', 'zoom-in'],
  ['-', 'zoom-out'],
  ['0', 'fit'],
]

/**
 * Looked up before the drawing keys and valid on every tab of a project. The names must be spelled
 * as nameOf builds them: Ctrl before Shift, and a single letter in lower case.
 */
const PROJECT_KEYS = new Map([
  ['Ctrl+z', 'undo'],
  ['Ctrl+Shift+z', 'redo'],
  ['Ctrl+y', 'redo'],
])

/**
 * Rows without a meaning give no line of their own. Undo and redo are added by hand, since they
 * are not among the drawing keys.
 */
export const keyList = (): Html =>
  formSection(
    'Keys',
    html`<dl class="wide keys">${[...DRAWING_KEYS, ['', '', 'Ctrl Z Y', 'Undo, redo'] as const].map(
      ([, , name, meaning]) => meaning && html`<dt><kbd>${name}</kbd></dt><dd>${meaning}</dd>`,
    )}</dl>`,
    false,
  )

/**
 * Cmd counts as Ctrl: Cmd+Shift+Z arrives with the key “Z” and becomes “Ctrl+Shift+z”.
 */
function nameOf({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): string {
  const letter = key.length === 1 ? key.toLowerCase() : key
  // Shift is not named here, so a “+” typed with Shift still zooms in, and “N” with Caps Lock
  // works like “n”.
  if (!ctrlKey && !metaKey) return letter
  return `Ctrl+${shiftKey ? 'Shift+' : ''}${letter}`
}

export function installKeys(): void {
  const drawingKeys = new Map(DRAWING_KEYS.map(([key, action]) => [key, action]))
  document.addEventListener('keydown', event => {
    const { target, altKey, defaultPrevented } = event
    if (defaultPrevented || altKey || isDialogOpen() || isQuestionOpen() || shown.screen !== 'project') return
    // In a field all keys belong to the text, Ctrl+Z included, which stays with the browser.
    // Escape only leaves the field and does not reach select-nothing.
    if (isField(target)) {
      if (event.key === 'Escape') target.blur()
      return
    }
    const name = nameOf(event)
    const action = PROJECT_KEYS.get(name) ?? (isDrawingsShown() ? drawingKeys.get(name) : undefined)
    // The browser's own behaviour is stopped only for keys that have an action. Ctrl+C becomes
    // “Ctrl+c”, which no table holds, so copying still works although a plain C confirms a joint.
    if (!action) return
    event.preventDefault()
    fire(action)
  })
}
