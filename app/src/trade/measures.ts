// Lengths and temperatures on procedures: typed in many ways, compared in inches and °F.

import { num, r3, withPoints } from './typed-values.ts'
import { tempF } from './written-values.ts'

export function fmtIn(length: number | undefined): string {
  if (length === undefined) return ''
  return length === Infinity ? 'Unlimited' : `${r3(length)}"`
}

/** "52,300", "232.5 kN", "232 500 N" */
export function pounds(load = ''): number | undefined {
  const force = num(load.replace(/(?<=\d)\s(?=\d{3})/g, ''))
  const newtons = /\d\s*kN\b/i.test(load) ? 1000 : /\d\s*N\b/i.test(load) ? 1 : 0
  return force && newtons ? (force * newtons) / 4.448222 : force
}

/** "300", "300°F", "150 °C", "1,150 °F"; of "100–150 °C" the lower one. */
export const fahrenheit = (typed = ''): number | undefined =>
  num(tempF(withPoints(typed).replace(/(?<=\d)\s*(?:[-–/]|to)\s*\d+(?:\.\d+)?/, '')))

/** 0.25 with its inch mark; "Unlimited", "M20" and what has a unit stay as they are. */
export const withInchMark = (length: string | undefined): string =>
  /^[\d.,/\s-]*\d$/.test(length ?? '') ? `${length}"` : (length ?? '')
