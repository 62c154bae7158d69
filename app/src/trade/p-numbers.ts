// The P-Numbers of base metals, and which of them a procedure may join (ASME IX, QW-422 and QW-424.1). P-Numbers count
// in pairs: a test that joined P-No 1 to P-No 8 says nothing of a weld between two metals of P-No 8.
import { remember } from '../base/kernel/common/remember.ts'
import { nameKey } from '../base/kernel/common/text.ts'
import { codeList } from './typed-values.ts'

/** The grade goes first: A182 is F11 and F51 as well as F316. "P1" alone would be a P-Number, not the grade of A335. */
const OF_METALS: readonly [named: RegExp, pNo: string][] = [
  [/\bA ?(?:182|213|234|335|336)\b.*\b(?:(?:P|F|WP) ?|T)[12]\b|\bA ?387\D*2\b|\bA ?(?:204|209|302|533)\b/i, '3'],
  [/\b(?:(?:P|F|WP) ?|T)1[12]\b|\bA ?387\D*1[12]\b/i, '4'],
  [/\b(?:(?:P|F|WP) ?|T)2[12]\b|\bA ?387\D*2[12]\b/i, '5A'],
  [/\b(?:(?:P|F|WP) ?|T)[59]\b|\bA ?387\D*[59]\b/i, '5B'],
  [/\bA ?182 F ?6\b/i, '6'],
  [/\b(?:(?:P|F|WP) ?|T)9[12]\b|\bA ?387\D*91\b/i, '15E'],
  // Nickel steels for the cold.
  [/\bA ?(?:333|350|420)\D*[79]\b/i, '9A'],
  [/\bA ?(?:333|350|420)\D*3\b/i, '9B'],
  [/\bA ?(?:333|420)\D*8\b/i, '11A'],
  [/\bA ?(?:790|815)\b|\bS3(?:1803|2205)\b|\bA ?182 F ?(?:5[0-5]|6[01])\b/i, '10H'],
  [/\b(?:TP|F|WP|N08)?904\b/i, '45'],
  [/\bA ?(?:53|105|106|234|333|350|420|516|694)\b|API ?5 ?L|^CS$|\bcarbon steel\b/i, '1'],
  // Plates, shapes and boiler tubes.
  [/\bA ?(?:36|178|179|192|210|216|283|285|299|500|501|515|537|572|573|992)\b/i, '1'],
  [/\bA ?(?:312|403|182)\b|TP ?3|304|316|^SS$/i, '8'],
  // European steels by name and by number.
  [/\b16 Mo3\b|\b1\.5415\b/i, '3'],
  [/\b13 CrMo4|\b1\.7335\b/i, '4'],
  [/\b10 CrMo9|\b1\.7380\b/i, '5A'],
  [/\bX10 CrMoVNb9|\b1\.4903\b/i, '15E'],
  [/\bX2 CrNiMoN22|\b1\.4462\b/i, '10H'],
  [/\bX\d+ CrNi(?:Mo)?(?:Ti|N|Nb)?1[789]\b|\b1\.4(?:30[1-7]|311|40[1-6]|429|43[2-6]|541|550|571)\b/i, '8'],
  [/\b[PSL](?:195|2[1-9][05]|3[0-6][05])(?![\d.])|\b1\.0\d{3}\b/i, '1'],
]

/** Of a metal by its specification and grade, "A335 P11" or "SA-335P11"; empty where it is not known. */
export const pNoOf = remember((metal: string): string => {
  const name = metal.replace(/\bS?A[ -]?(?=\d)/gi, 'A').replace(/-|(?<=\d)(?=[a-z])/gi, ' ')
  return OF_METALS.find(([named]) => named.test(name))?.[1] ?? ''
})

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
