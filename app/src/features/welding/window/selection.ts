// Ticking welds without opening them, and what is done to all of them at once:
// leaving them out of NDE and putting them back. delete-welds.ts deletes them.
import { diffRecord, type Patch, type Rec } from '../../../base/kernel/common/changes.ts'
import { inParts } from '../../../base/kernel/common/steps.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { workOut } from '../../../base/kernel/window/bulk-change.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, render } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patch } from '../../../base/page/patch.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { rangeTo } from '../../../base/reports/window/ticked-rows.ts'
import type { WeldRecord } from '../common/records.ts'
import { shownWelds, weldList, weldsById } from './weld-list.ts'

/** Ids of the welds that are ticked, also of those that the filter hides. */
export let picked: ReadonlySet<string> = new Set()

/**
 * Puts a new set in place of the old one and never alters it, so code that holds the earlier set,
 * as changeSelected does, keeps the welds it began with.
 */
export const pick = (ids: Iterable<string>): void => {
  picked = new Set(ids)
}

/** The start of a Shift range. */
let lastPick = ''

/**
 * Reads the ticks against the stored welds, so an id whose weld is gone drops out. The order is
 * that of the database, not of the ticking.
 */
export const selectedWelds = (): WeldRecord[] => db.welds.filter(weld => picked.has(weld.id))

/** Welds whose changes are worked out in a millisecond or two. */
const AT_ONCE = 200

/** Changes all ticked welds at once, and unticks them; false when the user has cancelled it. */
export async function changeSelected(
  undoLabel: string,
  changesOf: (weld: WeldRecord) => Partial<WeldRecord>,
): Promise<boolean> {
  // Held for the whole run: ticks made while the changes are being worked out do not join in.
  const ids = picked
  const make = await workOut(`Changing ${plural(ids.size, 'weld')}…`, function* () {
    const changes: Patch[] = []
    for (const welds of inParts(db.welds, AT_ONCE)) {
      for (const weld of welds) {
        // Compares the weld with a changed copy and collects only the difference; the weld itself
        // is untouched until make runs. For a weld that is not ticked, changesOf is not even
        // called.
        const change = ids.has(weld.id) && diffRecord('welds', weld as object as Rec, { ...weld, ...changesOf(weld) })
        if (change) changes.push(change)
      }
      // Hands control back after each part, so a long log is worked through in steps and can be
      // cancelled between them.
      yield
    }
    return changes
  })
  // Cancelled: nothing has been changed, and the ticks stay for another try.
  if (!make) return false
  // The order matters: the undo is taken while the welds are still as they were, then make applies
  // the changes, and the ticks go before commit so that they are not drawn again.
  takeUndo(undoLabel)
  make()
  pick([])
  commit(proj())
  return true
}

/** Shown above the table while welds are selected. */
export function selBar(list: WeldRecord[]): Html | '' {
  if (picked.size === 0) return ''
  // Drops ticks of welds that are not among the present ones. This may leave none, hence the
  // second check. The Map serves as the other set by its keys.
  pick(picked.intersection(weldsById()))
  if (picked.size === 0) return ''
  return html`<div class="buttons" id="selBar" role="toolbar" aria-label="Selected welds">${selected(list)}</div>`
}

function selected(list: WeldRecord[]): Html {
  const count = picked.size
  // Ticked welds that the list lacks: with 5 ticked and 3 of them listed, 2 are hidden.
  const hidden = count - list.filter(weld => picked.has(weld.id)).length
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
  // There is no bar when nothing was selected at the last full drawing, and then there is nothing
  // to refresh.
  const bar = $('#selBar')
  if (bar) patch(bar, selected(list))
}

function pickWeld(cell: HTMLElement, event: Event): void {
  const box = cell.querySelector('input') as HTMLInputElement
  // A click on the box has already switched it; a click elsewhere in the cell has not, so it is
  // done here.
  if (event.target !== box) box.checked = !box.checked
  const id = box.dataset.pick ?? ''
  const range = new Set((event as MouseEvent).shiftKey ? rangeTo(id, lastPick, shownWelds()) : [id])
  // The whole range takes the new state of the clicked box, so a Shift click that unticks clears
  // every weld in the range.
  pick(box.checked ? picked.union(range) : picked.difference(range))
  lastPick = id
  render()
}

function pickAll(ticked: boolean): void {
  // Only the listed welds are affected; ticks on welds that the filter hides stay as they are.
  const listed = new Set(weldList().map(weld => weld.id))
  pick(ticked ? picked.union(listed) : picked.difference(listed))
  render()
}

async function excludeSelected(): Promise<void> {
  if (picked.size === 0) return
  const hint = 'e.g. Vent and drain connections — client spec 4.2'
  const asked = await askFields<{ reason: string }>({
    title: `Exclude ${plural(picked.size, 'weld')} from NDE`,
    fields: [{ k: 'reason', label: 'Reason / client reference', hint, full: true }],
    extra: html`<p class="muted">These welds will not be counted in any NDE lot or picked by auto-select. Selections without a result are cleared.</p>`,
    saveLabel: 'Exclude from NDE',
  })
  if (!asked) return
  const { reason } = asked
  // Counted beforehand, because changeSelected unticks everything and selectedWelds would then be
  // empty.
  const said = `${plural(selectedWelds().length, 'weld')} excluded from NDE`
  // An empty reason leaves one given earlier in place. A selection is cleared only while it has no
  // result, so an examination already made stays on record.
  const isDone = await changeSelected('Welds excluded from NDE', weld => ({
    ndeExcluded: true,
    ...(reason && { ndeExcludeReason: reason }),
    ...(weld.ndeSelected && !weld.ndeResult && { ndeSelected: false, ndeTier: 0 }),
  }))
  if (isDone) showUndo(said)
}

async function includeSelected(): Promise<void> {
  // Also counted before the ticks are gone. Welds that were not excluded get no change below, and
  // if that holds for all of them there is nothing to offer an undo for.
  const count = selectedWelds().filter(weld => weld.ndeExcluded).length
  const isDone = await changeSelected('Welds back in NDE', weld => (weld.ndeExcluded ? { ndeExcluded: false } : {}))
  if (!isDone) return
  if (count === 0) toast('None of the selected welds were excluded')
  else showUndo(`${plural(count, 'weld')} back in NDE`)
}

export function installSelection(): void {
  Object.assign(EXT.actions, {
    'pick-weld': pickWeld,
    'sel-none': () => {
      pick([])
      render()
    },
    'sel-excl': excludeSelected,
    'sel-incl': includeSelected,
  })
  EXT.inputs['pick-all'] = field => pickAll(field.checked)
}
