// Ticking welds without opening them, and what is done to all of them at once:
// leaving them out of NDE, putting them back, deleting them.
import { plural } from '../../kernel/common/text.ts'
import { command } from '../../kernel/window/commands.ts'
import { db, proj, pWelds } from '../../kernel/window/database.ts'
import { closeDrawer } from '../../kernel/window/drawer.ts'
import { deleteRecords } from '../../kernel/window/record-editor.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { commit, render } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { cancelButton, closeModal, confirmTyped, modal } from '../../page/dialogs.ts'
import { $, part } from '../../page/dom.ts'
import { type Html, html } from '../../page/html.ts'
import { patch } from '../../page/patch.ts'
import { showUndo, toast } from '../../page/toast.ts'
import type { WeldRecord } from '../common/records.ts'
import { ui } from './ui.ts'
import { weldList } from './weld-list.ts'

/** More welds than this are deleted only after a typed word. */
const DELETE_AT_ONCE = 5

/**
 * Reads the records anew at each call, so an id in the selection whose weld is gone yields
 * nothing. The result follows the order of the log's records, not the order of ticking.
 */
export const selectedWelds = (): WeldRecord[] => db.welds.filter(weld => ui.sel.has(weld.id))

/** Shown above the table while welds are selected. */
export function selBar(list: WeldRecord[]): Html | '' {
  // The first test spares building a set of all the project's welds when nothing is ticked, which
  // is the usual case.
  if (ui.sel.size === 0) return ''
  // Drops ids that do not belong to the open project's welds, such as those of deleted welds or of
  // another project. That may empty the selection, so its size is tested a second time. Drawing
  // the bar therefore changes shared state.
  ui.sel = ui.sel.intersection(new Set(pWelds().map(weld => weld.id)))
  if (ui.sel.size === 0) return ''
  return html`<div class="buttons" id="selBar" role="toolbar" aria-label="Selected welds">${selected(list)}</div>`
}

function selected(list: WeldRecord[]): Html {
  const count = ui.sel.size
  // `list` holds the welds that pass the filter. With 5 selected and 3 of them in the list, 2 are
  // reported as hidden; they still take part in every action of the bar.
  const hidden = count - list.filter(weld => ui.sel.has(weld.id)).length
  return html`<b>${plural(count, 'weld')} selected</b>
    ${hidden > 0 && html`<span class="muted">${hidden} hidden by the current filter</span>`}
    <button class="button small" data-act="sel-none">Clear<i> selection</i></button>
    <button class="button small" data-act="sel-edit">Edit<i> selected</i>…</button>
    <button class="button small" data-act="sel-excl">Exclude<i> from NDE</i>…</button>
    <button class="button small" data-act="sel-incl">Include<i> in NDE</i></button>
    <button class="button small danger" data-act="del-selected">Delete<i> selected</i></button>`
}

/** A search redraws the table alone, and may hide welds that stay selected. */
export function refreshSelBar(list: WeldRecord[]): void {
  // The bar is missing from the page while nothing is selected, and then there is nothing to bring
  // up to date. Only its contents are patched, and the selection itself is not pruned here.
  const bar = $('#selBar')
  if (bar) patch(bar, selected(list))
}

/**
 * The whole cell is the target, not just the box. The browser has already flipped the box when the
 * click hit it, so it is flipped by hand only for a click beside it; otherwise one click would
 * flip it twice.
 */
function pickWeld(cell: HTMLElement, event: Event): void {
  const box = cell.querySelector('input') as HTMLInputElement
  if (event.target !== box) box.checked = !box.checked
  const id = box.dataset.pick ?? ''
  // Every weld of a Shift range takes the new state of the clicked box. A range is thus ticked or
  // cleared as a whole, whatever its welds were before.
  for (const picked of (event as MouseEvent).shiftKey ? rangeTo(id) : [id]) {
    if (box.checked) ui.sel.add(picked)
    else ui.sel.delete(picked)
  }
  // Set after the loop, because `rangeTo` needs the previous pick as the other end of the range.
  ui.lastPick = id
  render()
}

/** The welds shown from the last one picked to this one; this one alone when the last is not shown. */
function rangeTo(id: string): string[] {
  // Rows out of sight have no cells but still carry their id, so a range may run across them. The
  // footer rows that hold the column widths lie outside `tbody` and stay out.
  const shown = [...document.querySelectorAll<HTMLElement>('#weldTable tbody tr')].map(row => row.dataset.id ?? '')
  const [from, to] = [shown.indexOf(ui.lastPick ?? ''), shown.indexOf(id)]
  // The range works in both directions: from row 6 up to row 2 it slices 2 to 7, and the added 1
  // keeps the last row in, since `slice` leaves out its end.
  return from < 0 ? [id] : shown.slice(Math.min(from, to), Math.max(from, to) + 1)
}

function pickAll(ticked: boolean): void {
  // Acts on the welds of the current list only. Selected welds that the filter hides stay
  // selected, whether the box is ticked or cleared.
  const listed = new Set(weldList().map(weld => weld.id))
  ui.sel = ticked ? ui.sel.union(listed) : ui.sel.difference(listed)
  render()
}

function askExclusion(): void {
  if (ui.sel.size === 0) return
  void modal(() => ({
    title: `Exclude ${plural(ui.sel.size, 'weld')} from NDE`,
    body: html`<p>These welds will not be counted in any NDE lot or picked by auto-select. Selections without a result are cleared.</p>
      <form data-submit="sel-excl-go" data-draft><label class="field"><span>Reason / client reference</span><input id="exclusionReason" name="reason" autofocus
        placeholder="e.g. Vent and drain connections — client spec 4.2"></label></form>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="sel-excl-go">Exclude from NDE</button>`,
  }))
}

/**
 * The field is read before the dialog closes, and the welds are collected before the selection is
 * cleared, since both would be gone afterwards. The undo step comes before the first change so
 * that it holds the old values.
 */
function excludeSelected(): void {
  const reason = part<HTMLInputElement>('exclusionReason').value.trim()
  const welds = selectedWelds()
  takeUndo('Welds excluded from NDE')
  for (const weld of welds) {
    weld.ndeExcluded = true
    // A blank reason leaves one that was given earlier in place.
    if (reason) weld.ndeExcludeReason = reason
    // A selection that already has a result stays, so that the examination remains on record. Only
    // a pending one is withdrawn, and its tier goes back to 0.
    if (weld.ndeSelected && !weld.ndeResult) {
      weld.ndeSelected = false
      weld.ndeTier = 0
    }
  }
  closeModal()
  ui.sel.clear()
  commit(...welds)
  showUndo(`${plural(welds.length, 'weld')} excluded from NDE`)
}

function includeSelected(): void {
  // Welds that were not excluded are left out, so the message counts only those that really
  // changed.
  const welds = selectedWelds().filter(weld => weld.ndeExcluded)
  takeUndo('Welds back in NDE')
  for (const weld of welds) weld.ndeExcluded = false
  ui.sel.clear()
  commit(...welds)
  if (welds.length === 0) toast('None of the selected welds were excluded')
  else showUndo(`${plural(welds.length, 'weld')} back in NDE`)
}

function deleteSelected(): void {
  const ids = selectedWelds().map(weld => weld.id)
  if (ids.length === 0) return
  // Five welds go at once; from the sixth on the word must be typed.
  if (ids.length <= DELETE_AT_ONCE) return deleteWelds(ids)
  confirmTyped({
    title: `Delete ${plural(ids.length, 'weld')}`,
    body: html`Deletes the ${ids.length} selected welds and their results from “${proj().name}”.`,
    word: 'DELETE',
    button: `Delete ${plural(ids.length, 'weld')}`,
    // Deletes the ids collected when the dialog opened, which are the number the user was shown.
    run: () => deleteWelds(ids),
  })
}

function clearWelds(): void {
  // Takes every weld of the project, whatever is selected or filtered.
  const ids = pWelds().map(weld => weld.id)
  if (ids.length === 0) return toast('The weld log is already empty')
  confirmTyped({
    title: 'Clear the weld log',
    body: html`Deletes all <b>${plural(ids.length, 'weld')}</b> in “${proj().name}”, with their visual and NDE results. The project, its rules, welders, WPSs and quality records stay.`,
    word: 'DELETE',
    button: `Delete ${plural(ids.length, 'weld')}`,
    run: () => deleteWelds(ids),
  })
}

/**
 * The selection and the drawer let go of the welds before the records disappear, so neither refers
 * to a weld that no longer exists when the screen is drawn again.
 */
export function deleteWelds(ids: string[], message = `${plural(ids.length, 'weld')} deleted`): void {
  const gone = new Set(ids)
  ui.sel = ui.sel.difference(gone)
  if (gone.has(ui.drawerWeld ?? '')) closeDrawer()
  deleteRecords('welds', ids, message)
}

/**
 * The bar, the dialog and the table cells name their actions by these keys, so a key must change
 * in both places. The box that ticks the whole list is registered as an input, because its handler
 * needs the field's new state.
 */
export function installSelection(): void {
  Object.assign(EXT.actions, {
    'pick-weld': pickWeld,
    'sel-none': () => {
      ui.sel.clear()
      render()
    },
    'sel-excl': askExclusion,
    'sel-excl-go': excludeSelected,
    'sel-incl': includeSelected,
    'del-selected': deleteSelected,
  })
  command({
    name: 'clear-welds',
    label: 'Clear the weld log',
    icon: 'welds',
    place: 150,
    screen: 'welds',
    run: clearWelds,
  })
  EXT.inputs['pick-all'] = field => pickAll(field.checked)
}
