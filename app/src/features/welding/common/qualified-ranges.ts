// What a WPS and a welder's qualification cover. A limit that is blank or cannot be read limits nothing,
// and a weld without the value in question passes; so does one whose WPS or qualification is missing,
// which the checks report by itself.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { type DiameterRange, diaRange, inRange } from '../../../trade/diameter-range.ts'
import { coversPair, pairOf, pNosOfMetals } from '../../../trade/p-numbers.ts'
import { procsOf, r3, wallOf } from '../../../trade/typed-values.ts'
import { jointCode } from './nde-rules.ts'
import type { QualificationRow, WelderRecord, WeldRecord, WpsRecord } from './records.ts'

/** A weld's own values, read. */
export interface WeldSize {
  /** Inches. */
  thickness?: number
  /** Outside diameter in inches. */
  od?: number
}

const isFillet = remember((jointType: string | undefined) => ['FW', 'SW'].includes(jointCode(jointType)))

/**
 * Whether walls and diameters limit who may make the weld, and by which procedure. A test of a groove weld covers
 * fillet and socket welds of every size (ASME IX, QW-451.4 and QW-452.6; AWS D1.1, Tables 6.2 and 6.11), but not under
 * API 1104.
 */
export const isLimited = ({ jointType }: Pick<WeldRecord, 'jointType'>, wps: WpsRange | undefined): boolean =>
  !isFillet(jointType) || /1104/.test(wps?.row.code ?? '')

interface Walls {
  thinnest?: number
  thickest?: number
}

export interface WpsRange extends Walls {
  row: WpsRecord
  processes: string[]
  /** Each a P-No or a pair of them. */
  pNos: string[]
  fNos: string[]
  diameters?: DiameterRange
}

export function wpsRange(row: WpsRecord): WpsRange {
  return {
    row,
    processes: [...new Set(procsOf(row))],
    pNos: pNosOfMetals(row.pNos),
    fNos: fNosIn(row.fNo),
    thinnest: wallOf(row.thkMin),
    thickest: wallOf(row.thkMax),
    diameters: diaRange(row.diaQual),
  }
}

export function coversPNo(wps: WpsRange | undefined, pNo: string | undefined): boolean {
  const number = nameKey(pNo)
  return !number || !wps?.pNos.length || wps.pNos.includes(number) || coversPair(wps.pNos, pairOf(number))
}

export function coversThickness(walls: Walls | undefined, { thickness }: WeldSize): boolean {
  if (!walls || thickness === undefined) return true
  const { thinnest = 0, thickest = Infinity } = walls
  return r3(thinnest) <= r3(thickness) && r3(thickness) <= r3(thickest)
}

export function coversDiameter(range: { diameters?: DiameterRange } | undefined, { od }: WeldSize): boolean {
  return inRange(od, range?.diameters)
}

/** What one test of a welder covers. */
export interface WelderRange extends Walls {
  row: QualificationRow
  tested?: Day
  /** His first test in this process, whichever row it stands in. */
  firstTest?: Day
  /** Empty: any. */
  fNos: string[]
  diameters?: DiameterRange
}

/** Every test in the process. */
export function welderRanges(welder: WelderRecord, process: string): WelderRange[] {
  const rows = welder.quals.filter(row => nameKey(row.process) === process)
  const dayOf = ({ qualDate }: QualificationRow) => (validDate(qualDate) ? qualDate : undefined)
  const [firstTest] = rows.flatMap(row => dayOf(row) ?? []).sort()
  return rows.map(row => ({
    row,
    tested: dayOf(row),
    firstTest,
    fNos: fNosIn(row.fNo),
    thinnest: wallOf(row.minThk),
    thickest: wallOf(row.maxThk),
    diameters: diaRange(row.diaQual),
  }))
}

/** F-Nos 1 to 4 include those below (ASME IX, QW-433). A WPS lists those of all its processes: one is enough. */
export function coversFNo({ fNos }: Pick<WelderRange, 'fNos'>, wps: WpsRange): boolean {
  const covers = (tested: string) =>
    wps.fNos.some(used => used === tested || (Number(tested) <= 4 && Number(used) < Number(tested)))
  return !fNos.length || !wps.fNos.length || fNos.some(covers)
}

/** "6 and 1–4" is 6, 1, 2, 3 and 4. */
export function fNosIn(text: string | undefined): string[] {
  return [...(text ?? '').matchAll(/(\d{1,2})(?:\s*[-–]\s*(\d{1,2}))?/g)].flatMap(([, from, to = from]) =>
    Array.from({ length: Math.max(1, Number(to) - Number(from) + 1) }, (_, at) => String(Number(from) + at)),
  )
}
