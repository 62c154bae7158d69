// Compares what a mill test report says of a heat with what its specification allows.

import {
  type Element,
  type Limits,
  metricLeast,
  type Specification,
  specificationOf,
} from '../../../trade/material-limits.ts'
import { isMpa, ksi, ksiOfMpa, num } from '../../../trade/typed-values.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'

interface HeatCheck {
  /** Short name of the specification; empty when it is not known. */
  spec: string
  specName: string
  /** What is out of its limits, in sentences. */
  issues: string[]
  /** Values that were compared. */
  checked: number
  /** Carbon equivalent, where the specification limits it. */
  ce?: { formula: 'IIW' | 'Pcm'; value: number; most: number }
}

export type CheckedHeat = Pick<MaterialRecord, 'spec' | 'chem' | 'ys' | 'ts' | 'mpa'>

export function checkHeat({ spec, chem = {}, ys, ts, mpa }: CheckedHeat): HeatCheck {
  const known = specificationOf(spec)
  if (!known) return { spec: '', specName: '', issues: [], checked: 0 }
  const { name } = known
  const ce = known.ce && carbonEquivalent(chem)
  const values: [what: string, value: number | undefined, unit: string, limits: Limits][] = [
    ...Object.entries({ ...known.chem, Mn: manganese(known, num(chem.C)) }).map(
      ([element, limits]): (typeof values)[number] => [element, num(chem[element]), '%', limits],
    ),
    ['Yield', ksi(ys), ' ksi', inItsUnit(known.ys, ys, mpa?.ys)],
    ['Tensile', ksi(ts), ' ksi', inItsUnit(known.ts, ts, mpa?.ts)],
    [`Carbon equivalent (${ce?.formula})`, ce?.value, '', [undefined, ce?.most]],
  ]
  const compared = values.filter(([, value]) => value !== undefined)
  const issues = compared.flatMap(([what, value = 0, unit, [least, most]]) => {
    if (least !== undefined && value < least)
      return `${what} ${value}${unit} is below the ${name} minimum of ${least}${unit}`
    if (most !== undefined && value > most)
      return `${what} ${value}${unit} is above the ${name} maximum of ${most}${unit}`
    return []
  })
  return { spec: known.key, specName: name, issues, checked: compared.length, ce }
}

function inItsUnit([least, most]: Limits, written: string | undefined, printed: number | undefined): Limits {
  // What the certificate printed counts until somebody types another value.
  const isMetric = isMpa(written) || (printed !== undefined && ksiOfMpa(printed) === ksi(written))
  return [least !== undefined && isMetric ? metricLeast(least) : least, most]
}

/** With less carbon than the most that is allowed goes more manganese. */
function manganese({ chem, moreMn }: Specification, carbon: number | undefined): Limits {
  const [least, most = Infinity] = chem.Mn ?? []
  const spared = (chem.C?.[1] ?? 0) - (carbon ?? Infinity)
  if (!moreMn || spared <= 0) return [least, most]
  const [each, cap] = moreMn
  return [least, Math.max(most, Math.min(cap, rounded(most + each * 100 * spared)))]
}

/** API 5L asks for the formula of the IIW where carbon is over 0.12%, else for Pcm. */
function carbonEquivalent(chem: NonNullable<MaterialRecord['chem']>): HeatCheck['ce'] {
  const carbon = num(chem.C)
  if (carbon === undefined || num(chem.Mn) === undefined) return undefined
  const of = (element: Element | 'B'): number => num(chem[element]) ?? 0
  if (carbon > 0.12) {
    const value = carbon + of('Mn') / 6 + (of('Cr') + of('Mo') + of('V')) / 5 + (of('Ni') + of('Cu')) / 15
    return { formula: 'IIW', value: rounded(value), most: 0.43 }
  }
  const alloys = (of('Mn') + of('Cu') + of('Cr')) / 20 + of('Ni') / 60 + of('Mo') / 15 + of('V') / 10
  return { formula: 'Pcm', value: rounded(carbon + of('Si') / 30 + alloys + 5 * of('B')), most: 0.25 }
}

const rounded = (value: number): number => Math.round(value * 1000) / 1000
