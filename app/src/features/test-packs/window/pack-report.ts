// The pressure test package as the test crew, the client and the authorized inspector get it.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import { byName, listed } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { columnWidths } from '../../../base/reports/window/column-widths.ts'
import { reportTable, rptShell, savePdf, signBlock } from '../../../base/reports/window/report-page.ts'
import { holdText, leastText, psigText } from '../../../trade/pressures.ts'
import { dueOn, instrumentFinder } from '../../instruments/common/calibration.ts'
import { sigTable } from '../../quality/window/signatures.ts'
import { whereItWent } from '../../welding/common/cut-out.ts'
import { byDrawing, drawingText, weldName } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { examText, lotResult, otherExams } from '../../welding/common/results.ts'
import { underConcession } from '../../welding/window/weld-flags.ts'
import type { ReadinessCheck } from '../common/readiness.ts'
import type { TestPackRecord } from '../common/records.ts'
import { changedSinceTest, pressureProblem } from '../common/test-result.ts'
import { packById, packReq, readiness } from './packs.ts'

/** One complete page, which the turnover book takes as well. */
export function packReportHtml(pack: TestPackRecord): string {
  // Everything is read when the report is drawn. Fields never filled in come out as undefined,
  // which is why so many values below stand behind an && and leave their cell without text.
  const { id, number, system, code, type, status, design, medium, drawings, description } = pack
  const { testDate = '', testPressure, holdMin, result, witness, clientRep } = pack
  const required = packReq(pack)
  // The problem is worked out against the same requirement that the first table prints, so the
  // warning beside the pressure and the stated minimum can't disagree. It is printed only where a
  // test pressure was recorded.
  const problem = pressureProblem(pack, required)
  // These checks are reckoned from the present records, not from those of the release day. The
  // same list of welds feeds the row of changed welds, the count in the heading and the weld
  // table.
  const { checks, welds } = readiness(pack)
  const inOrder = byDrawing(byName(welds, ({ weldNo }) => weldNo))
  // Stays empty for a pack with no weld changed since its test, and then the row asking for
  // another test is left out altogether.
  const changed = changedSinceTest(pack, welds).map(weldName)
  // Punch items point to their pack through packId. With none, the table prints one row reading
  // None, so that an empty list can be told from a forgotten one.
  const punch = byName(mine('punch'), ({ number }) => number).filter(({ packId }) => packId === id)
  return rptShell({
    title: `Pressure test package ${number}`,
    docNo: number,
    meta: [
      ['System', system],
      ['Code', [code, type].filter(Boolean).join(' ')],
      ['Status', status],
    ],
    body: html`<h2>Test requirements</h2>
      ${pairs([
        [
          'Design pressure / MAOP',
          design && psigText(design),
          'Minimum test pressure',
          required && html`<b>${leastText(required.least, pack.design)}</b>`,
        ],
        ['Minimum hold', required && required.holdMin > 0 && `${required.holdMin} minutes`, 'Medium', medium],
        ['Basis', required?.ref],
        ['Drawings', listed(drawings).join(', ')],
        ['Limits / description', description],
      ])}
      <h2>Readiness</h2>
      ${released(pack)}
      <table class="fixed"><colgroup><col style="width: 38%"></colgroup><tbody>${checks.map(checkRow)}</tbody></table>
      <h2>Test record</h2>
      ${pairs([
        [
          'Date',
          testDate,
          'Pressure held',
          testPressure && html`${psigText(testPressure)}${problem && html` <span class="bad">${problem}</span>`}`,
        ],
        ['Hold', holdMin && holdText(holdMin), 'Result', result && html`<b>${result}</b>`],
        ['Gauges / recorders', listed(pack.gauges).map(gauge => html`<div>${gaugeText(pack, gauge)}</div>`)],
        ...(changed.length > 0
          ? [['To be tested again', `Welded or repaired since: ${changed.join(', ')}`] as const]
          : []),
        ...(pack.earlierTests ?? []).map(
          earlier => [earlier.result === 'Pass' ? 'Passed before' : 'Failed before', earlierText(earlier)] as const,
        ),
      ])}
      <h2>Welds (${welds.length})</h2>
      ${reportTable(WELDS, inOrder.map(weldRow), columnWidths(WELDS, inOrder, weldRow, PORTRAIT))}
      <h2>Punch list</h2>
      ${reportTable(
        ['No.', 'Cat.', 'Description', 'Status', 'Closed'],
        punch.length > 0
          ? punch.map(item => [item.number, item.category, item.description, item.status, item.closed])
          : [['None', '', '', '', '']],
      )}
      ${sigTable('pack', id)}
      <h2>Sign-off</h2>
      ${signBlock([
        ['Test performed by', witness, testDate],
        ['QC inspector'],
        ['Client / authorized inspector', clientRep],
      ])}`,
  })
}

/** Two labels with their values a row, or one whose value goes across. */
const pairs = (rows: readonly (readonly [label: string, value: Value, label?: string, value?: Value])[]): Html =>
  html`<table class="fixed"><colgroup>${['26%', '25%', '26%', '23%'].map(width => html`<col style="width: ${width}">`)}</colgroup><tbody>${rows.map(
    ([label, value, second, other]) =>
      html`<tr><th>${label}</th><td ${!second && html`colspan="3"`}>${value}</td>${second && html`<th>${second}</th><td>${other}</td>`}</tr>`,
  )}</tbody></table>`

/** Later changes of the records spoil no test that was ready when it was released. */
const released = ({ releasedDate, releasedBy }: TestPackRecord): Html | false =>
  Boolean(releasedDate) &&
  html`<p>Released for test on ${releasedDate}${releasedBy && ` by ${releasedBy}`}: every check was clear or waived. As the records stand on ${today()}:</p>`

/**
 * A waived check keeps its cross: ok tells how the records stand, and the waiver is printed below
 * with its reason, name and date. Counting a waiver as ok here would hide from the inspector what
 * was still open.
 */
const checkRow = ({ label, ok, detail, waived }: ReadinessCheck): Html =>
  html`<tr><td>${label}</td><td><span class="${ok ? 'good' : 'bad'}">${ok ? '✓' : '✕'}</span> ${detail}
    ${waived && html`<br><span class="muted">Waived: ${waived.reason} (${waived.by}, ${waived.date})</span>`}</td></tr>`

/** With the calibration that was in force on the day of the test. */
function gaugeText({ testDate = '' }: TestPackRecord, gauge: string): string {
  // A gauge that the equipment register doesn't know is printed just as it was typed, so it still
  // appears in the test record.
  const item = instrumentFinder(db.equipment)(gauge)
  if (!item) return gauge
  const { type, serial } = item
  // The due date is asked for as of the test day, since a calibration made later says nothing
  // about that test. Without a valid test date, as in a pack not yet tested, today stands in.
  const due = dueOn(item, validDate(testDate) ? testDate : today())
  // Type and serial number drop out when blank, but the calibration part is always there, if only
  // as a dash, so the brackets are never empty. A gauge without a serial reads like PG-1 (Bourdon,
  // cal due 2026-08-01).
  return `${gauge} (${[type, serial && `S/N ${serial}`, `cal due ${due || '—'}`].filter(Boolean).join(', ')})`
}

/**
 * The result is missing here because the label of the row already says whether that test passed or
 * failed. Gauges appear as typed, without their calibration, and blank values leave no stray
 * separator.
 */
const earlierText = ({ testDate, testPressure, holdMin, gauges, witness }: Partial<TestPackRecord>): string =>
  [testDate, psigText(testPressure), holdMin && holdText(holdMin), gauges, witness].filter(Boolean).join(' · ')

/**
 * The headings match the cells of weldRow by position alone, eight of each. A column added or
 * moved here needs the same change there.
 */
const WELDS = ['Weld', 'Drawing', 'Welder', 'WPS', 'Welded', 'Visual', 'NDE', 'Other / PWHT']
/**
 * Goes to columnWidths together with weldRow, so the widths are measured on the very texts that
 * the table prints.
 */
const PORTRAIT = { width: 540, letters: 9.5, edges: 11 }

function weldRow(weld: WeldRecord): Value[] {
  const { weldNo, welders, wps, weldDate, visual, ndeSelected, ndeResult } = weld
  // One result serves both the examination text and the mark for a concession, so the two always
  // speak of the same examination.
  const exam = lotResult(weld)
  // A weld neither selected for NDE nor given a result gets no text here, rather than one that
  // suggests an examination is due. The plus binds tighter than the &&, so both texts depend on
  // that condition.
  const nde = (ndeSelected || ndeResult) && examText(exam) + underConcession(weld, exam)
  return [
    weldNo,
    drawingText(weld),
    welders,
    wps,
    weldDate,
    visual,
    nde,
    [otherExams(weld), whereItWent(weld)].filter(Boolean).join('; '),
  ]
}

/**
 * Puts the report behind the action tp-pdf. The button names its pack by data-id, and when no such
 * pack is found nothing is saved.
 */
export function installPackReport(): void {
  EXT.actions['tp-pdf'] = ({ dataset }) => {
    const pack = packById(dataset.id)
    return pack && savePdf(`Test pack ${pack.number}`, packReportHtml(pack))
  }
}
