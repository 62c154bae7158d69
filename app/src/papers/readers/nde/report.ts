// Reads an NDE report: method, number, date, technician, and the result of each weld of the project that it lists.
import type { Day } from '../../../base/kernel/common/records.ts'
import { weldKey } from '../../../trade/weld-key.ts'
import { daysComeFirst } from '../date-order.ts'
import type { LayoutPage, PageLayout, ReaderResult } from '../document.ts'
import { type Field, placesOf, readForm } from '../forms/fields.ts'
import { vocabulary } from '../forms/vocabulary.ts'
import { marksOf } from '../found.ts'
import { labelled, lines, NUMBERED } from '../labelled-values.ts'
import { type LayoutTable, tables } from '../layout-tables.ts'
import { type MeasurementReader, measurementReader } from '../measurements/measured.ts'
import { withoutSpacing } from '../scan-errors.ts'
import { inEnglish } from '../sheets/headings.ts'
import { methodOfResults } from './columns-of-methods.ts'
import { examDate, onlyDate, onlyDateOnTop } from './exam-date.ts'
import { type NdeRow, settle, type UnmatchedNdeRow } from './findings.ts'
import { withFormsApart } from './forms-apart.ts'
import { type KnownWeld, withoutRepair } from './known-welds.ts'
import { legendOf } from './legend.ts'
import { withLettersOfReport } from './letters-of-report.ts'
import { withListsAsRows } from './lists-of-welds.ts'
import { withLooseRows } from './loose-rows.ts'
import { withMeasuredForAll } from './measured-lines.ts'
import { detectMethod, methodInTitle, type NdeMethod, onlyMethodInTitle } from './methods.ts'
import { withKnownNumbers } from './misread-numbers.ts'
import { onOneSheet } from './one-sheet.ts'
import { resultsOfSheets } from './one-weld-sheets.ts'
import { otherDrawing } from './other-drawing.ts'
import { reportInEnglish, withHeadingsInEnglish } from './other-languages.ts'
import { findingsOnSheets, type Page, pagesOf, withPageVerdicts, withResultOfAll } from './page-verdicts.ts'
import { belowTitle, numberLabelled, numberOnTop } from './report-number.ts'
import { reportRevision } from './report-revision.ts'
import { weldColumn } from './result-columns.ts'
import { findingsInLines } from './result-lines.ts'
import { findingsInTables, textOf } from './result-tables.ts'
import { withTablesApart } from './tables-apart.ts'
import { tablesFromLog } from './tables-from-log.ts'
import { resultsOfMethods } from './tables-of-methods.ts'
import { technicianOf } from './technician.ts'
import { countUnread } from './unread-rows.ts'
import { valuesBelow } from './values-below.ts'
import type { Verdict } from './verdicts.ts'
import { readWelds } from './v2/read.ts'
import { withWeldColumn } from './weld-columns.ts'
import { resultsAcross } from './welds-across.ts'

interface NdeReport extends ReaderResult<'method' | 'reportNo' | 'date' | 'technician' | 'rows'> {
  method: NdeMethod | ''
  reportNo: string
  revision: string
  date: Day
  technician: string
  /** As written: I, II, III, 1, 2 or 3. */
  level: string
  procedure: string
  client: string
  rows: NdeRow[]
  /** Results of welds that are not in the project's log. */
  unmatched: UnmatchedNdeRow[]
  /** The drawing that the report names, when the project has none like it: its welds may be other ones. */
  otherDrawing: string
  /** Rows of a scan that may be of further welds. */
  unread: number
  /** Set when the results were read from a table. */
  format?: 'table'
}

/** `isDayFirst`: how dates are written where the report's own do not tell. */
export const parseNDEReport = (
  read: unknown,
  known: readonly KnownWeld[] = [],
  pagesRead?: PageLayout | null,
  isDayFirst = false,
): NdeReport => {
  const inTables = (tablesOf: TableFinder) =>
    withLettersOfReport(known, numbered => reportOn(numbered, read, pagesRead, isDayFirst, tablesOf))
  return better(
    inTables(layout => tables(layout)),
    inTables(tablesFromLog),
  )
}

type TableFinder = (
  layout: PageLayout | null | undefined,
  known: readonly KnownWeld[],
  legend: ReadonlyMap<string, Verdict>,
) => LayoutTable[]

/** The reading that tells the results of more welds. What both tell apart stays open. */
function better(first: NdeReport, second: NdeReport): NdeReport {
  const decided = <Row extends { result: string }>(all: readonly Row[]) => all.filter(({ result }) => result)
  const named = ({ rows }: NdeReport) => decided(rows).filter(isNamedAsInLog).length
  const gain = decided(second.rows).length - decided(first.rows).length
  // One of them may have taken the numbers of items for welds.
  if (named(second) < named(first)) return first
  if (gain >= 0 && named(second) > named(first)) return second
  const results = new Map(first.rows.map(({ weldId, result }) => [weldId, result]))
  const contradicts = ({ weldId, result }: NdeRow) => result !== (results.get(weldId) || result)
  const isMore = gain > second.rows.filter(contradicts).length && gain >= decided(first.unmatched).length
  if (!isMore) return first
  return { ...second, rows: second.rows.map(row => (contradicts(row) ? { ...row, result: '', pending: true } : row)) }
}

/** Also behind its drawing: "HD-1001-N05" */
const isNamedAsInLog = ({ token, weldNo }: NdeRow): boolean =>
  [withoutRepair(token), withoutRepair(token).split(/[-/ ]/).at(-1)].some(own => weldKey(own) === weldKey(weldNo))

function reportOn(
  known: readonly KnownWeld[],
  read: unknown,
  pagesRead: PageLayout | null | undefined,
  isDayFirst: boolean,
  tablesOf: TableFinder,
): NdeReport {
  const text = withoutSpacing(String(read ?? '').replace(BLANK_LINES, '\n'))
  const layout = pagesRead?.map(withoutGaps).map(withTablesApart).map(withFormsApart)
  const [english, pages] = reportInEnglish(text, layout) ?? []
  const report = readReport(text, known, layout, isDayFirst, english === undefined, tablesOf)
  if (!english) return withHeading(report, [text], layout, isDayFirst)
  const translated = readReport(english, known, pages, isDayFirst, true, tablesOf)
  // Many have their English beside it, or results that need none.
  const decided = ({ rows }: NdeReport) => rows.filter(({ result }) => result).length
  const measured = ({ rows }: NdeReport) => rows.filter(({ readings, temp }) => readings || temp).length
  // In the lines of a table that was not understood, "OK   No   Aceptada" is no reject.
  const inTable = ({ format }: NdeReport) => Number(format === 'table')
  const gain =
    decided(translated) - decided(report) ||
    inTable(translated) - inTable(report) ||
    measured(translated) - measured(report) ||
    translated.rows.length - report.rows.length ||
    translated.unmatched.length - report.unmatched.length
  const { found, ...values } = gain > 0 ? translated : report
  for (const key of ['method', 'reportNo', 'date', 'technician'] as const)
    Object.assign(values, { [key]: values[key] || translated[key] })
  // "Temperatur: RT" is no radiograph.
  values.method = methodInTitle(text) || translated.method || report.method
  // "147-РК" has no translation.
  if (!text.includes(values.reportNo)) values.reportNo = report.reportNo
  return withHeading({ ...values, found }, [text, english], pages, isDayFirst)
}

/** With the number and the day that have no label beside them. */
function withHeading(
  report: NdeReport,
  texts: readonly string[],
  layout: PageLayout | undefined,
  isDayFirst: boolean,
): NdeReport {
  if (report.reportNo && report.date) return report
  const below = valuesBelow(layout)
  const reportNo =
    report.reportNo ||
    (texts.map(belowTitle).find(Boolean) ?? '') ||
    numberLabelled(below) ||
    (/\d{3}/.exec(belowTitle(below))?.input ?? '') ||
    (texts.map(numberOnTop).find(Boolean) ?? '')
  const values = {
    ...report,
    reportNo,
    revision: report.revision || reportRevision(texts.at(-1), reportNo),
    // Some have it at the foot alone: "Place, date" over "Aichdorf, 15 November 2023".
    date:
      report.date ||
      examDate([below], isDayFirst) ||
      examDate([valuesBelow(layout, Infinity)], isDayFirst) ||
      onlyDate(texts.at(-1)!, isDayFirst),
  }
  return { ...values, found: marksOf(values, MARKS) }
}

const BLANK_LINES = /\n(?:[^\S\n\f]*\n)+/g

/** One blank line parts what stands above and below it as well as many. */
const withoutGaps = (page: LayoutPage): LayoutPage =>
  page.lines
    ? { ...page, lines: page.lines.filter((line, at) => line.text || line.cells?.length || page.lines[at - 1]?.text) }
    : page

const MARKS = ['method', 'reportNo', 'date', 'technician', 'rows'] as const

/** "Item" is Spanish, too, and would have the welds as long as "Junta" beside it is not understood. */
const withoutItems = (table: LayoutTable): LayoutTable => ({
  ...table,
  headers: table.headers.map(header => (/^item\b/i.test(header) ? '' : header)),
})

/** `isEnglish`: a heading that tells nothing has no translation either. */
function readReport(
  read: unknown,
  known: readonly KnownWeld[],
  pagesRead: PageLayout | null | undefined,
  isDayFirst: boolean,
  isEnglish: boolean,
  tablesOf: TableFinder,
): NdeReport {
  const { text, layout } = withKnownNumbers(read, pagesRead, known)
  const pages = layout?.length ? layout.map(page => page.lines ?? []) : pagesOf(text)
  const fields = headingFields(text)
  const below = valuesBelow(layout)
  // "Report No." over its number tells more than "Repair of our report 30855" further down.
  const numberBelow = /^report (?:no|number)\b.*/im.exec(below)?.[0] ?? ''
  const reportNo =
    numberLabelled(`${text ?? ''}\n${numberBelow}`) || (/\d{2}/.exec(numberLabelled(fields))?.input ?? '')
  const legend = legendOf(layout?.length ? textOf(layout) : text)
  const written = tablesOf(layout, known, legend).map(withListsAsRows)
  const all = isEnglish ? written.map(withHeadingsInEnglish).map(withWeldColumn(known)) : written.map(withoutItems)
  const ofResults = all.map(({ headers }) => (weldColumn(headers) === -1 ? '' : methodOfResults(headers))).find(Boolean)
  const header = {
    // A remark on a radiograph to follow makes none of "VT Result".
    method: methodInTitle(text) || ofResults || detectMethod(text),
    reportNo,
    revision: reportRevision(text, reportNo) || reportRevision(fields, reportNo),
    date:
      examDate([String(text ?? ''), fields, below], isDayFirst) ||
      (isEnglish ? onlyDateOnTop(String(text ?? ''), isDayFirst) : ''),
    technician: technicianOf(pages.flat()),
    level: /\blevel\s*(III|II|I|[123])\b/i.exec(String(text ?? ''))?.[1] ?? '',
    procedure: labelled(text, /\bproc(?:edure)?\b\.?\s*(?:no\b|number\b|#)?/i, NUMBERED),
    client: labelled(text, /\b(?:client|customer|owner)\b/i, COMPANY),
  }
  const measurements = measurementReader(
    header.method || detectMethod(inEnglish(String(text ?? ''))),
    String(text ?? ''),
  )
  const areDaysFirst = daysComeFirst([String(text ?? '')], isDayFirst)
  const results = weldResults({ text, layout, pages, all, legend }, known, measurements, areDaysFirst, isEnglish)
  const values = {
    ...header,
    ...results,
    unread: countUnread(all),
    otherDrawing: results.rows.length ? otherDrawing(text, all, known, results.rows) : '',
  }
  const found = marksOf(values, MARKS)
  return { ...values, found, empty: !/\S/.test(String(text ?? '')) }
}

const HEADING_LINES = 25
const HEADING_WORDS = vocabulary(
  {
    report: 'record',
    test: 'exam examination inspection',
    date: '',
    no: 'number',
    drawing: 'dwg iso',
    job: 'project contract',
    procedure: '',
    page: 'sheet',
    rev: 'revision',
    client: 'customer contractor',
    location: '',
    technician: 'examiner inspector',
    code: '',
    material: '',
    of: '',
  },
  { small: 'of', noSubject: 'no' },
)

/** The values that stand below their labels, "Report No.   Date" over "RT-12   05-Dec-2023", each on a line with its own. */
function headingFields(text: unknown): string {
  const form = readForm(lines(text).slice(0, HEADING_LINES), HEADING_WORDS)
  const isHeading = ({ values, line }: Field) => !values.length && form.lines[line]!.length > 1
  return form.fields
    .flatMap((field, at) => (isHeading(field) ? [`${field.words.join(' ')}: ${placesOf(form, at)[0] ?? ''}`] : []))
    .join('\n')
}

const COMPANY = /^[\p{L}\d&.,'’-]+(?: [\p{L}\d&.,'’-]+)*/u

/** A report in one language, with all its tables. */
interface Printed {
  text: unknown
  layout: PageLayout | null | undefined
  pages: readonly Page[]
  all: LayoutTable[]
  legend: ReadonlyMap<string, Verdict>
}

function weldResults(
  { text, layout, pages, all, legend }: Printed,
  known: readonly KnownWeld[],
  measurements: MeasurementReader | undefined,
  isDayFirst: boolean,
  isEnglish: boolean,
) {
  if (!(globalThis as { OLD?: boolean }).OLD) {
    const { hasTable, rows, unmatched } = readWelds({ text: String(text ?? ''), layout }, known, { isDayFirst, measurements })
    const titled = onlyMethodInTitle(text)
    // Before a magnetic particle test somebody looks at the weld. "Satis." there is no visual examination of its own.
    const tested = new Set(rows.flatMap(({ weldId, method }) => (method === titled ? weldId : [])))
    const isLook = ({ weldId, method, result }: NdeRow) =>
      method === 'VT' && titled !== 'VT' && result === 'Accept' && tested.has(weldId)
    return { rows: rows.filter(row => !isLook(row)), unmatched, ...(hasTable && { format: 'table' as const }) }
  }
  const ofMethods = resultsOfMethods(all, layout, known, isDayFirst, legend, onlyMethodInTitle(text))
  if (ofMethods) return { ...ofMethods, format: 'table' as const }
  const across = measurements ? undefined : resultsAcross(pages, known, legend)
  if (across) return settle(across)
  const ofSheets = measurements ? undefined : resultsOfSheets(pages, known)
  if (ofSheets) return settle(ofSheets)
  const inTables = findingsInTables(all, layout, known, measurements)
  if (inTables?.length) {
    const onSheet = isEnglish ? onOneSheet(inTables, known) : inTables
    const ofWelds = measurements ? withMeasuredForAll(onSheet, pages, all, measurements) : onSheet
    const findings = withLooseRows(withPageVerdicts(ofWelds, pages, all), pages, all, known)
    return { ...settle(findings), format: 'table' as const }
  }
  const onSheets = findingsOnSheets(pages, all, known, measurements)
  if (onSheets?.some(({ verdict }) => verdict)) return settle(onSheets)
  const inLines = findingsInLines(text, known)
  if (!onSheets?.some(({ weld }) => weld)) return settle([...withResultOfAll(inLines, pages, all), ...(onSheets ?? [])])
  // A comment on another weld says nothing of the one that the sheet is about.
  const tokens = new Set(onSheets.map(({ token }) => token))
  return settle([...onSheets, ...inLines.filter(({ token }) => tokens.has(token))])
}
