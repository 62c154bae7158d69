// The NDE lots: how far each lot's random sampling has got, and what was rejected.
import { validDate } from '../../../base/kernel/common/days.ts'
import { NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { buildLots, LOT_DIMS, lotBy, lotLabel, type NdeLot, requiredCount } from '../common/nde-lots.ts'
import { ndeRule } from '../common/nde-rules.ts'
import { selectedShare } from '../common/nde-selection.ts'
import { isRandomSample } from '../common/progressive.ts'
import type { LotDimension } from '../common/records.ts'
import { isReject, isSelected } from '../common/results.ts'
import { dimensionNames, lotByBar } from './lot-grouping.ts'
import { openWelds, pWelds } from './weld-list.ts'
import { untilWelded } from './weld-log.ts'

/** How far a lot's examinations have got. */
interface Standing {
  /**
   * The lot's key: a click on the row hands it back as the dataset id, and 'lot-welds' finds the
   * lot again by it.
   */
  id: string
  lot: NdeLot
  required: number
  /**
   * Random and progressive together make up the selected welds of the lot; neither is capped by
   * the required count.
   */
  random: number
  progressive: number
  /**
   * Counts selected welds that have a result, so it cannot exceed random plus progressive.
   */
  examined: number
  rejects: number
}

const COLUMNS: readonly Column<Standing>[] = [
  {
    label: 'Method',
    cell: ({ lot }) => html`${lot.method} ${lot.jointType && html`<span class="tag">${lot.jointType}</span>`}`,
  },
  { label: 'Rule %', cell: ({ lot }) => `${lot.rule.pct}%`, style: 'number' },
  { label: 'Welds', cell: ({ lot }) => lot.welds.length, style: 'number' },
  { label: 'Required', cell: lot => lot.required, style: 'number' },
  { label: 'Random', cell: lot => lot.random, style: 'number' },
  { label: 'Progressive', cell: lot => lot.progressive, style: 'number' },
  { label: 'Examined', cell: lot => lot.examined, style: 'number' },
  {
    label: 'Rejects',
    cell: ({ rejects }) => (rejects > 0 ? html`<span class="bad-value">${rejects}</span>` : 0),
    style: 'number',
  },
  { label: 'Sampling', cell: sampling },
]

/**
 * Building and sorting both sit inside the memo, so the table and the click handler read the same
 * ordered list without working it out twice.
 */
export const lotsInOrder = (): readonly NdeLot[] =>
  memoData('NDE lots', () => buildLots(proj(), pWelds(), db).sort((a, b) => NUMCMP(a.key, b.key)))

/**
 * The columns depend on the grouping: the chosen dimensions come first and the nine fixed columns
 * follow, so grouping by line class and welder gives eleven. An empty choice adds none, and then
 * there is one lot per NDE method.
 */
function lotsView(): Html {
  const chosen = lotBy(proj())
  const lots = lotsInOrder()
  const grouping =
    chosen.length > 0
      ? `One lot per ${dimensionNames(chosen, ', per ')}, per NDE method.`
      : 'One lot for the whole project, per NDE method.'
  return html`${screenHead(
    'NDE lots',
    `${grouping} Random % applies to each lot; progressive examinations come from the same lot. Click a lot to see its welds.`,
    html`<button class="button main-action" data-act="autoselect">Auto-select NDE</button>`,
  )}
  ${lotByBar(chosen)}
  <p class="between">${leftOut()}</p>
  ${register({
    id: 'lots',
    label: 'NDE lots',
    columns: [...dimensionColumns(chosen), ...COLUMNS],
    rows: lots.map(standing),
    open: 'lot-welds',
    empty: untilWelded('No welded joints yet.'),
  })}`
}

/** Welds and joint types that no lot counts. */
function leftOut(): Html {
  // Only joints with a valid weld date count here, because the sentence speaks of welded joints. A
  // joint without a date is left out even if a rule excludes it.
  const excluded = pWelds().filter(weld => validDate(weld.weldDate) && ndeRule(proj(), weld).excluded).length
  // A rule without a joint type, or one whose action is 'include', is not counted.
  const rules = (proj().settings.jointRules ?? []).filter(rule => rule.jointType && rule.action !== 'include').length
  return html`${
    excluded > 0
      ? html`<button class="link" data-act="go-welds" data-v="excl"><b>${excluded}</b> welded ${
          excluded === 1 ? 'joint is' : 'joints are'
        } excluded from NDE</button> and not counted below.`
      : 'No welds are excluded from NDE.'
  } ${rules > 0 && `${plural(rules, 'joint-type rule')} ${rules === 1 ? 'applies' : 'apply'}.`}
  <button class="link" data-act="go" data-v="settings">Joint type rules</button>`
}

const dimensionColumns = (chosen: LotDimension[]): Column<Standing>[] =>
  chosen.map(key => ({ label: new Map(LOT_DIMS).get(key) ?? '', cell: ({ lot }) => shown(lot)[key] }))

/**
 * The keys are the grouping dimensions, which do not always match the lot's own field names:
 * 'welder' reads the stamp. The process '?' marks a lot whose WPS is not in the register and is
 * spelled out for the reader.
 */
const shown = (lot: NdeLot): Record<LotDimension, string> => ({
  lineClass: lot.lineClass,
  welder: lot.stamp,
  wps: lot.wps,
  process: lot.process === '?' ? 'WPS not in register' : lot.process,
})

/**
 * Works from the selected welds alone, so a result on a weld that is not selected counts neither
 * as examined nor as a reject. Progressive is what remains after the random ones: with 5 selected
 * and 3 of them random it is 2.
 */
function standing(lot: NdeLot): Standing {
  const selected = lot.welds.filter(isSelected)
  const random = selected.filter(isRandomSample).length
  return {
    id: lot.key,
    lot,
    required: requiredCount(lot),
    random,
    progressive: selected.length - random,
    examined: selected.filter(weld => weld.ndeResult).length,
    rejects: selected.filter(isReject).length,
  }
}

/**
 * The unrounded share decides about the class 'short', so 99.6 still counts as short; only the
 * spoken label is rounded.
 */
function sampling({ lot }: Standing): Html {
  const share = selectedShare(lot)
  return html`<div class="bar${share < 100 && ' short'}" role="img" aria-label="${Math.round(share)}% of the required examinations selected"><i style="width: ${share}%"></i></div>`
}

export function installLots(): void {
  EXT.actions['lot-welds'] = row => {
    // The row carries only the key, so the lot is looked up at the moment of the click. A key that
    // no present lot has opens nothing.
    const lot = lotsInOrder().find(({ key }) => key === row.dataset.id)
    if (lot) openWelds('NDE lot', lotLabel(lot), lot.welds)
  }
  EXT.views.lots = { draw: lotsView, label: 'NDE lots', icon: 'lots', section: 'Welding QC', place: 30 }
}
