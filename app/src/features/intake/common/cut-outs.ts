// A joint that is cut out is welded anew, as J-12 RW, 12C1 or under its old number: another weld, with its own welders, day
// and procedure. Once it is accepted, nobody need repair the one that it took the place of, whose notes tell where it went.
import { daysBetween, validDate } from '../../../base/kernel/common/days.ts'
import type { Day, Project } from '../../../base/kernel/common/records.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import { CUT_OUT } from '../../welding/common/cut-out.ts'
import { isAccepted } from '../../welding/common/examinations.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { isReject, lotResult, openRejects, standingExams, visualExam } from '../../welding/common/results.ts'
import { mayBeOnSheet, numberOnDrawing } from '../../welding/common/weld-identity.ts'
import { applyNdeResult } from './nde-results.ts'
import type { ImportedRow } from './weld-rows.ts'

const MADE_ANEW = /(?<=\d[A-Z]?)[-. /(]*RW\d?\)?$|(?<=\d)[-. /(]*C(?:O[- ]?)?\d\)?$/i

export const isMadeAnew = (weldNo = ''): boolean => MADE_ANEW.test(weldNo.trim())

/** "12 (before 2026-05-20)" is the weld that was rejected, and 12 the one that others made in its place on that day. */
const REPLACED = / \(before [\d-]+\)$/

export const isReplaced = ({ weldNo = '' }: WeldRecord): boolean => REPLACED.test(weldNo)

/** The same for all that were welded in one place, one after the other. */
const placeOf = ({ drawing, weldNo = '' }: Pick<WeldRecord, 'drawing' | 'weldNo'>): string =>
  numberOnDrawing({ drawing, weldNo: weldNo.trim().replace(REPLACED, '').replace(MADE_ANEW, '') })

/** Whether a log tells of a weld that others made after the one on record was rejected: the reject is not theirs. */
export function isMadeByOthers(weld: WeldRecord, { weldDate = '', welders, ndeResult, ndeDate = '' }: Logged): boolean {
  const stamps = weldersOf(welders).map(stampKey)
  const before = weldersOf(weld.welders).map(stampKey)
  if (!isReject(weld) || !validDate(weld.weldDate) || weldDate <= weld.weldDate!) return false
  if (stamps.length === 0 || before.length === 0 || stamps.some(stamp => before.includes(stamp))) return false
  // A log that goes on telling of the same reject has only corrected the day and the welder.
  if (ndeResult === 'Reject' && ndeDate < weldDate) return false
  const rejects = [lotResult(weld), ...(weld.ndeHistory ?? [])].filter(({ result }) => result === 'Reject')
  return rejects.every(({ date }) => date < weldDate)
}

/**
 * Whether a later day is typed over a weld that was accepted long before, as after a repair under warranty: who asks for
 * the papers of the first one must find them.
 */
export function isMadeLongAfter(weld: WeldRecord, { weldDate = '' }: Logged): boolean {
  const { weldDate: before = '' } = weld
  if (!validDate(weldDate) || !validDate(before) || daysBetween(before, weldDate) < LONG) return false
  const accepts = [visualExam(weld), ...standingExams(weld)].filter(isAccepted)
  return !isCorrected(before, weldDate) && accepts.length > 0 && accepts.every(({ date }) => date < weldDate)
}

const LONG = 90

/**
 * Whether a log has a weld made after the film that accepted it. The day may be a slip, or the weld was cut out since, as a
 * drawing changed; where the log tells of the same film, it is a slip.
 */
export function isOfDoubtfulDay(weld: WeldRecord, told: Logged): boolean {
  const { weldDate: before = '' } = weld
  const { weldDate = '', ndeDate = '', exams = [] } = told
  if (!validDate(weldDate) || !validDate(before) || weldDate <= before || isCorrected(before, weldDate)) return false
  const isBefore = ({ date }: Pick<ExamEntry, 'date'>) => validDate(date) && date < weldDate
  if ([{ date: ndeDate }, ...exams].some(isBefore)) return false
  // The root is often examined before the cap is welded, but by no film.
  const films = standingExams(weld).filter(({ method }) => /RT|UT/.test(method))
  return isMadeLongAfter(weld, told) || (films.length > 0 && films.every(film => isAccepted(film) && isBefore(film)))
}

/** In January many write the old year, and some the day in place of the month. */
function isCorrected(typed: Day, day: Day): boolean {
  const [year, month, date] = day.split('-')
  return typed.slice(4) === `-${month}-${date}` || typed === `${year}-${date}-${month}`
}

type Logged = Partial<WeldRecord>

/**
 * Logs the weld that was made in place of another on that day, and leaves it the number. It has the same drawing and pipe
 * until its log says otherwise, and the results of reports that came before the log.
 */
export function logInPlaceOf(
  project: Project,
  weld: WeldRecord,
  day: Day,
  add: (values: Partial<WeldRecord>) => WeldRecord,
): WeldRecord {
  const anew = add(Object.fromEntries(OF_PLACE.filter(key => weld[key]).map(key => [key, weld[key]])))
  for (const exam of standingExams(weld).filter(({ date }) => date >= day))
    applyNdeResult(project, anew, { ...exam, ...(isAccepted(exam) && { result: 'Accept' }) })
  const { weldNo = '', formerNumbers = [] } = weld
  weld.weldNo = `${weldNo} (before ${day})`
  weld.formerNumbers = [...formerNumbers, { weldNo, until: day }]
  return anew
}

const OF_PLACE = [
  ...(['weldNo', 'drawing', 'sheet', 'isoRev', 'isoRevChecked', 'isoDoc', 'isoDocName', 'isoPlace'] as const),
  ...(['system', 'spool', 'lineClass', 'testPack', 'station', 'gps', 'crossing', 'tieIn'] as const),
  ...(['size', 'od', 'thk', 'pNo', 'material', 'jointType', 'heat1', 'heat2'] as const),
]

/** An older log tells of the weld that was cut out since under the number that it had then. */
export function withReplaced(rows: readonly ImportedRow[], welds: readonly WeldRecord[]): readonly ImportedRow[] {
  const replaced = Map.groupBy(welds.filter(isReplaced), placeOf)
  if (replaced.size === 0) return rows
  return rows.map(row => {
    const alike = replaced.get(placeOf(row))?.filter(weld => mayBeOnSheet(weld, row))
    const weld = alike?.find(({ weldDate }) => weldDate === normDate(row.weldDate))
    return weld ? { ...row, weldNo: weld.weldNo! } : row
  })
}

/** Where the main line is examined by ultrasound, a tie-in may be radiographed. */
const isAnswer = (accept: ExamEntry, { method }: ExamEntry): boolean =>
  isAccepted(accept) && (accept.method === method || [accept.method, method].every(one => /RT|UT/.test(one)))

/** Answers the welds that one of `made` has taken the place of, with what ends their rejects. */
export function endCutOuts(project: Project, made: readonly WeldRecord[], welds: readonly WeldRecord[]): WeldRecord[] {
  const replaced = new Set(welds.filter(isReplaced).map(placeOf))
  const isAnew = (weld: WeldRecord) => isMadeAnew(weld.weldNo) || (replaced.size > 0 && replaced.has(placeOf(weld)))
  const accepted = made.filter(weld => isAnew(weld) && openRejects(weld).length === 0)
  const byPlace = new Map(accepted.map(weld => [placeOf(weld), weld]))
  if (byPlace.size === 0) return []
  return welds.filter(weld => {
    const anew = weld.projectId === project.id ? byPlace.get(placeOf(weld)) : undefined
    if (!anew || anew === weld || !mayBeOnSheet(weld, anew) || !isBefore(weld, anew)) return false
    const rejects = openRejects(weld)
    const accepts = rejects.flatMap(reject => {
      const accept = standingExams(anew).findLast(exam => isAnswer(exam, reject))
      const date = accept?.date || anew.weldDate || ''
      return accept ? { ...accept, date, method: reject.method, result: 'Repaired - Accept' as const } : []
    })
    const note = `${CUT_OUT}${anew.weldNo}`
    if (accepts.length < rejects.length || (accepts.length === 0 && weld.notes?.includes(note))) return false
    for (const accept of accepts) applyNdeResult(project, weld, accept)
    weld.notes = [weld.notes, note].filter(Boolean).join('; ')
    return true
  })
}

const isBefore = ({ weldDate = '' }: WeldRecord, anew: WeldRecord): boolean =>
  validDate(anew.weldDate) ? weldDate <= (anew.weldDate ?? '') : standingExams(anew).some(isAccepted)
