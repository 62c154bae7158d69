// Lengths and temperatures on procedures: typed in many ways, compared in inches and °F.
import { parseLength, tempF } from '../../readers/forms/values.ts'
import { num, r3 } from '../../welding/common/typed-values.ts'

/** 0.432, 3/8, 1-1/2", 11 mm; "Unlimited" has no end. */
export function inches(typed: string | undefined): number | undefined {
  const length = parseLength(typed)
  return length === 'Unlimited' ? Infinity : (length ?? undefined)
}

export function fmtIn(length: number | undefined): string {
  if (length === undefined) return ''
  return length === Infinity ? 'Unlimited' : `${r3(length)}"`
}

/** "300", "300°F", "150 °C" */
export const fahrenheit = (typed: string | undefined): number | undefined => num(tempF(typed))
