// A heat can have several tensile tests. The first goes on record; another one that fails must not be lost.
import { type Limits, metricLeast, specificationOf } from '../../../trade/material-limits.ts'
import type { TensileTest } from './row-results.ts'
import type { Strength } from './values.ts'

export function weakPieces([, ...others]: readonly TensileTest[], spec: string): string[] {
  const known = specificationOf(spec)
  const weak = known && others.find(({ ys, ts }) => isBelow(ys, known.ys) || isBelow(ts, known.ts))
  return weak
    ? [`Another test of this heat is too weak for ${known.name}: yield ${weak.ys.ksi} ksi, tensile ${weak.ts.ksi} ksi`]
    : []
}

const isBelow = ({ ksi, mpa }: Strength, [least]: Limits): boolean =>
  least !== undefined && ksi < (mpa ? metricLeast(least) : least)
