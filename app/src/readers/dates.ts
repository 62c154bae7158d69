// Dates in report text, in any of the common written forms, as ISO day text.
import type { Day } from '../kernel/common/records.ts'

const MONTHS = ['JAN', 'FEB', 'MAR', 'APR', 'MAY', 'JUN', 'JUL', 'AUG', 'SEP', 'OCT', 'NOV', 'DEC']
const MONTH = `((?:${MONTHS.join('|')})[a-z]{0,6})\\.?`
const DAY = '(\\d{1,2})(?:st|nd|rd|th)?'

// None may start or end inside a longer run of digits: 2026-12-45 does not hold 26-12-45.
const YEAR_FIRST = /(?<!\d)(\d{4})[-/.](\d{1,2})[-/.](\d{1,2})(?!\d)/
const YEAR_LAST = /(?<!\d)(\d{1,2})([-/.])(\d{1,2})\2(\d{4}|\d{2})(?!\d)/
const DAY_MONTH_YEAR = new RegExp(`(?<!\\d)${DAY}[\\s-]+${MONTH}[\\s,-]+(\\d{4})(?!\\d)`, 'i')
const MONTH_DAY_YEAR = new RegExp(`(?<![a-z])${MONTH}\\s+${DAY},?\\s+(\\d{4})(?!\\d)`, 'i')

/** Anything that a reader of the page would take for a date, whether `toISO` can read it or not. */
const DATE_LIKE = new RegExp(
  [
    /(?<!\d)\d{4}[-/.]\d{1,2}[-/.]\d{1,2}(?!\d)/.source,
    /(?<!\d)\d{1,2}[-/.]\d{1,2}[-/.]\d{2,4}(?!\d)/.source,
    `(?<!\\d)${DAY}[\\s-]+${MONTH}[\\s,'-]+\\d{2,4}(?!\\d)`,
    `(?<![a-z])${MONTH}\\s+${DAY},?\\s+\\d{4}(?!\\d)`,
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
  let [month, day] = found[2] === '.' ? [second, first] : [first, second]
  if (month > 12 && day <= 12) [month, day] = [day, month]
  return isoDay(Number(found[4]!.padStart(4, '20')), month, day)
}

function withMonthWord(text: string): Day {
  const dayFirst = DAY_MONTH_YEAR.exec(text)
  if (dayFirst) return isoDay(Number(dayFirst[3]), monthNumber(dayFirst[2]!), Number(dayFirst[1]))
  const monthFirst = MONTH_DAY_YEAR.exec(text)
  return monthFirst ? isoDay(Number(monthFirst[3]), monthNumber(monthFirst[1]!), Number(monthFirst[2])) : ''
}

const monthNumber = (word: string) => MONTHS.indexOf(word.slice(0, 3).toUpperCase()) + 1

function isoDay(year: number, month: number, day: number): Day {
  if (month < 1 || month > 12 || day < 1 || day > 31) return ''
  return [String(year).padStart(4, '0'), String(month).padStart(2, '0'), String(day).padStart(2, '0')].join('-')
}
