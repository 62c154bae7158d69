// The cost of quality: what prevention, examination and failure cost, month by month, at the project's own rates.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { redrawWhenLeft, render, screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { withTips } from '../../../base/page/chart-tips.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { savePdf } from '../../../base/reports/window/report-page.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import {
  CATEGORIES,
  type Category,
  type CostOfQuality,
  costOfQuality,
  defaultRates,
  mostFrequent,
  RATES,
  type Rates,
  sumOf,
} from '../common/cost.ts'
import { costChart, costLegend, money } from './cost-chart.ts'
import { costReport } from './cost-report.ts'

/** Of the period shown. */
let months = 12

/**
 * A project without saved rates gives an empty object, so whoever reads a rate has to cope with a
 * missing key, as the rate fields do by showing an empty value.
 */
const rates = (): Rates => proj().settings.coq ?? {}

/**
 * Works everything out anew at each call, from the records, rates and period of that moment.
 * Screen, export and PDF all go through here, so they agree without a stored result that could go
 * stale.
 */
const figures = (): CostOfQuality =>
  costOfQuality(
    { welds: pWelds(), testPacks: mine('testPacks'), welders: db.welders, audits: mine('audits'), ncrs: mine('ncrs') },
    rates(),
    months,
    today(),
  )

/**
 * A whole of zero gives a dash, as the division would otherwise give NaN. With 30 of 40, one digit
 * gives 75.0% and no digits 75%.
 */
const share = (part: number, whole: number, digits: number): string =>
  whole > 0 ? `${((part / whole) * 100).toFixed(digits)}%` : '—'

/**
 * Calls figures() once and hands the same result to the tiles and both cards, so that they can't
 * differ within one drawing.
 */
function costView(): Html {
  const cost = figures()
  const { prevention, appraisal, internal, external } = sumOf(cost)
  // Internal and external failure count as one here, for the tile, its colour and its share. With
  // prevention 200, appraisal 300 and failure 600, the tile turns bad because 600 is more than
  // 500, and the share is 600 of 1100, shown as 55%.
  const failure = internal + external
  const whole = prevention + appraisal + failure
  return html`${screenHead(
    'Cost of quality',
    'What quality costs on this project, worked out from the records with your rates: prevention (welder tests, audits), appraisal (visual, NDE, testing) and failure (weld repairs and the cost and hours entered on NCRs). Failure costs are what good prevention saves.',
    html`<select data-input="coq-months" aria-label="Period">${options(
      [3, 6, 12, 24].map(count => [String(count), `Last ${count} months`] as const),
      String(months),
    )}</select>
      <button class="button" data-act="coq-export">Export</button>
      <button class="button" data-act="coq-pdf">Cost report PDF</button>`,
  )}
  <div class="tiles">${tile('Total', money(whole))}${tile('Prevention', money(prevention))}${tile('Appraisal', money(appraisal))}
    ${tile('Failure', money(failure), failure > prevention + appraisal ? 'bad' : '')}
    ${tile('Failure share', share(failure, whole, 0))}
    ${tile('First-time NDE acceptance', share(cost.accepted, cost.examined, 1))}</div>
  <p class="counted">${cost.months[0]?.month} to ${cost.months.at(-1)?.month} · ${cost.accepted} of ${plural(cost.examined, 'examined weld')} accepted at once</p>
  <div class="cost-cards">${monthCard(cost)}${causeCard(cost)}</div>
  <div class="section-head"><h2>Rates</h2></div>
  <section class="card rates">${Object.entries(RATES).map(([key, { label }]) =>
    field(
      label,
      html`<input data-input="coq-rate" data-k="${key}" value="${rates()[key] ?? ''}" inputmode="decimal" autocomplete="off">`,
    ),
  )}</section>`
}

/**
 * Shows the same months twice, as a chart with tips and as a folded table with the exact amounts.
 * The cells rely on the costs of a month having the key order of CATEGORIES, which gives the
 * headings.
 */
const monthCard = (cost: CostOfQuality): Html => html`<section class="card"><h2>By month</h2>
  ${costLegend()}${withTips(costChart(cost))}
  <details><summary>Show as table</summary><div class="table-box"><table>
    <thead><tr><th>Month</th>${Object.values(CATEGORIES).map(label => html`<th class="number">${label}</th>`)}</tr></thead>
    <tbody>${cost.months.map(
      ({ month, costs }) =>
        html`<tr><td>${month}</td>${Object.values(costs).map(value => html`<td class="number">${money(value)}</td>`)}</tr>`,
    )}</tbody></table></div></details></section>`

function causeCard(cost: CostOfQuality): Html {
  const sorted = mostFrequent(cost)
  // Bars are measured against the most frequent cause, not against the sum of all: counts of 8, 4
  // and 2 give widths of 100%, 50% and 25%. This needs the highest count to come first. The 1
  // serves only an empty list, for which no bar is drawn.
  const most = sorted[0]?.count ?? 1
  return html`<section class="card"><h2>NCR causes (Pareto)</h2>${
    sorted.length > 0
      ? sorted.map(
          ({
            cause,
            count,
            cost,
          }) => html`<p class="cause"><span>${cause}</span><span class="muted">${count} · ${money(cost)}</span>
            <span class="bar"><i style="width: ${(count / most) * 100}%"></i></span></p>`,
        )
      : html`<p class="muted">No NCRs in this period. Set a cause category, cost and rework hours on each NCR to see them here.</p>`
  }</section>`
}

/**
 * Amounts are rounded to whole numbers and stay numbers, unlike the text that money gives on the
 * screen. Costs are looked up by category key and stored under the label, so the columns don't
 * depend on the key order of the costs. The causes keep the order that costOfQuality gives them.
 */
function exportCosts(): Promise<void> {
  const { months, causes } = figures()
  return exportX('Cost of quality', [
    {
      name: 'By month',
      rows: months.map(({ month, costs }) => ({
        Month: month,
        ...Object.fromEntries(
          Object.entries(CATEGORIES).map(([key, label]) => [label, Math.round(costs[key as Category])]),
        ),
      })),
    },
    {
      name: 'NCR causes',
      rows: causes.map(({ cause, count, cost }) => ({ Cause: cause, NCRs: count, Cost: Math.round(cost) })),
    },
  ])
}

export function installCostScreen(): void {
  EXT.views.coq = { draw: costView, label: 'Cost of quality', icon: 'costs', section: 'Quality management', place: 140 }
  EXT.projects.push(({ settings }) => {
    // Fills in the default rates only where a project has none at all. Rates that were saved stay
    // as they are, even if some of them are missing or empty.
    settings.coq ??= defaultRates()
  })
  EXT.actions['coq-export'] = exportCosts
  EXT.actions['coq-pdf'] = () => savePdf('Cost of Quality', costReport(figures(), rates()))
  // The period lives in this module and not in the project, so it holds for whichever project is
  // shown and is back at 12 after a restart. The select gives text, hence the conversion.
  EXT.inputs['coq-months'] = ({ value }) => {
    months = Number(value)
    render()
  }
  EXT.inputs['coq-rate'] = rate => {
    // Copies the other rates into a new object and replaces the one that the field names by its
    // key. The value is stored as typed, as text. This has to come before persist, which is handed
    // the changed project.
    proj().settings.coq = { ...rates(), [rate.dataset.k ?? '']: rate.value }
    persist(proj())
    redrawWhenLeft(rate)
  }
}
