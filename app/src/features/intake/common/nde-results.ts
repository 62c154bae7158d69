// How the result of an NDE report gets into a weld's record.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { ndeRule } from '../../welding/common/nde-rules.ts'
import type { ExamEntry, NdeHistoryEntry, WeldRecord } from '../../welding/common/records.ts'
import { historyWith, lotResult, ndeHistoryAfter } from '../../welding/common/results.ts'
import { filled } from './filled.ts'

/** The method of the weld's lot: the weld's own once it is selected, else that of its rule. */
export function lotMethod(project: Project, weld: WeldRecord): string {
  const rule = ndeRule(project, weld)
  return (weld.ndeSelected && weld.ndeMethod) || (rule.excluded ? '' : rule.method)
}

/**
 * Adds examinations to a weld, or completes those that it has: one of the same method whose report is the same, or
 * unknown. One by the lot's method becomes the lot's result while there is none, and completes it when it is the same.
 */
export function mergeExams(project: Project, weld: WeldRecord, exams: readonly ExamEntry[]): void {
  const all = (weld.exams ?? []).map(exam => ({ ...exam }))
  for (const exam of exams) {
    const known = sameExam(all, exam)
    if (!known && weld.ndeResult && sameExam([lotResult(weld)], exam)) completeLot(weld, exam)
    else if (known) Object.assign(known, filled(exam))
    else all.push({ ...exam })
  }
  const rule = ndeRule(project, weld)
  const method = weld.ndeMethod || (rule.excluded ? '' : rule.method)
  const ofLot = rule.excluded || weld.ndeResult ? -1 : all.findIndex(exam => exam.method === method)
  const [lot] = ofLot < 0 ? [] : all.splice(ofLot, 1)
  if (lot) {
    weld.ndeSelected = true
    weld.ndeMethod = lot.method
    weld.ndeResult = lot.result
    weld.ndeReport = lot.report || weld.ndeReport
    weld.ndeDate = lot.date || weld.ndeDate
    weld.ndeTier ??= 0
  }
  weld.exams = all
}

type Named = Pick<ExamEntry, 'method' | 'report'>

/** The one that another report of the same number, or without one, is about. */
export const sameExam = <Exam extends Named>(exams: readonly Exam[], { method, report }: Named): Exam | undefined =>
  exams.find(exam => exam.method === method && (!exam.report || !report || exam.report === report))

/** The examination is the one that gave the lot's result. */
function completeLot(weld: WeldRecord, { result, report, date }: ExamEntry): void {
  const next = filled({ ndeResult: result, ndeReport: report, ndeDate: date })
  const ndeHistory = ndeHistoryAfter(weld, { ndeReport: weld.ndeReport, ...next })
  Object.assign(weld, next, ndeHistory && { ndeHistory })
}

/** What a report says of one weld. */
interface FoundResult extends ExamEntry {
  result: Exclude<ExamResult, ''>
  tech: string
  doc: string
  docName: string
}

/**
 * The lot's own result, or one more examination beside it. Reports come in any order: one that is older than the
 * weld's joins its history.
 */
export function applyNdeResult(project: Project, weld: WeldRecord, found: FoundResult): void {
  const lot = lotMethod(project, weld)
  if (lot && found.method !== lot) return mergeExams(project, weld, [found])
  if (!weld.ndeSelected) {
    weld.ndeSelected = true
    weld.ndeTier ??= 0
  }
  const { method, result, report, date, tech, doc, docName } = found
  if (isOutdated(weld, found)) return keepInHistory(weld, { method, result, report, date })
  const isReplaced = isReplacedBy(weld, found)
  if (isReplaced) keepInHistory(weld, lotResult(weld))
  // A new result must not stand under the report and the day of the old one.
  const kept = (next: string, before = '') => next || (isReplaced ? '' : before)
  Object.assign(weld, {
    ndeResult: result,
    ndeMethod: method,
    ndeReport: kept(report, weld.ndeReport),
    ndeDate: kept(date, weld.ndeDate),
    ndeTech: kept(tech, weld.ndeTech),
    ndeDoc: doc,
    ndeDocName: docName,
  })
}

export function keepInHistory(weld: WeldRecord, exam: NdeHistoryEntry): void {
  weld.ndeHistory = historyWith(weld.ndeHistory, exam)
}

/** Whether the weld has the result of a later examination, which stays. */
export function isOutdated(weld: WeldRecord, { report, date }: Pick<ExamEntry, 'report' | 'date'>): boolean {
  const { ndeResult, ndeReport = '', ndeDate = '' } = weld
  return Boolean(ndeResult) && ndeReport !== report && validDate(date) && validDate(ndeDate) && date < ndeDate
}

/** Another report replaces a result. A reject stays on record also when its own report is corrected. */
const isReplacedBy = ({ ndeResult, ndeReport = '' }: WeldRecord, { result, report }: FoundResult): boolean =>
  Boolean(ndeResult) && (ndeReport !== report || (ndeResult === 'Reject' && result !== 'Reject'))
