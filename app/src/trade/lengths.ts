// Lengths as people write them: 2-7/8 in., 1½", 1.1/2, 0,375, 73 mm, NPS 2, DN 50, 50 NB. Whatever reads a size,
// a wall or a limit reads it here.
import { isOnlyDn, npsOfDn, odOf } from './nominal-sizes.ts'

export interface Length {
  /** In its own unit. */
  number: number
  /** NPS and DN name a pipe, whose outside diameter is another number. */
  unit?: 'in' | 'mm' | 'NPS' | 'DN'
  /** "2.875 OD" */
  isOutside: boolean
}

export const MM_PER_INCH = 25.4

/** A point may join the whole number to its fraction, too: 1.1/2. But 0.5/0.75 are two walls. */
const MIXED = String.raw`\d+(?: ?- ?| )\d+ ?/ ?\d+|[1-9]\d?\.(?:1/2|[13]/4|[1357]/8|1?[13579]/16)(?![\d.])`
const NUMBER = String.raw`(?:${MIXED}|\d+ ?/ ?\d+(?!\.)|\d+(?:\.\d+)?|\.\d+)`
const INCH = String.raw`(?:"|in(?:s|ch(?:es)?)?\b\.?)`
/** Nominal size, nominal bore, nominal pipe diameter. */
const NOMINAL = String.raw`(?:DN|NP[SD]|N\.?[BS])`

/** One length with its unit, in a text that `plain` has written. It has no groups. */
const LENGTH = String.raw`(?<![\d.,/])(?:\b${NOMINAL}\.? ?)?${NUMBER}(?: ?(?:mm|${INCH}))?(?: ?(?:O\.?D|${NOMINAL})\b\.?)?`

/** Between two lengths that are the ends of a range. */
const TO = '(?:to|thru|through|(?:and )?up to|[-–—÷~])'

/** Takes each LENGTH of the source whole or not at all, so that the hyphen of 2-7/8 is never that of a range. */
export function lengthPattern(source: string): RegExp {
  let group = 0
  return new RegExp(
    source.replaceAll('LENGTH', () => `(?=(${LENGTH}))\\${++group}`),
    'i',
  )
}

/** Fractions, decimal commas, inch marks and blanks in one way: "1½ ″" is 1 1/2 ". */
export const plain = (text: unknown): string =>
  withoutRepeats(
    String(text ?? '')
      .replace(/[¼-¾⅐-⅞]/g, sign => ` ${sign.normalize('NFKD')}`)
      .replaceAll('⁄', '/')
      .replace(/[″”“]|''/g, '"')
      .replace(/[～〜∼]/g, '~')
      .replace(/(?<=\d),(?=\d)/g, '.')
      .replace(/(?<=\d(?: ?mm)?) (?:[àa]|bis|do|at[eé]|hasta) (?=\d)/gi, ' to ')
      .replace(/\s+/g, ' ')
      .trim(),
  )

/** The same of the walls that a test qualifies, where "4.8 ≤ t ≤ 19.1" is 4.8 to 19.1. */
export const plainWalls = (text: unknown): string => plain(text).replace(/ ?[≤<]=? ?t ?[≤<]=? ?/i, ' to ')

/** The other unit often stands in brackets: "2 7/8 in. (73 mm) and over", "5 to 20 mm (0.197 to 0.787 in.)". */
const REPEATED = new RegExp(`(${LENGTH}) ?[([] ?(${LENGTH}(?: ?${TO} ?${LENGTH})?) ?[)\\]]`, 'gi')

/** A number without a unit has that of its brackets: "73 (2-7/8 in.)" is no 73 inches. */
const withoutRepeats = (text: string): string =>
  text.replace(REPEATED, (_, own: string, other: string) =>
    /[a-z"]/i.test(own) || !IN_INCHES.test(other) ? own : other,
  )

const LENGTHS = new RegExp(LENGTH, 'gi')
const JOINED = new RegExp(`^ ?(?:${TO}|[x×]) ?$`, 'i')

/** In the order written. */
export function lengthsIn(text: unknown): Length[] {
  const written = plain(text)
  const joined: string[][] = []
  let end = -1
  for (const { 0: length, index } of written.matchAll(LENGTHS)) {
    if (end >= 0 && JOINED.test(written.slice(end, index))) joined.at(-1)!.push(length)
    else joined.push([length])
    end = index + length.length
  }
  return joined.flatMap(lengthsOf)
}

const IN_INCHES = new RegExp(INCH, 'i')
const IN_NOMINAL_SIZES = new RegExp(`(?<![a-z])${NOMINAL}`, 'i')

/** Of texts that each are one LENGTH and belong together: in "3 to 25 mm" and "DN 100 x 50" one unit holds for both. */
export function lengthsOf(texts: readonly string[]): Length[] {
  const numbers = texts.map(text => numberOf(FIRST_NUMBER.exec(text)![0]))
  const unitOf = (text: string): Length['unit'] => {
    if (!IN_NOMINAL_SIZES.test(text)) return /mm/i.test(text) ? 'mm' : IN_INCHES.test(text) ? 'in' : undefined
    if (/DN|mm/i.test(text)) return 'DN'
    // "50 NB" is metric, since nobody makes such a pipe in inches.
    return !IN_INCHES.test(text) && !/NPS/i.test(text) && numbers.some(isOnlyDn) ? 'DN' : 'NPS'
  }
  const shared = texts.map(unitOf).find(Boolean)
  return texts.map((text, at) => {
    const isOutside = /O\.?D/i.test(text)
    return { number: numbers[at]!, unit: unitOf(text) ?? (isOutside ? undefined : shared), isOutside }
  })
}

const FIRST_NUMBER = new RegExp(NUMBER)

/** Also 11/2, an 1 1/2 whose blank was lost. */
function numberOf(written: string): number {
  if (!written.includes('/')) return Number(written)
  const parts = written.replace(/^\d+(?=[1357] ?\/ ?[248]$)/, '$& ').match(/\d+/g)!
  const [denominator = 1, numerator = 0, whole = 0] = parts.map(Number).reverse()
  return whole + numerator / denominator
}

/** The first number of a text, in whatever unit. */
export const numberIn = (text: unknown): number | undefined => lengthsIn(text)[0]?.number

/** In inches, to four places; of a nominal size the outside diameter, as far as there is one. */
export function inchesOf({ number, unit }: Length): number | undefined {
  if (unit === 'DN') return odOf(npsOfDn(number))
  const inches = unit === 'mm' ? number / MM_PER_INCH : unit === 'NPS' ? (odOf(number) ?? number) : number
  return Number.isFinite(inches) ? Math.round(inches * 1e4) / 1e4 : undefined
}

/** "sch 80", "40S", "XS", "XXH": the size of the pipe tells its wall. */
export const isSchedule = (thickness: string | undefined): boolean =>
  /^\s*(?:sch|std|xx?[sh]|\d{1,3}\s*s\s*$)/i.test(thickness ?? '')

const UNLIMITED = /unlimit|max(?:imum)?\.?\s+to\s+be\s+welded|no\s+limit|^\s*(?:max(?:imum)?\.?|all|any)\s*$/i

/** "sch 80", and "2T" of a coupon that the text does not tell. */
const NO_LENGTH = /\bsch|\d\s*t\b/i

/** The first length of a text in inches; "Unlimited" has no end. */
export function inches(text: string | undefined): number | undefined {
  if (UNLIMITED.test(text ?? '')) return Infinity
  const [first] = isSchedule(text) || NO_LENGTH.test(text ?? '') ? [] : lengthsIn(text)
  return first && inchesOf(first)
}

/** "N/A", "-": a field that is filled, and yet states no limit. */
export const statesNothing = (text: string | undefined): boolean =>
  /^\s*(?:|[-–—]+|n\W?a\W?|none)\s*$/i.test(text ?? '')

/** As a register keeps it; empty when there is none. */
export function lengthText(text: string | undefined): string {
  const length = inches(text)
  return length === Infinity ? 'Unlimited' : String(length ?? '')
}

/** "5 mm" and "Unlimited" say all by themselves. */
const hasNoUnit = (length: string): boolean => /\d/.test(length) && !/[a-z"]/i.test(length)

/** Of a wall, whose plain figures are inches. */
export const withInchMark = (wall = ''): string => (hasNoUnit(wall) ? `${wall}"` : wall)

/** The same where plain figures were typed as millimetres. */
export const withMm = (length: string): string => (hasNoUnit(length) ? `${length} mm` : length)

/** As it was typed, though walls are kept in thousandths of an inch: 0.126 is 3.2, 0.079 is 2, and 0.237 is 6.02. */
export function wallInMm(wall: number): string {
  const written = [0, 1, 2].map(places => (wall * MM_PER_INCH).toFixed(places))
  return written.find(mm => (Number(mm) / MM_PER_INCH).toFixed(3) === wall.toFixed(3)) ?? written.at(-1)!
}

/** Beside limits in millimetres a wall is written so, too. */
export const wallBeside = (wall: number | undefined, ...limits: (string | undefined)[]): string =>
  wall !== undefined && limits.some(limit => /mm/i.test(limit ?? '')) ? `${wallInMm(wall)} mm` : `${wall}"`
