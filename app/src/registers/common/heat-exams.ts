// Records of heat treatments, hardness tests and PMI runs, each made for many welds at once.
import { type HeatRequirement, highestReading } from '../../welding/common/heat-treatment.ts'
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

/** A hardness over the limit is a reject, whatever result was chosen. */
export const isTooHard = (exam: ExamEntry, { ht }: HeatRequirement): boolean =>
  highestReading({ exams: [exam] }, ht?.scale) > (ht?.max ?? Infinity)

/** Of a soak temperature that a chart shows, when a rule gives its range in °F. */
export function soakProblem(typed: string, requirements: readonly HeatRequirement[]): string | undefined {
  const degrees = Number.parseFloat(typed.replace(',', ''))
  for (const { pwht } of requirements) {
    const [range, least, most] = /(\d{3,4})\s*(?:[–-]|to)\s*(\d{3,4})\s*°?\s*F/i.exec(pwht?.temp ?? '') ?? []
    const isWithin = degrees >= Number(least) && degrees <= Number(most)
    if (range && !isWithin) return `A soak at ${typed} is outside the ${range} that the rules ask for`
  }
}
