// A calibration goes into the instrument's history, and into the register when no newer one is known.
import { addMonths, validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import type { CalibrationEntry, EquipmentRecord, InstrumentUse } from './records.ts'

export interface Calibration extends Pick<CalibrationEntry, 'date' | 'by' | 'certNo' | 'asFound'> {
  /** Months, as typed. */
  interval: string
  /** Of the instrument afterwards. */
  status: EquipmentRecord['status']
}

/** "12", also "12 months"; nothing for what is no number of months, such as "1 year". */
const monthsIn = (interval: string): number => Number(/^(\d+)(?:\s*m(?:o|onths?)?\.?)?$/i.exec(interval)?.[1] ?? 0)

/** Why an interval gives no due date. */
export const intervalProblem = (interval: string): string | undefined =>
  !interval || monthsIn(interval) > 0 ? undefined : 'Give the interval in months, such as 12'

/** Empty without a day or an interval. */
export const dueAfter = (date: Day, interval: string): Day =>
  validDate(date) && monthsIn(interval) > 0 ? addMonths(date, monthsIn(interval)) : ''

export function recordCalibration(item: EquipmentRecord, { interval, status, ...entry }: Calibration): void {
  const { date, by, certNo } = entry
  const due = dueAfter(date, interval)
  const isNewest = item.calDate <= date
  item.calHistory.push({ ...entry, due })
  if (isNewest) Object.assign(item, { calDate: date, calInterval: interval, calDue: due, calBy: by, certNo })
  // An older certificate that turns up late frees no instrument that was put aside since.
  if (isNewest || status !== 'In service') Object.assign(item, statusFrom(item, status, date))
}

/** The certificate of the last calibration recorded for a day. */
export function fileCertificate(item: EquipmentRecord, date: Day, stored: string): void {
  const entry = item.calHistory.findLast(one => one.date === date)
  if (entry) entry.doc = stored
  if (item.calDate <= date) item.certDoc = stored
}

/** Remembers since when an instrument is out of service. */
export const statusFrom = (
  before: Partial<EquipmentRecord>,
  status: EquipmentRecord['status'],
  day: Day,
): Partial<EquipmentRecord> => ({
  status,
  outSince: status !== 'Out of service' ? '' : before.status === status ? before.outSince : day,
})

/** The last day on which it was known to measure well, before it was found out of tolerance; empty: nobody knows. */
export function lastGood({ calHistory, calDate }: EquipmentRecord, found: Day): Day {
  const good = calHistory.filter(({ date, asFound }) => asFound !== 'Out of tolerance' && date <= found)
  const days = calHistory.length > 0 ? good.map(({ date }) => date) : [calDate].filter(date => date <= found)
  return days.toSorted().at(-1) ?? ''
}

/** Whatever it measured since, and what nobody dated, needs another look; a test that is only planned needs none. */
export const inDoubt = (uses: readonly InstrumentUse[], since: Day, found: Day): InstrumentUse[] =>
  uses.filter(({ date, isPlanned }) => !isPlanned && (!date || (date >= since && date <= found)))
