// What a weld keeps of its record though a log says otherwise, or nothing.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { ImportedRow } from './weld-rows.ts'

/** An inspection that rejected the weld is answered by a later one; a blank cell says nothing of any. */
export function withoutOverruling(values: Partial<WeldRecord>, known: WeldRecord): boolean {
  let stays = false
  for (const [result, date] of INSPECTIONS) {
    const [was, is] = [known[result], values[result]]
    const isLater = validDate(known[date]) && (values[date] ?? '') > known[date]!
    if (!was || !(is === '' || (was === 'Reject' && is === 'Accept' && !isLater))) continue
    delete values[result]
    delete values[date]
    stays = true
  }
  // An older copy of the log does not know yet that it was made, but whoever inspected it did.
  const isMade = known.weldDate && (known.visual || known.ndeResult)
  if (!isMade || values.weldDate !== '') return stays
  delete values.weldDate
  if (!values.welders) delete values.welders
  return true
}

const INSPECTIONS = [
  ['fitUp', 'fitUpDate'],
  ['visual', 'visualDate'],
] as const

/**
 * A blank cell empties what is there. It says nothing of what the weld has from its drawing, nor of a weld that was made
 * after the log was written.
 */
export function withoutBlanks(values: Partial<WeldRecord>, known: WeldRecord, lastOfLog: Day): Partial<WeldRecord> {
  const isLater = lastOfLog !== '' && validDate(known.weldDate) && known.weldDate! > lastOfLog
  const isEmptied = (key: string) =>
    known[key as keyof WeldRecord] && !isLater && !(known.isoDoc && OF_DRAWING.includes(key))
  return Object.fromEntries(Object.entries(values).filter(([key, value]) => value || isEmptied(key)))
}

const OF_DRAWING = ['isoRev', 'sheet', 'system', 'size', 'thk', 'material', 'pNo', 'jointType', 'notes']

/** The log tells of nothing that happened after it. */
export const lastDay = (rows: readonly ImportedRow[]): Day =>
  rows
    .flatMap(row => DAYS.map(key => dayOf(row[key])))
    .reduce((last, day) => (validDate(day) && day > last ? day : last), '')

const DAYS = ['weldDate', 'fitUpDate', 'visualDate', 'ndeDate']

/** The same few days stand in thousands of cells. */
export const dayOf = remember((text: string | undefined) => normDate(text))
