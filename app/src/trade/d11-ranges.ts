// What a test qualifies under AWS D1.1, for procedures and for welders. On pipe the tables count by the coupon's size.

import type { Covered } from './asme-procedures.ts'
import { fmtIn } from './measures.ts'
import { r3 } from './typed-values.ts'

type Form = 'pipe' | 'plate'

/** Coupon of thickness T, and the walls that it qualifies, in inches. The first row that holds counts. */
interface Row {
  holds: (T: number) => boolean
  min: (T: number) => number
  max: (T: number) => number
}

const PLATE: Row[] = [
  { holds: T => T < 1, min: () => 1 / 8, max: T => 2 * T },
  { holds: () => true, min: () => 1 / 8, max: () => Infinity },
]

/** Table 10.10 */
const PROCEDURES_ON_PIPE: Row[] = [
  { holds: T => T <= 3 / 8, min: () => 1 / 8, max: T => 2 * T },
  { holds: T => T < 3 / 4, min: T => T / 2, max: T => 2 * T },
  { holds: () => true, min: () => 3 / 8, max: () => Infinity },
]

/** Table 10.13 */
const WELDERS_ON_SMALL_PIPE: Row[] = [{ holds: () => true, min: () => 1 / 8, max: () => 3 / 4 }]
const WELDERS_ON_LARGE_PIPE: Row[] = [
  { holds: T => T <= 3 / 8, min: () => 1 / 8, max: () => 3 / 4 },
  { holds: () => true, min: () => 3 / 16, max: () => Infinity },
]

interface Walls {
  min: number
  /** Infinity where there is no limit. */
  max: number
  basis: string
}

function walls(rows: Row[], T: number | undefined, basis: string): Walls | undefined {
  if (!T || T < 0) return undefined
  const { min, max } = rows.find(({ holds }) => holds(T))!
  return { min: r3(min(T)), max: r3(max(T)), basis }
}

export const d11WpsRange = (T: number | undefined, form: Form = 'pipe'): Walls | undefined =>
  walls(form === 'plate' ? PLATE : PROCEDURES_ON_PIPE, T, 'D1.1 Table 6.2 / 10.10')

/** NPS 4: tests up to here qualify the small pipes, larger ones those from here on. */
const NPS_4 = 4.5

export const d11WelderRange = (T: number | undefined, od = Infinity, form: Form = 'pipe'): Walls | undefined =>
  form === 'plate'
    ? walls(PLATE, T, 'D1.1 Table 6.11')
    : walls(od <= NPS_4 ? WELDERS_ON_SMALL_PIPE : WELDERS_ON_LARGE_PIPE, T, 'D1.1 Table 6.11 / 10.13')

export function d11WpsDiameter(od: number | undefined, form: Form = 'pipe'): Covered | undefined {
  const basis = 'D1.1 Table 6.2 / 10.10'
  if (form === 'plate')
    return { text: 'Plate, and pipe 24" OD and over; other tubular per D1.1 Table 6.2 / 10.10', basis }
  if (od === undefined) return undefined
  return { text: `${fmtIn(Math.min(od, 24))} OD and over — confirm the clause variant for your edition`, basis }
}

export function d11WelderDiameter(od: number | undefined, form: Form = 'pipe'): Covered {
  if (form === 'plate') {
    return { text: 'Plate; pipe 24" OD and over, with backing, backgouging or both', basis: 'D1.1 Table 6.10 / 6.11' }
  }
  if (od === undefined) return { text: '', basis: 'D1.1 Table 6.11' }
  const half = od / 2
  const text = od <= NPS_4 ? 'NPS 3/4 to NPS 4' : half <= NPS_4 ? 'NPS 4 and over' : `${fmtIn(half)} OD and over`
  return { text, basis: 'D1.1 Table 6.11 / 10.13' }
}
