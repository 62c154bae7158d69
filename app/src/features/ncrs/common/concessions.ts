// Rejected welds that the client accepts as they are.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { methodTyped } from '../../../trade/nde-methods.ts'
import type { Concession } from '../../welding/common/checks.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { weldsOfNcrs } from './ncr-welds.ts'
import type { NcrRecord } from './ncrs.ts'

/** For all welds of a project. An NCR may also be about something else on the same weld: it has to name the reject. */
export function concessions(ncrs: readonly NcrRecord[], welds: readonly WeldRecord[]): Concession {
  const approved = ncrs.filter(
    ({ disposition, clientApproval }) => disposition === 'Use as is' && clientApproval === 'Approved',
  )
  const about = weldsOfNcrs(approved, welds)
  return (weld, exam) => {
    const isOf = (ncr: NcrRecord) => {
      // Of two welds 4 on two drawings nobody can tell which the client has accepted.
      const alike = about.get(ncr)!.filter(({ weldNo }) => nameKey(weldNo) === nameKey(weld.weldNo))
      return alike.length === 1 && alike[0]!.id === weld.id && names(ncr, exam)
    }
    return approved.find(isOf)?.ref
  }
}

function names({ title, description, dispositionNote, date }: NcrRecord, exam: ExamEntry): boolean {
  const words = inWords([title, description, dispositionNote].join(' '))
  if (exam.report && ` ${words.join(' ')} `.includes(` ${inWords(exam.report).join(' ')} `)) return true
  // What is rejected later is another matter.
  return exam.date <= date && words.some(word => methodTyped(word) === exam.method)
}

/** RT-1187 and "rt 1187" are one report. */
const inWords = (text: string): string[] => nameKey(text).match(/[\p{L}\p{N}]+/gu) ?? []
