// What the reports on a weld by one method add up to: the same in whatever order they come, and however often. A
// reject stands until a later report accepts the weld, which then counts as repaired.
import { validDate } from '../../../base/kernel/common/days.ts'
import { filled } from '../../../base/kernel/common/filled.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { NUMCMP, nameKey, plainOrder } from '../../../base/kernel/common/text.ts'
import type { ExamEntry } from './records.ts'

interface ExamRecord {
  standing: ExamEntry[]
  /** Earlier issues of a report, and rejects that a later report answers. */
  earlier: ExamEntry[]
}

/** `isCorrection`: the user says that the reject of the same report was wrong. */
export function withReport({ standing, earlier }: ExamRecord, found: ExamEntry, isCorrection = false): ExamRecord {
  const record = [...earlier, ...standing]
  const after = withExam(record, found, isCorrection)
  const keysOf = (exams: ExamEntry[]) =>
    exams.map(({ result, report, revision, date }) => [result, report, revision, date])
  // A paper that tells nothing new leaves how each result counts: the user may have decided that.
  if (standing.length > 0 && JSON.stringify(keysOf(after)) === JSON.stringify(keysOf(record)))
    return { earlier: after.slice(0, earlier.length), standing: after.slice(earlier.length) }
  return addUp(after)
}

/**
 * Adds what a paper says, or completes what is on record of the same examination. Where one report is read in two
 * ways, the reject holds.
 */
export function withExam(record: readonly ExamEntry[], found: ExamEntry, isCorrection = false): ExamEntry[] {
  const reported = record.map(exam => asReported(exam, record))
  const at = [
    (exam: ExamEntry) => isSameReport(exam, found) && agree(exam, found) && isSameIssue(exam, found),
    (exam: ExamEntry) => contradicts(exam, found) || contradicts(found, exam),
    (exam: ExamEntry) => (mayBeSame(exam, found) || isOneTreatment(exam, found)) && agree(exam, found),
  ]
    .map(fits => reported.findIndex(fits))
    .find(place => place >= 0)
  const known = at !== undefined && record[at]
  if (!known) return [...record, found]
  if (isCorrection && contradicts(known, found)) return [...record, { ...known, ...filled(found) }]
  return record.with(at, completed(known, found))
}

/** The report that rejected the weld now accepts it: corrected without a new revision, or only read wrongly. */
export const contradicts = (known: ExamEntry, found: ExamEntry): boolean =>
  known.result === 'Reject' && found.result === 'Accept' && isSameReport(known, found) && reissued(known, found) === 0

function addUp(record: readonly ExamEntry[]): ExamRecord {
  const reported = record.map(exam => asReported(exam, record)).sort(oldestFirst)
  const valid = reported.filter(exam => !reported.some(other => replaces(other, exam)))
  const isRepaired = (exam: ExamEntry) => valid.includes(exam) && valid.some(old => answers(exam, old))
  const isStanding = (exam: ExamEntry) =>
    valid.includes(exam) && !(exam.result === 'Reject' && valid.some(other => answers(other, exam)))
  const asItCounts = (exam: ExamEntry): ExamEntry =>
    isRepaired(exam) ? { ...exam, result: 'Repaired - Accept' } : exam
  return {
    standing: reported.filter(isStanding).map(asItCounts),
    earlier: reported.filter(exam => !isStanding(exam)).map(asItCounts),
  }
}

/** The rejects that called for a repair: a corrected one did not. */
export const repaired = (record: readonly ExamEntry[]): ExamEntry[] =>
  record.filter(exam => exam.result === 'Reject' && !record.some(other => replaces(other, exam)))

/** Of several that stand, the one that tells how the weld is now. */
export function lastOf(standing: readonly ExamEntry[]): ExamEntry | undefined {
  const rejects = standing.filter(({ result }) => result === 'Reject')
  const all = rejects.length > 0 ? rejects : standing
  return all.findLast(exam => !all.some(other => order(other, exam) > 0)) ?? all.at(-1)
}

export const oldestFirst = (one: ExamEntry, other: ExamEntry): number =>
  plainOrder(one.date, other.date) || NUMCMP(one.report, other.report) || reissued(one, other)

export const isAccepted = ({ result }: Pick<ExamEntry, 'result'>): boolean =>
  result === 'Accept' || result === 'Repaired - Accept'

/** A pending one agrees with any result. */
const agree = (one: ExamEntry, other: ExamEntry) =>
  !one.result || !other.result || isAccepted(one) === isAccepted(other)

/** A log may leave out the report, or its day. */
const mayBeSame = (one: ExamEntry, other: ExamEntry) =>
  !(one.report && other.report) && !(one.date && other.date && one.date !== other.date)

/** A log names the chart of a weld, and the furnace's report has a number of its own. Nobody treats a weld twice a day. */
const isOneTreatment = (one: ExamEntry, other: ExamEntry) =>
  one.method === 'PWHT' && validDate(one.date) && one.date === other.date && Boolean(one.doc) !== Boolean(other.doc)

/** RT-44, "rt 44" and RT.44 are one report. */
const reportKey = (report: string) => nameKey(report).replace(/[^\p{L}\p{N}]+/gu, '-')

export const isSameReport = (one: ExamEntry, other: ExamEntry): boolean =>
  one.report !== '' && reportKey(one.report) === reportKey(other.report)

/** A log names no revision, and may mean any. */
const isSameIssue = (one: ExamEntry, other: ExamEntry) => !one.doc || !other.doc || reissued(one, other) === 0

/** Positive when the first is the later issue of a report. One without a revision is the first issue. */
function reissued({ revision: one = '' }: ExamEntry, { revision: other = '' }: ExamEntry): number {
  const first = /[a-z]/i.test(one + other) ? 'A' : '0'
  return Number(isEarlier(other || first, one || first)) - Number(isEarlier(one || first, other || first))
}

/** Of one issue, a reject and an accept are both on record only where the user has corrected the reject. */
export const replaces = (one: ExamEntry, other: ExamEntry): boolean =>
  isSameReport(one, other) && (reissued(one, other) > 0 || contradicts(other, one))

export const isLater = (one: ExamEntry, other: ExamEntry): boolean => order(one, other) > 0

/** Positive when the first is known to be the later examination: by its day, else by the number of its report. */
export function order(one: ExamEntry, other: ExamEntry): number {
  const areDated = validDate(one.date) && validDate(other.date)
  if (areDated && one.date !== other.date) return plainOrder(one.date, other.date)
  const [series, number] = inSeries(one.report)
  const [otherSeries, otherNumber] = inSeries(other.report)
  return series === otherSeries ? number - otherNumber || 0 : 0
}

/** RT-2026-044 is number 44 of its series. A longer number may be a day. */
function inSeries(report: string): [series: string, number: number] {
  const [, series = '', number] = /^(.*\D)?(\d{1,5})$/.exec(reportKey(report)) ?? []
  return [series, Number(number)]
}

/** Where nothing tells which came first, only a report that speaks of the repair answers a reject. */
function answers(accept: ExamEntry, reject: ExamEntry): boolean {
  if (!isAccepted(accept)) return false
  // One report may tell of the reject and of the repair.
  if (isSameReport(accept, reject))
    return accept.result === 'Repaired - Accept' && reject.result === 'Reject' && reissued(accept, reject) === 0
  const place = order(accept, reject)
  if (reject.result === 'Repaired - Accept') return place > 0
  return reject.result === 'Reject' && (place > 0 || (place === 0 && accept.result === 'Repaired - Accept'))
}

/** That an accept followed a reject is worked out anew each time: the reject may be corrected. */
const asReported = (exam: ExamEntry, record: readonly ExamEntry[]): ExamEntry =>
  exam.result === 'Repaired - Accept' &&
  record.some(old => old.result === 'Reject' && answers(exam, old) && order(exam, old) > 0)
    ? { ...exam, result: 'Accept' }
    : exam

/** The report itself says more than a log that names it. */
function completed(known: ExamEntry, found: ExamEntry): ExamEntry {
  const [less, more] = known.doc && !found.doc ? [found, known] : [known, found]
  const results = [known.result, found.result]
  const worst = (['Reject', 'Repaired - Accept', 'Accept'] as const).find(result => results.includes(result))
  return { ...less, ...filled(more), result: worst ?? '' }
}
