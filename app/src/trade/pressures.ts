// Pressures and hold times of a pressure test, as people type them.
import { withPoints } from './typed-values.ts'

/** "CL300, 740 psig": the class of a flange is no pressure. */
const FLANGE_CLASS = /\b(?:class|cl|ansi|rating)[\s.:#]*\d+(?!\d|\s*psi)/gi

const NUMBER = String.raw`(?<![\d.])-?(?:\d+(?:\.\d+)?|\.\d+)`
const FIRST = new RegExp(NUMBER)
const BEFORE_PSI = new RegExp(String.raw`(${NUMBER})\s*psi`, 'i')
const OTHER_UNIT = /\d\s*(?:m?bar|[mk]?pa|ksi|kgf?\s*\/\s*cm|atm)/i

/** "1,440" and "1 440" as 1440. */
const plain = (typed: unknown): string =>
  withPoints(String(typed ?? '').replace(/(?<=(?<!\d)\d{1,3})\s(?=\d{3}(?!\d))/g, ''))

/** In psig: 150 for "150 psig @ 100F". None when the text names only another unit, such as bar. */
export function psig(typed: unknown): number | undefined {
  const text = plain(String(typed ?? '').replace(FLANGE_CLASS, ' '))
  const found = BEFORE_PSI.exec(text)?.[1] ?? (OTHER_UNIT.test(text) ? undefined : FIRST.exec(text)?.[0])
  return found === undefined ? undefined : Number(found)
}

/** Whether a pressure was given in a unit that nothing here is compared in. */
export const isOtherUnit = (typed: unknown): boolean =>
  psig(typed) === undefined && OTHER_UNIT.test(String(typed ?? ''))

/** With its unit, which may have been typed. */
export const psigText = (typed = ''): string => (/[a-z]/i.test(typed) ? typed : `${typed || 0} psig`)

const FROM_TO = /(\d+):(\d\d)\s*(?:-|–|to|until)\s*(\d+):(\d\d)/i
const DAY = 24 * 60

/** A hold time in minutes: 480 for "8 h", "8:00" and "22:00 to 06:00", 255 for "4 hrs 15 min". */
export function minutes(typed: unknown): number | undefined {
  const text = plain(typed).replace(/\b1\/2/g, '0.5')
  const clock = FROM_TO.exec(text)?.slice(1).map(Number)
  if (clock) {
    const [from = 0, fromMinutes = 0, to = 0, toMinutes = 0] = clock
    return ((to - from) * 60 + toMinutes - fromMinutes + DAY) % DAY
  }
  const [, hours, more] = /([\d.]+)\s*(?:h[a-z.]*|:)\s*(\d+)?/i.exec(text) ?? []
  if (hours) return Number(hours) * 60 + Number(more ?? 0)
  const found = FIRST.exec(text)?.[0]
  return found === undefined ? undefined : Number(found)
}
