// Pressures and hold times of a pressure test, as people type them.
import { withPoints } from './typed-values.ts'

/** "CL300, 740 psig": the class of a flange is no pressure. */
const FLANGE_CLASS = /\b(?:class|cl|ansi|rating)[\s.:#]*\d+(?!\d|\s*psi)/gi

const NUMBER = String.raw`(?<![\d.])-?(?:\d+(?:\.\d+)?|\.\d+)`
const FIRST = new RegExp(NUMBER)
const BEFORE_PSI = new RegExp(String.raw`(${NUMBER})\s*psi`, 'i')

/** In psi. */
const UNITS: readonly (readonly [name: string, psi: number, written: RegExp])[] = [
  ['bar', 14.503774, /bar/],
  ['mbar', 0.014503774, /mbar/],
  ['MPa', 145.03774, /mpa/],
  ['kPa', 0.14503774, /kpa/],
  ['kg/cm²', 14.223343, /kgf?\s*\/\s*cm/],
  ['ksi', 1000, /ksi/],
  ['atm', 14.695949, /atm/],
]

/** "1,440" and "1 440" as 1440. */
const plain = (typed: unknown): string =>
  withPoints(String(typed ?? '').replace(/(?<=(?<!\d)\d{1,3})\s(?=\d{3}(?!\d))/g, ''))

function readPressure(typed: unknown): { value: number; unit: string; psi: number } | undefined {
  const text = plain(String(typed ?? '').replace(FLANGE_CLASS, ' '))
  const inPsi = BEFORE_PSI.exec(text)?.[1]
  for (const [unit, psi, written] of inPsi ? [] : UNITS) {
    const [, value] = new RegExp(`(${NUMBER})\\s*${written.source}`, 'i').exec(text) ?? []
    if (value) return { value: Number(value), unit, psi }
  }
  const value = inPsi ?? FIRST.exec(text)?.[0]
  return value === undefined ? undefined : { value: Number(value), unit: 'psig', psi: 1 }
}

/** In psig: 150 for "150 psig @ 100F", 145 for "10 bar". */
export function psig(typed: unknown): number | undefined {
  const found = readPressure(typed)
  return found && Number((found.value * found.psi).toFixed(4))
}

/** A least pressure for whoever writes "16 bar": "24 bar (349 psig)". Neither is rounded down. */
export function leastText(least: number, typed: unknown): string {
  const { unit, psi } = readPressure(typed) ?? { unit: 'psig', psi: 1 }
  const whole = `${Math.ceil(least).toLocaleString('en')} psig`
  return unit === 'psig' ? whole : `${Math.ceil(Number(((100 * least) / psi).toFixed(2))) / 100} ${unit} (${whole})`
}

/** Who writes "70 bar" for the design pressure means bar in a test pressure of 88, but not in one of 1,270. */
export function inUnitOf(design: string | undefined, typed: string): string {
  const [asked, held] = [readPressure(design), readPressure(typed)]
  if (!asked || !held || asked.unit === 'psig' || /[a-z]/i.test(typed)) return typed
  const share = held.value / asked.value
  return share >= 0.8 && share <= 3 ? `${typed.trim()} ${asked.unit}` : typed
}

/** With its unit, which may have been typed. */
export const psigText = (typed = ''): string => (/[a-z]/i.test(typed) ? typed : `${typed || 0} psig`)

/** "480 min", or as it was typed: "8 hrs", "22:00 to 06:00". */
export const holdText = (typed = ''): string => (/[a-z:]/i.test(typed) ? typed : `${typed || '?'} min`)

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
