// A report under review: what it says, row by row, and what it would bring to the weld log.
import { today } from '../../../base/kernel/common/days.ts'
import { filled } from '../../../base/kernel/common/filled.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { KnownWeld } from '../../../papers/readers/nde/known-welds.ts'
import type { ReadResult, Said } from '../../../papers/readers/nde/overlooked.ts'
import type { ExamEntry } from '../../welding/common/records.ts'
import { isMeasuring, type MeasuredRow, measuredValues } from './measured-rows.ts'
import type { ReviewItem, ReviewRow } from './review-card.ts'

export interface Header {
  method: string
  reportNo: string
  revision: string
  date: string
  technician: string
  /** That measured. */
  equip: string
  /** That the user names, where the report does not tell on which its welds are. */
  drawing: string
}

/** What a row does not say itself, the report's header says for all. */
export interface Row extends ReviewRow, MeasuredRow, Partial<Header> {
  /** Empty while the user has not named the weld of an added row. */
  weldId: string
  isAdded?: boolean
  /** Matched by the drawing that the user named. */
  isOfNamed?: boolean
  weldNo: string
  drawing: string
  /** Of the report. */
  line?: string
}

export interface Item extends ReviewItem<Header, Row> {
  doubts: Map<string, string>
  /** The welds among which it looked, by the numbers that they had on its day. */
  known: readonly KnownWeld[]
  /** They were numbered anew since, and nothing tells which numbers the report has. */
  areNumbersUnsure?: true
  rows: Row[]
  /** Results of welds that are not in the log. */
  unmatched: ReadResult[]
  /** Those that were, until the user named their drawing. */
  matchedByName?: ReadResult[]
  said: Said
  /** The report names it, and the project has no such drawing. */
  otherDrawing: string
  /** Rows of a scan that may be of further welds. */
  unread: number
}

export const hasResult = ({ result, weldId }: Row): boolean => result !== '' && weldId !== ''

export const resultsRead = ({ rows, unmatched }: Item): ReadResult[] => [
  ...rows.map(({ weldNo, weldId, result }) => ({ token: weldNo, weldId, result })),
  ...unmatched,
]

/** Welds that the report rejects and the log does not have, until the user has added them by their names there. */
export function rejectsLeft({ rows, unmatched }: Item): string[] {
  const rejected = unmatched.filter(({ result }) => result === 'Reject').map(({ token }) => token)
  const added = rows.filter(row => row.isAdded && row.result === 'Reject' && row.weldId)
  return added.length < rejected.length ? rejected : []
}

/** Those that are applied. */
export const resultsOf = (item: Item) =>
  item.rows.filter(row => row.include && hasResult(row)).map(row => ({ weldId: row.weldId, ...examOf(item, row) }))

export const examOf = ({ data, document }: Item, row: Row): ExamEntry => ({
  method: nameKey(row.method || data.method),
  result: row.result,
  report: (row.reportNo || data.reportNo).trim(),
  ...filled({ revision: data.revision.trim(), tech: (row.technician || data.technician).trim() }),
  date: row.date || data.date,
  doc: document.stored,
  docName: document.file,
  ...measuredValues(row),
  ...(isMeasuring(row.method || data.method) && filled({ equip: data.equip.trim() })),
})

/** The days on which something was measured: the rows of a log have their own. */
export const daysOfMeasuring = ({ data, rows }: Item): Set<Day> =>
  new Set(
    (rows.length > 0 ? rows : [{ method: '', date: '' }]).flatMap(({ method, date }) =>
      isMeasuring(method || data.method) ? date || data.date || today() : [],
    ),
  )
