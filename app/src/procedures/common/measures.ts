// Lengths and temperatures on procedures: typed in many ways, compared in inches and °F.
import { parseLength, tempF } from '../../readers/forms/values.ts'
import { spellFractions } from '../../welding/common/pipe-sizes.ts'
import { isSchedule, num, r3 } from '../../welding/common/typed-values.ts'

/** 0.432, 3/8, 1-1/2", 11 mm; "Unlimited" has no end. A schedule is no length: "sch 80" must not count as 80 inches. */
export function inches(typed = ''): number | undefined {
  if (isSchedule(typed) || /\bsch/i.test(typed)) return undefined
  const length = parseLength(spellFractions(typed))
  return length === 'Unlimited' ? Infinity : (length ?? undefined)
}

export function fmtIn(length: number | undefined): string {
  if (length === undefined) return ''
  return length === Infinity ? 'Unlimited' : `${r3(length)}"`
}

/** "300", "300°F", "150 °C" */
export const fahrenheit = (typed: string | undefined): number | undefined => num(tempF(typed))
