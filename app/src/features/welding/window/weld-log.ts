// The weld log: the project's welds as one table, searched, filtered and worked through in bulk.
// Rows are drawn in batches that grow while scrolling; searching redraws the table alone.
import { plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { go, render, screenHead, view, whenDrawn } from '../../../base/kernel/window/screen.ts'
import { finish, pause } from '../../../base/kernel/window/steps.ts'
import { chips } from '../../../base/page/chips.ts'
import { $ } from '../../../base/page/dom.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { icon } from '../../../base/page/icons.ts'
import { patch } from '../../../base/page/patch.ts'
import { type Empty, emptyCard } from '../../../base/page/register.ts'
import { scrollToRow } from '../../../base/page/rows-in-sight.ts'
import { whenNear } from '../../../base/page/when-near.ts'
import type { WeldRecord } from '../common/records.ts'
import { columnStyle } from './column-choice.ts'
import { picked, refreshSelBar, selBar } from './selection.ts'
import { sizeSel } from './size-unit.ts'
import { headings } from './weld-columns.ts'
import { weldAdded } from './weld-drawer.ts'
import {
  filterNow,
  searchInSteps,
  showMoreWelds,
  shownWelds,
  showWelds,
  type WeldFilter,
  weldList,
  weldLog,
  weldsInOrder,
} from './weld-list.ts'
import { installWeldRows, markReached, startRows, WELD_TABLE, weldRows } from './weld-rows.ts'

/**
 * How long the keys must rest before a search starts. Each key sets the time back, so a word typed
 * quickly is searched for once.
 */
const SEARCH_PAUSE_MS = 140

/**
 * The filter `lot` is left out, since its label depends on which welds were opened; `filters` adds
 * it.
 */
const CHIPS: [WeldFilter, string][] = [
  ['all', 'All'],
  ['flagged', 'Flagged'],
  ['nde', 'NDE selected'],
  ['excl', 'Excluded from NDE'],
  ['reject', 'Rejects'],
  ['hold', 'Hold'],
]

/** An NDE lot has its chip for as long as it is shown. */
const filters = () => (filterNow() === 'lot' ? [...CHIPS, ['lot', weldLog.lot.what] as const] : CHIPS)

/**
 * The total, not the filtered list, decides between table and empty card. A filter that finds
 * nothing must keep its toolbar, or there would be no way back from it.
 */
function weldLogView(): Html {
  const list = weldList()
  const total = weldsInOrder().length
  return html`${screenHead(
    'Weld log',
    filterNow() === 'lot'
      ? `${weldLog.lot.what}: ${weldLog.lot.name} · ${plural(weldLog.lot.welds.size, 'weld')} of ${total.toLocaleString('en')}`
      : '',
    html`<div class="with-menu">
        <button class="button" data-act="menu" data-menu="weldMore" aria-expanded="false">More ${icon('chev')}</button>
        <div class="menu" id="weldMore" hidden>
          <button data-act="export-log">Export to Excel</button>
          <button data-act="autoselect">Auto-select NDE</button>
          <button data-act="wl-cols">Choose columns…</button>
          <hr>
          <button class="danger" data-act="clear-welds">Clear weld log…</button>
        </div>
      </div>
      <button class="button main-action" data-act="add-weld">Add weld</button>`,
  )}
  ${total > 0 ? weldTools(list) : emptyCard(firstWeld())}`
}

/** What stands in place of an empty weld log. */
export const firstWeld = extendable(
  (): Empty => ({
    heading: `No welds in ${proj().name} yet`,
    text: 'Add the first one by hand; every further weld starts as the next one of the last.',
    buttons: [['Add a weld by hand', 'add-weld']],
  }),
)

/** For a screen that lives from the weld log: without a weld, its first step is there. */
export const untilWelded = (text: string): Empty => ({
  text,
  buttons: weldsInOrder().length === 0 ? firstWeld().buttons : undefined,
})

/**
 * Selection bar and table get the same list, so their counts agree. The box takes its text from
 * `weldLog.search`, which keeps it through a redraw of the whole screen.
 */
const weldTools = (list: WeldRecord[]): Html => html`<div class="toolbar one-line">
    <label class="search">${icon('search')}<input type="search" id="weldSearch" data-input="weld-search" value="${weldLog.search}"
      placeholder="Search weld, drawing, spool, welder, report…" aria-label="Search the weld log"></label>
    ${chips('wfilter', filterNow(), filters())}
  </div>
  <div class="toolbar one-line">${selBar(list) || html`<span class="muted">${plural(weldsInOrder().length, 'weld')} · click a row to edit</span>`}<label class="apart">Sizes ${sizeSel()}</label></div>
  ${columnStyle()}
  <div class="table-box fill weld-log" id="weldTable">${weldTable(list)}</div>`

function weldTable(list: WeldRecord[]): Html {
  // Goes by the whole list, not by the rows drawn: with 750 welds and 300 rows, all 750 must be
  // picked. The length is checked because `every` is true of an empty list.
  const allPicked = list.length > 0 && list.every(weld => picked.has(weld.id))
  return html`<table>
    <thead><tr>
      <th><input type="checkbox" id="pickAll" data-input="pick-all" aria-label="Select all welds of the list" ${allPicked && html`checked`}></th>
      <th><span class="unseen">Flags</span></th><th>Weld</th>
      ${headings()}
    </tr></thead>
    ${weldRows(list.slice(0, weldLog.rows))}
  </table>
  ${list.length === 0 && html`<p class="empty">No welds match.</p>`}
  <div class="after-table" id="weldsMore">${wlMoreHtml(list.length, Math.min(weldLog.rows, list.length))}</div>`
}

function wlMoreHtml(total: number, shown: number): Html | string {
  // The caller caps `shown` at the total: 900 rows allowed for 750 welds give 750, and the button
  // goes. With no welds the line stays empty, as "No welds match." already stands above it.
  if (shown === total) return total > 0 ? plural(total, 'weld') : ''
  return html`Showing ${shown.toLocaleString('en')} of ${total.toLocaleString('en')} welds
    <button class="button small" data-act="wl-more">Show more</button>`
}

/** Redraws the rows alone, when they are on the screen. */
function refreshWeldTable(): void {
  // The table is missing on other screens and in an empty log; then the whole screen is drawn.
  const table = $('#weldTable')
  if (!table) return render()
  const list = weldList()
  // Patches inside the box alone. The search field lies outside it and keeps its focus and cursor
  // while someone types.
  patch(table, weldTable(list))
  // The selection bar lies outside the table too, and its count of hidden welds depends on the
  // list.
  refreshSelBar(list)
  afterTable()
}

function showMore(): void {
  showMoreWelds()
  refreshWeldTable()
}

/**
 * Scrolling near the end of the table does the same as a click on "Show more".
 */
const drawMore = whenNear(showMore)

function afterTable(): void {
  const line = $('#weldsMore')
  // The button is there only while rows are missing. Without it nothing is watched, which ends the
  // growing. This has to run after each drawing, as the line may be another element by then.
  drawMore($('#weldTable'), line?.querySelector('button') ? line : null)
  markReached()
}

let searching: ReturnType<typeof setTimeout> | undefined

/** Keys that are pressed during the search come first, and begin another one. */
async function search(): Promise<void> {
  // The text that this search is for. Once the box holds another, the search is stale and must not
  // draw.
  const wanted = weldLog.search
  const isStale = () => weldLog.search !== wanted
  // A search given up halfway draws nothing; the key that made it stale has set its own timer.
  if (!(await finish(searchInSteps(), isStale))) return
  // Lets waiting keys in before the costly drawing, hence the second check.
  await pause()
  if (isStale()) return
  startRows(true)
  // The list comes from what the steps above have just found, so it is not searched for again.
  refreshWeldTable()
}

export function installWeldLog(): void {
  EXT.views.welds = { draw: weldLogView, label: 'Weld log', icon: 'welds', section: 'Welding QC', place: 10 }
  EXT.actions['wl-more'] = showMore
  EXT.actions.wfilter = chip => {
    // The filter has to be set before the drawing, which reads it from `weldLog`.
    showWelds({ filter: (chip.dataset.v ?? 'all') as WeldFilter })
    startRows()
    render()
  }
  // From elsewhere, to the welds that a filter finds.
  EXT.actions['go-welds'] = button => {
    // A search left from before would hide some of the welds that the button promises.
    showWelds({ filter: button.dataset.v as WeldFilter, search: '' })
    go('welds')
  }
  EXT.inputs['weld-search'] = field => {
    // The text is stored at once, so that a search under way notices it is stale; only the new
    // search waits.
    showWelds({ search: field.value })
    clearTimeout(searching)
    searching = setTimeout(search, SEARCH_PAUSE_MS)
  }
  installWeldRows(refreshWeldTable)
  // By its number a new weld may stand far down.
  weldAdded.extend(next => () => {
    // The weld has to be in the table before its row can be looked for.
    next()
    const at = shownWelds().findIndex(({ id }) => id === weldLog.at)
    // There is no row to go to when the filter leaves the weld out or it lies beyond the rows
    // drawn.
    if (at >= 0) scrollToRow(WELD_TABLE, at)
  })
  // A redraw of the whole screen may replace the line that is watched, so the watch and the mark
  // are set again afterwards.
  whenDrawn.extend(next => () => {
    next()
    if (view === 'welds') afterTable()
  })
}
