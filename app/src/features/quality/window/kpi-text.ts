// Quality figures as people read them.
import { type Html, html } from '../../../base/page/html.ts'
import { reportTable } from '../../../base/reports/window/report-page.ts'
import { fmtTarget, fmtVal, type Kpi } from '../common/kpis.ts'

/**
 * Puts KPI statuses into words for the screen and for printed tables. kpiTable takes only the text
 * from here and uses the status itself as the class, while a KPI without data gets a plain text.
 * The Record type demands an entry for each status.
 */
export const TAGS: Record<Kpi['status'], [text: string, tone: string]> = {
  good: ['✓ On target', 'good'],
  bad: ['✕ Off target', 'bad'],
  na: ['– No data', ''],
}

/** For printed reports. */
export const kpiTable = (kpis: readonly Kpi[]): Html =>
  reportTable(
    ['KPI', 'Target', 'Result', 'Status', 'Basis'],
    kpis.map(kpi => [
      kpi.label,
      html`<span class="short">${fmtTarget(kpi)}</span>`,
      html`<b class="short">${fmtVal(kpi)}</b>`,
      kpi.status === 'na' ? 'No data' : html`<span class="${kpi.status}">${TAGS[kpi.status][0]}</span>`,
      html`<span class="muted">${kpi.detail}</span>`,
    ]),
  )
