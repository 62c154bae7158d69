// Bolts of flange joints: their sizes, and the torque that stretches them to a stress, as ASME PCC-1 works it out.
import { numOf } from './pipe-sizes.ts'
import { ksi, ksiOfMpa, num, r3 } from './typed-values.ts'

/** Tensile stress area in in² by diameter in inches: UNC threads to 1 in., eight threads an inch above. */
// biome-ignore format: pairs, many to a line
const STRESS_AREAS = new Map([
  [0.5, 0.1419], [0.625, 0.226], [0.75, 0.3345], [0.875, 0.4617], [1, 0.6057], [1.125, 0.7905], [1.25, 0.9997],
  [1.375, 1.234], [1.5, 1.492], [1.625, 1.775], [1.75, 2.082], [1.875, 2.414], [2, 2.771], [2.25, 3.557],
  [2.5, 4.442], [2.75, 5.425], [3, 6.506], [3.25, 7.686], [3.5, 8.963], [3.75, 10.34], [4, 11.81],
])

export const BOLT_SPECS = [
  'A193 B7 / A194 2H',
  'A193 B7M / A194 2HM',
  'A320 L7 / A194 4',
  'A193 B8M Cl.2 / A194 8M',
  'A453 Gr 660',
]

export interface Bolting {
  /** Inches: "3/4", "0.75". */
  boltDia?: string
  /** Target stress. */
  stressKsi?: string
  /** Nut factor, by the lubricant. */
  k?: string
}

/** In ksi, also where "345 MPa" was typed: as ksi it would ask for seven times the torque, and break the bolt. */
const boltStress = (typed = ''): number | undefined =>
  /mpa|n ?\/ ?mm/i.test(typed) ? ksiOfMpa(num(typed.replace(/n ?\/ ?mm.*/i, '')) ?? 0) : ksi(typed)

/** The target torque in ft·lb: K × diameter × stress × area. None when one of them is missing, or no such bolt exists. */
export function torqueFor({ boltDia, stressKsi, k }: Bolting): number | undefined {
  const diameter = r3(numOf(boltDia) ?? 0)
  const area = STRESS_AREAS.get(diameter)
  const [stress, factor] = [boltStress(stressKsi), num(k)]
  return area && stress && factor ? Math.round((factor * diameter * stress * 1000 * area) / 12) : undefined
}
