// The list of all keys that work without the mouse.
import { command, shortcuts } from '../../../base/kernel/window/commands.ts'
import { modal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'

/**
 * Reads `shortcuts` when the list is opened, so keys pushed later appear too. `toSorted` copies,
 * which leaves the shared array in its order of registration.
 */
const showShortcuts = (): Promise<void> =>
  modal(() => ({
    title: 'Keyboard shortcuts',
    body: html`<table class="keys"><tbody>${shortcuts
      .toSorted((a, b) => a.place - b.place)
      .map(
        ({ keys, meaning }) =>
          html`<tr><td>${keys.map(key => html`<kbd>${key}</kbd> `)}</td><td class="wrap">${meaning}</td></tr>`,
      )}</tbody></table>`,
    foot: html`<button class="button main-action" data-act="close-modal" autofocus>Done</button>`,
  }))

export function installShortcuts(): void {
  // The key stands here and again in the list entry below, so a change has to be made in both.
  command({ name: 'g-shortcuts', label: 'Keyboard shortcuts', icon: 'help', place: 180, key: '?', run: showShortcuts })
  shortcuts.push({ place: 80, keys: ['?'], meaning: 'This list' })
}
