// The values of a form: temperatures in °F, numbers of base and filler metals, classifications, and the form's own
// numbers.

import { withoutAccents } from '../base/kernel/common/text.ts'

/** Print and OCR give the degree sign as º, ', * or a small o. */
const DEGREES =
  /(?<![\d.,/]|[a-z]-?)(-?\d{1,6}(?:\.\d{1,6})?)(?![\d/]|[.,]\d)\s*(?:[°º˚'’*]+|deg(?:rees?)?\.?|o(?=\s?[CF]))?\s*(?:([CF])(?![a-z])|(celsius|centigrade)|(fahrenheit))?/i
/** Another word right after the number makes it something else: "3 layers", "16 mm". */
const NO_TEMPERATURE =
  /^\s*(?:["”″%]|(?!(?:min(?:imum)?|max(?:imum)?|or|and|up|to|thru|through|if|for|unless|when|above|below|prior|per|see|is|with|as|on|in|at|preferred|required|ambient|interpass)\b)[a-z]{2})/i

/** The first temperature in °F; only a unit right after the number counts. "Per Table 5.8" gives none. */
export function tempF(text: unknown): string {
  const written = String(text ?? '')
  if (/^\D*\b(?:per|see|table|note|fig)\b/i.test(written)) return ''
  const found = DEGREES.exec(written)
  if (!found) return ''
  const [, degrees, unit, celsius, fahrenheit] = found
  const isBare = !unit && !celsius && !fahrenheit
  if (isBare && NO_TEMPERATURE.test(written.slice(found.index + found[0].length))) return ''
  const isCelsius = celsius !== undefined || unit?.toUpperCase() === 'C'
  return String(isCelsius ? Math.round((Number(degrees) * 9) / 5 + 32) : Number(degrees))
}

const unique = (items: string[]): string => [...new Set(items)].join(', ')

/** The numbers that carry the letter's label: "P-No. 3 to P-No. 11, 5B or 4" is "3, 11, 5B, 4". */
export function numList(text: unknown, letter: 'P' | 'F'): string {
  const label = `(?<!\\w|[a-z]-)${letter}[- ]?(?:No\\.?|Numbers?|Nos\\.?)?(?:\\(s\\))?(?: ?[:#-])? ?`
  const number = '\\d{1,2}[a-z]?(?!\\w|[./]\\d| ?(?:mm|in)\\b| ?["”″])'
  const list = new RegExp(
    `${label}(\\d{1,2}[a-z]?(?!\\w)(?: ?(?:,|&|/|\\bor\\b|\\band\\b)[ ,]*(?:or |and )?${number})*)`,
    'gi',
  )
  const lists = Array.from(
    String(text ?? '')
      .replace(/\s+/g, ' ')
      .matchAll(list),
    found => found[1]!.toUpperCase(),
  )
  return unique(lists.flatMap(found => found.match(/\d{1,2}[A-Z]?/g) ?? []))
}

/** Every number of one or two digits, from a text that is known to hold nothing else: "F-5/F-3" is "5, 3". */
export const bareList = (text: unknown): string =>
  unique(String(text ?? '').match(/(?<!\d)\d{1,2}(?!\d)[a-z]?/gi) ?? [])

/** F-numbers of a performance test, which often qualifies for several: "F6 / F1 thru F4" is "6" and "1–4". */
export const fNumberRanges = (text: string): string[] =>
  [...text.matchAll(/(?<!\d)(\d{1,2})(?:\s*(?:-|–|\.\.|to|thru|through)\s*F?-?(\d{1,2}))?(?!\d)/gi)].map(
    ([, from, to]) => (to ? `${from}–${to}` : from!),
  )

const CLASSES =
  /\bE[RC]?(?:(?:[- ](?=\d{4}(?!\d)|\d{2,3}[A-Z]|\d{3}(?!\d)))?\d{2,4}|Ni|Cu|Fe|Ti)[A-Za-z0-9]*(?:-[A-Za-z0-9]+)*(?: (?:Nb|Mo|L)\b)?|\bE[ALMH]\d{1,2}[A-Z]{0,2}\b/g

/** Filler metal classifications such as ER70S-6, E 7018 and EM12K; the standards print them in capitals. */
export const awsClasses = (text: unknown): string[] => {
  // Text may run together: "ER70S-6F-No. 6".
  const found =
    String(text ?? '')
      .replace(/(?<=\d)(?=F-?No)/g, ' ')
      .match(CLASSES) ?? []
  const names = found.map(name => name.replace(/^(E[RC]?)[- ]/, '$1').replace(' ', ''))
  return [...new Set(names)].filter(name => /\d|^ER?(?:Cu|Ni)[A-Z]/.test(name) && !/^E\d\d?$/.test(name))
}

/** A form's own number without the next label, which the text may have joined to it: "WPS-101Date". */
export function cleanId(id: string): string {
  const rest = id.replace(/(?:Date|Revision|Rev|By|Type|Supporting|Test|Welder|Process)$/i, '')
  // The stamp JBY is no J.
  const isJoined = rest === '' || /\d/.test(rest)
  return (isJoined ? rest : id).replace(/(?<![.,;:])[.,;:]+$/, '').trim()
}

/** "Lastname, Firstname" in speaking order. */
export const firstLast = (name: string): string =>
  name.trim().replace(/^([\p{L}'’.-]+(?:\s+[\p{L}'’.-]+)?)\s*,\s*([\p{L}'’.-]+(?:\s+[\p{L}'’.-]+)*)$/u, '$2 $1')

/**
 * Whether two names can be one person's: "Md. Rafiq" and "Mohammed Rafik" can, as long as one word begins alike.
 * Where a name is missing, nobody can tell.
 */
export function mayBeOnePerson(name: string, other: string): boolean {
  const [beginnings, others] = [name, other].map(text =>
    (
      withoutAccents(text)
        .toUpperCase()
        .match(/[^\s.,"'’()]{2,}/g) ?? []
    ).map(word => word.slice(0, 3)),
  ) as [string[], string[]]
  return beginnings.length === 0 || others.length === 0 || beginnings.some(word => others.includes(word))
}
