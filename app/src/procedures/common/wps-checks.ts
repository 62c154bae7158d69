// What keeps a WPS from issue, by how it is qualified.
import { codeOf } from './codes.ts'
import { inches } from './measures.ts'
import { d11PrequalProblems } from './prequalified-checks.ts'
import type { Problem } from './problems.ts'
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
  const problems =
    basis === 'swps'
      ? swpsProblems(wps)
      : basis === 'prequalified'
        ? d11PrequalProblems(wps)
        : pqrs.length > 0
          ? supportProblems(wps, pqrs)
          : [{ text: 'No supporting PQR selected.', field: 'pqrIds' }]
  // In the register a missing limit is none.
  if (inches(wps.thkMax) !== undefined) return problems
  return [...problems, { text: 'Enter the maximum thickness, or "Unlimited".', field: 'thkMax' }]
}
