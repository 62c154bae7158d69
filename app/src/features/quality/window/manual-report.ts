// A QC manual as the book that an auditor, an inspector or a client reads.
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import { paras, reportTable, rptShell, signBlock } from '../../../base/reports/window/report-page.ts'
import { filledText } from '../common/manual.ts'
import type { ManualRecord } from '../common/records.ts'
import { EVIDENCE } from './evidence.ts'
import { sigTable } from './signatures.ts'

/**
 * Each section gets one number, at + 1, used in three places: the link in the contents, the
 * data-page-of mark beside it and the id of the heading. They have to change together, or the
 * contents point at the wrong section. The section text passes through filledText with the manual
 * before it becomes paragraphs. In the approval block the manager field comes first, and the
 * signer's name is printed only when that field is blank.
 */
export function manualReport(manual: ManualRecord): string {
  const { id, title, rev, company, manager, status, sections, revs, approved, approvedBy } = manual
  return rptShell({
    title,
    docNo: `QCM rev ${rev}`,
    cover: true,
    subject: [company, ''],
    meta: [
      ['Company', company],
      ['Status', status],
    ],
    body: html`<h2>Contents</h2><ol class="contents">${sections.map(
      (section, at) =>
        html`<li><a href="#${at + 1}">${numbered(section.title, at)}</a><i data-page-of="${at + 1}"></i></li>`,
    )}</ol>
      ${sections.map(
        (
          section,
          at,
        ) => html`<h2 id="${at + 1}">${numbered(section.title, at)}</h2>${paras(filledText(section.text, manual))}
          ${records(section.evidence)}`,
      )}
      <h2>Revision history</h2>${reportTable(
        ['Rev', 'Date', 'Description'],
        revs.map(entry => [entry.rev, entry.date, entry.note]),
        ['10%', '16%', ''],
      )}
      <h2>Approval</h2>${signBlock([
        ['Quality Control Manager', manager || approvedBy, approved],
        ['President / management'],
        ['Authorized Inspection Agency (acceptance)'],
      ])}${sigTable('manual', id)}`,
  })
}

/** A title such as "4 Context of the organization" has the number of its standard. */
const numbered = (title: string, at: number): string => (/^\d[\d.]*\s/.test(title) ? title : `${at + 1}. ${title}`)

/**
 * Walks EVIDENCE rather than the ticks, so labels print in the table's order however they were
 * ticked. A ticked kind whose list is not registered is left out. Counts are taken from the
 * database when the report is built, not when the manual was approved.
 */
function records(ticked: readonly string[]) {
  const kept = Object.entries(EVIDENCE).filter(([key, { list }]) => ticked.includes(key) && EXT.lists[list])
  return (
    kept.length > 0 &&
    html`<p class="muted small">Records: ${kept.map(([, { label, count }]) => `${label} — ${count(db)}`).join(' · ')}</p>`
  )
}
