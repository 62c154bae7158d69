// How the rules count a weld by the results of its examinations.
import { validDate } from '../../kernel/common/days.ts'
import type { ExamEntry, WeldRecord } from './records.ts'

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

/** A result that replaces a reject leaves it in the weld's history, with its report: an audit asks for both. */
export function ndeHistoryAfter(weld: WeldRecord, next: Partial<WeldRecord>): WeldRecord['ndeHistory'] {
  const { ndeResult = '', ndeReport = '', ndeHistory } = weld
  // The number of a report that was not written yet comes with the same result.
  const isOtherReport = ndeReport && (next.ndeReport ?? '') !== ndeReport
  const isReplaced = next.ndeResult && (next.ndeResult !== ndeResult || isOtherReport)
  if (ndeResult !== 'Reject' || !isReplaced) return ndeHistory
  const reject = { method: weld.ndeMethod ?? '', result: ndeResult, report: ndeReport, date: weld.ndeDate ?? '' }
  return [...(ndeHistory ?? []), reject]
}

/** "PT Accept PT-101", or "PT pending". */
export const examText = ({ method, result, report }: ExamEntry): string =>
  [method, result || 'pending', report].filter(Boolean).join(' ')
