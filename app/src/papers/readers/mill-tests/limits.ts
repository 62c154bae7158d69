// Tells the limits of a standard, printed beside the results, from the results.
import { namesAbroad } from '../../../trade/languages/in-english.ts'

const REQUIRED = namesAbroad('required')
const LIMIT_WORDS = `max|min|m[aá]xi?|m[ií]ni?|maximum|minimum|limits?|required|requirements?|specified|specification|spec|standard|${REQUIRED}`

const FIRST_WORD = new RegExp(String.raw`^[([]?(?:${LIMIT_WORDS})(?![\p{L}\d])`, 'iu')

const LIMIT_WORD = new RegExp(String.raw`(?<!\p{L})(?:${LIMIT_WORDS})(?![\p{L}\d])`, 'iu')

/** The heading of a column: "Specified max", "Yield (min)" */
export const namesLimit = (heading: string): boolean => LIMIT_WORD.test(heading)

/** "K7781   Specified   0.37-0.49": a row can name its heat and hold what the standard asks. */
export const isLimitOfHeat = (cells: readonly { s: string }[]): boolean =>
  cells.slice(0, 5).some(({ s }) => LIMIT_ALONE.test(s))

/** "Norm." beside a heat is how it was delivered: normalized. */
const LIMIT_ALONE = new RegExp(
  String.raw`^[([]?(?!norm\b)(?:(?:max|min)(?:imum)?|specified|required|req['’]?d?|requirements?|limits?|spec|${REQUIRED})(?: ?(?:max|min|values?|limits?|range))?[.:)\]]*$`,
  'i',
)

/** "Max. 0.30", "Required yield strength 35 ksi" */
export const startsWithLimit = (text: string): boolean => FIRST_WORD.test(text)

/**
 * A row of a table that belongs to no heat; "A106 Gr B max" and "Std  ≤0.035  ≤1.00" are some too. All limits in one
 * cell, "≥345 / ≥22", stand beside results.
 */
export const isLimitRow = ({ text, cells }: { text: string; cells: readonly { s: string }[] }): boolean =>
  startsWithLimit(text) ||
  /\b(?:max|min)\b/i.test(text) ||
  (/[≤≥].*[≤≥]/.test(text) && (cells.length < 3 || cells.filter(({ s }) => /[≤≥]/.test(s)).length > 1))

/** "A106 GR.B   0.30   1.06": in a table of analyses, what the standard allows. */
export const startsWithSpec = (text: string): boolean => /^(?:(?:astm|asme|api|din|en)\b|s?a[ -]?\d{2,3}\b)/i.test(text)

/** "Actual", "Observed value" */
export const namesResult = (heading: string): boolean => RESULT.test(heading)

const RESULT = new RegExp(
  String.raw`^(?:act|actual|observed|obtained|measured|(?:test )?(?:results?|values?)|${namesAbroad('actual')})(?!\p{L})`,
  'iu',
)

/** Whether a line heads columns of limits beside columns of results. */
export const headsBoth = (headings: string[]): boolean => headings.some(namesResult) && headings.some(namesLimit)

/** "Yield strength (min. 35 ksi) 52 ksi" without what stands in the way of 52. */
export const withoutLimits = (text: string): string =>
  text.replace(PREFIXED, ' ').replace(SUFFIXED, ' ').replace(/\s+/g, ' ').trim()

const UNIT = '(?:psi|ksi|mpa|n/mm[2²]?|%)'
const PREFIXED = new RegExp(
  String.raw`(?<!\d ?${UNIT}? ?)\b(?:max|min)(?:imum)?\b\.? ?:? ?\d[\d.,]* ?${UNIT}?(?!\w)`,
  'gi',
)
const SUFFIXED = new RegExp(String.raw`(?<![\d.,])\d[\d.,]* ?${UNIT}? ?(?:max|min)(?:imum)?\b(?=\.?(?:$|[),;]))`, 'gi')
