// How the examinations that a row of a weld log tells of get into the weld's record.
import type { Project } from '../../../base/kernel/common/records.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { isMethodOf } from '../../../trade/nde-methods.ts'
import { heatReq } from '../../heat-treatment/common/heat-treatment.ts'
import { missesHardness } from '../../heat-treatment/common/treatment-exams.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { numberOnDrawing } from '../../welding/common/weld-identity.ts'
import { type LogResult, lotMethod, mergeExams, takeLogResult, WITHOUT_REPAIR } from './nde-results.ts'
import type { ImportedRow } from './weld-rows.ts'

interface ExamLog {
  project: Project
  isLastWord: boolean
  /** The welds that have a row for each of their examinations. */
  byMethod: ReadonlySet<string>
}

/** What a row says in columns without a method, and in those of each method. */
type SaidOfExams = LogResult & { exams: ExamEntry[] }

/** Answers whether a result on record stays that the log has blank or overrules. */
export function takeExams(
  { project, isLastWord, byMethod }: ExamLog,
  weld: WeldRecord,
  row: ImportedRow,
  { exams, ...said }: SaidOfExams,
): boolean {
  giveReport(said, exams)
  const lot = lotMethod(project, weld)
  const method = said.ndeMethod || row.x_method || lot
  const { ndeResult: result, ndeReport: report = '' } = said
  // "Date" beside "Result" under "RT" is the day of that result.
  const day = exams.some(exam => exam.method === method) ? '' : normDate(row[`x_${method}_date`])
  if (result && day) said.ndeDate ||= day
  // "RT Result" is no ultrasonic one, where the weld's lot is examined so.
  const isOfLot = !lot || isMethodOf(lot, method) || (said.ndeMethod && !byMethod.has(numberOnDrawing(row)))
  if (!isOfLot && result) exams.push({ method, result, report, date: said.ndeDate ?? '' })
  if (isOfLot && result) said.ndeMethod ||= row.x_method
  // Nor does a blank cell under it say anything of a weld that has a PAUT in its place.
  const isOfOther = !result && row.x_method && weld.ndeResult && weld.ndeMethod !== row.x_method
  const stays = isOfLot && !isOfOther ? takeLogResult(project, weld, said, isLastWord) : false
  for (const exam of exams) if (exam.readings && missesHardness(exam, heatReq(project, weld))) exam.result = 'Reject'
  if (exams.length > 0) mergeExams(project, weld, exams)
  return stays
}

/** "Report No." beside columns of methods is that of the only result. */
function giveReport(said: LogResult, exams: readonly ExamEntry[]): void {
  const { ndeResult, ndeReport: report } = said
  const [only, other] = exams.filter(exam => exam.result && !exam.report && !WITHOUT_REPAIR.includes(exam.method))
  if (ndeResult || !report || !only || other || !['', only.method].includes(detectMethod(report))) return
  only.report = report
  delete said.ndeReport
}

/** The welds that have a row for each of their examinations: only one of these is that of the lot. */
export function* listedByMethod(rows: readonly ImportedRow[]): Steps<ReadonlySet<string>> {
  const methods = new Map<string, string>()
  const several = new Set<string>()
  for (const part of inParts(rows)) {
    for (const row of part) {
      if (!row.ndeMethod) continue
      const weld = numberOnDrawing(row)
      if ((methods.get(weld) ?? row.ndeMethod) !== row.ndeMethod) several.add(weld)
      methods.set(weld, row.ndeMethod)
    }
    yield
  }
  return several
}
