// What the turnover book tells of the welds: the weld log, their isometrics, examinations, materials, procedures and
// welders, each with the papers that were filed.
import { byName, listed, nameKey } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { reportTable, withWholeNumbers } from '../../../base/reports/window/report-page.ts'
import { withInchMark } from '../../../trade/lengths.ts'
import { fmtOd, npsOfRec, odOfRec, showWhole } from '../../../trade/pipe-sizes.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import { checkHeat } from '../../materials/common/check-heat.ts'
import { unreported } from '../../materials/common/weld-heats.ts'
import { whereItWent } from '../../welding/common/cut-out.ts'
import { drawingText } from '../../welding/common/named-weld.ts'
import { tierName } from '../../welding/common/progressive.ts'
import type { ExamEntry, MaterialRecord, WeldRecord } from '../../welding/common/records.ts'
import { examText, lotResult, otherStanding } from '../../welding/common/results.ts'
import { type ContinuityRow, continuityRows } from '../../welding/window/continuity-rows.ts'
import { isMetric, lengthLabel, showWall } from '../../welding/window/size-unit.ts'
import { underConcession } from '../../welding/window/weld-flags.ts'
import { proceduresOf } from '../common/procedures.ts'
import { longTable, nameCell, onePage, TO_SECTIONS } from './sections.ts'

/**
 * The cells stand in the order of the headings in weldLog, 16 of each; a column added or moved
 * here has to be changed there as well. The NDE cell stays empty for a weld that was neither
 * selected nor has a result.
 */
const weldRow = (weld: WeldRecord): Value[] => [
  nameCell(weld.weldNo),
  html`<span class="${drawingText(weld).length < 25 && 'short'}">${drawingText(weld)}</span>`,
  weld.spool,
  // Tubing has no NPS; in inches its diameter stands here, too.
  isMetric() && npsOfRec(weld) === undefined ? '' : showWhole(weld),
  fmtOd(odOfRec(weld), isMetric()),
  showWall(weld.thk),
  weld.jointType,
  weld.heat1,
  weld.heat2,
  weld.wps,
  weld.welders,
  weld.fitUp,
  weld.weldDate,
  weld.visual,
  (weld.ndeSelected || weld.ndeResult) && examCell(weld, lotResult(weld)),
  [
    ...otherStanding(weld).map(exam => html`<div>${examCell(weld, exam)}</div>`),
    whereItWent(weld) && html`<div>${whereItWent(weld)}</div>`,
  ],
]

const examCell = (weld: WeldRecord, exam: ExamEntry): Html =>
  html`${withWholeNumbers(examText(exam))}${underConcession(weld, exam)}`

/**
 * The units in the labels come from lengthLabel when the page is made, so this is a function and
 * not a constant.
 */
const weldLog = () => [
  ...['Weld', 'Drawing', 'Spool', 'Size (NPS)', lengthLabel('OD (in)'), lengthLabel('Thk')],
  ...['Joint', 'Heat 1', 'Heat 2', 'WPS', 'Welder'],
  ...['Fit-up', 'Welded', 'Visual', 'NDE', 'Other NDE / PWHT'],
]

/**
 * Given to longTable, this has the column widths worked out once over all rows, so that the
 * separate tables of a long log share them.
 */
const LANDSCAPE = { width: 720, letters: 7.5, edges: 7 }

/**
 * The row in the NDE section follows this order.
 */
const EXAMINATIONS = ['Weld', 'Drawing', 'Method', 'Selection', 'Result', 'Report', 'Date']

interface ExamRow extends ExamEntry {
  weld: WeldRecord
  selection: string
}

/** Of a weld: the lot's examination, all others but heat treatment, and what a later report has replaced. */
function examRows(weld: WeldRecord): ExamRow[] {
  // The lot's examination is kept in fields of the weld itself, unlike the others, which are
  // entries of `exams`.
  const { ndeSelected, ndeResult, ndeMethod = '', ndeReport = '', ndeDate = '', ndeDoc, exams = [] } = weld
  // Brings those fields into the shape of an entry, so that one table and one document list can
  // take both. A result on a weld that was not selected counts as additional.
  const lot = {
    ...{ weld, selection: ndeSelected ? tierName(weld.ndeTier) : 'additional' },
    ...{ method: ndeMethod, result: ndeResult ?? '', report: ndeReport, date: ndeDate, doc: ndeDoc },
  } as ExamRow
  // Heat treatments have a section of their own, filled by treatments with the opposite test. The
  // two must stay opposites, or a record would come twice or not at all.
  const others = exams.filter(({ method }) => method !== 'PWHT')
  // Earlier results come first, then the lot, then the others. A selected weld with one replaced
  // report, one PT and one PWHT gives three rows: "earlier result", its tier and "additional". A
  // filed document alone is enough for the lot to get its row.
  return [
    ...(weld.ndeHistory ?? []).map(exam => ({ weld, selection: 'earlier result', ...exam })),
    ...(ndeSelected || ndeResult || ndeDoc ? [lot] : []),
    ...others.map(exam => ({ weld, selection: 'additional', ...exam })),
  ]
}

/**
 * RT with report R-12 on ISO-1 becomes "RT R-12 (ISO-1)"; without method and report it is "NDE
 * (ISO-1)". A weld without a drawing is named by its number. Where nothing is stored, `filed`
 * drops the entry.
 */
const examDocument = ({ method, report, doc, weld }: ExamRow) => ({
  title: `${[method || 'NDE', report].filter(Boolean).join(' ')} (${weld.drawing || weld.weldNo})`,
  stored: doc,
})

const treatments = (welds: readonly WeldRecord[]) =>
  welds.flatMap(weld => (weld.exams ?? []).filter(({ method }) => method === 'PWHT').map(exam => ({ weld, ...exam })))

/** "Accept: 1325 °F, 60 min" */
function withSoak(result: string, temp = '', hold = ''): string {
  // Only a bare number is taken as minutes: "60" becomes "60 min", while "1 h" stays as typed. If
  // temperature and time are both blank, the result stands alone, without a colon.
  const soak = [temp, /^\d+$/.test(hold) ? `${hold} min` : hold].filter(Boolean).join(', ')
  return soak ? `${result}: ${soak}` : result
}

function specCheck(heat: MaterialRecord): Value {
  // There are three outcomes, not two: issues, within the spec, and nothing that could be checked.
  // The last gets a dash, so that a heat without values doesn't look like one that passed.
  const { issues, checked, specName } = checkHeat(heat)
  // In a block of their own long texts have several lines.
  if (issues.length > 0) return html`<div><span class="bad">${issues.join('; ')}</span></div>`
  return checked > 0 ? html`<div><span class="good">✓ within ${specName}</span></div>` : '—'
}

/** The welds before a requalification rest on the tests before it. */
const qualifiedOn = ({ qualDate, earlierDates = [] }: ContinuityRow): Value =>
  html`<span class="short">${qualDate}</span>${earlierDates.map(day => html`<br><span class="muted">also ${day}</span>`)}`

function continuityDue({ last, due, assumed }: ContinuityRow): Value {
  // Whoever left when the work was done let nothing lapse.
  if (due && last > due) return html`<span class="bad">${due}</span>`
  // An empty due date passes both conditions and leaves the cell empty.
  return due && assumed ? html`${due}<br><span class="muted">no record before ${assumed}</span>` : due
}

/** The registers' records that the welds name. */
const namedBy = <Item>(
  items: readonly Item[],
  names: readonly string[],
  nameOf: (item: Item) => string | undefined,
) => {
  // Both sides go through nameKey, so that differences of spelling it evens out don't part a weld
  // from its record. Blank names are dropped, or they could match records that have no name. The
  // result keeps the order of the register and has a record once, however many welds name it.
  const keys = new Set(names.map(nameKey).filter(Boolean))
  return items.filter(item => keys.has(nameKey(nameOf(item))))
}

/** The welds name more than the register can tell of. */
const unregistered = (what: string, names: readonly string[]): Html | false =>
  names.length > 0 && html`<p class="bad">${what} that are not in the register: ${names.join(', ')}</p>`

/**
 * With one end missing the dash stays and shows which: "–0.5" has only an upper limit. With both
 * missing there is no dash at all.
 */
const wallRange = (from = '', to = ''): string => withInchMark(from || to ? `${from}–${to}` : '')

/**
 * Registers the sections without working anything out: `parts` runs for a scope when the screen or
 * the build asks, and `body` only when the page is made. Object.keys hands the keys to toKeys in
 * the order of these assignments, so moving one changes the order in which they are offered there.
 */
export function installWeldSections(): void {
  TO_SECTIONS.weldlog = {
    label: 'Weld log',
    // The page comes even for a scope without welds, as a table with headings only.
    parts: scope =>
      onePage(scope, {
        ...{ title: 'Weld log', heading: 'Weld log', noun: 'weld', landscape: true, always: true },
        rows: scope.welds,
        body: async () => html`<div class="dense">${await longTable(weldLog(), scope.welds, weldRow, LANDSCAPE)}</div>`,
      }),
  }
  TO_SECTIONS.isos = {
    label: 'Isometrics / weld maps',
    parts: scope => {
      // One entry for each weld, though many share a drawing; `filed` then keeps one for each
      // stored file, under the title that the first weld gives it. Drawing ISO-1 with revision 2
      // reads "ISO-1 rev 2".
      const docs = scope.welds.map(({ drawing = '', isoRev, isoDoc }) => ({
        title: `${drawing}${isoRev ? ` rev ${isoRev}` : ''}`,
        stored: isoDoc,
      }))
      // Used only for its documents. Without rows and without `always` it makes no page, so the
      // blank heading and body are not used.
      const [part] = onePage(scope, {
        title: 'Isometrics / weld maps',
        heading: '',
        noun: '',
        rows: [],
        body: () => html``,
        docs,
      })
      // Removes the count of the empty rows, which would stand as a 0 before the number of
      // documents. onePage returns exactly one part, which the `!` relies on.
      return [{ ...part!, holds: undefined }]
    },
  }
  TO_SECTIONS.nde = {
    label: 'NDE summary and reports',
    parts(scope) {
      // The count, the table and the documents all come from this one list and so agree with each
      // other.
      const rows = scope.welds.flatMap(examRows)
      return onePage(scope, {
        ...{ title: 'NDE summary and reports', heading: 'NDE summary', noun: 'examination', always: true, rows },
        // Goes through longTable, which pauses between its parts, since one weld can bring several
        // examinations.
        body: () =>
          longTable(EXAMINATIONS, rows, ({ weld, selection, ...exam }) => [
            ...[nameCell(weld.weldNo), drawingText(weld), exam.method, selection],
            [exam.result || 'pending', exam.readings].filter(Boolean).join(': ') + underConcession(weld, exam),
            ...[exam.report, exam.date],
          ]),
        docs: rows.map(examDocument),
      })
    },
  }
  TO_SECTIONS.materials = {
    label: 'Material register and MTRs',
    parts(scope) {
      const { heats } = scope
      // Only heats found in the register get a row.
      const rows = byName(
        namedBy(mine('materials'), heats, ({ heat }) => heat),
        ({ heat }) => heat,
      )
      // Named below the table, because a heat that has no record would otherwise not show on the
      // page at all.
      const missing = unreported(heats, mine('materials'))
      // A count of 0 can mean that the welds name no heats or that the register knows none of
      // those named. The map at the end tells the first case apart in the section table.
      return onePage(scope, {
        ...{ title: 'Material register and MTRs', heading: 'Material register', noun: 'heat', always: true, rows },
        body: () =>
          html`${reportTable(
            ['Heat', 'Form', 'Spec', 'Size', 'Sch', 'Manufacturer', 'MTR no.', 'Spec check'],
            rows.map(heat => [
              nameCell(heat.heat),
              ...[heat.form, heat.spec, heat.size, heat.schedule, heat.manufacturer, heat.certNo, specCheck(heat)],
            ]),
          )}${missing.length > 0 && html`<p class="bad">Heat numbers with no MTR: ${missing.join(', ')}</p>`}`,
        docs: rows.map(({ heat = '', doc }) => ({ title: `MTR heat ${heat}`, stored: doc })),
      }).map(part => (heats.length > 0 ? part : { ...part, holds: '0 heats: the welds name none' }))
    },
  }
  TO_SECTIONS.wps = {
    label: 'WPS register and WPS / PQR documents',
    parts(scope) {
      // `unknown` holds the procedures that the register can't tell of; they are listed under the
      // table.
      const { rows, unknown } = proceduresOf(
        scope,
        byName(db.wps, ({ number }) => number),
      )
      // A WPS can name several PQRs in one text, which `listed` takes apart. Only those behind the
      // procedures of this scope are filed, and they follow all the WPS documents.
      const pqrs = namedBy(
        db.pqrs,
        rows.flatMap(({ pqr }) => listed(pqr)),
        ({ number }) => number,
      )
      return onePage(scope, {
        title: 'WPS register and WPS / PQR documents',
        ...{ heading: 'Welding procedures', noun: 'WPS', many: 'WPSs', always: true, rows },
        body: () =>
          html`${reportTable(
            ['WPS', 'Rev', 'Process', 'P-Nos', 'Thickness range', 'Diameter', 'PQR'],
            rows.map(({ number, revision, process, pNos, thkMin, thkMax, diaQual, pqr }) => [
              ...[nameCell(number), revision, process, pNos],
              ...[wallRange(thkMin, thkMax), diaQual, pqr],
            ]),
          )}${unregistered('WPSs', unknown)}`,
        docs: [
          ...rows.map(({ number, revision, doc }) => ({
            title: `WPS ${number}${revision ? ` rev ${revision}` : ''}`,
            stored: doc,
          })),
          ...pqrs.map(({ number, doc }) => ({ title: `PQR ${number}`, stored: doc })),
        ],
      })
    },
  }
  TO_SECTIONS.welders = {
    label: 'Welder qualifications (WPQs) and continuity',
    parts(scope) {
      // The stamps of the scope are compared as they are, while those of the register go through
      // stampKey first. The scope therefore has to bring them in that form already.
      const stamps = new Set(scope.stamps)
      const rows = byName(db.welders, ({ stamp }) => stamp).filter(({ stamp }) => stamps.has(stampKey(stamp)))
      const known = new Set(rows.map(({ stamp }) => stampKey(stamp)))
      // Stamps on welds for which no welder was found; they are printed in the page's note and
      // have no row.
      const unknown = scope.stamps.filter(stamp => !known.has(stamp))
      return onePage(scope, {
        title: 'Welder qualifications and continuity',
        ...{ heading: 'Welder qualifications', noun: 'welder', always: true, rows },
        // A welder gets a row for each entry of continuityRows, so the table can be longer than
        // the number of welders shown on the screen.
        body: () =>
          html`${reportTable(
            [
              ...['Stamp', 'Name', 'Process', 'WPQ', 'Qualified', 'Max thk', 'Diameter', 'Positions'],
              ...['Last activity', 'Continuity due'],
            ],
            rows.flatMap(welder =>
              continuityRows(welder).map(row => [
                ...[nameCell(welder.stamp), welder.name, row.process, row.wpqNo, qualifiedOn(row)],
                ...[withInchMark(row.maxThk), row.diaQual, row.positions, row.last],
                continuityDue(row),
              ]),
            ),
          )}${unregistered('Welder stamps', unknown)}`,
        docs: rows.flatMap(({ stamp, quals }) =>
          quals.map(({ process, doc }) => ({ title: `WPQ ${stamp} ${process}`, stored: doc })),
        ),
      })
    },
  }
  TO_SECTIONS.pwht = {
    label: 'PWHT records',
    parts(scope) {
      const rows = treatments(scope.welds)
      // Without `always`, a scope with no heat treatment gives neither a page nor documents, and
      // partsOf then leaves the section out of the book.
      return onePage(scope, {
        ...{ title: 'PWHT records', heading: 'PWHT records', noun: 'record', rows },
        // A treatment without a result is shown as pending, with its temperature and time if they
        // were entered: "pending: 1325 °F, 60 min".
        body: () =>
          reportTable(
            ['Weld', 'Drawing', 'Result', 'Chart / report', 'Date'],
            rows.map(({ weld, result, temp, hold, report, date }) => [
              ...[nameCell(weld.weldNo), drawingText(weld), withSoak(result || 'pending', temp, hold), report, date],
            ]),
          ),
        docs: rows.map(({ weld, report, doc }) => ({ title: `PWHT ${report || weld.weldNo}`, stored: doc })),
      })
    },
  }
}
