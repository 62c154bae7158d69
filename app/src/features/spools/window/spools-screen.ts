// "Spool traveler": every spool of the project, where it is now, and which of them are late or on hold.
import { today } from '../../../base/kernel/common/days.ts'
import { percentOf } from '../../../base/kernel/common/percent.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { go, render, screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { installSearch, searchBox } from '../../../base/kernel/window/search-box.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { shareBar } from '../../../base/page/share-bar.ts'
import { isLate } from '../common/spool-checks.ts'
import { drawingsOf } from '../common/spool-welds.ts'
import { SP_STAGES, type SpoolStage } from '../common/stages.ts'
import type { Traveler } from '../common/travelers.ts'
import { spoolsOnlyInLog } from './edit-spool.ts'
import { spoolDetail } from './spool-detail.ts'
import { spTag } from './spool-tag.ts'
import { placeOf, SHIPPED, shown, shownTravelers, travelerOf, travelers } from './travelers.ts'

/**
 * An id that no longer matches a spool, such as one deleted meanwhile, leads back to the list just
 * as no id does.
 */
function spoolsView(): Html {
  const open = travelerOf(shown.spool)
  return open ? spoolDetail(open) : spoolList()
}

/**
 * Two sets are at work here. The unfiltered spools decide whether export, tiles, board and toolbar
 * appear at all, while the filtered rows fill the register and set the number on the print button.
 * So a search without a match leaves the toolbar in place to undo it.
 */
function spoolList(): Html {
  const all = travelers()
  const rows = shownTravelers()
  const { length: missing } = spoolsOnlyInLog()
  return html`${screenHead(
    'Spool traveler',
    'Every spool’s progress through the shop — cut, fit-up, welding, visual, NDE, PWHT, QC release, blast and coating, ready to ship and loadout. Weld steps update from the weld log; the rest are signed off by the shop or QC.',
    html`<button class="button" data-act="sp-settings" title="Which optional steps this project uses">Steps…</button>
      ${
        all.length > 0 &&
        html`<button class="button" data-act="sp-export">Export</button>
        <button class="button" data-act="sp-pdf-all" ${rows.length === 0 && html`disabled`}>Print travelers (${rows.length})</button>`
      }
      <button class="button" data-act="sp-fromlog" title="One spool for each spool number in the weld log that isn’t here yet" ${missing === 0 && html`disabled`}>Create from weld log${missing > 0 && ` (${missing})`}</button>
      <button class="button main-action" data-act="sp-new">New spool</button>`,
  )}
  ${all.length > 0 && html`${tiles(all)}${board(all)}${toolbar(all, rows)}`}
  ${register({
    id: 'spools',
    label: 'Spool traveler',
    columns: COLUMNS,
    rows,
    open: 'sp-open',
    empty: all.length > 0 ? { text: 'No spools match.' } : nothingYet(missing),
  })}`
}

/**
 * The button for the weld log is offered only if the log names spools that are not here yet;
 * otherwise the text says how to get them there.
 */
const nothingYet = (missing: number) =>
  missing > 0
    ? {
        text: `No spools yet. Click Create from weld log to add the ${plural(missing, 'spool')} your weld log already lists, or add one by hand.`,
        buttons: [
          ['Create from weld log', 'sp-fromlog'],
          ['New spool', 'sp-new'],
        ] as const,
      }
    : {
        text: 'No spools yet. Add spool numbers to the weld log (Spool column), or add a spool by hand.',
        buttons: [['New spool', 'sp-new']] as const,
      }

/**
 * The keys are stage groups and are compared with the group of a spool's current step; their order
 * is the order of the tiles.
 */
const GROUP_TILES = { fab: 'In fabrication', qc: 'In inspection', coat: 'In coating', ship: 'Ready / loading' } as const

/**
 * Counts every spool of the project, whatever the list is filtered to. Shipped spools are left out
 * of the group tiles, but held and late ones are counted again in tiles of their own, so the
 * numbers need not add up to the total.
 */
function tiles(all: readonly Traveler[]): Html {
  const inGroup = (group: SpoolStage['group']) =>
    all.filter(({ isShipped, now }) => !isShipped && now?.group === group).length
  const held = all.filter(({ spool }) => spool.hold?.on).length
  const late = all.filter(traveler => isLate(traveler, today())).length
  return html`<div class="tiles between">${tile('Spools', all.length)}
    ${Object.entries(GROUP_TILES).map(([group, label]) => tile(label, inGroup(group as SpoolStage['group'])))}
    ${tile('Shipped', all.filter(({ isShipped }) => isShipped).length)}${tile('On hold', held, held ? 'bad' : '')}
    ${late > 0 && tile('Past need-by', late, 'bad')}</div>`
}

/** How many spools wait at each step: where they pile up, the shop has too little of something. */
function board(all: readonly Traveler[]): Html {
  // A place where no spool waits has no entry in this map, hence the empty array that each column
  // falls back to.
  const counts = Map.groupBy(all, placeOf)
  const column = (place: typeof shown.at, short: string, label: string) => {
    const { length } = counts.get(place) ?? []
    // The bar is full once 40% of the spools wait at one step, so that small shares stay visible:
    // 3 of 20 give 37.5%, 8 of 20 give 100%, and more is capped. The division needs at least one
    // spool, which the caller checks.
    const height = Math.min(100, (250 * length) / all.length)
    return html`<button data-act="sp-stage" data-v="${place}" title="${label}" aria-pressed="${String(shown.at === place)}">
      <b>${length}</b><i><i style="height: ${height}%"></i></i><span>${short}</span></button>`
  }
  // The columns come from the steps of the first spool, so this too relies on a list that isn't
  // empty. Shipped is no step and gets its column separately.
  return html`<div class="stage-board between">${all[0]!.steps.map(({ stage }) => column(stage.k, stage.short, stage.label))}
    ${column(SHIPPED, 'Shipped', 'Shipped')}</div>`
}

function toolbar(all: readonly Traveler[], rows: readonly Traveler[]): Html {
  // Stays undefined while no place is chosen, which leaves out the chip below.
  const at = shown.at === SHIPPED ? 'Shipped' : SP_STAGES.find(({ k }) => k === shown.at)?.short
  return html`<div class="toolbar">
    ${searchBox('sp-search', shown.search, 'Search spool, drawing, system, location, truck…', 'Search the spools')}
    <label class="tick"><input type="checkbox" data-input="sp-on-hold" ${shown.onHold && html`checked`}>On hold only</label>
    ${at && html`<button class="chip" data-act="sp-stage" data-v="" title="Show all">At: ${at} ✕</button>`}
    <span class="muted apart">${rows.length.toLocaleString('en')} of ${all.length.toLocaleString('en')}</span></div>`
}

/**
 * Drawing and system fall back to what the welds say when the spool itself has none; the system is
 * then that of the first weld.
 */
const COLUMNS: readonly Column<Traveler>[] = [
  { label: 'Spool', cell: ({ spool }) => html`<b>${spool.spoolNo}</b>`, style: 'whole' },
  { label: 'Drawing', cell: ({ spool, welds }) => spool.drawing || drawingsOf(welds) },
  { label: 'System', cell: ({ spool, welds }) => spool.system || welds[0]?.system, style: 'wide' },
  { label: 'Welds', cell: ({ welds }) => welds.length, style: 'number' },
  { label: 'Progress', cell: progress, style: 'whole' },
  { label: 'Now at', cell: spTag },
  { label: 'Location', cell: ({ spool }) => spool.location },
  {
    label: 'Need by',
    cell: traveler =>
      html`${traveler.spool.needBy} ${isLate(traveler, today()) && html`<span class="tag bad">late</span>`}`,
  },
  { label: 'Coating', cell: ({ spool }) => spool.coating, style: 'wide' },
  {
    label: 'Shipped',
    // The date and truck appear only while the loadout step is marked done.
    cell: ({ spool: { st_ship } }) =>
      st_ship?.done && html`${st_ship.date} <small class="muted">${st_ship.truck}</small>`,
  },
]

/**
 * The bar needs a number, so it stands at 0 when percentOf yields none; the label still shows the
 * plain count, such as 3/10.
 */
function progress({ complete, steps: { length } }: Traveler): Html {
  return shareBar(percentOf(complete, length, 0) ?? 0, `${complete}/${length}`, `${complete} of ${length} steps`)
}

export function installSpoolsScreen(): void {
  EXT.views.spools = {
    draw: spoolsView,
    label: 'Spool traveler',
    icon: 'spools',
    section: 'Field QC',
    place: 20,
    back: 'sp-back',
  }
  // The id is set before the view is asked for, because spoolsView reads it to choose between the
  // spool and the list. Undefined means the list.
  const open = (id: string | undefined) => {
    shown.spool = id
    go('spools')
  }
  EXT.actions['sp-open'] = ({ dataset }) => open(dataset.id)
  EXT.actions['sp-back'] = () => open(undefined)
  // Choosing the place that is already chosen clears the filter. The chip in the toolbar sends an
  // empty place, which differs from the current one and so clears it as well.
  EXT.actions['sp-stage'] = ({ dataset }) => {
    const place = dataset.v as typeof shown.at
    shown.at = shown.at === place ? '' : place
    render()
  }
  // Only the text is kept here; unlike the two filters around it, this callback asks for no redraw
  // itself.
  installSearch('sp-search', text => {
    shown.search = text
  })
  EXT.inputs['sp-on-hold'] = ({ checked }) => {
    shown.onHold = checked
    render()
  }
}
