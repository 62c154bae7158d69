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

export function asmeWelderDiameter(od: number | undefined, form: 'pipe' | 'plate' = 'pipe'): Covered | undefined {
  if (form === 'plate') {
    return {
      text: 'Plate, and pipe over 24" OD only — smaller pipe needs a pipe test (QW-461.9)',
      basis: 'QW-461.9',
    }
  }
  if (od === undefined) return undefined
  return { text: `${fmtIn(od < 1 ? od : od < 2.875 ? 1 : 2.875)} OD and over`, basis: 'QW-452.3' }
}

/** F-Nos 1 to 4 include those below; without backing only the tested one counts. */
export function asmeWelderF(f: string | undefined, backing = true): Covered & { list: string[] } {
  const tested = (f ?? '').trim()
  const basis = 'QW-433'
  if (tested === '6') {
    return { list: ['6'], text: 'F-No 6 only (not F-No 1–5); backing per QW-402.4', basis }
  }
  if (tested === '5') return { list: ['5'], text: 'F-No 5 only; backing per QW-402.4', basis }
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
