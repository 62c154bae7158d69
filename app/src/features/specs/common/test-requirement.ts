// What a client asks of a hydrostatic test beyond its code: a higher pressure, or a longer hold.
import { psig } from '../../../trade/pressures.ts'
import type { PressureTest, TestRequirement } from '../../../trade/test-pressures.ts'
import type { KeyValues, ParsedSpec } from './records.ts'
import { differenceInWords, singleValue } from './single-value-fields.ts'

export function withClientTest(
  ofCode: TestRequirement,
  { type = '', design }: PressureTest,
  specs: readonly Pick<ParsedSpec, 'values'>[],
): TestRequirement {
  let required = ofCode
  for (const { values } of /^hydro|^$/i.test(type.trim()) ? specs : []) {
    const { at } = values
    const [factor, holdMinutes] = [askedOfAll(values, 'hydro'), askedOfAll(values, 'hold')]
    const least = Number((factor * (psig(design) ?? 0)).toFixed(6))
    const asked = [
      least > required.least && `${factor} × design pressure${clause(at.hydro)}`,
      holdMinutes > required.holdMin && `held at least ${holdMinutes} minutes${clause(at.hold)}`,
    ].filter(Boolean)
    if (asked.length === 0) continue
    required = {
      ...required,
      least: Math.max(least, required.least),
      pressure: Math.max(Math.ceil(least), required.pressure),
      holdMin: Math.max(holdMinutes, required.holdMin),
      ref: `${required.ref}; client specification: ${asked.join(', ')}`,
    }
  }
  return required
}

/** "8 hours in pipelines and 2 hours in stations": whether a pack is one or the other, its people know. */
function askedOfAll(values: KeyValues, at: 'hydro' | 'hold'): number {
  const value = singleValue(values, at) ?? 0
  return differenceInWords(values, at) ? Math.min(value, ...values.said![at]!.map(said => said.value)) : value
}

const clause = (number = ''): string => number && ` (§${number})`
