// What a welder's performance test qualifies him for under ASME Section IX.

import type { Covered } from './asme-procedures.ts'
import { fmtIn } from './measures.ts'
import { r3 } from './typed-values.ts'

/** Of one process and F-No. Infinity: as much as there is to weld. */
export function asmeWelderDeposit(
  t: number | undefined,
  layers = 0,
  shortCircuit = false,
): { max: number; basis: string } | undefined {
  if (!t || t < 0) return undefined
  if (shortCircuit && t < 1 / 2) return { max: r3(1.1 * t), basis: 'QW-404.32: GMAW short circuit under 1/2", 1.1t' }
  if (t >= 1 / 2 && layers >= 3) {
    return { max: Infinity, basis: 'QW-452.1(b): 1/2" or more with at least 3 layers' }
  }
  return { max: r3(2 * t), basis: 'QW-452.1(b): 2t' }
}

export function asmeWelderDiameter(
  od: number | undefined,
  form: 'pipe' | 'plate' = 'pipe',
  position = '',
): Covered | undefined {
  if (form === 'plate') {
    const rolled = /2G/i.test(position) ? 'flat and horizontal' : 'flat'
    return { text: `Plate, and pipe over 24" OD; pipe from 2.875" OD ${rolled} only`, basis: 'QW-461.9' }
  }
  if (od === undefined) return undefined
  // A test on NPS 2-1/2 still counts as one on small pipe.
  return { text: `${fmtIn(od < 1 ? od : od <= 2.875 ? 1 : 2.875)} OD and over`, basis: 'QW-452.3' }
}

/** Nonferrous fillers: a test with one F-No of a group covers the group (QW-433). */
const F_GROUPS: { text: string; list: string[] }[] = [
  { text: 'F-No 21 to 26', list: ['21', '22', '23', '24', '25', '26'] },
  { text: 'F-No 34 and 41 to 46', list: ['34', '41', '42', '43', '44', '45', '46'] },
  { text: 'F-No 51 to 55', list: ['51', '52', '53', '54', '55'] },
]

/** Whether a test with this F-No covers fillers of another: 1 to 4 include those below (QW-433). */
export const coversF = (tested: string, used: string): boolean =>
  tested === used ||
  (Number(tested) <= 4 && Number(used) < Number(tested)) ||
  F_GROUPS.some(({ list }) => list.includes(tested) && list.includes(used))

/** F-Nos 1 to 4 include those below; without backing only the tested one counts. */
export function asmeWelderF(f: string | undefined, backing = true): Covered & { list: string[] } {
  const tested = (f ?? '').trim()
  const basis = 'QW-433'
  if (tested === '6') {
    return { list: ['6'], text: 'F-No 6 only (not F-No 1–5); backing per QW-402.4', basis }
  }
  if (tested === '5') return { list: ['5'], text: 'F-No 5 only; backing per QW-402.4', basis }
  const group = F_GROUPS.find(({ list }) => list.includes(tested))
  if (group) return { ...group, basis }
  if (!/^[1-4]$/.test(tested)) return { list: tested ? [tested] : [], text: tested && `F-No ${tested}`, basis }
  const list = ['1', '2', '3', '4'].slice(0, Number(tested))
  const withBacking = `F-No ${list.join(', ')} with backing`
  return { list, text: backing ? withBacking : `F-No ${tested} without backing; ${withBacking}`, basis }
}

export function asmeWelderP(p: string | undefined): Covered {
  const tested = (p ?? '').trim().toUpperCase()
  const number = Number.parseInt(tested, 10)
  const isCommon = (number >= 1 && number <= 15) || number === 34 || (number >= 41 && number <= 49)
  const text = isCommon ? 'P-No 1 through 15F, 34 and 41 through 49' : tested && `P-No ${tested}`
  return { text, basis: 'QW-423.1' }
}
