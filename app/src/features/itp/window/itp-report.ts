// The plan as it goes to the client: a printed page, and a workbook to mark up.
import type { Sheet } from '../../../base/kernel/common/records.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { rptShell, signBlock } from '../../../base/reports/window/report-page.ts'
import { sigTable } from '../../quality/window/signatures.ts'
import { approver } from '../../quality/window/user.ts'
import { specTag } from '../../specs/common/spec-tag.ts'
import { governingCodes } from '../../specs/window/codes-in-force.ts'
import { shortName } from '../../specs/window/codes-screen.ts'
import type { ItpRecord } from '../common/records.ts'
import { sectionSteps, sectionsOf } from '../common/sections.ts'
import { ITP_STATUS } from './itp-state.ts'

/**
 * Printed above the table and repeated on the workbook's instruction sheet, so the client reads
 * the same meaning in both.
 */
const PT_LEGEND =
  'H = Hold point: work stops until released in writing. W = Witness point: notified in advance; work may proceed if not attended. R = Review of records. S = Surveillance (random). I = Inspect / perform 100%.'

/** The extent of examination is the longest text where a specification goes by line classes and services. */
const WIDTHS = ['3%', '13%', '6%', '11%', '', '10%', '18%', '4%', '5%', '4%', '7%']
/**
 * Eleven headings, in step with the eleven widths, the cells in printedRows and its colspan; a new
 * column has to be added in all four. The empty width belongs to the acceptance criteria, which
 * take what the others leave: they add up to 81%, so 19% remains.
 */
const HEADINGS = [
  '#',
  'Activity',
  'Spec ref',
  'Code ref',
  'Acceptance criteria',
  'Verifying record',
  'Extent',
  'QC',
  'Client',
  '3rd party',
  'Notice',
]

/**
 * Builds the page from the record as it is now, for the PDF button and for the e-mail alike. A
 * plan without a specification names the governing codes alone, and without any codes a dash
 * stands in their place.
 */
export function itpHtml(itp: ItpRecord): string {
  const { specId, docNo, rev, status, rows, history } = itp
  const spec = db.specs.find(({ id }) => id === specId)
  const codes = governingCodes().map(shortName).join(', ') || '—'
  // The first entry of this revision, since later ones with the same rev record its issue or
  // return. Undefined if the history has none.
  const started = history.find(entry => entry.rev === rev)?.date
  return rptShell({
    title: 'Inspection and Test Plan',
    docNo,
    meta: [
      ['Revision', rev],
      ['Status', ITP_STATUS[status]],
      ['Activities', rows.length],
    ],
    body: html`<p>Prepared to ${spec && html`client specification <b>${specTag(spec)}</b> and `}the governing codes: ${codes}.</p>
      <p class="muted">${PT_LEGEND}</p>
      <table class="fixed" style="font-size: 8pt"><colgroup>${WIDTHS.map(width => html`<col ${width && html`style="width: ${width}"`}>`)}</colgroup>
        <thead><tr>${HEADINGS.map(heading => html`<th style="padding-inline: 2pt; font-size: 7pt">${heading}</th>`)}</tr></thead><tbody>${printedRows(itp)}</tbody></table>
      ${sigTable('itp', itp.id)}
      <h2>Approval</h2>${signBlock([['Prepared by (Contractor QC Manager)', approver(), started], ['Client approval'], ['Third party (if appointed)']])}`,
  })
}

/** "ASME IX QW-200.1; ASME IX QW-200.2" fills half a page of a narrow column: "ASME IX QW-200.1, QW-200.2". */
const codesOnce = (references: string): string =>
  Array.from(
    Map.groupBy(references.split('; '), reference => reference.replace(/\S+$/, '')),
    ([code, all]) => code + all.map(reference => reference.slice(code.length)).join(', '),
  ).join('; ')

/**
 * Gives one heading row for each section, followed by its activities. Sections are numbered from
 * 1, one without a name is called General, and the heading is kept on the same page as the row
 * after it.
 */
function printedRows({ rows }: ItpRecord): Html[] {
  // The step numbers are worked out for the whole list, so they are indexed by the place in the
  // plan and not in the section: the third row of a section that starts at 4 takes steps[6].
  const steps = sectionSteps(rows)
  const point = (value: string) => html`<td style="text-align: center; padding-inline: 1pt"><b>${value}</b></td>`
  // The end is exclusive, as slice expects.
  return sectionsOf(rows).map(
    (
      { name, start, end },
      at,
    ) => html`<tr style="break-after: avoid"><td colspan="11" style="background: #f1f3f6"><b>${at + 1}. ${name || 'General'}</b></td></tr>
      ${rows.slice(start, end).map(
        (
          row,
          place,
        ) => html`<tr><td style="padding-inline: 2pt; white-space: nowrap">${steps[start + place]}</td><td><b>${row.activity}</b></td><td>${row.specRef}</td><td>${codesOnce(row.codeRef)}</td>
          <td>${row.criteria}${row.clientComments && html`<div class="muted">Client: ${row.clientComments}</div>`}</td>
          <td>${row.record}</td><td>${row.extent}</td>${point(row.qc)}${point(row.client)}${point(row.tpi)}<td>${row.notice}</td></tr>`,
      )}`,
  )
}

/** In characters, for the workbook that is e-mailed. */
const COLUMN_WIDTHS = [8, 5, 14, 34, 10, 22, 38, 22, 18, 7, 7, 9, 16, 30]

/**
 * Makes the workbook the client fills in. The keys of each row are its column headings, fourteen
 * in the order of COLUMN_WIDTHS, and the instructions quote some of them, so a renamed column has
 * to be renamed in the text too.
 */
export function itpSheets({ docNo, rev, rows }: ItpRecord): Sheet[] {
  const steps = sectionSteps(rows)
  // The blank ID asked for here tells a row the client added from one of the plan's own, which is
  // why the ID column must come back unchanged.
  const instructions = [
    `${docNo} Rev ${rev} — ${proj().name}`,
    'In the ITP sheet, enter your inspection point for each activity in the "Client" column (and "Third party" if one is appointed).',
    'To add your own hold or witness points, add new rows at the bottom of the ITP sheet: leave ID blank, fill Activity, and put H or W in the Client column.',
    'Write any other comment in the "Client comments" column. Please do not change the ID column.',
    PT_LEGEND,
  ]
  // The ID column holds the row's own id and not its step number, so an answer can be matched to
  // the activity even when rows have moved. Comments the client made before are sent along, and a
  // row without any gets an empty cell.
  return [
    {
      name: 'ITP',
      widths: COLUMN_WIDTHS,
      rows: rows.map((row, at) => ({
        ID: row.id,
        Step: steps[at],
        Phase: row.phase,
        Activity: row.activity,
        'Spec ref': row.specRef,
        'Code ref': row.codeRef,
        'Acceptance criteria': row.criteria,
        'Verifying record': row.record,
        Extent: row.extent,
        'Contractor QC': row.qc,
        Client: row.client,
        'Third party': row.tpi,
        Notice: row.notice,
        'Client comments': row.clientComments ?? '',
      })),
    },
    { name: 'Instructions', widths: [110], rows: instructions.map(text => ({ 'How to return your comments': text })) },
  ]
}
