// What a test qualifies under API 1104, which counts in groups of walls, diameters and strengths.

import { fmtIn } from './measures.ts'
import { r3 } from './typed-values.ts'

interface WallGroup {
  text: string
  /** Inches; absent where the group has no end. */
  min?: number
  max?: number
}

const WALLS: WallGroup[] = [
  { text: 'Under 3/16" (0.188")', max: 0.187 },
  { text: '3/16" to 3/4" (0.188"–0.750")', min: 0.188, max: 0.75 },
  { text: 'Over 3/4" (0.750")', min: 0.751 },
]

export const apiWtGroup = (wall: number | undefined): WallGroup | undefined =>
  wall === undefined ? undefined : WALLS.find(({ max = Infinity }) => r3(wall) <= max)

export function apiOdGroup(od: number | undefined): string {
  if (od === undefined) return ''
  if (r3(od) < 2.375) return 'Under 2.375" OD'
  return r3(od) <= 12.75 ? '2.375" to 12.750" OD' : 'Over 12.750" OD'
}

/** By the specified yield strength, ksi. From 65 on each grade stands for itself. */
export function apiMaterialGroup(strength: number | undefined): string {
  if (strength === undefined) return ''
  // Grade X42 is L290, and 290 MPa are 42.1 ksi.
  const smys = Math.round(strength)
  if (smys <= 42) return 'SMYS 42 ksi or less'
  return smys < 65 ? 'SMYS over 42 and under 65 ksi' : `SMYS ${smys} ksi — this grade only`
}

interface WelderTest {
  od?: number
  wt?: number
  position?: string
  /** A butt weld and a branch weld were tested. */
  multiple?: boolean
}

interface ApiWelderRange {
  od: string
  wall?: WallGroup
  pos: string
  basis: string
}

/** Butt and branch weld count as a multiple qualification only on pipe of this size (API 1104, 6.3.1). */
export const isLargeEnough = ({ od = 0, wt = 0 }: WelderTest): boolean => r3(od) >= 6.625 && r3(wt) >= 0.25

export function apiWelder({ od, wt, position = '', multiple }: WelderTest): ApiWelderRange {
  if (!multiple || od === undefined || !isLargeEnough({ od, wt })) {
    return {
      od: apiOdGroup(od),
      wall: apiWtGroup(wt),
      pos: POSITIONS.find(([tested]) => tested.test(position))?.[1] ?? position,
      basis: 'API 1104 single qualification',
    }
  }
  return {
    // Every diameter only after tests on 12.75 in. or larger.
    od: r3(od) >= 12.75 ? 'All diameters' : `Up to ${fmtIn(od)} OD`,
    wall: { text: 'All wall thicknesses' },
    pos: 'All positions',
    basis: 'API 1104 multiple qualification',
  }
}

const POSITIONS: [tested: RegExp, qualified: string][] = [
  [/45|6G/i, 'All positions'],
  [/5G|fixed|horiz/i, 'Fixed horizontal and rolled'],
  [/1G|roll/i, 'Rolled only'],
]
