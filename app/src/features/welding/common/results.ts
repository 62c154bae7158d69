// How the rules count a weld by the results of its examinations.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { ExamEntry, NdeHistoryEntry, WeldRecord } from './records.ts'

/** A repaired weld stays a reject: for its welder's repair rate, and for the progressive examination it set off. */
export function isReject(weld: Pick<WeldRecord, 'ndeResult'>): boolean {
  return weld.ndeResult === 'Reject' || weld.ndeResult === 'Repaired - Accept'
}

/** Only a complete weld belongs to an NDE lot. */
export function isComplete(weld: Pick<WeldRecord, 'weldDate' | 'visual'>): boolean {
  return validDate(weld.weldDate) && weld.visual !== 'Reject'
}

/** Only an examined weld counts for the repair rate. */
export function isExamined(weld: Pick<WeldRecord, 'ndeSelected' | 'ndeResult'>): boolean {
  return Boolean(weld.ndeSelected) && (weld.ndeResult === 'Accept' || isReject(weld))
}

/** As the weld's history keeps it. */
export const lotResult = ({ ndeMethod, ndeResult, ndeReport, ndeDate }: Examined): NdeHistoryEntry => {
  return { method: ndeMethod ?? '', result: ndeResult ?? '', report: ndeReport ?? '', date: ndeDate ?? '' }
}

type Examined = Pick<WeldRecord, 'ndeMethod' | 'ndeResult' | 'ndeReport' | 'ndeDate' | 'exams'>

/** The rejects that nobody has repaired yet, that of the lot examination first. */
export function openRejects(weld: Examined): ExamEntry[] {
  const { ndeResult, exams = [] } = weld
  if (ndeResult !== 'Reject' && !exams.some(({ result }) => result === 'Reject')) return []
  return standing([lotResult(weld), ...exams]).filter(({ result }) => result === 'Reject')
}

/**
 * Without those that a later accept by the same method has closed: a repaired weld is examined again, and the old line
 * stays as it was. Where the days do not tell, the later line is the later examination.
 */
export const standing = (exams: readonly ExamEntry[]): ExamEntry[] =>
  exams.filter((exam, at) => {
    const isLater = ({ date }: ExamEntry, place: number) =>
      validDate(date) && validDate(exam.date) && date !== exam.date ? date > exam.date : place > at
    // "Other" may be two methods.
    const isClosed = exams.some(
      (other, place) => isAccepted(other) && other.method === exam.method && isLater(other, place),
    )
    return !isClosed || !exam.method || exam.method === 'Other'
  })

export const isAccepted = ({ result }: Pick<ExamEntry, 'result'>): boolean =>
  result === 'Accept' || result === 'Repaired - Accept'

/** Once, also when a report or a log that tells of it is taken in again. Without a number, its day tells a report. */
export function historyWith(history: readonly NdeHistoryEntry[] = [], exam: NdeHistoryEntry): NdeHistoryEntry[] {
  const nameOf = ({ method, result, report, date }: NdeHistoryEntry) => [method, result, report || date].join()
  return history.some(old => nameOf(old) === nameOf(exam)) ? [...history] : [...history, exam]
}

/** A result that replaces a reject leaves it in the weld's history, with its report: an audit asks for both. */
export function ndeHistoryAfter(weld: WeldRecord, next: Partial<WeldRecord>): WeldRecord['ndeHistory'] {
  const { result, report } = lotResult(weld)
  // The number of a report that was not written yet comes with the same result.
  const isOtherReport = report && (next.ndeReport ?? '') !== report
  const isReplaced = next.ndeResult && (next.ndeResult !== result || isOtherReport)
  return result === 'Reject' && isReplaced ? historyWith(weld.ndeHistory, lotResult(weld)) : weld.ndeHistory
}

/** "PT Accept PT-101", or "PT pending". */
export const examText = ({ method, result, report }: ExamEntry): string =>
  [method, result || 'pending', report].filter(Boolean).join(' ')
