// Holds what a report measured against the project's rules, whatever the report says of it.
import type { Project } from '../../../base/kernel/common/records.ts'
import { isOtherAlloy } from '../../../trade/alloys.ts'
import { pairOf } from '../../../trade/p-numbers.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { isAccepted, isSameReport } from '../../welding/common/examinations.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { type HeatRequirement, heatReq, unreadableHardness } from './heat-treatment.ts'
import { hardnessFault, limitText, shortSoak, soakProblem } from './treatment-exams.ts'

export interface Judgement {
  result: ExamResult
  /** What speaks against the weld, or leaves it open; `short` beside its numbers. */
  problem?: Problem
  /** What the rules ask for: "max 241 HB". */
  asked: string
}

interface Problem {
  text: string
  short: string
}

/**
 * `specified`: what the report itself asks for. Its hardness holds where no rule has a limit; without its alloy that of
 * the weld log does.
 */
export function judge(project: Project, weld: WeldRecord, exam: ExamEntry, specified = ''): Judgement {
  const req = withLimit(heatReq(project, weld), exam, specified)
  const alloy = specified || alloyOf(weld)
  const range = rangeInUnitOf(exam, req.pwht?.temp)
  const asked = { HT: req.ht ? `max ${limitText(req)}` : '', PWHT: range, PMI: alloy }[exam.method] ?? ''
  const reject = rejected(exam, req, alloy)
  if (reject) return { result: 'Reject', problem: reject, asked }
  const problem = leftOpen(exam, req, range, weld.thk)
  if (problem) return { result: exam.result === 'Reject' || takesBack(exam, weld) ? 'Reject' : '', problem, asked }
  // A log may only say that the hardness was right.
  const isUnseen = exam.method === 'HT' && req.ht?.max !== undefined && exam.result === 'Accept' && !exam.readings
  return { result: exam.result, asked, ...(isUnseen && { problem: unseen(req) }) }
}

/** Left open, a corrected chart would leave the accept on record that rests on its former values. */
const takesBack = (exam: ExamEntry, { exams = [] }: WeldRecord): boolean =>
  exam.method === 'PWHT' &&
  exams.some(
    known =>
      known.method === exam.method &&
      isSameReport(known, exam) &&
      isAccepted(known) &&
      (known.temp !== exam.temp || known.hold !== exam.hold),
  )

/** Between two steels the filler is right that the WPS has chosen: of one, of the other, or between them. */
function alloyOf({ material = '', pNo }: WeldRecord): string {
  const [one, other] = pairOf(pNo)
  return one === other ? material : ''
}

const unseen = (req: HeatRequirement): Problem => ({
  text: `No readings were found: nothing was held against the ${limitText(req)} limit`,
  short: 'no readings',
})

function withLimit(req: HeatRequirement, { method }: ExamEntry, specified: string): HeatRequirement {
  const [, max, scale] = /^([\d.,]+) (H[A-Z]+)$/.exec(specified) ?? []
  if (method !== 'HT' || !max || !scale || req.ht?.max !== undefined) return req
  return { ...req, ht: { max: Number(max.replace(',', '.')), scale, rule: '', pct: 100 } }
}

function rejected(exam: ExamEntry, req: HeatRequirement, alloy: string): Problem | undefined {
  if (exam.method === 'HT') return hardnessFault({ exams: [exam] }, req)
  if (exam.method !== 'PMI' || !isOtherAlloy(exam.readings, alloy)) return undefined
  return { text: `${exam.readings} was found, not ${alloy}`, short: `not ${alloy}` }
}

/** Of "1250–1400 °F (675–760 °C)" the one in which the chart is written. */
function rangeInUnitOf({ temp = '' }: ExamEntry, asked = ''): string {
  const [first = '', second = ''] = asked.split(/ \(|\)/)
  return /°C/.test(temp) && /°C/.test(second) ? second : first
}

function leftOpen(
  exam: ExamEntry,
  req: HeatRequirement,
  range: string,
  thickness: string | undefined,
): Problem | undefined {
  const soak = exam.method === 'PWHT' && exam.temp ? soakProblem(exam.temp, [req]) : undefined
  if (soak) return { text: soak, short: `not ${range}` }
  const short = exam.method === 'PWHT' && exam.hold ? shortSoak(exam.hold, req, thickness) : undefined
  if (short) return { text: short, short: 'too short' }
  const isUnreadable = exam.method === 'HT' && req.ht?.max && unreadableHardness({ exams: [exam] }, req.ht.scale)
  if (!isUnreadable) return undefined
  return {
    text: `${exam.readings} cannot be compared with the ${limitText(req)} limit`,
    short: `no ${req.ht?.scale}`,
  }
}
