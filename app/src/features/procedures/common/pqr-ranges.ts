// What a procedure qualification record (PQR) qualifies: the limits of every WPS written from it.

import { apiMaterialGroup, apiWtGroup } from '../../../trade/api-ranges.ts'
import {
  asmeBaseRange,
  asmeDepositMax,
  asmeMinPreheat,
  asmePCovered,
  asmeTests,
  type Covered,
} from '../../../trade/asme-procedures.ts'
import { d11WpsDiameter, d11WpsRange } from '../../../trade/d11-ranges.ts'
import { heatTreatmentKind } from '../../../trade/heat-treatment-kinds.ts'
import { inches } from '../../../trade/lengths.ts'
import { fahrenheit } from '../../../trade/measures.ts'
import { pNoText } from '../../../trade/p-numbers.ts'
import { D11_WPS_POS, positionsFrom } from '../../../trade/positions.ts'
import { ksi } from '../../../trade/typed-values.ts'
import { type CodeId, codeOf } from '../../../trade/welding-codes.ts'
import { apiFiller, isShortCircuit } from './process-rows.ts'
import type { PqrRecord, ProcessRow } from './records.ts'

/**
 * Each code fills in only the parts it limits: deposit comes from ASME alone, diameter from D1.1,
 * and material, filler and direction from API 1104. Readers must expect any of them to be absent.
 */
export interface PqrRanges {
  /** Thickness of base metal in inches; a missing end has no limit. The text stands where the code counts in groups. */
  base?: { min?: number; max?: number; text?: string; basis: string }
  /** The most that each process of the test may deposit. */
  deposit?: { row: ProcessRow; max?: number; basis: string }[]
  /** P-Nos, or the materials themselves. */
  p?: Covered
  material?: Covered
  filler?: Covered
  positions?: Covered
  diameter?: Covered
  direction?: Covered
  /** °F. */
  preheatMin?: number
}

export interface Qualified {
  code: CodeId
  ranges: PqrRanges
  notes: string[]
  /** What the coupon has to pass. */
  tests: string[]
}

export function wpsFromPqr(pqr: PqrRecord): Qualified {
  const code = codeOf(pqr).id
  return { code, ...RULES[code](pqr) }
}

type Rule = (pqr: PqrRecord) => Omit<Qualified, 'code'>

/**
 * The three functions are hoisted declarations, which lets this table name them before they
 * appear.
 */
const RULES: Record<CodeId, Rule> = { asme: fromAsme, d11: fromD11, api1104: fromApi }

function fromAsme(pqr: PqrRecord): ReturnType<Rule> {
  const T = inches(pqr.coupon.thk)
  const { toughness, singlePassOver12, processes, base1, base2 } = pqr
  // One short-circuit process is enough to affect the base metal range of the whole test, whereas
  // the deposit limits below ask each row for itself.
  const shortCircuit = processes.some(isShortCircuit)
  // The P-No of the first base metal alone decides how the heat treatment is classed.
  const pwhtAboveUpper = heatTreatmentKind(pqr.pwht, base1.p).startsWith('above')
  const base = asmeBaseRange(T, { toughness, singlePassOver12, shortCircuit, pwhtAboveUpper })
  return {
    ranges: {
      base,
      deposit: processes.map(row => ({
        row,
        basis: 'QW-451.1',
        ...asmeDepositMax(T, inches(row.deposit), { shortCircuit: isShortCircuit(row) }),
      })),
      p: toughness ? asmeGroups(pqr) : asmePCovered(base1.p, base2.p),
      preheatMin: asmeMinPreheat(fahrenheit(pqr.preheat)),
      positions: asmePositions(pqr),
    },
    notes: base?.notes ?? [],
    tests: asmeTests(T),
  }
}

/** Impact tests speak for one group of a P-No, whose metals are alike in toughness. */
function asmeGroups({ base1, base2 }: PqrRecord): Covered | undefined {
  // Both groups must be known; with one missing there is no range at all, rather than half a pair.
  const groups = [pNoText(base1), pNoText(base2)]
  return groups.every(Boolean) ? { text: groups.join(' to '), basis: 'QW-403.5' } : undefined
}

function asmePositions({ toughness, position = '', progression = '' }: PqrRecord): Covered {
  if (!toughness) return { text: 'All', basis: 'QW-405: not essential for groove welds without toughness' }
  // 3G, 5G and 6G count as uphill unless the progression mentions "down", so a blank progression
  // counts as uphill too. 6G with "Downhill" gives "All but vertical uphill"; position-checks.ts
  // searches for the words "but vertical uphill", so the two must change together.
  const isUphill = /[356]G/i.test(position) && !/down/i.test(progression)
  return isUphill
    ? { text: 'All', basis: 'QW-405.2: with toughness, vertical uphill qualifies only uphill' }
    : {
        text: 'All but vertical uphill',
        basis: 'QW-405.2: with toughness, only a vertical uphill test qualifies uphill',
      }
}

function fromD11(pqr: PqrRecord): ReturnType<Rule> {
  const { coupon, base1, base2 } = pqr
  const T = inches(coupon.thk)
  // Exactly 3/8 in. still belongs to the thinner side: 0.375 asks for face and root bends, 0.5 for
  // side bends and a macroetch. An unread thickness lists no tests, as the choice cannot be made.
  const tests =
    T === undefined
      ? []
      : T > 3 / 8
        ? ['2 tension', '4 side bends', 'Macroetch for PJP/fillet']
        : ['2 tension', '2 face + 2 root bends']
  // With only one spec entered the text is that spec alone, without a dangling " to ".
  const materials = [base1.spec, base2.spec].filter(Boolean).join(' to ')
  return {
    ranges: {
      base: d11WpsRange(T, coupon.form),
      p: { text: materials, basis: 'D1.1 Clause 6' },
      positions: { text: positionsFrom(D11_WPS_POS, pqr.position), basis: 'D1.1 Table 6.1' },
      diameter: d11WpsDiameter(inches(coupon.od), coupon.form),
      preheatMin: fahrenheit(pqr.preheat),
    },
    notes: [],
    tests,
  }
}

function fromApi(pqr: PqrRecord): ReturnType<Rule> {
  // The defaults let blank fields pass through as empty texts. A blank position stays blank
  // instead of becoming "Fixed"; otherwise "1G" or a word with "roll" gives "Rolled", and anything
  // else, such as "6G", gives "Fixed".
  const { coupon, position = '', progression = '' } = pqr
  // If the wall has no group, base stays undefined, so no object is left that carries a basis but
  // no limit.
  const walls = apiWtGroup(inches(coupon.thk))
  // Processes without a filler text are dropped before joining, so no stray " + " appears.
  const fillers = pqr.processes.map(apiFiller).filter(Boolean)
  // Uses the same lower yield that metal-checks.ts compares, so the group shown is the one the
  // check works with.
  const group = apiMaterialGroup(lowerYield(pqr))
  return {
    ranges: {
      base: walls && { ...walls, basis: 'API 1104 5.4.2.5' },
      material: group ? { text: group, basis: 'API 1104 5.4.2.2' } : undefined,
      filler: { text: fillers.join(' + '), basis: 'API 1104 5.4.2.6' },
      positions: { text: position && (/roll|1G/i.test(position) ? 'Rolled' : 'Fixed'), basis: 'API 1104 5.4.2.4' },
      direction: { text: progression, basis: 'API 1104 5.4.2.9' },
      preheatMin: fahrenheit(pqr.preheat),
    },
    notes: [],
    tests: ['Tensile, nick-break and bend specimens per API 1104 Table 2 for this OD and wall'],
  }
}

/** Of the two base metals, as far as known. */
export const lowerYield = ({ base1, base2 }: Partial<Pick<PqrRecord, 'base1' | 'base2'>>): number | undefined =>
  lower(base1?.smys, base2?.smys)

/** The lesser of two strengths in ksi, as far as known. */
export function lower(...strengths: (string | undefined)[]): number | undefined {
  // Unknown strengths are left out: "35" and a blank give 35. With none known the result is
  // undefined, because Math.min of nothing would be Infinity.
  const known = strengths.flatMap(strength => ksi(strength) ?? [])
  return known.length ? Math.min(...known) : undefined
}
