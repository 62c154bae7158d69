// The printed quality figures: of today, and as a management review recorded them.
import { today } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { html } from '../../../base/page/html.ts'
import { paras, reportTable, rptShell, signBlock } from '../../../base/reports/window/report-page.ts'
import { isClosed, isOverdue } from '../common/actions.ts'
import { type Kpi, offTarget } from '../common/kpis.ts'
import type { ReviewRecord } from '../common/records.ts'
import type { TrendWeek } from '../common/repair-trend.ts'
import { kpiTable } from './kpi-text.ts'
import { periodOf } from './reviews.ts'
import { trendSvg } from './trend-chart.ts'
import { approver } from './user.ts'

/**
 * Prints a review from what was stored in it: the KPI table and the counts come from its snapshot,
 * so they stay the same however the project moves on. The actions raised are the exception, since
 * their rows show the description, owner, due date and status that the register holds at the time
 * of printing.
 */
export function reviewReport(review: ReviewRecord): string {
  const { ref, date, chair, attendees, snapshot, inputs, decisions, actionRefs } = review
  // The welds and flags are objects and are taken out, so that plain numbers remain for pair.
  // Inside flags a severity without findings has no key and prints as 0, while a dash means that
  // the flags were not recorded at all.
  const { welds, flags, ...counts } = snapshot.counts
  // Only a missing value becomes a dash, because ?? lets a zero through: pair(0, 3) gives "0 / 3"
  // and pair(12, undefined) gives "12 / —". A single value comes back without a slash.
  const pair = (...values: (number | undefined)[]) => values.map(value => value ?? '—').join(' / ')
  // The rows follow the order of the register, not that of actionRefs. An action deleted since
  // drops out, and when none is left the report says that there are no new actions.
  const raised = mine('actions').filter(action => actionRefs.includes(action.ref))
  return rptShell({
    title: 'Management Review',
    docNo: ref,
    meta: [
      ['Date', date],
      ['Period', periodOf(review)],
      ['Chair', chair],
    ],
    body: html`<h2>Attendees</h2><p>${attendees || '—'}</p>
      <h2>Quality performance (as recorded on ${date})</h2>${
        snapshot.kpis.length > 0 ? kpiTable(snapshot.kpis) : html`<p>No KPI results were recorded.</p>`
      }
      <table><tbody>${(
        [
          [
            'Welds in log',
            pair(welds?.total),
            'Examined / rejected',
            welds ? pair(welds.examined, welds.rejects) : '—',
          ],
          [
            'Audits completed / planned',
            pair(counts.auditsDone, counts.auditsPlanned),
            'Actions open / overdue',
            pair(counts.openActions, counts.overdueActions),
          ],
          ['Client items open', pair(counts.clientOpen), 'Client complaints to date', pair(counts.complaints)],
        ] as const
      ).map(([a, b, c, d]) => html`<tr><th>${a}</th><td>${b}</td><th>${c}</th><td>${d}</td></tr>`)}
        <tr><th>QC flags (critical / high)</th><td colspan="3">${flags ? pair(flags.critical ?? 0, flags.high ?? 0) : '—'}</td></tr></tbody></table>
      <h2>Discussion</h2>${paras(inputs)}
      <h2>Decisions and conclusions</h2>${paras(decisions)}
      <h2>Actions raised</h2>${
        raised.length > 0
          ? reportTable(
              ['No.', 'Action', 'Owner', 'Due', 'Status now'],
              raised.map(action => [action.ref, action.description, action.owner, action.due, action.status]),
              ['10%', '', '20%', '13%', '15%'],
            )
          : html`<p>No new actions.</p>`
      }
      <h2>Sign-off</h2>${signBlock([
        ['Chair', chair, date],
        ['Quality Manager', approver()],
      ])}`,
  })
}

/**
 * Prints the KPIs, weeks and flags that the caller hands in, and looks up only the actions itself.
 * Its number is made from the day, so two prints on one day carry the same one.
 */
export function kpiReport(
  kpis: readonly Kpi[],
  weeks: readonly TrendWeek[],
  target: number,
  flags: readonly QcFlag[],
): string {
  // An action without a due date is sorted as "~", whose character code lies above the digits, to
  // put it after the dated ones. The filter has made a new array, so sorting it leaves the
  // register's own order alone.
  const open = mine('actions')
    .filter(action => !isClosed(action))
    .sort((a, b) => plainOrder(a.due || '~', b.due || '~'))
  // Findings that only inform are left out, and the others keep the order in which the caller gave
  // them.
  const issues = flags.filter(({ severity }) => severity !== 'info')
  return rptShell({
    title: 'Quality Performance Report',
    docNo: `KPI-${today()}`,
    meta: [
      ['As of', today()],
      ['Off target', String(offTarget(kpis).length)],
    ],
    body: html`<h2>KPI results</h2>${kpiTable(kpis)}
      <p class="muted">Counted over the whole project, up to ${today()}.</p>
      <h2>Weld repair rate by week</h2>${trendSvg(weeks, target, true)}
      <h2>Open and overdue actions</h2>${
        open.length > 0
          ? reportTable(
              ['No.', 'Source', 'Issue', 'Owner', 'Due', 'Status'],
              open.map(action => [
                action.ref,
                `${action.source} ${action.sourceRef ?? ''}`,
                action.description,
                action.owner,
                action.due,
                isOverdue(action, today()) ? html`<span class="bad">Overdue</span>` : 'Open',
              ]),
              ['10%', '16%', '', '15%', '13%', '11%'],
            )
          : html`<p>No open actions.</p>`
      }
      <h2>Quality management issues needing attention</h2>${
        issues.length > 0
          ? reportTable(
              ['Severity', 'Area', 'Issue'],
              issues.map(({ severity, category, message }) => [
                html`<span class="${['critical', 'high'].includes(severity) && 'bad'}">${severity.toUpperCase()}</span>`,
                category,
                message,
              ]),
            )
          : html`<p>None.</p>`
      }`,
  })
}
