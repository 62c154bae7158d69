// The P-Numbers of base metals, and which of them a procedure may join (ASME IX, QW-422 and QW-424.1). P-Numbers count
// in pairs: a test that joined P-No 1 to P-No 8 says nothing of a weld between two metals of P-No 8.
import { nameKey } from '../base/kernel/common/text.ts'
import { pNoOf } from './steels.ts'
import { codeList } from './typed-values.ts'
import { bareList } from './written-values.ts'

/** The P-Numbers of the two metals that a weld joins. */
export type PNoPair = readonly [string, string]

/** A metal tested with its like may also be welded to these; not these among each other, but for 15E. */
export const P_DOWN: Record<string, string[]> = {
  '3': ['3', '1'],
  '4': ['4', '3', '1'],
  '5A': ['5A', '4', '3', '1'],
  '15E': ['15E', '5B'],
}

export function pairCovered([a, b]: PNoPair, [wanted, other]: PNoPair): boolean {
  const alike = (a === wanted && b === other) || (a === other && b === wanted)
  return (
    alike ||
    (a === b && (a === '15E' || [wanted, other].includes(a)) && [wanted, other].every(one => P_DOWN[a]?.includes(one)))
  )
}

/** Covers what a WPS register says: "1 to 8" is that pair, "1, 8" each with its like or with the other. */
export function coversPair(list: readonly string[], pair: PNoPair): boolean {
  return pair.every(one => list.includes(one)) || list.some(entry => pairCovered(pairOf(entry), pair))
}

/** Of a weld: "8" joins two metals of P-No 8, "1/8", "1+8" or "1 to 8" one of each. */
export function pairOf(pNos: string | undefined): PNoPair {
  const [one = '', other = one] = pNoList(pNos).flatMap(entry => entry.split('/'))
  return [one, other]
}

/** The entries of a register's list, each a P-No or a pair: "P1, 5A to 4" gives 1 and 5A/4, "P1-P8" both. */
const pNoList = (list: string | undefined): string[] =>
  codeList(
    plainPNos(list)
      .replace(BETWEEN_PNOS, ', ')
      .replace(/\s*(?:\/|\bTO\b)\s*/g, '/'),
  )

const BETWEEN_PNOS = /(?<=\d[A-H]?)\s*[+-]\s*(?=\d)/g

/**
 * What a WPS register says of P-Numbers. Procedures to AWS D1.1 and API 1104 know none: they name the steels, "A36 to
 * A572 Gr 50", or their group. What cannot be read limits nothing.
 */
export function pNosOfMetals(list = ''): string[] {
  const numbers = pNoList(withMolybdenum(list))
  if (numbers.every(entry => entry.split('/').every(isPNo))) return numbers
  return nameKey(list)
    .split(/[,;&]|\s-\s|\b(?:AND|OR|THRU)\b/)
    .map(entry => entry.split(/\/|\bTO\b/).map(pNoNamed))
    .flatMap(sides => (sides.every(Boolean) ? sides.join('/') : []))
}

const pNoNamed = (metal: string): string => (isPNo(plainPNos(metal)) ? plainPNos(metal) : pNoOf(metal))

const isPNo = (text: string): boolean => /^\d{1,2}[A-H]?$/.test(text)

/** "P-No. 1 Gr. 2, P4" is 1, 4, and so is "1.1, 5.1" of ISO 15608. */
export const plainPNos = (list: string | undefined): string =>
  nameKey(list)
    .replace(GROUP, '')
    .replace(REMARK, '')
    .replace(ISO_GROUP, group => P_OF_GROUP[group] ?? group)
    .replace(/\bP(?:\.?[ -]?(?:NOS?|NUMBERS?)\b\.?)?[ -]*(?=\d)/g, '')

/** "Gr. 1", "Group No. 1 and 2", "Gr. 1, 2, 3": there is no P-No 2. But in "Gr. 1, 8 Gr. 1" the 8 is a P-No. */
const GROUP =
  /(?<=\bP?\d{1,2}[A-H]?)[\s,/(]*\bGR(?:OU)?P?\b\.?\s*(?:NOS?\b\.?)?[\s:]*[1-5](?!\d)(?:\s*(?:[/&-]|\b(?:OR|AND|THRU)\b)\s*[1-5](?!\w|\s*GR)|,\s*2(?:,\s*3)?(?!\w|\s*GR))*\)?/g

/** "P1 to P1 (clad N06625)" */
const REMARK = /(?<=\d[A-H]?)\s*\([^()]*[A-Z]{4}[^()]*\)/g

/** Of the groups of ISO 15608 that offices beside ASME use, those whose steels have one P-Number. */
const P_OF_GROUP: Record<string, string> = {
  ...{ 1.1: '1', 1.2: '1', 1.3: '1', 2.1: '1', 5.1: '4', 5.2: '5A', 5.3: '5B', 5.4: '5B', 6.4: '15E' },
  ...{ 8.1: '8', 8.2: '8', 10.1: '10H', 10.2: '10H' },
}

/** Not the 1.4301 of a steel, nor P8.1, which is P-No 8. */
const ISO_GROUP = /(?<![\w.])1?\d\.\d(?![\w.])/g

/** Group 1.2 has 16Mo3, of P-No 3, beside the steels of P-No 1. */
const withMolybdenum = (list: string): string =>
  /^[\d.,;\s]+$/.test(list) && /(?<![\d.])1\.2(?![\d.])/.test(list) ? `${list}, 3` : list

/** As a register keeps them: "P1 Gr. 1 to P8 Gr. 1" is the pair 1/8. The names of steels stay as they are. */
export function pNosInField(text: string): string {
  // "1.2" may also be P-No 1 Group 2, which has no steel of P-No 3.
  if (withMolybdenum(text) !== text) return text.trim()
  const numbers = [...new Set(pNoList(text))]
  // "P1 to P1" is 1; beside others it is a pair of its own.
  const [one = '', other] = numbers.length === 1 ? numbers[0]!.split('/') : []
  if (one === other && isPNo(one)) return one
  if (numbers.every(entry => entry.split('/').every(isPNo))) return numbers.join(', ')
  const plain = plainPNos(text)
  return /[A-Z]{2}|[A-Z]\d|\d{3}|\d\.\d/.test(plain) ? text.trim() : bareList(plain)
}

/** "P-No 1 Gr 2" */
export const pNoText = ({ p, g }: { p?: string; g?: string }): string => (p ? `P-No ${p}${g ? ` Gr ${g}` : ''}` : '')
