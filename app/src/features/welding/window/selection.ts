// Ticking welds without opening them, and what is done to all of them at once:
// leaving them out of NDE and putting them back. delete-welds.ts deletes them.
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db } from '../../../base/kernel/window/database.ts'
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

export const pick = (ids: Iterable<string>): void => {
  picked = new Set(ids)
}

/** The start of a Shift range. */
let lastPick = ''

export const selectedWelds = (): WeldRecord[] => db.welds.filter(weld => picked.has(weld.id))

/** Shown above the table while welds are selected. */
export function selBar(list: WeldRecord[]): Html | '' {
  if (picked.size === 0) return ''
  pick(picked.intersection(weldsById()))
  if (picked.size === 0) return ''
  return html`<div class="buttons" id="selBar" role="toolbar" aria-label="Selected welds">${selected(list)}</div>`
}

function selected(list: WeldRecord[]): Html {
  const count = picked.size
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
  const bar = $('#selBar')
  if (bar) patch(bar, selected(list))
}

function pickWeld(cell: HTMLElement, event: Event): void {
  const box = cell.querySelector('input') as HTMLInputElement
  if (event.target !== box) box.checked = !box.checked
  const id = box.dataset.pick ?? ''
  const range = new Set((event as MouseEvent).shiftKey ? rangeTo(id, lastPick, shownWelds()) : [id])
  pick(box.checked ? picked.union(range) : picked.difference(range))
  lastPick = id
  render()
}

function pickAll(ticked: boolean): void {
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
  const welds = selectedWelds()
  takeUndo('Welds excluded from NDE')
  for (const weld of welds) {
    weld.ndeExcluded = true
    if (reason) weld.ndeExcludeReason = reason
    if (weld.ndeSelected && !weld.ndeResult) {
      weld.ndeSelected = false
      weld.ndeTier = 0
    }
  }
  pick([])
  commit(...welds)
  showUndo(`${plural(welds.length, 'weld')} excluded from NDE`)
}

function includeSelected(): void {
  const welds = selectedWelds().filter(weld => weld.ndeExcluded)
  takeUndo('Welds back in NDE')
  for (const weld of welds) weld.ndeExcluded = false
  pick([])
  commit(...welds)
  if (welds.length === 0) toast('None of the selected welds were excluded')
  else showUndo(`${plural(welds.length, 'weld')} back in NDE`)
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
