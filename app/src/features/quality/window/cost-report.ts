// The cost of quality on paper, as a management review discusses it: its figures, and the rates that they rest on.
import { html } from '../../../base/page/html.ts'
import { reportTable, rptShell } from '../../../base/reports/window/report-page.ts'
import { CATEGORIES, type CostOfQuality, mostFrequent, RATES, type Rates, sumOf, total } from '../common/cost.ts'
import { costChart, costLegend, money } from './cost-chart.ts'

/**
 * Builds the printable report from figures and rates that the caller passes in, so it reads no
 * project records itself. One set of category sums from sumOf feeds both the Total at the head and
 * the last row of the month table, so the two agree. The causes come in the order of mostFrequent,
 * and the rates in that of RATES.
 */
export function costReport(cost: CostOfQuality, rates: Rates): string {
  const { months, causes } = cost
  const sums = sumOf(cost)
  // Serves the month rows and the closing Total row alike. The cells follow the key order of the
  // costs object, the headings that of CATEGORIES: both need the same order, or amounts land under
  // the wrong heading.
  const row = (label: string, costs: typeof sums, look = '') =>
    html`<tr style="${look}"><td>${label}</td>${[...Object.values(costs), total(costs)].map(cost => html`<td class="number">${money(cost)}</td>`)}</tr>`
  return rptShell({
    title: 'Cost of Quality',
    docNo: `COQ-${months.at(-1)?.month}`,
    meta: [
      ['Period', `${months[0]?.month} to ${months.at(-1)?.month}`],
      ['Total', money(total(sums))],
    ],
    body: html`<h2>By month</h2>${costLegend(true)}${costChart(cost, true)}
      <table><thead><tr><th>Month</th>${[...Object.values(CATEGORIES), 'Total'].map(label => html`<th class="number">${label}</th>`)}</tr></thead>
        <tbody>${months.map(({ month, costs }) => row(month, costs))}${row('Total', sums, 'font-weight: 600')}</tbody></table>
      <h2>NCR causes</h2>${
        causes.length > 0
          ? reportTable(
              ['Cause', 'NCRs', 'Cost'],
              mostFrequent(cost).map(({ cause, count, cost }) => [cause, count, money(cost)]),
            )
          : html`<p>No NCRs in this period.</p>`
      }
      <h2>Rates</h2>${reportTable(
        ['Rate', 'Value'],
        Object.entries(RATES).map(([key, { label }]) => [label, rates[key]]),
      )}`,
  })
}
