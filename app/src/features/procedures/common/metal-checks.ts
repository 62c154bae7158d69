// Whether the base metals of a WPS are those that its PQRs qualify, as each code counts them.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { apiMaterialGroup } from '../../../trade/api-ranges.ts'
import { d11Group } from '../../../trade/d11-steels.ts'
import { type PNoPair, pairCovered, pNoText } from '../../../trade/p-numbers.ts'
import { steelOf } from '../../../trade/steels.ts'
import { ksi, num } from '../../../trade/typed-values.ts'
import { type CodeId, codeOf } from '../../../trade/welding-codes.ts'
import { lowerYield } from './pqr-ranges.ts'
import { greatestThickness } from './prequalified-checks.ts'
import type { Problem } from './problems.ts'
import type { BaseMetalBlock, PqrRecord, WpsDocRecord } from './records.ts'

type Metals = Pick<WpsDocRecord, 'base1' | 'base2'>

/**
 * The code of the WPS picks the rule, whatever code the PQR names.
 */
export const metalsCovered = (pqr: PqrRecord, wps: WpsDocRecord): boolean => RULES[codeOf(wps).id].covers(pqr, wps)

/**
 * A missing metal is reported before any PQR is looked at. After that one PQR has to cover the
 * whole pair by itself; two PQRs that each match one metal are not enough, and an empty list
 * covers nothing.
 */
export function metalProblem(wps: WpsDocRecord, pqrs: PqrRecord[]): Problem | false {
  const { isGiven, covers, text } = RULES[codeOf(wps).id]
  const missing = (['base1', 'base2'] as const).find(block => !isGiven(wps[block] ?? {}))
  // In the register a WPS without base metals covers any.
  if (missing) return { text: 'Enter both base metals.', field: `${missing}.spec` }
  return !pqrs.some(pqr => covers(pqr, wps)) && { text: text(wps, pqrs), field: 'base1.spec' }
}

interface Rule {
  isGiven: (metal: BaseMetalBlock) => unknown
  covers: (pqr: PqrRecord, wps: WpsDocRecord) => boolean
  text: (wps: WpsDocRecord, pqrs: PqrRecord[]) => string
}

/**
 * This table is built while the module loads and reads nameOf and d11Covers at once, so those two
 * must stay hoisted function declarations. The arrow functions below are reached only when a rule
 * runs.
 */
const RULES: Record<CodeId, Rule> = {
  asme: {
    isGiven: nameOf,
    covers: (pqr, wps) =>
      pairCovered(pairOfMetals(pqr), pairOfMetals(wps)) && (!wps.toughness || groupsOf(pqr) === groupsOf(wps)),
    text: wps => {
      const names = pairOfMetals(wps).map(metal => (/^\d/.test(metal) ? `P-No ${metal}` : metal))
      return wps.toughness
        ? `${groupsOf(wps)} is not covered by the impact tests of the selected PQRs (QW-403.5).`
        : `${names.join(' to ')} is not covered by the selected PQRs (QW-424.1).`
    },
  },
  d11: {
    isGiven: ({ spec }) => nameKey(spec),
    covers: d11Covers,
    text: ({ base1, base2 }) =>
      `${base1?.spec} to ${base2?.spec} is not covered by the selected PQRs (D1.1 Table 6.8).`,
  },
  api1104: {
    // Groups here come from yield strength, so the SMYS has to be entered, not the spec.
    isGiven: ({ smys }) => num(smys),
    // A joint of two groups goes by the procedure of the stronger one.
    covers: (pqr, wps) =>
      apiMaterialGroup(lowerYield(pqr)) === apiMaterialGroup(higherYield(wps)) ||
      (apiMaterialGroup(lowerYield(pqr)) === apiMaterialGroup(lowerYield(wps)) &&
        apiMaterialGroup(higherYield(pqr)) === apiMaterialGroup(higherYield(wps))),
    text: (wps, pqrs) =>
      `The base metal (${apiMaterialGroup(higherYield(wps))}) differs from the PQR (${
        pqrs.map(pqr => apiMaterialGroup(lowerYield(pqr))).join(', ') || '—'
      }) — an essential variable (API 1104 5.4.2.2).`,
  },
}

/** A metal without a P-No stands for itself alone. */
function nameOf({ p, spec }: BaseMetalBlock = {}): string {
  // The P-No goes first, so two specs of one P-No compare as equal; the spec counts only where no
  // P-No is entered.
  return nameKey(p) || nameKey(spec)
}

export const pairOfMetals = ({ base1, base2 }: Metals): PNoPair => [nameOf(base1), nameOf(base2)]

/**
 * Sorted, so that a joint entered the other way round gives the same text and can be compared with
 * ===.
 */
const groupsOf = ({ base1 = {}, base2 = {} }: Metals): string =>
  [base1, base2]
    .map(metal => pNoText(metal) || nameOf(metal))
    .sort()
    .join(' to ')

/**
 * The WPS is judged by its stronger metal, the PQR by its weaker one: with 35 and 52 ksi this
 * gives 52, lowerYield 35. Unreadable strengths are dropped, and without any the result is
 * undefined, not the -Infinity of an empty Math.max.
 */
const higherYield = ({ base1, base2 }: Metals): number | undefined => {
  const known = [base1?.smys, base2?.smys].flatMap(strength => ksi(strength) ?? [])
  return known.length ? Math.max(...known) : undefined
}

/** A test on steel of Group II covers Groups I and II; any other steel stands for itself alone. */
function d11Covers(pqr: PqrRecord, wps: WpsDocRecord): boolean {
  const thickness = greatestThickness(wps)
  const covers = (tested: BaseMetalBlock | undefined, wanted: BaseMetalBlock | undefined) => {
    const [from, to] = [steelOf(tested?.spec), steelOf(wanted?.spec)]
    // The check on `from` keeps two steels unknown to the library from counting as the same one,
    // since both would be undefined.
    if (nameKey(tested?.spec) === nameKey(wanted?.spec) || (from && from === to)) return true
    const group = d11Group(from)
    return group === 'II'
      ? /^II?$/.test(d11Group(to, thickness) ?? '')
      : group === 'I' && d11Group(to, thickness) === 'I'
  }
  const { base1, base2 } = pqr
  // Both metals must fit within one pairing, straight or crossed, so a single tested metal cannot
  // stand in for two different ones.
  return (
    (covers(base1, wps.base1) && covers(base2, wps.base2)) || (covers(base1, wps.base2) && covers(base2, wps.base1))
  )
}
