// What the governing codes ask, as tables and lines of reports.
import { type Html, html } from '../../../base/page/html.ts'
import { reportTable } from '../../../base/reports/window/report-page.ts'
import type { CheckItem } from '../common/codes/checklist.ts'
import { STATUS_TEXT, withUnit } from '../common/codes/in-force.ts'
import { label, refsIn } from '../common/codes/library.ts'
import { checkItems, checkOf, gov, lib, requirementsInForce } from './codes-in-force.ts'

/** The code clauses that a requirement cites, with what the library says of them. */
export const codeRefHtml = (text: string, isPrinted = false): Html =>
  html`${refsIn(lib(), text).map(
    ({ prov }) =>
      prov &&
      html`<div class="muted${!isPrinted && ' small'}" ${isPrinted && html`style="font-size: 8.5pt"`}>↳ ${label(lib(), prov)}: ${prov.summary}</div>`,
  )}`

/**
 * Both report tables show the status through this, so an open clause prints as an empty box in
 * either of them, while every other status prints as its own words.
 */
const statusOf = (item: CheckItem): string => {
  // The status is absent in two cases: checkOf gives an empty object for a clause without a check,
  // and a clause on which only a note was typed has a check without a status. The default makes
  // both read as not verified.
  const { status = 'Not verified' } = checkOf(item)
  return status === 'Not verified' ? '☐' : status
}

/** Of reports: what governs on each subject. */
export const inForceTable = (): Html =>
  reportTable(
    ['Subject', 'Client spec', 'Code minimum', 'In force', 'Source', 'Project'],
    requirementsInForce().map(({ item, unit, spec, code, inForce, status, project, projectOk }) => [
      item,
      spec ? `${withUnit(spec.value, unit)}${spec.clause && ` (§${spec.clause})`}` : 'silent',
      code ? `${withUnit(code.value, unit)} (${code.label})` : 'none',
      html`<b>${withUnit(inForce.value, unit)}</b>`,
      STATUS_TEXT[status],
      html`<span class="${!projectOk && 'bad'}">${withUnit(project, unit)}</span>`,
    ]),
  )

/**
 * The test is on the codes chosen, not on the rows that come of them. inForceTable has no such
 * test of its own, so a caller that uses it directly gets the table and its headings even when no
 * code is chosen.
 */
export const inForceHtml = (): Html | '' => (gov().length ? html`<h2>Requirements in force</h2>${inForceTable()}` : '')

/** Of reports: what the governing codes ask on subjects that no specification addresses. */
export function codeMinimumsHtml(): Html | '' {
  // The filter makes a new array and leaves the remembered checklist as it is. When the spec
  // covers every clause, nothing is left and the whole section goes, heading and paragraph
  // included, so a caller can insert the result without a test.
  const silent = checkItems().filter(({ specCovers }) => !specCovers)
  if (silent.length === 0) return ''
  return html`<h2>Code minimums — subjects the client spec does not address</h2>
    <p>Where the client spec is silent, the minimum requirement is the governing code.</p>
    ${reportTable(
      ['Code / clause', 'Minimum requirement', 'Status', 'Insp. / date'],
      silent.map(item => {
        const { by, date } = checkOf(item)
        return [
          item.label,
          html`<b>${item.title}.</b> ${item.summary}`,
          statusOf(item),
          [by, date].filter(Boolean).join(' '),
        ]
      }),
    )}`
}

/** Of reports: every clause of the governing codes. */
export const checklistTable = (): Html =>
  reportTable(
    ['Code / clause', 'Minimum requirement', 'Client spec', 'Status', 'Notes'],
    checkItems().map(item => [
      item.label,
      html`<b>${item.title}.</b> ${item.summary}`,
      item.specCovers ? 'Addresses it' : html`<b>Silent — code applies</b>`,
      statusOf(item),
      checkOf(item).note,
    ]),
  )
