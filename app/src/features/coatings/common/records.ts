// Coating inspection reports, and the library of coating systems. Values typed into forms stay text; film and profile
// are in mils, unless they name microns.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { AmbientLimits, AmbientReading } from '../../../trade/coating-weather.ts'
import type { CoatReadings } from '../../../trade/film-thickness.ts'

export interface CoatingRecords {
  coatings: CoatingReportRecord[]
  /** Shared by all projects. */
  coatSystems: CoatingSystemRecord[]
}

/** Grades of surface preparation. */
export const PREPS = [
  'SSPC-SP 10 / NACE No. 2 (near-white blast)',
  'SSPC-SP 5 / NACE No. 1 (white metal)',
  'SSPC-SP 6 / NACE No. 3 (commercial blast)',
  'SSPC-SP 11 (power tool to bare metal)',
  'SSPC-SP 3 (power tool)',
  'SSPC-SP 1 (solvent clean)',
  'Other',
]

export interface CoatingReportRecord {
  id: string
  projectId: string
  ref: string
  date: Day
  /** The item or area: "Tank T-101 shell". */
  item: string
  /** Drawing or place. */
  location: string
  /** Specification or section. */
  spec: string
  system: string
  /** The system of the library that it was filled in from. */
  sysId?: string
  prep: string
  abrasive: string
  /** Of the blasted surface: what is required, and what was measured. */
  profile: { min: string; max: string; readings: string[] }
  ambient: AmbientReading[]
  coats: CoatRecord[]
  holiday: { voltage: string; result: (typeof HOLIDAY_RESULTS)[number]; count: string }
  /** Numbers of the equipment register, parted by commas or semicolons. */
  gauges: string
  inspector: string
  result: (typeof COATING_RESULTS)[number]
  notes: string
  /** Of the product, where it differs from what is common. */
  limits?: Partial<AmbientLimits>
}

export const HOLIDAY_RESULTS = ['', 'Pass', 'Fail', 'Not required'] as const
export const COATING_RESULTS = ['', 'Accept', 'Reject', 'Repair and retest'] as const

export interface CoatRecord extends CoatReadings {
  name: string
  product: string
  spots: string[][]
}

export interface CoatingSystemRecord {
  id: string
  name: string
  spec: string
  prep: string
  profMin: string
  profMax: string
  /** Voltage or method of the holiday test. */
  holiday: string
  /** In the order in which they are applied. */
  coats: Omit<CoatRecord, 'spots'>[]
}
