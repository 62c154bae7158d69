// The values of a form: lengths in inches, temperatures in °F, numbers of base
// and filler metals, classifications, and the form's own numbers.

export type Length = number | 'Unlimited'

const MIXED = /(\d{1,9})(?:\s+|-)(\d{1,9})\s*\/\s*(\d{1,9})/
const FRACTION = /(\d{1,9})\s*\/\s*(\d{1,9})/
const DECIMAL = /\d{0,9}\.\d{1,9}|\d{1,9}/
const LENGTH = new RegExp(`(?<!\\d)(?:${MIXED.source}|${FRACTION.source}|(${DECIMAL.source}))`)
/** Also behind the other end of a range: in "3 to 25 mm" both are millimetres. */
const MILLIMETRES = /^\s*(?:(?:to|thru|through|[-–])\s*[\d.,]{1,12}\s*)?mm/i

/** The first length in the text in inches, to four places; a number without a unit is in inches. */
export function parseLength(value: unknown): Length | null {
  const text = String(value ?? '')
    .trim()
    .replace(/(?<=\d),(?=\d)/g, '.')
  if (/unlimit|max(?:imum)?\.?\s+to\s+be\s+welded|no\s+limit|^max(?:imum)?\.?$/i.test(text)) return 'Unlimited'
  const found = LENGTH.exec(text)
  if (!found) return null
  const [all, whole, part, of, numerator, denominator, decimal] = found
  const number = whole
    ? Number(whole) + Number(part) / Number(of)
    : numerator
      ? Number(numerator) / Number(denominator)
      : Number(decimal)
  const inches = MILLIMETRES.test(text.slice(found.index + all.length)) ? number / 25.4 : number
  return Number.isFinite(inches) ? Math.round(inches * 1e4) / 1e4 : null
}

export const lengthText = (value: unknown): string => String(parseLength(value) ?? '')

/** The first temperature in °F; only a unit right after the number counts. "Per Table 5.8" gives none. */
export function tempF(text: unknown): string {
  if (/^\D*\b(?:per|see|table|note|fig)\b/i.test(String(text ?? ''))) return ''
  // Print and OCR give the degree sign as º, ', * or a small o.
  const found = /(-?\d{1,6}(?:\.\d{1,6})?)\s*(?:[°º˚'’*]|deg\.?|o(?=\s?[CF]))?\s*(?:([CF])(?!\w))?/i.exec(
    String(text ?? ''),
  )
  if (!found) return ''
  const degrees = Number(found[1])
  return String(found[2]?.toUpperCase() === 'C' ? Math.round((degrees * 9) / 5 + 32) : degrees)
}

const unique = (items: string[]): string => [...new Set(items)].join(', ')

/** The numbers that carry the letter's label: "P-No. 3 to P-No. 11" is "3, 11". */
export function numList(text: unknown, letter: 'P' | 'F'): string {
  const label = `(?<!\\w|[a-z]-)${letter}[- ]?(?:No\\.?|Numbers?|Nos\\.?)?(?:\\(s\\))?\\s*[:-]?\\s*`
  const numbers = new RegExp(`${label}(\\d{1,2}[a-z]?)(?!\\w)`, 'gi')
  return unique([...String(text ?? '').matchAll(numbers)].map(found => found[1]!.toUpperCase()))
}

/** Every number of one or two digits, from a text that is known to hold nothing else: "F-5/F-3" is "5, 3". */
export const bareList = (text: unknown): string =>
  unique(String(text ?? '').match(/(?<!\d)\d{1,2}(?!\d)[a-z]?/gi) ?? [])

/** F-numbers of a performance test, which often qualifies for several: "F6 / F1 thru F4" is "6" and "1–4". */
export const fNumberRanges = (text: string): string[] =>
  [...text.matchAll(/(?<!\d)(\d{1,2})(?:\s*(?:-|–|\.\.|to|thru|through)\s*F?-?(\d{1,2}))?(?!\d)/gi)].map(
    ([, from, to]) => (to ? `${from}–${to}` : from!),
  )

/** Filler metal classifications such as ER70S-6 and E7018; the standards print them in capitals. */
export const awsClasses = (text: unknown): string[] => {
  const found = String(text ?? '').match(/\bE[RC]?(?:\d{2,4}|Ni|Cu|Fe)[A-Za-z0-9]*(?:-[A-Za-z0-9]+)*/g) ?? []
  return [...new Set(found)].filter(name => /\d/.test(name) && !/^E\d\d?$/.test(name))
}

/** A form's own number without the next label, which the text may have joined to it: "WPS-101Date". */
export function cleanId(id: string): string {
  const rest = id.replace(/(?:Date|Revision|Rev|By|Type|Supporting|Test|Welder|Process)$/i, '')
  // The stamp JBY is no J.
  const isJoined = rest === '' || /\d/.test(rest)
  return (isJoined ? rest : id).replace(/[.,;:]+$/, '').trim()
}

/** "Lastname, Firstname" in speaking order. */
export const firstLast = (name: string): string =>
  name.trim().replace(/^([\p{L}'’.-]+(?:\s+[\p{L}'’.-]+)?)\s*,\s*([\p{L}'’.-]+(?:\s+[\p{L}'’.-]+)*)$/u, '$2 $1')
