// A joint that is cut out is welded anew, as J-12 RW or 12C1: another weld, with its own welders, day and procedure. Once
// it is accepted, nobody need repair the one that it took the place of, whose notes tell where it went.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { isAccepted } from '../../welding/common/examinations.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { openRejects, standingExams } from '../../welding/common/results.ts'
import { mayBeOnSheet, numberOnDrawing } from '../../welding/common/weld-identity.ts'
import { applyNdeResult } from './nde-results.ts'

const MADE_ANEW = /(?<=\d[A-Z]?)[-. /(]*RW\d?\)?$|(?<=\d)[-. /(]*C(?:O[- ]?)?\d\)?$/i

const CUT_OUT = 'Cut out and welded anew as '

/** Of the weld's notes, as far as it is no longer in place: "Cut out and welded anew as FW-9C1". */
export const whereItWent = ({ notes = '' }: Pick<WeldRecord, 'notes'>): string =>
  notes.split('; ').findLast(note => note.startsWith(CUT_OUT)) ?? ''

export const isMadeAnew = (weldNo = ''): boolean => MADE_ANEW.test(weldNo.trim())

/** The same for all that were welded in one place, one after the other. */
const placeOf = ({ drawing, weldNo = '' }: WeldRecord): string =>
  numberOnDrawing({ drawing, weldNo: weldNo.trim().replace(MADE_ANEW, '') })

/** Where the main line is examined by ultrasound, a tie-in may be radiographed. */
const isAnswer = (accept: ExamEntry, { method }: ExamEntry): boolean =>
  isAccepted(accept) && (accept.method === method || [accept.method, method].every(one => /RT|UT/.test(one)))

/** Answers the welds that one of `made` has taken the place of, with what ends their rejects. */
export function endCutOuts(project: Project, made: readonly WeldRecord[], welds: readonly WeldRecord[]): WeldRecord[] {
  const accepted = made.filter(weld => isMadeAnew(weld.weldNo) && openRejects(weld).length === 0)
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
