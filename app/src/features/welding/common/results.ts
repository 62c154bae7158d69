// How the rules count a weld by the results of its examinations.
import { daysBetween, validDate } from '../../../base/kernel/common/days.ts'
import { filled } from '../../../base/kernel/common/filled.ts'
import { isAccepted, order, replaces, withExam } from './examinations.ts'
import type { ExamEntry, WeldRecord } from './records.ts'

/** A repaired weld stays a reject: for its welder's repair rate, and for the progressive examination it set off. */
export function isReject(weld: Pick<WeldRecord, 'ndeResult'>): boolean {
  return weld.ndeResult === 'Reject' || weld.ndeResult === 'Repaired - Accept'
}

/** Only a complete weld belongs to an NDE lot. */
export function isComplete(weld: Pick<WeldRecord, 'weldDate' | 'visual'>): boolean {
  return validDate(weld.weldDate) && weld.visual !== 'Reject'
}

/** For the examination of its lot. Who clears the selection of a rejected weld, or excludes it, undoes no reject. */
export const isSelected = (weld: Pick<WeldRecord, 'ndeSelected' | 'ndeResult'>): boolean =>
  Boolean(weld.ndeSelected) || isReject(weld)

/** Only an examined weld counts for the repair rate. */
export function isExamined(weld: Pick<WeldRecord, 'ndeSelected' | 'ndeResult'>): boolean {
  return isSelected(weld) && (weld.ndeResult === 'Accept' || isReject(weld))
}

/** As the weld's history keeps it, with the report itself. */
export const lotResult = (weld: Examined): ExamEntry => ({
  ...{ method: weld.ndeMethod ?? '', result: weld.ndeResult ?? '' },
  ...{ report: weld.ndeReport ?? '', date: weld.ndeDate ?? '' },
  ...filled({ revision: weld.ndeRevision, tech: weld.ndeTech, doc: weld.ndeDoc, docName: weld.ndeDocName }),
})

export const visualExam = ({ visual = '', visualDate = '' }: WeldRecord): ExamEntry => ({
  ...{ method: 'VT', result: visual, report: '', date: visualDate },
})

type Examined = Partial<WeldRecord>

/** What counts of a weld's examinations now, that of its lot first. */
export const standingExams = (weld: Examined, isForLot = false): ExamEntry[] =>
  standing([...(isForLot || weld.ndeResult ? [lotResult(weld)] : []), ...(weld.exams ?? [])])

/** The rejects that nobody has repaired yet. */
export function openRejects(weld: Examined): ExamEntry[] {
  const { ndeResult, exams = [] } = weld
  if (ndeResult !== 'Reject' && !exams.some(({ result }) => result === 'Reject')) return []
  return standingExams(weld).filter(({ result }) => result === 'Reject')
}

/**
 * Without those that a corrected report replaces, or a later accept by the same method has closed: a repaired weld is
 * examined again, and the old line stays as it was. Where neither the days nor the numbers of the reports tell, the
 * later line is the later examination.
 */
export const standing = (exams: readonly ExamEntry[]): ExamEntry[] =>
  exams.filter((exam, at) => {
    const isClosed = exams.some(
      (other, place) =>
        other !== exam &&
        other.method === exam.method &&
        (replaces(other, exam) || (isAccepted(other) && (order(other, exam) || place - at) > 0)),
    )
    // "Other" may be two methods.
    return !isClosed || !exam.method || exam.method === 'Other'
  })

/**
 * What follows from a result that is typed over another. A reject stays in the weld's history, with its report: an
 * audit asks for both. An accept by another report is of the repaired weld; by the same one it corrects the reject.
 */
export function afterTyping(weld: WeldRecord, typed: Partial<WeldRecord>): Partial<WeldRecord> {
  const before = lotResult(weld)
  const isSameResult = typed.ndeResult === before.result
  // The number of a report that was not written yet comes with the same result.
  const isOtherReport = (typed.ndeReport ?? '') !== before.report && (before.report !== '' || !isSameResult)
  // A client may have an old film read anew.
  const isReadAnew = daysBetween(before.date, typed.ndeDate ?? '') > 30
  const isReplaced =
    before.result === 'Reject' ? !isSameResult || isOtherReport : !isSameResult && (isOtherReport || isReadAnew)
  if (!before.result || !typed.ndeResult || !isReplaced) return {}
  return {
    ndeHistory: withExam(weld.ndeHistory ?? [], before, true),
    ...(isOtherReport && { ndeRevision: '', ndeTech: '', ndeDoc: '', ndeDocName: '' }),
    ...(isOtherReport && isReject(weld) && typed.ndeResult === 'Accept' && { ndeResult: 'Repaired - Accept' }),
  }
}

/** Of the examinations beside that of the lot, those that count. */
export const otherStanding = (weld: Examined): ExamEntry[] =>
  standingExams(weld).filter(exam => weld.exams?.includes(exam))

/** "PWHT Accept, HT pending" */
export const otherExams = (weld: Examined): string =>
  otherStanding(weld)
    .map(({ method, result }) => `${method} ${result || 'pending'}`)
    .join(', ')

/** "PT Accept PT-101", or "PT pending". */
export const examText = ({ method, result, report }: ExamEntry): string =>
  [method, result || 'pending', report].filter(Boolean).join(' ')
