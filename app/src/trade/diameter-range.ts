// Reads the "diameter qualified" text of a WPS or a welder's test record into outside
// diameters in inches: "2-7/8 in. OD and over", "DN 50 - 100", "1.0 min", "All".
// A text that cannot be read gives no range, and welds are not tested against it.
import { inchesOf, lengthPattern, lengthsOf, MM_PER_INCH, plain, statesNothing } from './lengths.ts'
import { npsOf, odOf } from './nominal-sizes.ts'
import { fmtOd } from './pipe-sizes.ts'

export interface DiameterRange {
  min: number
  /** Infinity when there is no upper end. */
  max: number
  /** As written. */
  text: string
}

/** Two readings of one pipe may differ by this much. */
const TOLERANCE = 0.005

export function diaRange(written: string | undefined): DiameterRange | undefined {
  const text = String(written ?? '').trim()
  if (statesNothing(text)) return undefined
  const bounds = readBounds(inPlainWords(text))
  return bounds && { ...(isMetric(text, bounds) ? inMillimetres(bounds) : bounds), text }
}

/** "≥ 57" is no 57 inches, nor are "≥ 21,3" and "57 - 228". But "16 to 42" are pipelines. */
const isMetric = (text: string, { min, max }: Bounds): boolean =>
  !WITH_UNIT.test(text) && (max === Infinity ? min > (Number.isInteger(min) ? 24 : 13) : max > 80)

const WITH_UNIT = /["”″]|(?<![a-z])(?:mm|in(?:s|ch(?:es)?)?|N\.?P\.?[SD]|DN|N\.?B|nominal)(?![a-z])/i

const inMillimetres = ({ min, max }: Bounds): Bounds => ({
  min: ofPipe(min / MM_PER_INCH),
  max: ofPipe(max / MM_PER_INCH),
})

/** European pipe of 33.7 mm is an NPS 1, of 1.315 in., in the weld log. */
function ofPipe(od: number): number {
  const standard = odOf(npsOf(od)) ?? od
  return Math.abs(standard - od) > TOLERANCE ? standard : Math.round(od * 1e4) / 1e4
}

export function inRange(od: number | undefined, range: DiameterRange | undefined): boolean {
  if (!range || od === undefined) return true
  return range.min - TOLERANCE <= od && od <= range.max + TOLERANCE
}

export function rangeText(range: DiameterRange | undefined): string {
  if (!range) return ''
  const { min, max } = range
  if (max < Infinity) return `${fmtOd(min)}"–${fmtOd(max)}" OD`
  return min > 0 ? `${fmtOd(min)}" OD and over` : 'All diameters'
}

type Bounds = Pick<DiameterRange, 'min' | 'max'>

const from = (min: number): Bounds => ({ min, max: Infinity })
const upTo = (max: number): Bounds => ({ min: 0, max })
const between = (a: number, b: number): Bounds => ({ min: Math.min(a, b), max: Math.max(a, b) })

const RANGE = lengthPattern(
  'LENGTH ?(?:(?:to|thru|through|–|—|-|~)(?: less than| under)?|(?:and )?(?:up to|under|less than)) ?' +
    '(?:LENGTH|(?:unlimited|no limit|any|max(?:imum)?\\.?(?: to be welded)?)(?!\\w))',
)
const UPPER = lengthPattern(
  '(?:\\b(?:up to|max(?:imum)?\\.?|under|below|less than)|<) ?LENGTH' +
    '|LENGTH ?(?:max(?:imum)?|and (?:under|smaller|less)|or (?:less|smaller))\\b',
)
const LOWER = lengthPattern(
  '(?:\\b(?:min(?:imum)?\\.?|over|above|greater than|from)|>) ?LENGTH' +
    '|LENGTH ?(?:(?:min(?:imum)?|(?:and|&|or) (?:over|larger|greater|above|up))\\b|\\+)',
)
const SINGLE = lengthPattern('^LENGTH$')

function readBounds(text: string): Bounds | undefined {
  const lengths = (...written: (string | undefined)[]) => outsideDiameters(written, text)

  const range = RANGE.exec(text)
  if (range) {
    const [start, end] = lengths(range[1], range[2])
    if (start !== undefined && !range[2]) return from(start)
    if (start !== undefined && end !== undefined) return between(start, end)
  }

  const { upper, lower } = findLimits(text)
  const [max, min] = lengths(upper, lower)
  if (max !== undefined && min !== undefined) return min <= max ? { min, max } : undefined
  if (max !== undefined) return upTo(max)
  if (min !== undefined) return from(min)

  // The limit is the size of the test coupon, which the text does not state.
  if (/size welded/i.test(text)) return undefined
  const withoutPositions = text.replace(/\b[1-6][GF]\b/g, '')
  if (/\b(?:all|unlimited|no limit|any)\b/i.test(text) && !/\d/.test(withoutPositions)) return from(0)
  const [single] = lengths(SINGLE.exec(text)?.[1])
  return single === undefined ? undefined : from(single)
}

/** Signs and negations as the words that the patterns know. */
function inPlainWords(text: string): string {
  return (
    plain(text)
      // 25 ≤ D ≤ 114.3
      .replace(/(\d(?: ?mm)?) ?(?:≤|<=?) ?(?:D|Ø|O\.?D\.?) ?(?:≤|<=?) ?(?=\d)/gi, '$1 to ')
      .replace(/≥|>=|\bnot (?:less|smaller) than\b/gi, ' min ')
      .replace(/≤|<=|\bnot (?:over|above|more than|greater than|larger than|exceeding)\b/gi, ' max ')
      .replace(/\bnominal\b/gi, 'NPS')
      // '24" dia. and over'
      .replace(/\bdia(?:m(?:eters?)?)?\b\.?/gi, ' ')
      .replace(
        /\b(?:und (?:größer|darüber|mehr)|y mayor(?:es)?|en adelante|et plus|e oltre|i więcej)(?!\p{L})/giu,
        'and over',
      )
      // German records: from, up to, all.
      .replace(/\bab\b/gi, ' min ')
      .replace(/\bbis\b/gi, 'up to')
      .replace(/\balle\b/gi, 'all')
      .replace(/ +/g, ' ')
      .trim()
  )
}

/** The upper and the lower limit, each as written; a length that serves one cannot serve the other. */
function findLimits(text: string): { upper?: string; lower?: string } {
  const upper = UPPER.exec(text)
  const lower = LOWER.exec(text)
  if (!upper || !lower) return { upper: lengthOf(upper), lower: lengthOf(lower) }
  return upper.index < lower.index
    ? { upper: lengthOf(upper), lower: lengthOf(LOWER.exec(without(upper, text))) }
    : { upper: lengthOf(UPPER.exec(without(lower, text))), lower: lengthOf(lower) }
}

const lengthOf = (match: RegExpExecArray | null) => match?.[1] ?? match?.[2]

const without = (match: RegExpExecArray, text: string) => {
  const length = lengthOf(match) ?? ''
  const start = text.indexOf(length, match.index)
  return `${text.slice(0, start)} ${text.slice(start + length.length)}`
}

/** In inches, each in its place. "1 1/2 to 6 NPS" and "2 and over, NPS" are nominal sizes. */
function outsideDiameters(written: (string | undefined)[], text: string): (number | undefined)[] {
  const nominal = /\bNPS\b/i.test(text) && !/O\.?D/i.test(text)
  const lengths = lengthsOf(written.flatMap(length => (length ? (nominal ? `${length} NPS` : length) : [])))
  return written.map(length => {
    const next = length && lengths.shift()
    const od = next ? inchesOf(next) : undefined
    return next && next.unit === 'mm' && od !== undefined ? ofPipe(od) : od
  })
}
