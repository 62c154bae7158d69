// Records of heat treatments, hardness tests and PMI runs, each made for many welds at once.
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'

export type HeatMethod = 'PWHT' | 'HT' | 'PMI'

export type HeatExam = Required<Omit<ExamEntry, 'tech' | 'doc' | 'docName'>>

/**
 * Puts a record among the weld's exams. It completes the entry of the same number, or one that was only begun:
 * unnumbered and without a result. What else stands there is another examination, and stays.
 */
export function recordExam(weld: WeldRecord, exam: HeatExam): void {
  const exams = weld.exams ?? []
  const ofMethod = exams.filter(({ method }) => method === exam.method)
  const same =
    ofMethod.find(({ report }) => exam.report && report === exam.report) ??
    ofMethod.find(({ report, result }) => !report && !result)
  weld.exams = same ? exams.map(one => (one === same ? { ...one, ...exam } : one)) : [...exams, exam]
}
