// The coating inspection reports of the project, and each as a printed page.
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, type Empty, register } from '../../../base/page/register.ts'
import { reportTable, rptShell, savePdf, signBlock } from '../../../base/reports/window/report-page.ts'
import { checkAmbient, degreesOf } from '../../../trade/coating-weather.ts'
import { averageOf, checkFilm, type FilmUnit, filmUnit, thicknessIn } from '../../../trade/film-thickness.ts'
import { checkCoating, inItsUnit, newestFirst } from '../common/check-coating.ts'
import type { CoatingReportRecord } from '../common/records.ts'
import { editReport } from './edit-report.ts'

/**
 * The button names the action "coat-new", which installCoatingReports registers; the two have to
 * change together.
 */
export const NO_REPORTS: Empty = { text: 'No coating reports yet.', buttons: [['New coating report', 'coat-new']] }

/** A tag that has all findings under the mouse. */
export const openChecks = (issues: readonly string[], say: (count: number) => string): Html | '' =>
  issues.length > 0 ? html`<span class="tag bad" title="${issues.join('\n')}">${say(issues.length)}</span>` : ''

/**
 * Puts the whole report through inItsUnit before any coat is averaged. A coat with readings gives
 * "Primer: 3.2 mils"; one without an average gives "Primer: —" and no unit.
 */
const averages = (report: CoatingReportRecord): string =>
  inItsUnit(report)
    .coats.map(coat => {
      const { avg, unit } = checkFilm(coat)
      // The test is against undefined and not for truth, so an average of 0 would still be printed
      // with its unit.
      return `${coat.name}: ${avg === undefined ? '—' : `${avg} ${unit}`}`
    })
    .join(', ')

/**
 * Every cell is worked out from the whole report when the table is drawn, so the coats and the
 * checks follow the record and nothing of them is stored.
 */
const COLUMNS: readonly Column<CoatingReportRecord>[] = [
  { label: 'Report', cell: ({ ref }) => html`<b>${ref}</b>` },
  { label: 'Date', cell: ({ date }) => date },
  { label: 'Item / area', cell: ({ item }) => item, style: 'wide' },
  { label: 'Location', cell: ({ location }) => location },
  { label: 'Coating system', cell: ({ system, spec }) => system || spec, style: 'wide' },
  { label: 'Coats', cell: averages, style: 'whole' },
  { label: 'Holiday', cell: ({ holiday }) => holiday.result },
  {
    label: 'Checks',
    // openChecks answers an empty string when there are no issues. That is falsy, so the tick
    // takes its place; an answer that is truthy without issues would hide the tick.
    cell: report =>
      openChecks(checkCoating(report), count => plural(count, 'issue')) || html`<span class="tag good">✓</span>`,
  },
  { label: 'Result', cell: ({ result }) => result },
]

/**
 * A row opens through "coat-edit", which finds its report by the id in the dataset of the clicked
 * element.
 */
export const reportsTab = (): Html =>
  register({
    id: 'coatingReports',
    label: 'Coating reports',
    columns: COLUMNS,
    rows: newestFirst(mine('coatings')),
    open: 'coat-edit',
    empty: NO_REPORTS,
  })

/**
 * One flat row per report, with lists folded into text. In DFT, join writes a missing average as
 * nothing and trim drops the space that is left, so a "Primer" at 3.2 and a "Finish" without
 * readings give "Primer 3.2; Finish".
 */
export const coatingRow = (report: CoatingReportRecord): SheetRow => ({
  Report: report.ref,
  Date: report.date,
  Item: report.item,
  Location: report.location,
  Spec: report.spec,
  System: report.system,
  Prep: report.prep,
  'Profile Avg': averageOf(report.profile.readings),
  DFT: report.coats.map(coat => [coat.name, checkFilm(coat).avg].join(' ').trim()).join('; '),
  Holiday: report.holiday.result,
  Issues: checkCoating(report).join(' | '),
  Inspector: report.inspector,
  Result: report.result,
})

/**
 * Only the class depends on the verdict. The text is the caller's, so a spread that could not be
 * worked out still shows its dash in the colour of the check.
 */
const judged = (text: string, isGood: boolean): Html => html`<span class="${isGood ? 'good' : 'bad'}">${text}</span>`

/** "3–5 mils", in the unit in which the readings are held against it. */
const specified = (unit: FilmUnit, ...limits: string[]): string => {
  // A limit that thicknessIn cannot turn into a number is dropped, while a limit of 0 stays. With
  // both limits missing the result is "— mils", so the unit is printed in any case.
  const numbers = limits.map(limit => thicknessIn(unit, limit)).filter(value => value !== undefined)
  return `${numbers.join('–') || '—'} ${unit}`
}

/**
 * Builds the printed page from one converted copy of the record. Everything below reads `report`
 * and not `record`, so that the limits, the averages and the findings are all in the same unit.
 */
export function coatingReportPage(record: CoatingReportRecord): string {
  const report = inItsUnit(record)
  const { ref, date, inspector, result, profile, holiday, gauges, notes } = report
  // These are the findings of the whole report, for the section near the end. The coat table has
  // an `issues` of its own, from checkFilm, which hides this one and covers a single coat.
  const issues = checkCoating(report)
  // Worked out once for all ambient readings, because the column headings and checkAmbient have to
  // agree. The values of airF and steelF are printed under this unit, whatever the names of the
  // fields say.
  const degrees = degreesOf(report.ambient)
  // The Findings and Notes sections depend on there being something to print. In the holiday line
  // the count is text, so "0" is truthy: a voltage of "67.5 V", the result "Pass" and the count
  // "0" give "67.5 V — Pass, 0 found".
  return rptShell({
    title: `Coating inspection report ${ref}`,
    docNo: ref,
    meta: [
      ['Date', date],
      ['Inspector', inspector],
      ['Result', result],
    ],
    body: html`<table><tbody>
        <tr><th>Item / area</th><td colspan="3">${report.item}</td></tr>
        <tr><th>Location</th><td>${report.location}</td><th>Spec</th><td>${report.spec}</td></tr>
        <tr><th>System</th><td colspan="3">${report.system}</td></tr>
        <tr><th>Surface prep</th><td>${report.prep}</td><th>Abrasive</th><td>${report.abrasive}</td></tr>
        <tr><th>Profile</th><td colspan="3">required ${specified(filmUnit(profile.readings, profile.min, profile.max), profile.min, profile.max)} · readings ${profile.readings.join(', ') || '—'}</td></tr>
      </tbody></table>
      <h2>Ambient conditions</h2>
      ${reportTable(
        ['Time', `Air ${degrees}`, 'RH %', `Steel ${degrees}`, `Dew point ${degrees}`, 'Steel − dew point'],
        report.ambient.map(reading => {
          const { dewPoint, spread, ok } = checkAmbient(reading, report.limits, degrees)
          return [reading.time, reading.airF, reading.rh, reading.steelF, dewPoint, judged(String(spread ?? '—'), ok)]
        }),
      )}
      <h2>Dry film thickness (SSPC-PA 2)</h2>
      ${reportTable(
        ['Coat', 'Product', 'Specified', 'Spot averages', 'Average', 'Check'],
        report.coats.map(coat => {
          const { unit, spotAvgs, avg, issues } = checkFilm(coat)
          return [
            coat.name,
            coat.product,
            specified(unit, coat.min, coat.max),
            spotAvgs.join(', '),
            html`<b>${avg}</b>`,
            issues.length > 0 ? judged(issues.join('; '), false) : judged('✓', true),
          ]
        }),
      )}
      <h2>Holiday test</h2>
      <p>${holiday.voltage && `${holiday.voltage} — `}<b>${holiday.result || 'not recorded'}</b>${holiday.count && `, ${holiday.count} found`}</p>
      <p>Gauges: ${gauges || '—'}</p>
      ${issues.length > 0 && html`<h2>Findings</h2><ul>${issues.map(issue => html`<li>${issue}</li>`)}</ul>`}
      ${notes && html`<h2>Notes</h2><p class="pre">${notes}</p>`}
      <h2>Sign-off</h2>
      ${signBlock([['Coating inspector', inspector, date], ['Client representative']])}`,
  })
}

/**
 * Registers the list of reports and the actions that the table and its buttons name. The blank
 * record has every nested part, and coatingRow and coatingReportPage read profile, coats and
 * holiday without a check, so a new part that they read belongs in it too.
 */
export function installCoatingReports(): void {
  EXT.lists.coatings = {
    ofProject: 'coating report',
    always: {
      ...{ ref: '', date: '', item: '', location: '', spec: '', system: '', prep: '', abrasive: '' },
      profile: { min: '', max: '', readings: [''] },
      ambient: [{ time: '', airF: '', rh: '', steelF: '' }],
      coats: [{ name: '', product: '', min: '', max: '', spots: [['']] }],
      holiday: { voltage: '', result: '', count: '' },
      ...{ gauges: '', inspector: '', result: '', notes: '' },
    },
  }
  // Without an id the editor starts a new report; "coat-edit" below passes the id of an existing
  // one.
  EXT.actions['coat-new'] = () => editReport()
  EXT.actions['coat-edit'] = ({ dataset }) => editReport(dataset.id)
  EXT.actions['coat-pdf'] = ({ dataset }) => {
    // Looks only among the records that mine answers. An id without a match ends the action with
    // undefined, before a page is built.
    const report = mine('coatings').find(({ id }) => id === dataset.id)
    return report && savePdf(`Coating report ${report.ref}`, coatingReportPage(report))
  }
}
