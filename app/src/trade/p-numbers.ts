// The P-Numbers of base metals, and which of them a procedure may join (ASME IX, QW-422 and QW-424.1). P-Numbers count
// in pairs: a test that joined P-No 1 to P-No 8 says nothing of a weld between two metals of P-No 8.
import { nameKey } from '../base/kernel/common/text.ts'
import { pNoOf } from './steels.ts'
import { codeList } from './typed-values.ts'

/** The P-Numbers of the two metals that a weld joins. */
export type PNoPair = readonly [string, string]

/** A metal tested with its like may also be welded to these; not these among each other. */
export const P_DOWN: Record<string, string[]> = {
  '3': ['3', '1'],
  '4': ['4', '3', '1'],
  '5A': ['5A', '4', '3', '1'],
}

export function pairCovered([a, b]: PNoPair, [wanted, other]: PNoPair): boolean {
  const alike = (a === wanted && b === other) || (a === other && b === wanted)
  return alike || (a === b && [wanted, other].includes(a) && [wanted, other].every(one => P_DOWN[a]?.includes(one)))
}

/** Covers what a WPS register says: "1 to 8" is that pair, "1, 8" each with its like or with the other. */
export function coversPair(list: readonly string[], pair: PNoPair): boolean {
  return pair.every(one => list.includes(one)) || list.some(entry => pairCovered(pairOf(entry), pair))
}

/** Of a weld: "8" joins two metals of P-No 8, "1/8" or "1 to 8" one of each. */
export function pairOf(pNos: string | undefined): PNoPair {
  const [one = '', other = one] = pNoList(pNos).flatMap(entry => entry.split('/'))
  return [one, other]
}

/** The entries of a register's list, each a P-No or a pair: "P1, 5A to 4" gives 1 and 5A/4. */
export const pNoList = (list: string | undefined): string[] =>
  codeList(plainPNos(list).replace(/\s*(?:\/|\bTO\b)\s*/g, '/'))

/**
 * What a WPS register says of P-Numbers. Procedures to AWS D1.1 and API 1104 know none: they name the steels, "A36 to
 * A572 Gr 50", or their group. What cannot be read limits nothing.
 */
export function pNosOfMetals(list = ''): string[] {
  const numbers = pNoList(list)
  if (numbers.every(entry => entry.split('/').every(isPNo))) return numbers
  return nameKey(list)
    .split(/[,;&]|\s-\s|\b(?:AND|OR|THRU)\b/)
    .map(entry => entry.split(/\/|\bTO\b/).map(pNoNamed))
    .flatMap(sides => (sides.every(Boolean) ? sides.join('/') : []))
}

const pNoNamed = (metal: string): string => (isPNo(plainPNos(metal)) ? plainPNos(metal) : pNoOf(metal))

const isPNo = (text: string): boolean => /^\d{1,2}[A-H]?$/.test(text)

/** "P-No. 1 Gr. 2, P4" is 1, 4. */
export const plainPNos = (list: string | undefined): string =>
  nameKey(list)
    .replace(/\bP(?:[ -]?NO\b\.?)?[ -]*(?=\d)/g, '')
    .replace(/(?<=\b\d{1,2}[A-H]?)\s+GR(?:OUP)?\b\.?\s*\d+/g, '')

/** "P-No 1 Gr 2" */
export const pNoText = ({ p, g }: { p?: string; g?: string }): string => (p ? `P-No ${p}${g ? ` Gr ${g}` : ''}` : '')
