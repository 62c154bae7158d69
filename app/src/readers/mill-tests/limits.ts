// Tells the limits of a standard, printed beside the results, from the results.
import type { LayoutLine } from '../document.ts'
import { placesUnder, type TableLine, tableLine } from './row-places.ts'

const LIMIT_WORDS =
  'max|min|maximum|minimum|limits?|required|requirements?|specified|specification|spec|standard|norm|soll|sollwert|grenzwerte?|anforderung|anforderungen|vorgabe'

const FIRST_WORD = new RegExp(String.raw`^[([]?(?:${LIMIT_WORDS})(?![\p{L}\d])`, 'iu')

const LIMIT_HEADING = new RegExp(String.raw`(?<!\p{L})(?:${LIMIT_WORDS})(?![\p{L}\d])`, 'iu')

/** "Max. 0.30", "Required yield strength 35 ksi" */
export const startsWithLimit = (text: string): boolean => FIRST_WORD.test(text)

/** A row of a table that belongs to no heat; "A106 Gr B max" is one too. */
export const isLimitRow = (text: string): boolean => startsWithLimit(text) || /\b(?:max|min)\b/i.test(text)

/** "A106 GR.B   0.30   1.06": in a table of analyses, what the standard allows. */
export const startsWithSpec = (text: string): boolean => /^(?:(?:astm|asme|api|din|en)\b|s?a[ -]?\d{2,3}\b)/i.test(text)

const RESULT_HEADING = /^(?:actual|observed|obtained|measured|results?|test results?|istwert|ist)\b/i

/**
 * The lines of a list without what stands under "Min", "Max" or "Specified" beside a column of results:
 * otherwise the strength that the standard asks for could pass as that of the steel.
 */
export function withoutLimitColumns(lines: readonly LayoutLine[]): string[] {
  let head: TableLine | undefined
  return lines.map(tableLine).map(row => {
    const has = (heading: RegExp) => row.cells.some(cell => heading.test(cell.s))
    if (has(RESULT_HEADING) && has(LIMIT_HEADING) && !has(/\d/)) head = row
    if (!head || row.cells.length < 2) return row.text
    const places = placesUnder(head, row)
    const results = row.cells.filter((_, at) =>
      places ? !LIMIT_HEADING.test(head?.cells[places[at]!]?.s ?? '') : at === 0,
    )
    return results.length < row.cells.length ? results.map(cell => cell.s).join(' ') : row.text
  })
}

/** "Yield strength (min. 35 ksi) 52 ksi" without what stands in the way of 52. */
export const withoutLimits = (text: string): string =>
  text.replace(PREFIXED, ' ').replace(SUFFIXED, ' ').replace(/\s+/g, ' ').trim()

const UNIT = '(?:psi|ksi|mpa|n/mm[2²]?|%)'
const PREFIXED = new RegExp(
  String.raw`(?<!\d ?${UNIT}? ?)\b(?:max|min)(?:imum)?\b\.? ?:? ?\d[\d.,]* ?${UNIT}?(?!\w)`,
  'gi',
)
const SUFFIXED = new RegExp(String.raw`(?<![\d.,])\d[\d.,]* ?${UNIT}? ?(?:max|min)(?:imum)?\b(?=\.?(?:$|[),;]))`, 'gi')
