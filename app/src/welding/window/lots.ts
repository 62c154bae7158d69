// The NDE lots: how far each lot's random sampling has got, and what was rejected.
import { NUMCMP, plural } from '../../kernel/common/text.ts'
import { db, proj, pWelds } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { screenHead } from '../../kernel/window/screen.ts'
import { type Html, html } from '../../page/html.ts'
import { validDate } from '../common/days.ts'
import { buildLots, LOT_DIMS, lotBy, type NdeLot, requiredCount } from '../common/nde-lots.ts'
import { ndeRule } from '../common/nde-rules.ts'
import { isRandomSample } from '../common/progressive.ts'
import type { LotDimension } from '../common/records.ts'
import { isReject } from '../common/results.ts'
import { dimensionNames, lotByBar } from './lot-grouping.ts'

/**
 * Builds the lots afresh from the open project's welds at each draw, so the table keeps no state
 * of its own. The dimensions in `chosen` give the leading column headings here and the leading
 * cells in `lotRow`. Both must map over the same list in the same order, or values land under the
 * wrong heading.
 */
function lotsView(): Html {
  const chosen = lotBy(proj())
  const lots = buildLots(proj(), pWelds(), db).sort((a, b) => NUMCMP(a.key, b.key))
  const grouping =
    chosen.length > 0
      ? `One lot per ${dimensionNames(chosen, ', per ')}, per NDE method.`
      : 'One lot for the whole project, per NDE method.'
  return html`${screenHead(
    'NDE lots',
    `${grouping} Random % applies to each lot; progressive examinations come from the same lot.`,
    html`<button class="button main-action" data-act="autoselect">Auto-select NDE</button>`,
  )}
  ${lotByBar(chosen)}
  <p class="between">${leftOut()}</p>
  <div class="table-box"><table>
    <thead><tr>${chosen.map(key => html`<th>${LOT_DIMS.find(([other]) => other === key)?.[1]}</th>`)}
      <th>Method</th><th class="number">Rule %</th><th class="number">Welds</th><th class="number">Required</th><th class="number">Random</th>
      <th class="number">Progressive</th><th class="number">Examined</th><th class="number">Rejects</th><th>Sampling</th></tr></thead>
    <tbody>${lots.map(lot => lotRow(lot, chosen))}</tbody>
  </table>${lots.length === 0 && html`<p class="empty">No welded joints yet.</p>`}</div>`
}

/** Welds and joint types that no lot counts. */
function leftOut(): Html {
  // Only welds with a valid weld date count here, so an excluded joint that is not welded yet does
  // not raise the figure.
  const excluded = pWelds().filter(weld => validDate(weld.weldDate) && ndeRule(proj(), weld).excluded).length
  // The project may have no joint rules at all, hence the fallback to an empty list. Rules without
  // a joint type and rules that include a type are not counted.
  const rules = (proj().settings.jointRules ?? []).filter(rule => rule.jointType && rule.action !== 'include').length
  return html`${
    excluded > 0
      ? html`<button class="link" data-act="go-excl"><b>${excluded}</b> welded ${
          excluded === 1 ? 'joint is' : 'joints are'
        } excluded from NDE</button> and not counted below.`
      : 'No welds are excluded from NDE.'
  } ${rules > 0 && `${plural(rules, 'joint-type rule')} apply.`}
  <button class="link" data-act="go" data-v="settings">Joint type rules</button>`
}

/**
 * Selected welds split into the random sample and the rest, which the Progressive column shows as
 * the difference: 7 selected with 5 random gives 2. Rejects and examined welds are counted among
 * the selected ones only.
 */
function lotRow(lot: NdeLot, chosen: LotDimension[]): Html {
  const selected = lot.welds.filter(weld => weld.ndeSelected)
  const random = selected.filter(isRandomSample).length
  const rejects = selected.filter(isReject).length
  const required = requiredCount(lot)
  // A lot that requires nothing counts as complete, which also avoids dividing by zero. With 4
  // required, 3 random welds give 75 and a short bar, while 5 would give 125 and are capped at 100
  // so that the bar stays within its box.
  const share = required === 0 ? 100 : Math.min(100, (random / required) * 100)
  // The keys are the names of the lot dimensions, because the row looks its cells up by the
  // entries of `chosen`. A new dimension needs an entry here too.
  const cell = {
    lineClass: lot.lineClass,
    welder: lot.stamp,
    wps: lot.wps,
    process: lot.process === '?' ? 'WPS not in register' : lot.process,
  }
  return html`<tr>${chosen.map(key => html`<td>${cell[key]}</td>`)}
    <td>${lot.method} ${lot.jointType && html`<span class="tag">${lot.jointType}</span>`}</td>
    <td class="number">${lot.rule.pct}%</td>
    <td class="number">${lot.welds.length}</td>
    <td class="number">${required}</td>
    <td class="number">${random}</td>
    <td class="number">${selected.length - random}</td>
    <td class="number">${selected.filter(weld => weld.ndeResult).length}</td>
    <td class="number${rejects > 0 && ' bad-value'}">${rejects}</td>
    <td><div class="bar${share < 100 && ' short'}" role="img" aria-label="${Math.round(share)}% of the random sample selected"><i style="width: ${share}%"></i></div></td>
  </tr>`
}

/**
 * The view can be reached only after this has run, and `place` is its position among the entries.
 */
export function installLots(): void {
  EXT.views.lots = { draw: lotsView, label: 'NDE lots', icon: 'lots', section: 'Welding QC', place: 30 }
}
