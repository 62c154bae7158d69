// Reads dropped reports into what is reviewed: running text, forms and workbooks.
import type { KnownWeld } from '../../../papers/readers/nde/known-welds.ts'
import { saidIn } from '../../../papers/readers/nde/overlooked.ts'
import { parseNDEReport } from '../../../papers/readers/nde/report.ts'
import { parseNDESheet } from '../../../papers/readers/nde/sheet.ts'
import { COLUMN_NAMES } from '../../../papers/readers/nde/tables/book-tables.ts'
import { asPages } from '../../../papers/readers/sheets/as-pages.ts'
import { instrumentIn } from '../../quality/window/instruments.ts'
import type { SortedDocument } from '../common/channels.ts'
import { titleFacts } from '../common/title-facts.ts'
import { arePossible } from './day-or-month.ts'
import type { dayOrder } from './day-order.ts'
import type { Header, Item } from './nde-item.ts'
import { sheetRows } from './sheet-rows.ts'

/**
 * `isDayFirst` and `doubts` come from one day order for all dropped documents, while `known` is
 * the weld list of one reading and may change when a document is read again.
 */
interface Surroundings extends ReturnType<typeof dayOrder> {
  known: readonly KnownWeld[]
}

/**
 * The part in which a printed report and a workbook differ; `readReport` adds the omitted fields
 * in the same way for both.
 */
type Read = Omit<Item, 'document' | 'include' | 'known' | 'said'>

export const readReport = (document: SortedDocument, around: Surroundings): Item => ({
  document,
  include: true,
  known: around.known,
  said: saidIn(asPages(document), around.known),
  ...(document.sheets ? fromWorkbook(document, around) : fromReport(document, around)),
})

/** Rows of a workbook; more are a log. */
const MOST_IN_FORM = 300

/** A log has its day and report in each row. A form set in cells reads better as a printed one, whatever table it has. */
function fromWorkbook(document: SortedDocument, around: Surroundings): Read {
  // Needed in either case: it is the answer for a long log and the measure for the form. A sheet
  // of exactly 300 rows is still compared, one of 301 is not.
  const asLog = fromSheets(document, around)
  if ((document.sheets ?? []).some(({ aoa = [] }) => aoa.length > MOST_IN_FORM)) return asLog
  const asForm = fromReport({ ...document, ...asPages(document) }, around)
  // Counts welds, not rows: a weld listed twice counts once, and a row without a result not at
  // all.
  const decided = ({ rows }: Read) => new Set(rows.flatMap(({ weldId, result }) => (result ? weldId : []))).size
  const rejectsLeft = ({ unmatched }: Read) => unmatched.filter(({ result }) => result === 'Reject').length
  // Fewer unplaced rejects matter only where both readings decide equally many welds. With 2 welds
  // each, and 1 unplaced reject in the log against 0 in the form, the gain is 0 || 1 - 0 = 1 and
  // the form wins.
  const gain = decided(asForm) - decided(asLog) || rejectsLeft(asLog) - rejectsLeft(asForm)
  // On a full tie the log stands, unless it found no row at all, matched or not.
  return gain > 0 || asLog.rows.length + asLog.unmatched.length === 0 ? asForm : asLog
}

function fromReport(document: SortedDocument, { known, isDayFirst, doubts }: Surroundings): Read {
  const { text, layout } = document
  const { rows, unmatched, otherDrawing, unread, ...report } = parseNDEReport(text, known, layout, isDayFirst)
  const { method, reportNo, revision, date, technician } = report
  return {
    data: { method, reportNo, revision, date, technician, equip: instrumentIn(text ?? ''), drawing: '' },
    missing: lacking(report, rows),
    doubts: doubts(document, { date }),
    rows: rows.map(row => ({
      ...row,
      id: `${row.weldId}${row.method ?? ''}`,
      include: !row.pending && !otherDrawing,
    })),
    unmatched,
    otherDrawing,
    unread,
  }
}

function fromSheets(document: SortedDocument, around: Surroundings): Read {
  const { sheets } = document
  const { known, isDayFirst } = around
  const tables = (sheets ?? []).map(sheet => sheetRows(sheet, COLUMN_NAMES))
  const data = titleFacts(
    (sheets ?? []).map((sheet, at) => {
      // The title facts must end above the whole header, so a header of two rows that is found at
      // 5 is passed on as 4.
      const { headerRow, twoRowHeader } = tables[at]!
      return { sheet, header: twoRowHeader ? headerRow - 1 : headerRow }
    }),
    isDayFirst,
  )
  const text = tables.flatMap(({ above }) => above).join('\n')
  const records = tables.flatMap(table => table.rows)
  const title = { method: data.method, text }
  const read = (isDayFirst: boolean) => parseNDESheet(records, known, title, isDayFirst)
  // Where 09/11/2026 may be of either month, the welds tell.
  const usual = read(isDayFirst)
  const other = arePossible(usual.rows) ? usual : read(!isDayFirst)
  // The swapped order counts only if its own days are possible. If neither order passes, the usual
  // one stays.
  const { rows, unmatched, otherDrawing } = arePossible(other.rows) ? other : usual
  return {
    data: { ...data, equip: instrumentIn(text), drawing: '' },
    missing: lacking(data, rows),
    doubts: new Map(),
    rows: rows.map((row, at) => ({ ...row, id: `${row.weldId}-${at}`, include: !row.pending && !otherDrawing })),
    unmatched: unmatched.map(({ weldNo, result }) => ({ token: weldNo, result })),
    otherDrawing,
    unread: 0,
  }
}

/**
 * A key is lacking if the head has no value and at least one row has none either; without rows the
 * head alone decides. With 2 of 3 rows dated and no date in the head, `date` is lacking.
 */
const KEYS = ['method', 'reportNo', 'date', 'technician'] as const

/** What neither the report says for all of its rows nor each row for itself. */
const lacking = (data: Partial<Header>, rows: readonly Partial<Header>[]): Set<string> =>
  new Set(KEYS.filter(key => !data[key] && (rows.length === 0 || rows.some(row => !row[key]))))
