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
export const lotResult = ({ ndeMethod, ndeResult, ndeReport, ndeDate }: WeldRecord): NdeHistoryEntry => {
  return { method: ndeMethod ?? '', result: ndeResult ?? '', report: ndeReport ?? '', date: ndeDate ?? '' }
}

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
