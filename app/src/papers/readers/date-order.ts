// Whether 05/03/2026 is of March or of May, the other dates of the same report or table tell.

import type { Day } from '../../base/kernel/common/records.ts'

const SLASHED = /(?<![\d/-])(\d{1,2})\s?([/-])\s?(\d{1,2})\s?\2\s?((?:19|20)\d{2}|\d{2})(?![\d/-])/g

/** Where no date tells, `usual` holds. */
export function daysComeFirst(texts: readonly string[], usual = false): boolean {
  const [first, second] = placesOfDays(texts)
  return first === second ? !first && (usual || texts.some(isFromOverseas)) : first
}

/** Words of Poland, Portugal, Turkey or Vietnam beside the English; Spanish ones stand on American forms, too. */
const isFromOverseas = (text: string): boolean =>
  ((text.match(/é/gi) ?? []).length >= 5 && !/[íóúñ]/i.test(text)) ||
  (text.match(/[à-ÿĀ-ſƠ-ư\u1ea0-\u1ef9]/gi) ?? []).filter(letter => !/[áéíóúñü]/i.test(letter)).length >= 5

export function tellDayOrder(texts: readonly string[]): boolean {
  const [first, second] = placesOfDays(texts)
  return first !== second
}

function placesOfDays(texts: readonly string[]): [isFirst: boolean, isSecond: boolean] {
  // "(dd/mm/yyyy)" stands beside the field, or in the heading.
  if (texts.some(text => /\bdd[/-]mm\b/i.test(text))) return [true, false]
  const ofWeekday = texts.flatMap(text => Array.from(text.matchAll(WITH_WEEKDAY), placeByWeekday)).find(Boolean)
  if (ofWeekday) return [ofWeekday === 'first', ofWeekday === 'second']
  const dates = texts.flatMap(text => Array.from(text.matchAll(SLASHED)))
  return [dates.some(([, day]) => Number(day) > 12), dates.some(date => Number(date[3]) > 12)]
}

/** "Mon 11/08/2025" is in August: 8 November was a Saturday. But in "W-1 Sat 07/03/2026" a weld was satisfactory. */
const WITH_WEEKDAY =
  /\b(sun|mon|tue|wed|thu|fri|sat(?=,|ur))(?:s|rs?|(?:s|nes|rs|ur)?day)?[,.]? (\d{1,2})[/-](\d{1,2})[/-](\d{4})(?!\d)/gi
const WEEKDAYS = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat']

function placeByWeekday([, weekday = '', one, other, year]: string[]): 'first' | 'second' | undefined {
  const fits = (month: number, day: number) =>
    month <= 12 &&
    new Date(Date.UTC(Number(year), month - 1, day)).getUTCDay() === WEEKDAYS.indexOf(weekday.toLowerCase())
  const [isFirst, isSecond] = [fits(Number(other), Number(one)), fits(Number(one), Number(other))]
  return isFirst === isSecond ? undefined : isFirst ? 'first' : 'second'
}

/** Whether a text writes this day so that it could be another one: 05/03/2026. */
export function couldBeOther(text: string, day: Day): boolean {
  const [year = '', month, dayOfMonth] = day.split('-')
  const parts = [month, dayOfMonth].map(Number)
  return Array.from(text.matchAll(SLASHED)).some(([, one, , other, written = '']) => {
    const isWritten = year.endsWith(written) && [one, other].every(part => parts.includes(Number(part)))
    return isWritten && Number(one) !== Number(other) && Math.max(...parts) <= 12
  })
}

/** With points the day stands first for every reader of dates. */
export const inOneOrder = (text: string, isDayFirst: boolean): string =>
  text.replace(SLASHED, isDayFirst ? '$1.$3.$4' : '$1/$3/$4')
