// Quality performance: the project's figures against the targets of its quality plan, and the reviews held on them.
import { today } from '../../../base/kernel/common/days.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { savePdf } from '../../../base/reports/window/report-page.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { isClosed, isOverdue } from '../common/actions.ts'
import { fmtTarget, fmtVal, type Kpi, offTarget } from '../common/kpis.ts'
import { targets } from '../common/plan.ts'
import type { ReviewRecord } from '../common/records.ts'
import { repairTrend } from '../common/repair-trend.ts'
import { TAGS } from './kpi-text.ts'
import { finalFigures, managementFlags, qualityFigures } from './quality-figures.ts'
import { kpiReport, reviewReport } from './quality-reports.ts'
import { periodOf, reviewsByDate } from './reviews.ts'
import { trendCard } from './trend-chart.ts'

/**
 * Draws the KPI screen and gives the same subjects to the tiles, the export, the QC workbook and
 * the PDF reports. Screen and tiles take their figures from qualityFigures, whereas export,
 * workbook and KPI report take them from finalFigures. Nothing is stored here: figures, weeks and
 * trend are worked out at each call, up to today. Reviews are the exception, as each carries a
 * snapshot of its own figures.
 */
const trend = () => repairTrend(pWelds(), today())

/**
 * Reads the figures once for both the sentence on top and the cards, so the number off target fits
 * the cards below it. The repair rate target and the interval between reviews come from the
 * project's quality plan.
 */
function kpiView(): Html {
  const kpis = qualityFigures()
  const count = offTarget(kpis).length
  const { repairRate, reviewIntervalDays } = targets(proj())
  return html`${screenHead(
    'Quality performance',
    html`KPIs measured against the quality plan targets. ${
      count > 0 ? html`<b class="bad-value">${count} off target.</b>` : 'All measured KPIs on target.'
    }`,
    html`<button class="button" data-act="export-kpis">Export</button>
      <button class="button" data-act="pdf-kpis">KPI report PDF</button>
      <button class="button main-action" data-act="review-new">Hold management review</button>`,
  )}
  <div class="kpis">${kpis.map(kpiCard)}</div>
  <p class="counted">Counted over the whole project, up to ${today()}.</p>
  <div class="section-head"><h2>Weld repair rate by week</h2></div>
  ${trendCard(trend(), repairRate)}
  <div class="section-head"><h2>Management reviews</h2></div>
  ${register({
    id: 'reviews',
    label: 'Management reviews',
    columns: REVIEWS,
    rows: reviewsByDate(),
    open: 'review-edit',
    empty: { text: `No management reviews yet. Hold one at least every ${reviewIntervalDays} days.` },
  })}`
}

/**
 * The colour of the value and that of the tag both follow the tone in TAGS, so a figure without
 * data, whose tone is empty, is not marked as bad.
 */
function kpiCard(kpi: Kpi): Html {
  const [text, tone] = TAGS[kpi.status]
  return html`<section class="card"><h3>${kpi.label}</h3><b class="kpi-value ${tone === 'bad' && 'bad-value'}">${fmtVal(kpi)}</b>
    <p><span class="tag ${tone}">${text}</span> target ${fmtTarget(kpi)}</p><p class="muted small">${kpi.detail}</p></section>`
}

/**
 * The count of KPIs off target comes from the snapshot kept with the review, not from today's
 * figures, so an old review goes on showing what was known when it was held. Of the decisions only
 * the first line is shown, to keep a row short.
 */
const REVIEWS: Column<ReviewRecord>[] = [
  { label: 'No.', cell: ({ ref }) => html`<b>${ref}</b>` },
  { label: 'Date', cell: ({ date }) => date },
  { label: 'Period', cell: periodOf, width: 190 },
  { label: 'Chair', cell: ({ chair }) => chair },
  { label: 'Attendees', cell: ({ attendees }) => attendees, style: 'wide' },
  { label: 'KPIs off target', cell: ({ snapshot }) => offTarget(snapshot.kpis).length, style: 'number' },
  { label: 'Decisions', cell: ({ decisions }) => decisions.split('\n')[0], style: 'wide' },
  {
    label: 'Report',
    unseen: true,
    stays: true,
    // The id on the button is all that the pdf-review action gets to find its review by.
    cell: ({ id }) => html`<button class="button small" data-act="pdf-review" data-id="${id}">Report PDF</button>`,
  },
]

/**
 * The values go out as formatted text, the way the screen shows them. The status words are looked
 * up by key, so a new KPI status needs an entry here as well as in TAGS.
 */
const figures = () => ({
  name: 'KPIs',
  rows: finalFigures().map(kpi => ({
    KPI: kpi.label,
    Target: fmtTarget(kpi),
    Result: fmtVal(kpi),
    Status: { good: 'On target', bad: 'OFF TARGET', na: 'No data' }[kpi.status],
    Basis: kpi.detail,
  })),
})

/**
 * A week without a rate gets an empty cell, so it isn't taken for a week without repairs. A true
 * rate of 0 stays 0, which "||" in place of "??" would blank.
 */
const weeks = () => ({
  name: 'Repair Trend',
  rows: trend().map(({ week, examined, rejects, rate }) => ({
    'Week Of': week,
    Examined: examined,
    Rejected: rejects,
    'Repair Rate %': rate ?? '',
  })),
})

function tiles(): Html {
  // Late actions are picked from the open ones, so the second tile is never higher than the first:
  // with 5 open, 2 of them overdue, the tiles show 5 and 2. At zero they carry no warning colour.
  const open = mine('actions').filter(action => !isClosed(action))
  const late = open.filter(action => isOverdue(action, today())).length
  const bad = offTarget(qualityFigures()).length
  return html`${tile('Open actions', open.length)}${tile('Overdue actions', late, late > 0 ? 'bad' : '')}${tile(
    'KPIs off target',
    bad,
    bad > 0 ? 'warn' : '',
  )}`
}

export function installKpiScreen(): void {
  EXT.views.kpis = { draw: kpiView, label: 'KPIs & reviews', icon: 'kpis', section: 'Quality management', place: 130 }
  EXT.tiles.push(tiles)
  // Registered as a function, so the figures are worked out when the sheets are asked for and not
  // at installation. The name replaces the shorter one from figures(), which the separate KPI
  // export keeps.
  EXT.sheets.push(() => [{ ...figures(), name: 'Quality KPIs' }])
  Object.assign(EXT.actions, {
    'export-kpis': () => exportX('Quality KPIs', [figures(), weeks()]),
    'pdf-kpis': () =>
      savePdf('Quality KPI Report', kpiReport(finalFigures(), trend(), targets(proj()).repairRate, managementFlags())),
    'pdf-review': async ({ dataset }: HTMLElement) => {
      // Searches all reviews by id. If none has it, the action ends without a PDF and without an
      // error.
      const review = db.reviews.find(({ id }) => id === dataset.id)
      if (review) await savePdf(`Management Review ${review.ref}`, reviewReport(review))
    },
  })
}
