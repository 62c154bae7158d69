// Tells what a table cell holds: a number, a date, a column label, a unit or a code such as W-12.

/** White space folded to single blanks, none at the ends. */
export function fold(text: unknown): string {
  const value = String(text ?? '')
  // Most cells have nothing to fold, and a log has a million of them.
  return /[^\S ]|^ | $| {2}/.test(value) ? value.replace(/\s+/g, ' ').trim() : value
}

/** Also with a sign, a dollar or per cent mark: "<0.005", "1,200", "3/4", "12%". */
export const isNum = (text: string): boolean => /^[<>~±+-]?\$?[\d.,/]+%?$/.test(fold(text))

export const isDate = (text: string): boolean =>
  /^(?:\d{1,4}[-/.]\d{1,2}[-/.]\d{2,4}|\d{1,2}[ -][a-z]{3,9}[ -]\d{2,4})$/i.test(fold(text)) ||
  IN_WORDS.test(fold(text))

/** "7th April 2026", "March 6, 2026"; but "Jan 2026" heads a column. */
const MONTH = '(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*\\.?'
const IN_WORDS = new RegExp(`^(?:\\d{1,2}(?:st|nd|rd|th) ${MONTH}|${MONTH} \\d{1,2}(?:st|nd|rd|th)?),? \\d{4}$`, 'i')

/** "22. Weld ID", "19 - Weld" */
export const withoutItem = (label: string): string => label.replace(/^\d{1,2}(?:\.| [-–]) (?=\p{L}{2})/u, '')

/** "26 Joint   27 Stamp   28 Film": the fields of some forms are numbered. */
export const areNumbered = (labels: readonly string[]): boolean => {
  const numbers = labels.map(label => Number(/^(\d{1,2}) \p{L}{2}/u.exec(label)?.[1]))
  return numbers.length > 2 && numbers.every((number, at) => number === numbers[0]! + at)
}

/** A short text that can stand over a column. */
export function labelish(text: string): boolean {
  const label = withoutItem(fold(text))
  const isCode = /^[A-Z]{0,4}[-#]?\d{2,}[A-Z]?$/.test(label)
  const isPair = /: ?\S/.test(label)
  // "1st   2nd   3rd", "1st six months"
  const isCounted = /^\d{1,2}(?:st|nd|rd|th)(?: [a-z]|$)/i.test(label)
  return (
    label.length <= 32 &&
    /\p{L}/u.test(label) &&
    (isCounted || !/^\d/.test(label)) &&
    !isCode &&
    !isPair &&
    !isDate(label)
  )
}

/** The line of units that many headers end with. */
export const isUnit = (text: string): boolean =>
  /^(?:\(.*\)$|\[.*\]$|%|(?:psi|ksi|mpa|n\/mm2?|in\.?|mm|ft|deg|[°º][cf]|hr[bc]|hb|hv|j|ft-?lbs?)(?!\w|-\w))/i.test(
    fold(text),
  )

/** "BM 1", "HAZ 2" and "WM" are places of a hardness reading. */
const ZONE = /^(?:b\.?m|p\.?m|w\.?m|haz)\.?[ -]?\d$/i

/** A word with a digit, such as W-1, "W 12", LOM-ISO-001 or K207: it names a thing, so its line is data and no header. */
export function isName(text: string): boolean {
  const word = fold(text)
  const isMonth = /^(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*[-.'’/ ]*\d+$/i.test(word)
  return /^(?:[A-Z]{1,3} )?(?=\S*\d)\S+$/.test(word) && !isMonth && !isUnit(word) && !ZONE.test(word)
}

/** What is written or ticked in a row, though it has the look of a label: X, A, ACC, Not acceptable. */
export const isAnswer = (text: string): boolean =>
  /^(?:[a-z✓✔√]|(?:not |non[- ]?|un)?acc[a-z]*\.?|rej[a-z]*\.?|repair|pass|fail|ok|none|nil)$/i.test(fold(text))

/** Repeats what stands above it, in the signs and words of several countries. */
export const isDitto = (text: string): boolean =>
  /^(?:["”″“„〃々↓]|''|,,|- ?["”″〃] ?-|-{0,3} ?do\.? ?-{0,3}|ditto|[ií]dem|dto\.?|同上)$/i.test(fold(text))
