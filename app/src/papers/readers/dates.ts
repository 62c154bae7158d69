// Dates in report text, in any of the common written forms, as ISO day text.
import type { Day } from '../../base/kernel/common/records.ts'
import { LONG_MONTHS, monthNamed, SHORT_MONTHS } from '../../trade/languages/months.ts'

/** In English or German, whole or in its usual short form: "Marvin 5, 2025" is no day of March. */
const MONTH =
  '(jan(?:uary?)?|feb(?:ruary?)?|mar(?:ch)?|mär(?:z)?|mrz|apr(?:il)?|ma[iy]|jun[ei]?|jul[iy]?|aug(?:ust)?|sept?(?:ember)?|o[ck]t(?:ober)?|nov(?:ember)?|de[cz](?:ember)?)(?![a-z])\\.?'
const DAY = '(\\d{1,2})(?:st|nd|rd|th)?'

// None may start or end inside a longer run of digits: 2026-12-45 does not hold 26-12-45. A scan's "l4/03/2026"
// is not of the 4th, and "14/03/20l9" not of 2020.
const YEAR_FIRST =
  /(?<!\d)(\d{4})(?:[-/.]|(?<=(?:19|20)\d\d)\. | ?[年년] ?)(\d{1,2})(?:[-/.]|\. | ?[月월] ?)(\d{1,2})(?!\d)/
const YEAR_LAST = /(?<!\d|(?<![a-z])[lIO|])(\d{1,2})(\. |[-/.])(\d{1,2})\2(\d{4}(?!\d)|\d{2}(?![\w|]))/i
/** "5 Mar 10:30" gives a time and no year. */
const NO_TIME = '(?!\\d|:\\d)'
/** "2025-Jan-14" */
const YEAR_MONTH_DAY_SHORT = new RegExp(`(?<!\\d)((?:19|20)\\d\\d)[-/. ]${MONTH}[-/. ]${DAY}(?!\\d)`, 'i')
const DAY_MONTH_YEAR = new RegExp(`(?<!\\d)${DAY}[\\s./-]{0,2}${MONTH}[\\s,'’./-]*(\\d{4}|\\d{2})${NO_TIME}`, 'i')
/** "5 de mayo de 2025", "12-ene-2026" */
const DAY_MONTH_YEAR_ABROAD = new RegExp(
  `(?<!\\d)(\\d{1,2})[»”"]?(?:(?:\\.? ?|[./-]| de )(${LONG_MONTHS})(?:\\.? ?|[./-]| de(?:l? ))(\\d{4})|[./-](${SHORT_MONTHS})[./-]+(\\d{4}|\\d{2}))${NO_TIME}`,
  'i',
)
/** "2024. augusztus 21." */
const YEAR_MONTH_DAY = new RegExp(`(?<!\\d)((?:19|20)\\d\\d)\\.? (?:m\\. )?(${LONG_MONTHS}) (\\d{1,2})(?!\\d)`, 'i')
/** "2025. gada 17. jūlijs" */
const YEAR_DAY_MONTH = new RegExp(`(?<!\\d)((?:19|20)\\d\\d)\\. gada (\\d{1,2})\\. (${LONG_MONTHS})(?!\\p{L})`, 'iu')
const MONTH_DAY_YEAR = new RegExp(`(?<![a-z])${MONTH}[\\s,-]*${DAY}(?:,\\s*|[\\s.-]+)(\\d{4})(?!\\d)`, 'i')

/** Anything that a reader of the page would take for a date, whether `toISO` can read it or not. */
const DATE_LIKE = new RegExp(
  [
    YEAR_FIRST.source,
    /(?<!\d)(?:(?<![a-z])[lIO|])?\d{1,2}(?:[-/.]\d{1,2}[-/.]\d{2,4}|\. \d{1,2}\. \d{4})(?!\d)(?:[lIO|]\d)?/.source,
    `(?<!\\d)${DAY}[\\s./-]{0,2}${MONTH}[\\s,'’./-]*\\d{2,4}${NO_TIME}`,
    MONTH_DAY_YEAR.source,
    DAY_MONTH_YEAR_ABROAD.source,
    YEAR_MONTH_DAY.source,
    `(?<!\\d)(?:19|20)\\d\\d\\. gada \\d{1,2}\\. (?:${LONG_MONTHS})`,
    YEAR_MONTH_DAY_SHORT.source,
  ].join('|'),
  'i',
)

/** The first date in the text, or empty. With points the day stands first, with slashes and hyphens the month. */
export function toISO(value: unknown): Day {
  const text = String(value ?? '')
  return yearFirst(text) || yearLast(text) || withMonthWord(text)
}

/** The first thing that looks like a date, as written; hand it to `toISO`. */
export const dateLike = (text: string): string => DATE_LIKE.exec(text)?.[0] ?? ''

/** The text with a blank in place of whatever looks like a date, so that its numbers are taken for nothing else. */
export const withoutDates = (text: string): string => text.replace(new RegExp(DATE_LIKE, 'gi'), ' ')

function yearFirst(text: string): Day {
  const found = YEAR_FIRST.exec(text)
  return found ? isoDay(Number(found[1]), Number(found[2]), Number(found[3])) : ''
}

function yearLast(text: string): Day {
  const found = YEAR_LAST.exec(text)
  if (!found) return ''
  const first = Number(found[1])
  const second = Number(found[3])
  let [month, day] = found[2]!.startsWith('.') ? [second, first] : [first, second]
  if (month > 12 && day <= 12) [month, day] = [day, month]
  return isoDay(fullYear(found[4]!), month, day)
}

function withMonthWord(text: string): Day {
  const dayFirst = DAY_MONTH_YEAR.exec(text)
  if (dayFirst) return isoDay(fullYear(dayFirst[3]!), monthNumber(dayFirst[2]!), Number(dayFirst[1]))
  const monthFirst = MONTH_DAY_YEAR.exec(text)
  if (monthFirst) return isoDay(Number(monthFirst[3]), monthNumber(monthFirst[1]!), Number(monthFirst[2]))
  const [, day, long, year, short, shortYear] = DAY_MONTH_YEAR_ABROAD.exec(text) ?? []
  if (day) return isoDay(fullYear(year ?? shortYear!), monthNumber(long ?? short!), Number(day))
  const [, own, dayOfMonth, name] = YEAR_DAY_MONTH.exec(text) ?? []
  if (own) return isoDay(Number(own), monthNumber(name!), Number(dayOfMonth))
  const yearFirst = YEAR_MONTH_DAY.exec(text) ?? YEAR_MONTH_DAY_SHORT.exec(text)
  return yearFirst ? isoDay(Number(yearFirst[1]), monthNumber(yearFirst[2]!), Number(yearFirst[3])) : ''
}

const monthNumber = (word: string): number => monthNamed(word) ?? 0

/** Records of the last century are still in use: 3/14/98 is of 1998. */
export function fullYear(written: string): number {
  const year = Number(written)
  return written.length > 2 ? year : year < 70 ? 2000 + year : 1900 + year
}

/** Spreadsheets count days from 30 December 1899. */
export const serialDay = (days: number): Day =>
  new Date(Date.UTC(1899, 11, 30 + Math.floor(days))).toISOString().slice(0, 10)

/** Empty when the calendar has no such day. */
function isoDay(year: number, month: number, day: number): Day {
  // "SR-6-44-0016" is a document's number.
  if (year < 1900 || year > 2200 || month < 1 || month > 12 || day < 1) return ''
  const written = [String(year).padStart(4, '0'), String(month).padStart(2, '0'), String(day).padStart(2, '0')].join(
    '-',
  )
  return written <= lastDayOf(year, month) ? written : ''
}

export const lastDayOf = (year: number, month: number): Day =>
  new Date(Date.UTC(year, month, 0)).toISOString().slice(0, 10)
