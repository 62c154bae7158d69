// Tells the limits of a standard, printed beside the results, from the results.

const LIMIT_WORDS =
  'max|min|maximum|minimum|limits?|required|requirements?|specified|specification|spec|standard|norm|soll|sollwert|grenzwerte?|anforderung|anforderungen|vorgabe'

const FIRST_WORD = new RegExp(String.raw`^[([]?(?:${LIMIT_WORDS})(?![\p{L}\d])`, 'iu')

/** "Max. 0.30", "Required yield strength 35 ksi" */
export const startsWithLimit = (text: string): boolean => FIRST_WORD.test(text)

/** A row of a table that belongs to no heat; "A106 Gr B max" is one too. */
export const isLimitRow = (text: string): boolean => startsWithLimit(text) || /\b(?:max|min)\b/i.test(text)

/** "Yield strength (min. 35 ksi) 52 ksi" without what stands in the way of 52. */
export const withoutLimits = (text: string): string =>
  text.replace(PREFIXED, ' ').replace(SUFFIXED, ' ').replace(/\s+/g, ' ').trim()

const UNIT = '(?:psi|ksi|mpa|n/mm[2²]?|%)'
const PREFIXED = new RegExp(
  String.raw`(?<!\d ?${UNIT}? ?)\b(?:max|min)(?:imum)?\b\.? ?:? ?\d[\d.,]* ?${UNIT}?(?!\w)`,
  'gi',
)
const SUFFIXED = new RegExp(String.raw`(?<![\d.,])\d[\d.,]* ?${UNIT}? ?(?:max|min)(?:imum)?\b(?=\.?(?:$|[),;]))`, 'gi')
