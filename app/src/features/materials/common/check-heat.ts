// Compares what a mill test report says of a heat with what its specification allows.

import { type Element, type Limits, specificationOf } from '../../../trade/material-limits.ts'
import { ksi, num } from '../../../trade/typed-values.ts'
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
  ce?: number
}

export type CheckedHeat = Pick<MaterialRecord, 'spec' | 'chem' | 'ys' | 'ts'>

export function checkHeat({ spec, chem = {}, ys, ts }: CheckedHeat): HeatCheck {
  const known = specificationOf(spec)
  if (!known) return { spec: '', specName: '', issues: [], checked: 0 }
  const { name } = known
  const ce = known.ce === undefined ? undefined : carbonEquivalent(chem)
  const values: [what: string, value: number | undefined, unit: string, limits: Limits][] = [
    ...Object.entries(known.chem).map(([element, limits]): (typeof values)[number] => [
      element,
      num(chem[element as Element]),
      '%',
      limits,
    ]),
    ['Yield', ksi(ys), ' ksi', known.ys],
    ['Tensile', ksi(ts), ' ksi', known.ts],
    ['Carbon equivalent (IIW)', ce, '', [undefined, known.ce]],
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

function carbonEquivalent(chem: NonNullable<MaterialRecord['chem']>): number | undefined {
  if (num(chem.C) === undefined || num(chem.Mn) === undefined) return undefined
  const of = (element: Element): number => num(chem[element]) ?? 0
  const sum = of('C') + of('Mn') / 6 + (of('Cr') + of('Mo') + of('V')) / 5 + (of('Ni') + of('Cu')) / 15
  return Math.round(sum * 1000) / 1000
}
