// How the results of reports and logs get into a weld's record, and which of them stands when they disagree.
import { filled } from '../../../base/kernel/common/filled.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { isMethodOf } from '../../../trade/nde-methods.ts'
import {
  contradicts,
  isAccepted,
  isLater,
  isSameReport,
  lastOf,
  oldestFirst,
  withExam,
  withReport,
} from '../../welding/common/examinations.ts'
import { ndeRule } from '../../welding/common/nde-rules.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { examText, lotResult, standing } from '../../welding/common/results.ts'

/** The method of the weld's lot: the weld's own once it is selected, else that of its rule, which may be "RT/UT". */
export function lotMethod(project: Project, weld: WeldRecord): string {
  const rule = ndeRule(project, weld)
  const ofRule = rule.excluded ? '' : rule.method
  const own = (weld.ndeSelected && weld.ndeMethod) || ofRule
  return isMethodOf(ofRule, own) ? ofRule : own
}

/** What a report says of a weld: the result of its lot, or one more examination beside it. */
export function applyNdeResult(project: Project, weld: WeldRecord, found: ExamEntry, isCorrection = false): void {
  const lot = lotMethod(project, weld)
  if (lot && !isMethodOf(lot, found.method)) addExam(weld, found, isCorrection)
  else takeLotResult(weld, lot, found, isCorrection)
  if (found.method === 'VT') fillVisual(weld)
}

/** Who files the visual reports need not type their results into the log's own column as well. */
function fillVisual(weld: WeldRecord): void {
  const all = [lotResult(weld), ...(weld.exams ?? [])].filter(({ method, result }) => method === 'VT' && result)
  const last = lastOf(all)
  if (!last) return
  const { visual, visualDate = '' } = weld
  const isOpen = !visual || (visual === 'Reject' && visualDate !== '' && last.date > visualDate)
  if (isAccepted(last) && isOpen) Object.assign(weld, { visual: 'Accept', visualDate: last.date })
  // An accept that is no later holds no more; the reject itself stands among the examinations.
  if (last.result === 'Reject' && visual === 'Accept' && visualDate <= last.date)
    Object.assign(weld, { visual: '', visualDate: '' })
}

/** Whether the report has rejected the weld already, and only the user can say that this was wrong. */
export const isCorrection = (weld: WeldRecord, found: ExamEntry): boolean =>
  [lotResult(weld), ...(weld.exams ?? [])].some(known => known.method === found.method && contradicts(known, found))

interface Effect {
  /** Of the lot, not one more examination beside it. */
  isOfLot: boolean
  /** What is on record now of the same method. */
  before?: ExamEntry
  /** The same once the result is taken in. */
  after: ExamEntry
  /** What the log's visual inspection becomes, where it changes; empty: open again. */
  visual?: string
  /** Why that on record stays, where the result only joins the weld's history or is not taken in. */
  stays?: Reason
}

export type Reason =
  /** By the same issue of the same report. */
  | 'rejected'
  | 'revised'
  /** Examined again since. */
  | 'later'
  /** A reject, and nothing tells which came later. */
  | 'unsure'
  | 'alike'

/** What a result would do to the weld, tried on a copy. */
export function effectOf(project: Project, weld: WeldRecord, found: ExamEntry): Effect {
  const lot = lotMethod(project, weld)
  const isOfLot = !lot || isMethodOf(lot, found.method)
  const copy = { ...weld }
  applyNdeResult(project, copy, found)
  const ofMethod = ({ exams = [] }: WeldRecord) => exams.filter(({ method }) => method === found.method)
  const counting = (record: WeldRecord) => (isOfLot ? lotResult(record) : lastOf(standing(ofMethod(record))))
  const [before, after] = [counting(weld), counting(copy)!]
  const isFound = after.doc === found.doc && !contradicts(after, found)
  const effect = { isOfLot, after, ...(copy.visual !== weld.visual && { visual: copy.visual ?? '' }) }
  if (!before?.result) return effect
  return { ...effect, before, ...(!isFound && { stays: whyItStays(before, found) }) }
}

function whyItStays(before: ExamEntry, found: ExamEntry): Reason {
  if (contradicts(before, found)) return 'rejected'
  if (isSameReport(before, found)) return 'revised'
  if (isLater(before, found)) return 'later'
  return before.result === 'Reject' ? 'unsure' : 'alike'
}

/** Results of one upload that the user has ticked: with them he also corrects rejects that were on record before. */
export function applyTicked(project: Project, ticked: readonly { weld: WeldRecord; exam: ExamEntry }[]): void {
  const corrections = new Set(ticked.filter(({ weld, exam }) => isCorrection(weld, exam)))
  for (const result of ticked) applyNdeResult(project, result.weld, result.exam, corrections.has(result))
}

/** Names welds to which reports of one upload give different results by one method. */
export function contradicted(found: readonly (ExamEntry & { weldId: string })[]): ReadonlySet<string> {
  const results = Map.groupBy(found, nameOfResult)
  return new Set(
    [...results].flatMap(([name, exams]) => (new Set(exams.map(({ result }) => result)).size > 1 ? name : [])),
  )
}

export const nameOfResult = ({ weldId, method }: { weldId: string; method: string }): string => `${weldId} ${method}`

/** What a log says of a weld in the columns of each method. That of the lot is the lot's own result. */
export function mergeExams(project: Project, weld: WeldRecord, exams: readonly ExamEntry[]): void {
  const rule = ndeRule(project, weld)
  const lot = rule.excluded ? '' : lotMethod(project, { ...weld, ndeSelected: true })
  const isOfLot = ({ method }: ExamEntry) => isMethodOf(lot, method)
  const isToldAgain = (known: ExamEntry) => exams.some(exam => isSameReport(exam, known))
  const waiting = (weld.exams ?? []).filter(exam => isOfLot(exam) && (!weld.ndeResult || isToldAgain(exam)))
  weld.exams = (weld.exams ?? []).filter(exam => !waiting.includes(exam))
  for (const exam of [...waiting, ...exams]) {
    if (isOfLot(exam)) takeLotResult(weld, lot, exam)
    else addExam(weld, exam)
  }
  if (exams.some(({ method }) => method === 'VT')) fillVisual(weld)
}

export type LogResult = Pick<WeldRecord, 'ndeMethod' | 'ndeResult' | 'ndeReport' | 'ndeDate'>

/**
 * What a log says of the lot's examination, in columns without a method of their own. Answers whether a result stays
 * that the log has blank or overrules, which only the user may want: `isLastWord`.
 */
export function takeLogResult(project: Project, weld: WeldRecord, said: LogResult, isLastWord: boolean): boolean {
  const before = lotResult(weld)
  const { ndeResult: result } = said
  // By which method a weld is to be examined, a blank cell does not take back: our own workbook tells it of selected ones.
  if (!said.ndeMethod) delete said.ndeMethod
  if (before.result && result === '' && isLastWord) {
    keep(weld, withExam(weld.ndeHistory ?? [], before, true))
    setLotResult(weld, { ...NO_EXAM, method: before.method })
  }
  if (!weld.ndeResult || result === undefined)
    for (const key of ['ndeMethod', 'ndeReport', 'ndeDate'] as const)
      if (said[key] !== undefined && (weld[key] ? !before.result : said[key])) weld[key] = said[key]
  if (!result) return Boolean(weld.ndeResult && result === '')
  const rule = ndeRule(project, weld)
  const method = said.ndeMethod || weld.ndeMethod || (rule.excluded ? '' : rule.method)
  const exam = { method, result, report: said.ndeReport ?? '', date: said.ndeDate ?? '' }
  const isRepair = isLastWord && before.result === 'Reject' && result === 'Accept' && !contradicts(before, exam)
  takeLotResult(weld, lotMethod(project, weld), isRepair ? { ...exam, result: 'Repaired - Accept' } : exam, isLastWord)
  return result !== 'Reject' && weld.ndeResult === 'Reject'
}

const NO_EXAM: ExamEntry = { method: '', result: '', report: '', date: '' }

/** Where the lot is examined by RT or UT, one answers the other. */
function takeLotResult(weld: WeldRecord, method: string, found: ExamEntry, isCorrection = false): void {
  weld.ndeSelected = true
  weld.ndeTier ??= 0
  const lot = lotResult(weld)
  // What was noted of an examination before it had a result is completed.
  const exam = lot.result ? found : { ...lot, ...filled(found) }
  if (!found.result) return lot.result ? undefined : setLotResult(weld, exam)
  const standing = withHistory(weld, lot.result ? [lot] : [], exam, isCorrection, method)
  const last = lastOf(standing)!
  keep(weld, [...(weld.ndeHistory ?? []), ...standing.filter(other => other !== last)])
  setLotResult(weld, last)
}

function setLotResult(
  weld: WeldRecord,
  { method, result, report, revision, date, tech, doc, docName }: ExamEntry,
): void {
  const lot: Partial<WeldRecord> = {
    ...{ ndeMethod: method, ndeResult: result, ndeReport: report, ndeRevision: revision },
    ...{ ndeDate: date, ndeTech: tech, ndeDoc: doc, ndeDocName: docName },
  }
  // A new result must not stand under the report and the day of the old one.
  for (const key of Object.keys(lot) as (keyof typeof lot)[])
    if ((weld[key] ?? '') !== (lot[key] ?? '')) Object.assign(weld, { [key]: lot[key] ?? '' })
}

/** Records of treatments and material tests have rules of their own: a test that is repeated tells of no repair. */
export const WITHOUT_REPAIR = ['PWHT', 'HT', 'PMI']

function addExam(weld: WeldRecord, found: ExamEntry, isCorrection = false): void {
  const exams = weld.exams ?? []
  const isOwn = ({ method }: ExamEntry) => method === found.method
  const own = exams.filter(isOwn)
  const next = WITHOUT_REPAIR.includes(found.method)
    ? withExam(own, found, isCorrection)
    : withHistory(weld, own, found, isCorrection)
  const isAsBefore = next.map(examText).join() === own.map(examText).join()
  // Where the days do not tell, the last line counts as the last examination.
  const lastRejects = (one: ExamEntry, other: ExamEntry) =>
    Number(one.result === 'Reject') - Number(other.result === 'Reject') || oldestFirst(one, other)
  weld.exams = isAsBefore
    ? exams.map(exam => next[own.indexOf(exam)] ?? exam)
    : [...exams.filter(exam => !isOwn(exam)), ...next].sort(lastRejects)
}

/** Adds it to those of its method, or of either that `methods` names, that stand. What it replaces goes into the weld's history, with its report. */
function withHistory(
  weld: WeldRecord,
  own: ExamEntry[],
  found: ExamEntry,
  isCorrection: boolean,
  methods = found.method,
): ExamEntry[] {
  const history = weld.ndeHistory ?? []
  const isOwn = ({ method }: ExamEntry) => method === found.method || isMethodOf(methods, method)
  const { standing, earlier } = withReport({ standing: own, earlier: history.filter(isOwn) }, found, isCorrection)
  keep(weld, [...history.filter(exam => !isOwn(exam)), ...earlier])
  return standing
}

function keep(weld: WeldRecord, history: ExamEntry[]): void {
  if (history.length > 0 || weld.ndeHistory) weld.ndeHistory = history.sort(oldestFirst)
}
