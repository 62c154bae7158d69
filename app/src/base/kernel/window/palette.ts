// The command palette: any screen, action or record by a few letters, without the mouse.
import { part } from '../../page/dom.ts'
import { type Html, html } from '../../page/html.ts'
import { type IconName, icon } from '../../page/icons.ts'
import { patch } from '../../page/patch.ts'
import { forSearch } from '../common/text.ts'
import { commands, start } from './commands.ts'
import { db } from './database.ts'
import { switchProject } from './projects.ts'
import { EXT } from './registry.ts'
import { go, showScreen } from './screen.ts'
import { sideScreens } from './side-bar.ts'

/**
 * One line of the list. Entries of one `group` must stand together, as a heading is drawn wherever
 * the group changes.
 */
export interface Entry {
  group: string
  label: string
  icon: IconName
  hint?: string
  pick: () => void
}

/** Records that match a typed text, which is as `forSearch` makes it and never empty. */
export const finders: ((text: string) => Entry[])[] = []

/**
 * The state of the one palette: typed text, chosen place, and the entries last drawn, which
 * `runCmd` looks up by their place.
 */
const cmd = { q: '', i: 0, items: [] as Entry[] }

/**
 * An empty text is part of every label, so it lists all screens and the available actions; records
 * and projects wait for a text. A command whose `hint` function returns undefined is left out,
 * while one without such a function stays.
 */
function cmdItems(typed: string): Entry[] {
  const text = forSearch(typed.trim())
  const matches = (value: string) => forSearch(value).includes(text)
  return [
    ...sideScreens()
      .filter(([, screen]) => matches(screen.label))
      .map(([key, screen]) => ({ group: 'Go to', label: screen.label, icon: screen.icon, pick: () => go(key) })),
    ...commands
      .map(command => ({ command, hint: command.hint?.() }))
      .filter(({ command, hint }) => matches(command.label) && (hint !== undefined || !command.hint))
      .map(({ command, hint }) => ({
        group: 'Actions',
        label: command.label,
        icon: command.icon,
        hint,
        pick: () => start(command),
      })),
    ...(text ? [...finders.flatMap(find => find(text)), ...projects(matches)] : []),
  ]
}

const projects = (matches: (value: string) => boolean): Entry[] =>
  db.projects
    .filter(({ id, name }) => id !== db.currentProjectId && matches(name))
    .map(({ id, name }) => ({
      group: 'Switch project',
      label: name,
      icon: 'dashboard',
      pick() {
        showScreen('dashboard')
        switchProject(id)
      },
    }))

const layer = () => document.querySelector<HTMLDialogElement>('#palette')

/**
 * An earlier palette goes first, so that the id stays unique. The dialog must be in the document
 * before `drawCmd`, which finds its parts by id.
 */
function openCmd(): void {
  closeCmd()
  Object.assign(cmd, { q: '', i: 0 })
  const dialog = document.createElement('dialog')
  dialog.id = 'palette'
  dialog.setAttribute('aria-label', 'Search or jump to')
  dialog.innerHTML = html`<div class="palette-field">${icon('search')}
      <input id="cmdText" role="combobox" aria-expanded="true" aria-controls="cmdList" aria-label="Search or jump to" autofocus
        placeholder="Search welds, welders, WPS, screens and actions" autocomplete="off" spellcheck="false"></div>
    <div class="palette-list" id="cmdList" role="listbox" aria-label="Found"></div>
    <div class="palette-foot"><span><kbd>↑</kbd> <kbd>↓</kbd> move</span><span><kbd>Enter</kbd> open</span><span><kbd>Esc</kbd> close</span></div>`.toString()
  document.body.append(dialog)
  dialog.addEventListener('cancel', event => {
    // Left to itself the dialog would close but stay in the document, and the next Ctrl+K would
    // remove it instead of opening a new one.
    event.preventDefault()
    closeCmd()
  })
  dialog.addEventListener('input', event => {
    event.stopPropagation()
    // Another text gives another list, so the choice returns to its top.
    Object.assign(cmd, { q: part<HTMLInputElement>('cmdText').value, i: 0 })
    drawCmd()
  })
  dialog.addEventListener('click', event => {
    event.stopPropagation()
    const entry = (event.target as Element).closest<HTMLElement>('[data-entry]')
    // A click on the backdrop has the dialog itself as its target.
    if (entry) runCmd(Number(entry.dataset.entry))
    else if (event.target === dialog) closeCmd()
  })
  dialog.addEventListener('keydown', onKey)
  dialog.showModal()
  drawCmd()
}

const closeCmd = (): void => layer()?.remove()

/**
 * Finds the entries anew and patches the list alone; the text field is outside it and keeps focus
 * and caret.
 */
function drawCmd(): void {
  cmd.items = cmdItems(cmd.q)
  // Place 5 of a list that now has three entries becomes 2; an empty list gives -1, which becomes
  // 0.
  cmd.i = Math.max(0, Math.min(cmd.i, cmd.items.length - 1))
  const none = html`<p class="empty">Nothing matches “${cmd.q}”. Try a weld number, welder stamp or WPS.</p>`
  patch(part('cmdList'), cmd.items.length > 0 ? html`${cmd.items.map(entryLine)}` : none)
  // Focus stays in the field, so this attribute tells a screen reader which entry is chosen.
  // Without entries it would point at nothing.
  const field = part('cmdText')
  if (cmd.items.length > 0) field.setAttribute('aria-activedescendant', `cmd${cmd.i}`)
  else field.removeAttribute('aria-activedescendant')
  document.getElementById(`cmd${cmd.i}`)?.scrollIntoView({ block: 'nearest' })
}

function entryLine({ group, label, icon: name, hint }: Entry, at: number): Html {
  // The first entry has none before it, so it gets a heading too.
  const isFirst = cmd.items[at - 1]?.group !== group
  return html`${isFirst && html`<div class="palette-group" role="presentation">${group}</div>`}
    <div class="palette-entry" role="option" id="cmd${at}" data-entry="${at}" aria-selected="${String(at === cmd.i)}">
      ${icon(name)}<span>${label}</span>${hint && html`<small class="muted">${hint}</small>`}</div>`
}

/**
 * Other keys return before `preventDefault`, so typing works and Escape still leads to `cancel`.
 */
function onKey(event: KeyboardEvent): void {
  event.stopPropagation()
  const last = cmd.items.length - 1
  // Both ends wrap: of three entries, down leads from 2 to 0 and up from 0 to 2.
  if (event.key === 'ArrowDown') cmd.i = cmd.i >= last ? 0 : cmd.i + 1
  else if (event.key === 'ArrowUp') cmd.i = cmd.i <= 0 ? last : cmd.i - 1
  else if (event.key !== 'Enter') return
  // The same key would send the form that the entry opens.
  event.preventDefault()
  if (event.key === 'Enter') runCmd(cmd.i)
  else drawCmd()
}

function runCmd(at: number): void {
  const entry = cmd.items[at]
  // Enter on an empty list arrives here with place 0.
  if (!entry) return
  // Closed first, since an open modal dialog keeps the rest of the page inert.
  closeCmd()
  entry.pick()
}

export function installPalette(): void {
  EXT.actions.cmdk = openCmd
  // Before every other handler of the key, wherever the user is.
  document.addEventListener(
    'keydown',
    event => {
      // Shift or Caps Lock makes the key a capital K. `onKey` stops keys from bubbling, so only
      // the capture phase lets the shortcut close a palette that has the focus.
      if (!(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'k') return
      event.preventDefault()
      event.stopPropagation()
      if (layer()) closeCmd()
      else openCmd()
    },
    { capture: true },
  )
}
