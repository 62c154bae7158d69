// A date as people type it into a form or a register, as ISO day text.
import { localDay } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { dateLike, serialDay, toISO } from '../dates.ts'
import { isMetric } from './lines.ts'

/** "3/14/2026 12:00:00 AM", as databases write days into a text file. */
const TIME = /(?<=\d),? +\d{1,2}:\d\d(?::\d\d(?:\.\d+)?)?(?: ?[ap]\.?m\.?)?$/i

/** The day that the value is, as a whole; a time may follow. */
export function normDate(value: unknown): Day {
  if (value instanceof Date) return localDay(value)
  const text = String(value ?? '')
    .trim()
    .replace(TIME, '')
  if (/^\d{5}$/.test(text)) return serialDay(Number(text))
  // Databases write 20260314.
  if (/^(?:19|20)\d{6}$/.test(text)) return toISO(text.replace(/(?=(?:\d\d){1,2}$)/g, '-'))
  const date = dateLike(text)
  const isDate = date === text || (/^\d{4}\D/.test(text) && text.startsWith(date))
  return isDate ? toISO(date) : ''
}

/** The first date in the text. When that one cannot be read, no other takes its place. */
export const findDate = (text: unknown): Day => normDate(dateLike(String(text ?? '')))

/**
 * The text of a form with its days where every reader looks for them. Where none of its dates tells their order, the
 * day comes first in countries that measure in millimetres; else `usual` holds.
 */
export const withDaysInOrder = (text: unknown, usual: boolean): string => {
  const written = String(text ?? '')
  return inOneOrder(written, daysComeFirst([written], usual || isMetric(written)))
}
