// Instruments that are due for calibration or should not be used, and records that were made with them all the same.
import { daysBetween, validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { dueOn } from './calibration.ts'
import type { EquipmentRecord, InstrumentUse } from './records.ts'

/** So many days ahead the findings speak of it, whatever the register marks. */
const SOON = 30

const ABOUT = { category: 'Calibration', view: 'equipment' }

export const calibrationFindings = (
  equipment: readonly EquipmentRecord[],
  /** In the open project. */
  usesOf: (item: EquipmentRecord) => readonly InstrumentUse[],
  today: Day,
): QcFlag[] =>
  equipment.flatMap(item => [
    ...quarantine(item),
    ...dueFinding(item, today),
    // A test pack judges its own gauges.
    ...usesOf(item).flatMap(use => (use.kind === 'Test pack' ? [] : useFinding(item, use))),
  ])

/** "Pressure gauge PG-01"; what the list of types has no word for is equipment. */
export const nameOf = ({ type, number }: EquipmentRecord): string =>
  `${type && type !== 'Other' ? type : 'Equipment'} ${number}`

const quarantine = (item: EquipmentRecord): QcFlag[] =>
  item.status === 'Quarantined'
    ? [
        {
          ...ABOUT,
          opens: ['equipment-edit', item.id],
          severity: 'medium',
          message: `${nameOf(item)} is quarantined — keep it out of use until it is evaluated`,
          group: 'eq-quar',
          groupMsg: '{n} equipment item(s) quarantined',
        },
      ]
    : []

function dueFinding(item: EquipmentRecord, today: Day): QcFlag[] {
  const { status, calDue } = item
  if (status === 'Out of service') return []
  const days = validDate(calDue) ? daysBetween(today, calDue) : undefined
  if (days !== undefined && days > SOON) return []
  const message =
    days === undefined
      ? 'no calibration due date'
      : days < 0
        ? `calibration overdue since ${calDue}`
        : `calibration due in ${days} day(s) (${calDue})`
  const opens = ['equipment-edit', item.id] as const
  return [{ ...ABOUT, opens, severity: (days ?? -1) < 0 ? 'high' : 'info', message: `${nameOf(item)}: ${message}` }]
}

function useFinding(item: EquipmentRecord, { ref, kind, date, weld }: InstrumentUse): QcFlag[] {
  if (!validDate(date)) return []
  const { id, number } = item
  const due = dueOn(item, date)
  if (due >= date) return []
  const about = { ...ABOUT, ...(weld && { weldId: weld.id, weldNo: weld.weldNo }) }
  if (validDate(due)) {
    const message = `${ref}: ${kind} on ${date} used ${number}, whose calibration had expired on ${due}`
    return [{ ...about, severity: 'high', message }]
  }
  return [
    {
      ...about,
      severity: 'info',
      message: `${ref}: ${number} has no calibration date on record`,
      group: `eq-nodate|${id}`,
      groupMsg: `${number}: {n} record(s) made with no calibration date on file`,
    },
  ]
}
