// The cost of quality: what prevention, examination and failure cost, month by month, at the project's own rates.
import { db, mine, proj } from '../../kernel/window/database.ts'
import { localDay } from '../../kernel/window/ids.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { persist } from '../../kernel/window/saving.ts'
import { render, screenHead, tile } from '../../kernel/window/screen.ts'
import { field, options } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { exportX } from '../../reports/window/export.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import {
  CATEGORIES,
  type Category,
  type CostOfQuality,
  costOfQuality,
  defaultRates,
  RATES,
  total,
} from '../common/cost.ts'
import { tipAt, withTips } from './chart-tips.ts'

/** Of the period shown. */
let months = 12

/**
 * The screen and the export both call this, so they work from the same records, rates and period.
 * A project without rates of its own passes an empty set.
 */
const figures = (): CostOfQuality =>
  costOfQuality(
    { welds: pWelds(), testPacks: mine('testPacks'), welders: db.welders, audits: mine('audits'), ncrs: mine('ncrs') },
    proj().settings.coq ?? {},
    months,
    localDay(),
  )

/**
 * Rounds to whole dollars and groups the thousands: 1234.5 becomes "$1,235".
 */
const money = (value: number): string => `$${Math.round(value).toLocaleString('en')}`

/**
 * With nothing to divide by it gives a dash instead of NaN: 30 of 120 without digits is "25%", 30
 * of 0 is "—".
 */
const share = (part: number, whole: number, digits: number): string =>
  whole > 0 ? `${((part / whole) * 100).toFixed(digits)}%` : '—'

/**
 * Draws the whole screen from one calculation, so that tiles, chart and causes agree. The period
 * and rate fields carry the `data-input` names that `installCostScreen` answers to.
 */
function costView(): Html {
  const cost = figures()
  const sum = (category: Category) => cost.months.reduce((all, { costs }) => all + costs[category], 0)
  // The tiles show internal and external failure as one sum; the chart and its table keep them
  // apart.
  const [prevention, appraisal, failure] = [sum('prevention'), sum('appraisal'), sum('internal') + sum('external')]
  const whole = prevention + appraisal + failure
  return html`${screenHead(
    'Cost of quality',
    'What quality costs on this project, worked out from the records with your rates: prevention (welder tests, audits), appraisal (visual, NDE, testing) and failure (weld repairs and the cost and hours entered on NCRs). Failure costs are what good prevention saves.',
    html`<select data-input="coq-months" aria-label="Period">${options(
      [3, 6, 12, 24].map(count => [String(count), `Last ${count} months`] as const),
      String(months),
    )}</select>
      <button class="button" data-act="coq-export">Export</button>`,
  )}
  <div class="tiles">${tile('Total', money(whole))}${tile('Prevention', money(prevention))}${tile('Appraisal', money(appraisal))}
    ${tile('Failure', money(failure), failure > prevention + appraisal ? 'bad' : '')}
    ${tile('Failure share', share(failure, whole, 0))}
    ${tile('First-time NDE acceptance', share(cost.accepted, cost.examined, 1))}</div>
  <div class="cost-cards">${monthCard(cost)}${causeCard(cost)}</div>
  <div class="section-head"><h2>Rates</h2></div>
  <section class="card rates">${Object.entries(RATES).map(([key, { label }]) =>
    field(
      label,
      html`<input data-input="coq-rate" data-k="${key}" value="${proj().settings.coq?.[key] ?? ''}" inputmode="decimal" autocomplete="off">`,
    ),
  )}</section>`
}

/** How each category is drawn, from the bottom up. The strokes over the colour tell them apart without it. */
const INKS: Record<Category, readonly [colour: string, strokes: string]> = {
  prevention: ['var(--good)', ''],
  appraisal: ['var(--accent)', 'M0 3H6'],
  internal: ['var(--high)', 'M0 6L6 0'],
  external: ['var(--critical)', 'M0 6L6 0M0 0L6 6'],
}

/**
 * The order of the keys is the order in which the bars are stacked, from the bottom up.
 */
const LIST = Object.keys(CATEGORIES) as Category[]

/**
 * The ids belong to the whole page, so the legend's small drawings also use these patterns, though
 * only the chart holds them. Without them in the chart both lose their strokes.
 */
const strokes = html`<defs>${Object.entries(INKS).map(
  ([category, [, path]]) => html`<pattern id="ink-${category}" width="6" height="6" patternUnits="userSpaceOnUse">
    <path d="${path}" stroke="var(--surface)" fill="none" /></pattern>`,
)}</defs>`

/**
 * Two rectangles in the same place: the colour below, the strokes above. `place` carries the
 * position and size for both.
 */
const area = (category: Category, place: Html): Html =>
  html`<rect class="part" ${place} fill="${INKS[category][0]}" /><rect ${place} fill="url(#ink-${category})" />`

/**
 * In units of the viewBox. Bars stand on BASE and reach up to TOP at most, 196 units; the month
 * names go below BASE.
 */
const [WIDTH, HEIGHT, TOP, BASE] = [760, 240, 16, 212]

/**
 * `months` here is the list of monthly costs and hides the number of months chosen above.
 */
function monthCard({ months }: CostOfQuality): Html {
  // The dearest month fills the full height. The 1 keeps the division below from dividing by zero
  // when no month has costs.
  const highest = Math.max(1, ...months.map(({ costs }) => total(costs)))
  const step = WIDTH / months.length
  const bar = ({ month, costs }: (typeof months)[number], at: number) => {
    const x = (at + 0.5) * step
    // Twelve months give steps of about 63 and bars of 38; three months would give 152, so the
    // width stops at 48.
    const width = Math.min(48, step * 0.6)
    // Moves up as the parts are stacked, so the parts must be worked out in order and before the
    // tip, which needs the top of the finished bar. With a highest month of 1000, a first part of
    // 250 is 49 high and starts at 163.
    let y = BASE
    const parts = LIST.map(category => {
      const height = (costs[category] / highest) * (BASE - TOP)
      y -= height
      return height > 0 && area(category, html`x="${x - width / 2}" y="${y}" width="${width}" height="${height}"`)
    })
    const text = `${month}: ${LIST.map(category => `${category} ${money(costs[category])}`).join(', ')}`
    // The transparent rectangle comes last and covers the month's full column, so the tip also
    // answers above a low bar. Its place is given as fractions of the chart, and no higher than 30
    // units from the top.
    return html`${parts}<text x="${x}" y="${BASE + 18}" text-anchor="middle">${month.slice(2)}</text>
      <rect x="${at * step}" y="0" width="${step}" height="${HEIGHT}" fill="transparent" ${tipAt(x / WIDTH, Math.max(y, 30) / HEIGHT, text)} />`
  }
  return html`<section class="card"><h2>By month</h2>
    <p class="legend">${Object.entries(CATEGORIES).map(
      ([category, label]) =>
        html`<span><svg width="14" height="14">${area(category as Category, html`width="14" height="14"`)}</svg>${label}</span>`,
    )}</p>
    ${withTips(html`<svg class="cost-chart" viewBox="0 0 ${WIDTH} ${HEIGHT}" role="img" aria-label="Cost of quality by month">${strokes}
      <line x1="0" x2="${WIDTH}" y1="${BASE}" y2="${BASE}" />${months.map(bar)}</svg>`)}
    <details><summary>Show as table</summary><div class="table-box"><table>
      <thead><tr><th>Month</th>${Object.values(CATEGORIES).map(label => html`<th class="number">${label}</th>`)}</tr></thead>
      <tbody>${months.map(
        ({ month, costs }) =>
          html`<tr><td>${month}</td>${Object.values(costs).map(cost => html`<td class="number">${money(cost)}</td>`)}</tr>`,
      )}</tbody></table></div></details></section>`
}

/**
 * Sorts a copy, most frequent cause first, and leaves the figures as they were. Each meter is
 * measured against the first cause, whose own meter is therefore full.
 */
function causeCard({ causes }: CostOfQuality): Html {
  const sorted = causes.toSorted((a, b) => b.count - a.count)
  const most = sorted[0]?.count ?? 1
  return html`<section class="card"><h2>NCR causes (Pareto)</h2>${
    sorted.length > 0
      ? sorted.map(
          ({
            cause,
            count,
            cost,
          }) => html`<p class="cause"><span>${cause}</span><span class="muted">${count} · ${money(cost)}</span>
            <meter min="0" max="${most}" value="${count}" aria-hidden="true"></meter></p>`,
        )
      : html`<p class="muted">No NCRs in this period. Set a cause category, cost and rework hours on each NCR to see them here.</p>`
  }</section>`
}

/**
 * Works the figures out afresh for the chosen period. Amounts go out as rounded numbers, not as
 * money text, and the columns bear the category labels.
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
  // Only a project without rates gets the defaults; rates already entered stay.
  EXT.projects.push(({ settings }) => {
    settings.coq ??= defaultRates()
  })
  EXT.actions['coq-export'] = exportCosts
  // The choice lives in this module and is not saved with the project, so it starts at 12 again
  // when the window is loaded anew.
  EXT.inputs['coq-months'] = ({ value }) => {
    months = Number(value)
    render()
  }
  EXT.inputs['coq-rate'] = rate => {
    // Copies the rates with the one changed, which also works when there are none yet. The rate is
    // kept as the text typed, so the field shows it again unchanged.
    proj().settings.coq = { ...proj().settings.coq, [rate.dataset.k ?? '']: rate.value }
    persist(proj())
    // The figures follow when the field is left.
    rate.addEventListener('change', () => render(), { once: true })
  }
}
