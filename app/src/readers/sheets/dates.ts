// Dates, months and marks in the cells of a spreadsheet.
import type { Day } from '../../kernel/common/records.ts'
import { dateLike, toISO } from '../dates.ts'
import { inItsCentury, serialDay } from '../forms/dates.ts'

const MONTHS = [
  'january',
  'february',
  'march',
  'april',
  'may',
  'june',
  'july',
  'august',
  'september',
  'october',
  'november',
  'december',
]

export interface MonthRef {
  /** 1 to 12. */
  m: number
  /** Absent when the heading names no year. */
  y?: number
}

/** The month that a heading names: "March", "Mar-25", "3/2025" or "2025-03". */
export function monthOf(heading: unknown): MonthRef | undefined {
  const text = String(heading ?? '').trim()
  const numbers = /^(?:(\d{1,2})[/-]((?:19|20)\d\d)|((?:19|20)\d\d)[/-](\d{1,2}))$/.exec(text)
  if (numbers) {
    const m = Number(numbers[1] ?? numbers[4])
    return m >= 1 && m <= 12 ? { m, y: Number(numbers[2] ?? numbers[3]) } : undefined
  }
  const [, word = '', year] = /^([a-z]+)\.?(?:[\s'’,-]+(\d{4}|\d\d))?$/i.exec(text) ?? []
  const m = word.length < 3 ? 0 : MONTHS.findIndex(month => month.startsWith(word.toLowerCase())) + 1
  if (!m) return undefined
  return year ? { m, y: Number(inItsCentury(`${year.padStart(4, '20')}-01-01`, text).slice(0, 4)) } : { m }
}

/** The day that a cell holds; empty for marks, blanks and all else. With points the day stands first, else the month. */
export function toDate(value: unknown): Day {
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : value.toISOString().slice(0, 10)
  const text = String(value ?? '').trim()
  if (/^\d{5}(?:\.\d+)?$/.test(text)) {
    const days = Number(text)
    return days > 20_000 && days < 80_000 ? serialDay(days) : ''
  }
  const written = text.replace(/^(\d{1,2}[\s-]+[a-z]{3,9}\.?[\s,-]+)(\d\d)$/i, '$120$2')
  const date = dateLike(written)
  const isDate = date === written || (/^\d{1,4}[-/.]\d/.test(written) && written.startsWith(date))
  return isDate ? inItsCentury(toISO(date), text) : ''
}

/** The cell only says that the month was worked. */
export const isMark = (value: unknown): boolean =>
  /^(?:x|✓|✔|y|yes|ok|used|welded|active|current)$/i.test(String(value ?? '').trim())

export const lastDayOf = ({ m }: MonthRef, year: number): Day =>
  new Date(Date.UTC(year, m, 0)).toISOString().slice(0, 10)
