// Measuring and test equipment with its calibrations. It belongs to the company; all projects share it.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface InstrumentRecords {
  equipment: EquipmentRecord[]
}

export const EQUIPMENT_STATUS = ['In service', 'Quarantined', 'Out of service'] as const

/** How a calibration found the instrument, before anybody adjusted it. */
export const AS_FOUND = ['In tolerance', 'Out of tolerance', 'Adjusted, was in tolerance'] as const

export interface EquipmentRecord {
  id: string
  /** Tests, reports and readings name the instrument by it. */
  number: string
  type: string
  make: string
  model: string
  serial: string
  /** Range and accuracy. */
  range: string
  calDate: Day
  /** Months, as typed. */
  calInterval: string
  /** The last day in calibration. */
  calDue: Day
  calBy: string
  certNo: string
  location: string
  status: (typeof EQUIPMENT_STATUS)[number]
  /** The day on which it was put out of service: what was measured before stays good. */
  outSince?: Day
  /** In the order in which they were recorded. */
  calHistory: CalibrationEntry[]
  /** Stored path of the latest certificate. */
  certDoc?: string
  /** The last time that it was found out of tolerance, and how many records were listed then. */
  oot?: { found: Day; since: Day; count: number }
}

export interface CalibrationEntry {
  date: Day
  by: string
  certNo: string
  asFound: (typeof AS_FOUND)[number]
  /** Empty: no interval was given. */
  due: Day
  /** Stored path of its certificate. */
  doc?: string
}

/** A record that was made with an instrument. */
export interface InstrumentUse {
  /** The instrument, by its number as the record has it. */
  equip: string
  /** "PWHT", "Coating report" */
  kind: string
  /** "Weld W-12 · PW-004" */
  ref: string
  /** Empty while nobody has entered it. */
  date: Day
  /** It is planned for that day, and nothing was measured yet. */
  isPlanned?: boolean
  projectId: string
  /** The action that opens the record, and its id. */
  opens: readonly [action: string, id: string]
  weld?: { id: string; weldNo?: string }
}

export interface InstrumentSettings {
  /** So many days before its due date an instrument is marked. */
  calWarnDays?: number | string
}

export const EQUIPMENT_TYPES = [
  'Pressure gauge',
  'Pressure / temperature recorder',
  'DFT gauge',
  'Holiday detector',
  'Surface profile gauge',
  'Psychrometer / hygrometer',
  'Surface thermometer',
  'UT thickness gauge',
  'UT flaw detector',
  'Hardness tester',
  'PMI analyzer',
  'Thermocouple / PWHT recorder',
  'Hi-lo / fit-up gauge',
  'Torque wrench',
  'Welding machine (meter check)',
  'Other',
]
