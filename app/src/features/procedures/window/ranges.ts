// How qualified ranges read on the screen and on paper.
import { fmtIn } from '../../../trade/measures.ts'
import type { PqrRanges } from '../common/pqr-ranges.ts'

/** "0.188" to 0.864"", or the group's own words. */
export const baseText = (base: PqrRanges['base']): string =>
  base ? (base.text ?? `${fmtIn(base.min)} to ${fmtIn(base.max).toLowerCase()}`) : ''

/** A number in the unit of its field; nothing is added to "100 °C" or "50 min". */
export const withUnit = (value: string | undefined, unit: string): string =>
  /\d\s*$/.test(value ?? '') ? `${value}${unit}` : (value ?? '')
