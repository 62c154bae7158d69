// Whether an instrument was in calibration on the day it was used: ISO 9001 7.1.5. A later calibration mends no
// earlier use, and a due date that has passed since spoils none.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import type { CalibrationEntry, EquipmentRecord } from './records.ts'

export interface CalibrationStatus {
  ok: boolean
  /** "calibrated, due 2027-03-01", or why it should not be used. */
  text: string
}

export function calibrationOn(item: EquipmentRecord | undefined, day: Day): CalibrationStatus {
  if (!item) return { ok: false, text: 'not in the equipment register' }
  const { number, status, outSince = '' } = item
  if (status === 'Out of service' && day >= outSince) return { ok: false, text: `${number} is out of service` }
  const due = dueOn(item, day)
  if (!validDate(due)) return { ok: false, text: `${number} has no calibration due date` }
  return due < day
    ? { ok: false, text: `${number} calibration expired ${due}` }
    : { ok: true, text: `calibrated, due ${due}` }
}

/** Until when the calibration held that was in force on a day. Nobody knows what was before the first one recorded. */
export function dueOn({ calDate, calDue, calHistory }: EquipmentRecord, day: Day): Day {
  const entries = calHistory.toSorted((a, b) => plainOrder(a.date, b.date))
  const inForce = entries.findLast(({ date }) => date <= day)
  // Those of the last one stand in the register as well, and may have been corrected there.
  const isRegisters = inForce === entries.at(-1) && calDate <= day
  return (!isRegisters && inForce?.due) || calDue
}

/** Those before the last one on which measurements of these days rest, newest first. */
export function earlierCalibrations(
  { calDate, calHistory }: EquipmentRecord,
  days: readonly Day[],
): CalibrationEntry[] {
  const earlier = calHistory.filter(({ date }) => date < calDate).sort((a, b) => plainOrder(b.date, a.date))
  const inForce = days.filter(day => day < calDate).map(day => earlier.find(({ date }) => date <= day))
  return earlier.filter(entry => inForce.includes(entry))
}

/** The instrument that a test or report names, by its exact number or its id. */
export function instrumentFinder(equipment: readonly EquipmentRecord[]): (name: string) => EquipmentRecord | undefined {
  const byName = new Map(equipment.toReversed().flatMap(item => [[item.id, item] as const, [item.number, item]]))
  return name => byName.get(name)
}

/** A report gives the number of its instrument somewhere in its heading. Shorter ones stand there for other things. */
export const instrumentNamedIn = (report: string, equipment: readonly EquipmentRecord[]): EquipmentRecord | undefined =>
  equipment.find(({ number, serial }) =>
    [number, serial].some(
      name =>
        /^(?=.*\d).{4,}$/.test(name) && new RegExp(`(?<![\\w-])${RegExp.escape(name)}(?![\\w-])`, 'i').test(report),
    ),
  )
