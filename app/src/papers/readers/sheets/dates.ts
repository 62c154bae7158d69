// Dates, months and marks in the cells of a spreadsheet.
import type { Day } from '../../../base/kernel/common/records.ts'
import { monthNamed } from '../../../trade/languages/months.ts'
import { dateLike, fullYear, serialDay, toISO } from '../dates.ts'

export interface MonthRef {
  /** 1 to 12. */
  m: number
  /** Absent when the heading names no year. */
  y?: number
}

/** The month that a heading names: "March", "Mar-25", "2025 Mar", "3/2025" or "2025-03". */
export function monthOf(heading: unknown): MonthRef | undefined {
  const text = String(heading ?? '')
    .trim()
    // A year stands over its months.
    .replace(/^((?:19|20)\d\d)[\s-]+(\p{L}+\.?)$/iu, '$2 $1')
  const numbers = /^(?:(\d{1,2})[/-]((?:19|20)\d\d)|((?:19|20)\d\d)[/-](\d{1,2}))$/.exec(text)
  if (numbers) {
    const m = Number(numbers[1] ?? numbers[4])
    return m >= 1 && m <= 12 ? { m, y: Number(numbers[2] ?? numbers[3]) } : undefined
  }
  const [, written = '', year] = /^(\p{L}+)\.?(?:[\s'’,-]+(\d{4}|\d\d))?$/iu.exec(text) ?? []
  const m = monthNamed(written)
  if (!m || (!year && OTHER_WORD.test(written))) return undefined
  return year ? { m, y: fullYear(year) } : { m }
}

/** In Portuguese and Italian they are months, in English the heading of other columns. */
const OTHER_WORD = /^(?:set|out|gen|mag)$/i

/** "1st six months", "Second 6-month period", "Update 1": a card counts them from the day of the test. */
const SINCE_TEST =
  /^(?:update|renewal|extension|continuity) ?#? ?\d{1,2}$|\b(?:\d{1,2}(?:st|nd|rd|th)|first|second|third|fourth|fifth|sixth)[ -](?:six|6)[ -]months?\b/i

/** The last month of a longer time: "Used Jan - Jun 2025", "1st half 2025", "2025 H1", "Q2 2025". */
export function periodOf(heading: unknown): MonthRef | undefined {
  const text = String(heading ?? '').trim()
  const [, year] = /(?<!\d)((?:19|20)\d\d|(?<=['’])\d\d)(?!\d)/.exec(text) ?? []
  const [, to = ''] = /\b[a-z]{3,9}\.?\s*(?:-|–|to|thru|through|\/)\s*([a-z]{3,9})\b/i.exec(text) ?? []
  const half = /\bH([12])\b|\b([12])(?:st|nd)? half|\b(first|second) half/i.exec(text)
  const quarter = /\bQ([1-4])\b|\b([1-4])(?:st|nd|rd|th) (?:quarter|qtr)/i.exec(text)
  const m = half
    ? (half[1] ?? half[2]) === '1' || /first/i.test(half[3] ?? '')
      ? 6
      : 12
    : quarter
      ? 3 * Number(quarter[1] ?? quarter[2])
      : monthOf(to)?.m
  if (!m) return SINCE_TEST.test(text) ? { m: 12 } : undefined
  return year ? { m, y: fullYear(year) } : { m }
}

/** The day that a cell holds; empty for marks, blanks and all else. With points the day stands first, else the month. */
export function toDate(value: unknown): Day {
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : value.toISOString().slice(0, 10)
  const text = String(value ?? '').trim()
  if (/^\d{5}(?:\.\d+)?$/.test(text)) {
    const days = Number(text)
    return days > 20_000 && days < 80_000 ? serialDay(days) : ''
  }
  const date = dateLike(text)
  const isDate = date === text || (/^\d{1,4}[-/.]\d/.test(text) && text.startsWith(date))
  return isDate ? toISO(date) : ''
}

/** "3/4/25 RB": whoever enters a day may sign it. */
export const signedDate = (value: unknown): Day =>
  toDate(value) ||
  toDate(String(value ?? '').replace(/^\s*[a-z]{2,3}[\s,/-]+(?=\d)|(?<=\d)[\s,/-]+[a-z]{2,3}\.?\s*$/i, ''))

/** The cell only says that the month was worked. */
export const isMark = (value: unknown): boolean =>
  /^(?:x|✓|✔|y|yes|ja|tak|ok|used|welded|active|current)$/i.test(String(value ?? '').trim())
