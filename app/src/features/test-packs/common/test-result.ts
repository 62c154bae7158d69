// Whether a pack was tested as high and as long as its code asks, and whether the test still speaks for its welds.
import { validDate } from '../../../base/kernel/common/days.ts'
import { leastText, minutes, psig, psigText } from '../../../trade/pressures.ts'
import type { TestRequirement } from '../../../trade/test-pressures.ts'
import { lastRepair } from '../../heat-treatment/common/heat-treatment.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { TestPackRecord } from './records.ts'

/** What is lost where 24 bar are compared with 1.5 × 16 bar. */
const TRACE = 0.001

/** "below the 225 psig minimum". Without a pressure on record the pack was tested at none. */
export function pressureProblem(
  { testPressure, design }: TestPackRecord,
  required: TestRequirement | undefined,
): string | undefined {
  if (!required || (psig(testPressure) ?? 0) + TRACE >= required.least) return undefined
  return `below the ${leastText(required.least, design)} minimum`
}

/** In sentences. Whoever accepts the test all the same is asked first. */
export function testShortfalls(pack: TestPackRecord, required: TestRequirement | undefined): string[] {
  if (!required) return []
  const problem = pressureProblem(pack, required)
  const held = minutes(pack.holdMin) ?? 0
  return [
    ...(problem ? [`The pressure held (${psigText(pack.testPressure)}) is ${problem}.`] : []),
    ...(held < required.holdMin ? [`It was held for ${held} minutes instead of ${required.holdMin}.`] : []),
  ]
}

/**
 * What is welded or repaired after its test is tested again (ASME B31.3, 345.2.6), but for the tie-ins that close
 * tested pipe: those are examined instead. Whoever accepted the pack since knew of it.
 */
export function changedSinceTest(
  { result, testDate = '', acceptedDate = '' }: TestPackRecord,
  welds: readonly WeldRecord[],
): WeldRecord[] {
  if (result !== 'Pass' || !validDate(testDate)) return []
  const known = acceptedDate > testDate ? acceptedDate : testDate
  const isNew = ({ weldDate = '', tieIn }: WeldRecord) => !tieIn && weldDate > known && validDate(weldDate)
  return welds.filter(weld => isNew(weld) || lastRepair(weld) > known)
}
