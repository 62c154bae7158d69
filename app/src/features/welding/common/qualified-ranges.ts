// What a WPS and a welder's qualification cover. A limit that is blank or cannot be read limits nothing,
// and a weld without the value in question passes; so does one whose WPS or qualification is missing,
// which the checks report by itself.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { coversF } from '../../../trade/asme-welders.ts'
import { type DiameterRange, diaRange, inRange } from '../../../trade/diameter-range.ts'
import { inches, statesNothing } from '../../../trade/lengths.ts'
import { coversPair, pairOf, pNosOfMetals } from '../../../trade/p-numbers.ts'
import { procsOf } from '../../../trade/processes.ts'
import { greatestWall, r3, wallOf } from '../../../trade/typed-values.ts'
import { jointCode } from './nde-rules.ts'
import type { QualificationRow, WelderRecord, WeldRecord, WpsRevision } from './records.ts'
import { limitDoubt } from './weld-entry.ts'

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
  row: WpsRevision
  processes: readonly string[]
  /** Each a P-No or a pair of them. */
  pNos: string[]
  fNos: string[]
  diameters?: DiameterRange
}

export function wpsRange(row: WpsRevision): WpsRange {
  return {
    row,
    processes: procsOf(row),
    pNos: pNosOfMetals(row.pNos),
    fNos: fillersOf(row.fNo),
    thinnest: wallOf(row.thkMin),
    thickest: greatestWall(row.thkMax),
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
  /** The first, where he was tested again for the same. */
  tested?: Day
  /** His first test in this process, whichever row it stands in. */
  firstTest?: Day
  /** Empty: any. */
  fNos: string[]
  diameters?: DiameterRange
}

/** On which a welder passed the test of a row, oldest first. */
export const testDays = ({ earlierDates = [], qualDate = '' }: QualificationRow): Day[] =>
  [...earlierDates, qualDate].filter(validDate)

/** Every test in the process. */
export function welderRanges({ quals }: Pick<WelderRecord, 'quals'>, process: string): WelderRange[] {
  const rows = quals.filter(row => procsOf(row).includes(process))
  const [firstTest] = rows.flatMap(testDays).sort()
  return rows.map(row => ({
    row,
    tested: testDays(row)[0],
    firstTest,
    fNos: fillersOf(row.fNo),
    ...limitsOf(row),
  }))
}

type Limits = Pick<QualificationRow, 'minThk' | 'maxThk' | 'diaQual'>

const limitsOf = ({ minThk, maxThk, diaQual }: Limits): Walls & { diameters?: DiameterRange } => ({
  thinnest: wallOf(minThk),
  thickest: greatestWall(maxThk),
  diameters: diaRange(diaQual),
})

/** Whether a test of a welder qualifies for all that another one does. What nobody wrote down limits nothing. */
export function coversTest(test: Limits, other: Limits): boolean {
  const [range, { thinnest, thickest = other.maxThk ? Infinity : undefined, diameters }] = [
    limitsOf(test),
    limitsOf(other),
  ]
  return (
    [thinnest, thickest].every(thickness => coversThickness(range, { thickness })) &&
    [diameters?.min, diameters?.max].every(od => coversDiameter(range, { od }))
  )
}

/** The limits that are written in a way which the checks do not understand, so that nothing is held against them. */
export const unreadLimits = ({ minThk, maxThk, diaQual }: Limits, most?: number): string[] =>
  [
    ...[minThk, maxThk].filter(wall => inches(wall) === undefined || limitDoubt(wall, most)),
    ...[diaQual].filter(diameter => !diaRange(diameter)),
  ].flatMap(text => (text && !statesNothing(text) ? text : []))

/**
 * A WPS lists the F-Nos of all its processes: 1 to 5 are covered electrodes, 6 is wire of steel. Those from 21 on are
 * either, and belong to the process that has no other. A group of ISO 9606 holds for rods and electrodes alike; of
 * several nobody can tell which process has which.
 */
export function fNosOf({ fNos }: WpsRange, process: string): string[] {
  const groups = fNos.filter(isGroup)
  if (groups.length > 0) return groups.length === 1 ? groups : []
  const ofSteel = fNos.filter(fNo => (process === 'SMAW' ? Number(fNo) <= 5 : fNo === '6'))
  return ofSteel.length > 0 ? ofSteel : fNos.filter(fNo => Number(fNo) > 20)
}

/** A test that names no F-No is held against none, and nobody compares F-Nos with the groups of ISO 9606. */
export function coversFNo({ fNos }: Pick<WelderRange, 'fNos'>, used: string): boolean {
  const alike = fNos.filter(tested => isGroup(tested) === isGroup(used))
  return alike.length === 0 || alike.some(tested => coversF(tested, used) || COVERED_GROUPS[tested]?.includes(used))
}

/** ISO 9606-1, Table 3: what a test with fillers of each group covers. */
const COVERED_GROUPS: Record<string, string> = {
  FM1: 'FM1 FM2',
  FM2: 'FM1 FM2',
  FM3: 'FM1 FM2 FM3',
  FM4: 'FM1 FM2 FM3 FM4',
  FM5: 'FM5',
  FM6: 'FM5 FM6',
}

const isGroup = (fNo: string): boolean => fNo in COVERED_GROUPS

/** F-Nos, or the FM1 to FM6 of ISO 9606. */
const fillersOf = (text = ''): string[] => [
  ...fNosIn(text),
  ...Array.from(text.matchAll(/FM ?([1-6])/gi), ([, group]) => `FM${group}`),
]

/** Smaller pipe than his test on plate covers, which a welder may still make where it lies flat (ASME IX, QW-461.9). */
export function coversFlat(test: WelderRange | undefined, { od = 0 }: WeldSize): boolean {
  const [, from] = /pipe from ([\d.]+)" OD flat/.exec(test?.row.diaQual ?? '') ?? []
  return Boolean(from) && od >= Number(from)
}

/** "6 and 1–4" is 6, 1, 2, 3 and 4. The FM1 to FM6 of ISO 9606 are other groups. */
export function fNosIn(text: string | undefined): string[] {
  return [
    ...(text ?? '').replace(/FM ?\d(?: ?[-–] ?(?:FM ?)?\d)?/gi, '').matchAll(/(\d{1,2})(?:\s*[-–]\s*(\d{1,2}))?/g),
  ].flatMap(([, from, to = from]) =>
    Array.from({ length: Math.max(1, Number(to) - Number(from) + 1) }, (_, at) => String(Number(from) + at)),
  )
}
