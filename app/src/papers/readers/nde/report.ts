// Reads an NDE report: method, number, date, technician, and the result of each weld of the project that it lists.
import { daysComeFirst } from '../date-order.ts'
import type { LayoutPage, PageLayout, ReaderResult } from '../document.ts'
import { marksOf } from '../found.ts'
import { measurementReader } from '../measurements/measured.ts'
import { withoutSpacing } from '../scan-errors.ts'
import { inEnglish } from '../sheets/headings.ts'
import type { NdeRow, UnmatchedNdeRow } from './findings.ts'
import type { KnownWeld } from './known-welds.ts'
import { detectMethod, type NdeMethod, onlyMethodInTitle } from './methods.ts'
import { withKnownNumbers } from './misread-numbers.ts'
import { otherDrawing } from './other-drawing.ts'
import { type ReportHeading, reportHeading } from './report-heading.ts'
import { countUnread } from './unread-rows.ts'
import { pagesOf, readWelds, tablesOf } from './weld-results.ts'

interface NdeReport extends ReportHeading, ReaderResult<(typeof MARKS)[number]> {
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

const MARKS = ['method', 'reportNo', 'date', 'technician', 'rows'] as const

/** `isDayFirst`: how dates are written where the report's own do not tell. */
export function parseNDEReport(
  read: unknown,
  known: readonly KnownWeld[] = [],
  pagesRead?: PageLayout | null,
  isDayFirst = false,
): NdeReport {
  const written = withoutSpacing(String(read ?? '').replace(BLANK_LINES, '\n'))
  const { text, layout } = withKnownNumbers(written, pagesRead?.map(withoutGaps), known)
  const pages = layout?.length ? layout : pagesOf(text)
  const tables = tablesOf(pages)
  const heading = reportHeading(text, pages, tables, isDayFirst)
  const measurements = measurementReader(heading.method || detectMethod(inEnglish(text)), text)
  const { rows, unmatched, hasTable } = readWelds({ text, layout }, known, {
    isDayFirst: daysComeFirst([text], isDayFirst),
    measurements,
  })
  const values = {
    ...heading,
    rows: withoutLooks(rows, onlyMethodInTitle(text)),
    unmatched,
    otherDrawing: rows.length > 0 ? otherDrawing(text, tables, known, rows) : '',
    unread: countUnread(tables),
    ...(hasTable && { format: 'table' as const }),
  }
  return { ...values, found: marksOf(values, MARKS), empty: !/\S/.test(text) }
}

const BLANK_LINES = /\n(?:[^\S\n\f]*\n)+/g

/** One blank line parts what stands above and below it as well as many. */
const withoutGaps = ({ lines = [], ...page }: LayoutPage): LayoutPage => ({
  ...page,
  lines: lines.filter((line, at) => line.text || line.cells?.length || lines[at - 1]?.text),
})

/** Before a magnetic particle test somebody looks at the weld: "Satis." there is no visual examination of its own. */
function withoutLooks(rows: NdeRow[], titled: NdeMethod | ''): NdeRow[] {
  const tested = new Set(rows.flatMap(({ weldId, method }) => (method === titled ? weldId : [])))
  const isLook = ({ weldId, method, result }: NdeRow) =>
    method === 'VT' && titled !== 'VT' && result === 'Accept' && tested.has(weldId)
  return rows.filter(row => !isLook(row))
}
