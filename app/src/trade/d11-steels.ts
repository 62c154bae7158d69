// AWS D1.1: the groups of prequalified steels, the fillers that match them, and their least preheat.
import type { Steel } from './steels.ts'

export type SteelGroup = 'I' | 'II' | 'III' | 'IV'

/** Table 5.4: filler metals that match each group, and the strength that they have at least, ksi. */
export const D11_MATCHING: Record<SteelGroup, { text: string; strength: number }> = {
  I: { text: 'E60XX, E70XX, ER70S-X, E6XT-X, E7XT-X, F6XX-EXXX, F7XX-EXXX', strength: 60 },
  II: { text: 'E70XX low hydrogen, ER70S-X, E7XT-X, F7XX-EXXX', strength: 70 },
  III: { text: 'E80XX low hydrogen, ER80S-X, E8XT-X, F8XX-EXXX', strength: 80 },
  IV: { text: 'E90XX low hydrogen, ER90S-X, E9XT-X, F9XX-EXXX', strength: 90 },
}

/** Processes that may be prequalified (Clause 5). */
export const D11_PREQ_PROCS = ['SMAW', 'SAW', 'GMAW', 'FCAW']

/** Steels of 36 ksi, which Table 5.3 lists in Group I up to 3/4 in. and in Group II above. */
const THIN_GROUP_I = ['A36', 'A709 Gr 36']

export function d11Group(metal: Steel | undefined, thickness = 0): SteelGroup | undefined {
  if (!metal?.d11) return undefined
  return thickness > 3 / 4 && THIN_GROUP_I.includes(metal.spec) ? 'II' : (metal.d11 as SteelGroup)
}

type PreheatCategory = 'A' | 'B' | 'C' | 'D'

/** Listed in category C by name, whatever their group. */
const CATEGORY_C = ['API 5L X52']

/** None for a high-hydrogen electrode on a steel that does not allow it. */
export function d11Category(
  metal: Steel | undefined,
  thickness: number,
  process: string,
  filler: string | undefined,
): PreheatCategory | undefined {
  const group = d11Group(metal, thickness)
  if (!metal || !group) return undefined
  if (group === 'III' || group === 'IV' || CATEGORY_C.includes(metal.spec)) return 'C'
  if (isLowHydrogen(process, filler)) return 'B'
  return group === 'I' ? 'A' : undefined
}

/** Every process but SMAW; its electrodes by the coating that the last digit names: E7016, E7018-1, E8018-C3. */
export const isLowHydrogen = (process: string, filler: string | undefined): boolean =>
  process !== 'SMAW' || /^E\d{2,3}1[568]/i.test((filler ?? '').trim())

/** °F, by the thickness of the thickest part in inches. */
const PREHEAT: Record<PreheatCategory, [upTo075: number, upTo15: number, upTo25: number, over25: number]> = {
  A: [32, 150, 225, 300],
  B: [32, 50, 150, 225],
  C: [50, 150, 225, 300],
  D: [50, 125, 175, 225],
}

export function d11Preheat(category: PreheatCategory | undefined, thickness: number | undefined): number | undefined {
  if (!category || thickness === undefined) return undefined
  const column = [0.75, 1.5, 2.5].filter(limit => thickness > limit).length
  return PREHEAT[category][column]
}

/** Tensile strength that a filler's class stands for, ksi: E7018 is 70, E10018 is 100, E71T-1C is 70, F7A2 is 70. */
export function fillerStrength(cls: string): number | undefined {
  const [, covered, flux, wire, submerged] =
    /^(?:E(\d{2,3})\d\d(?!\d)|E(\d{1,2})\dT|ER?(\d{2,3})[CS]|F(\d{1,2})[AP])/i.exec(cls.trim()) ?? []
  const tens = flux ?? submerged
  const strength = covered ?? wire
  return tens ? Number(tens) * 10 : strength ? Number(strength) : undefined
}
