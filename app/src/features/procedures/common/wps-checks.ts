// What keeps a WPS from issue, by how it is qualified.

import { inches } from '../../../trade/lengths.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import { d11PrequalProblems } from './prequalified-checks.ts'
import { found, type Problem } from './problems.ts'
import type { PqrRecord, WpsBasis, WpsDocRecord } from './records.ts'
import { supportProblems } from './support-checks.ts'
import { swpsProblems } from './swps-checks.ts'

/** How the WPS is qualified under its present code: what was chosen under another one does not count. */
export function basisOf({ basis, ...wps }: WpsDocRecord): WpsBasis {
  const code = codeOf(wps).id
  if (basis === 'swps') return code === 'asme' ? basis : ''
  return basis === 'prequalified' && code === 'd11' ? basis : ''
}

export function checkWps(wps: WpsDocRecord, pqrs: PqrRecord[]): Problem[] {
  const basis = basisOf(wps)
  if (basis === 'swps') return swpsProblems(wps)
  const problems = basis === 'prequalified' ? d11PrequalProblems(wps) : supportProblems(wps, pqrs)
  const [min = 0, max] = [inches(wps.thkMin), inches(wps.thkMax)]
  return found([
    ...problems,
    // In the register a missing limit is none.
    max === undefined && { text: 'Enter the maximum thickness, or "Unlimited".', field: 'thkMax' },
    max !== undefined && max < min && { text: 'The maximum thickness is below the minimum.', field: 'thkMax' },
  ])
}
