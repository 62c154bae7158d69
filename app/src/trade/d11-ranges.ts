// What a test qualifies under AWS D1.1, for procedures and for welders.

import type { Covered } from './asme-procedures.ts'
import { fmtIn } from './measures.ts'
import { r3 } from './typed-values.ts'

export function d11Range(
  T: number | undefined,
  thinnest = 1 / 8,
): { min: number; max: number; basis: string } | undefined {
  if (!T || T < 0) return undefined
  return { min: r3(thinnest), max: T >= 1 ? Infinity : r3(2 * T), basis: 'D1.1 Table 6.2 / 6.11' }
}

/** A test on pipe qualifies less of the thin walls than one on plate. */
export const d11ThinnestPipe = {
  procedure: (T = 0) => (T <= 3 / 8 ? 1 / 8 : T < 3 / 4 ? T / 2 : 3 / 8),
  welder: (T = 0) => (T <= 3 / 8 ? 1 / 8 : 3 / 16),
}

export function d11WpsDiameter(od: number | undefined, form: 'pipe' | 'plate' = 'pipe'): Covered | undefined {
  const basis = 'D1.1 Table 6.2 / 10.2'
  if (form === 'plate')
    return { text: 'Plate, and pipe 24" OD and over; other tubular per D1.1 Table 6.2 / 10.2', basis }
  if (od === undefined) return undefined
  return { text: `${fmtIn(Math.min(od, 24))} OD and over — confirm the clause variant for your edition`, basis }
}

export function d11WelderDiameter(od: number | undefined, form: 'pipe' | 'plate' = 'pipe'): Covered {
  if (form === 'plate') {
    return { text: 'Plate; pipe 24" OD and over, with backing, backgouging or both', basis: 'D1.1 Table 6.10 / 6.11' }
  }
  if (od === undefined) return { text: '', basis: 'D1.1 Table 6.11' }
  const text = od >= 24 ? '24" OD and over' : od > 4 ? `${fmtIn(od)} OD and over` : '3/4" to 4" OD'
  return { text, basis: 'D1.1 Table 6.11 / 10.13' }
}
