// What a WPS and a welder's qualification cover. A limit that is blank or cannot be read limits nothing,
// and a weld without the value in question passes; so does one whose WPS or qualification is missing,
// which the checks report by itself.
import type { Day } from '../../kernel/common/records.ts'
import { validDate } from './days.ts'
import { type DiameterRange, diaRange, inRange } from './diameter-range.ts'
import type { QualificationRow, WelderRecord, WpsRecord } from './records.ts'
import { codeList, nameKey, num, procsOf } from './typed-values.ts'

/** A weld's own values, read. */
export interface WeldSize {
  /** Inches. */
  thickness?: number
  /** Outside diameter in inches. */
  od?: number
}

export interface WpsRange {
  row: WpsRecord
  processes: string[]
  pNos: string[]
  thinnest?: number
  thickest?: number
  diameters?: DiameterRange
}

export function wpsRange(row: WpsRecord): WpsRange {
  return {
    row,
    processes: procsOf(row),
    pNos: codeList(row.pNos),
    thinnest: num(row.thkMin),
    thickest: num(row.thkMax),
    diameters: diaRange(row.diaQual),
  }
}

export function coversPNo(wps: WpsRange | undefined, pNo: string | undefined): boolean {
  const number = nameKey(pNo)
  return !number || !wps?.pNos.length || wps.pNos.includes(number)
}

export function coversThickness(wps: WpsRange | undefined, { thickness }: WeldSize): boolean {
  if (!wps || thickness === undefined) return true
  const { thinnest = 0, thickest = Infinity } = wps
  return thinnest <= thickness && thickness <= thickest
}

export function coversDiameter(range: { diameters?: DiameterRange } | undefined, { od }: WeldSize): boolean {
  return inRange(od, range?.diameters)
}

/** What a welder may weld by one process: the first row of that process holds. */
export interface WelderRange {
  row: QualificationRow
  /** The first test in this process, whichever row it stands in. */
  firstTest?: Day
  thickest?: number
  diameters?: DiameterRange
}

export function welderRange(welder: WelderRecord, process: string): WelderRange | undefined {
  const rows = welder.quals.filter(row => nameKey(row.process) === process)
  const [row] = rows
  if (!row) return undefined
  const [firstTest] = rows.flatMap(({ qualDate }) => (qualDate && validDate(qualDate) ? qualDate : [])).sort()
  return { row, firstTest, thickest: num(row.maxThk), diameters: diaRange(row.diaQual) }
}

export function exceedsThickness(range: WelderRange | undefined, { thickness }: WeldSize): boolean {
  return thickness !== undefined && range?.thickest !== undefined && thickness > range.thickest
}
