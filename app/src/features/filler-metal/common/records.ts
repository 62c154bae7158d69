// Filler metal from its certificate to the oven and the welder. Numbers typed into forms stay text.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface FillerMetalRecords {
  /** Lots of filler metal. Lots and ovens belong to the company, all else to one project. */
  consumables: FillerLotRecord[]
  ovens: OvenRecord[]
  ovenLogs: OvenReadingRecord[]
  rodIssues: RodIssueRecord[]
}

export interface FillerLotRecord {
  id: string
  /** Welds and issues name the lot by it. */
  lot: string
  /** AWS classification, upper case. */
  cls: string
  sfa: string
  size: string
  maker: string
  received: Day
  qty: string
  unit: string
  expires: Day
  certNo: string
  po: string
  supplier: string
  notes: string
  /** Stored path of the certificate. */
  certDoc?: string
}

export interface OvenRecord {
  id: string
  name: string
  location: string
  /** Holding range in °F; empty: the project's. */
  minF: string
  maxF: string
  /** Its thermometer, by the number in the equipment register. */
  equip: string
}

export interface OvenReadingRecord {
  id: string
  projectId: string
  ovenId: string
  date: Day
  time: string
  tempF: string
  by: string
}

export interface RodIssueRecord {
  id: string
  projectId: string
  stamp: string
  lot: string
  qty: string
  date: Day
  time: string
  issuedBy: string
  retDate?: Day
  retTime?: string
  retQty?: string
  disposition?: string
}

/** What a project sets for its filler metal. */
export interface FillerMetalSettings {
  consumables?: ConsumableSettings
}

export interface ConsumableSettings {
  /** Hours that low-hydrogen electrodes may stay out of the oven. */
  lowHydExposureHrs: number | string
  /** The same for all other filler; 0: no limit. */
  otherExposureHrs: number | string
  ovenMinF: number | string
  ovenMaxF: number | string
  requireLotOnWeld: boolean
}
