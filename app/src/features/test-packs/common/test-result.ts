// Whether a pack was tested as high and as long as its code asks.
import { isOtherUnit, minutes, psig, psigText } from '../../../trade/pressures.ts'
import type { TestRequirement } from '../../../trade/test-pressures.ts'
import type { TestPackRecord } from './records.ts'

/** "below the 225 psig minimum". Without a pressure on record the pack was tested at none. */
export function pressureProblem(
  { testPressure }: TestPackRecord,
  required: TestRequirement | undefined,
): string | undefined {
  if (!required || (psig(testPressure) ?? 0) >= required.least) return undefined
  return `${isOtherUnit(testPressure) ? 'not comparable with' : 'below'} the ${required.pressure} psig minimum`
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
