// Raises what a specification proposes to the minimum of the governing codes.
import { nameKey } from '../../../../base/kernel/common/text.ts'
import type { Proposal } from '../proposal.ts'
import type { InForce } from './in-force.ts'

/**
 * Relies on atLeastCode answering the same object when nothing was raised. A raised change whose
 * new text equals the current one is marked as no change; a new line class never is, as it has yet
 * to be added.
 */
export const adjustedToCode = (proposals: readonly Proposal[], rows: readonly InForce[]): Proposal[] =>
  proposals.map(proposal => {
    const raised = atLeastCode(proposal, rows)
    const changes = proposal.kind === 'nde' || proposal.kind === 'continuity'
    return raised !== proposal && changes && raised.from === raised.to ? { ...raised, noop: true } : raised
  })

function atLeastCode(proposal: Proposal, rows: readonly InForce[]): Proposal {
  if (proposal.kind === 'nde' || proposal.kind === 'nde-new') {
    // The whole key has to match: "A" must not take the 20% of a Category M class "A 1".
    const key = nameKey(proposal.data.lineClass)
    const code = rows.find(({ lineClass }) => lineClass && nameKey(lineClass) === key)?.code
    if (!code || code.value <= proposal.data.pct) return proposal
    const data = { ...proposal.data, pct: code.value }
    const label = `${proposal.label} — raised to the code minimum (${code.label})`
    return { ...proposal, data, to: `${code.value}% ${data.method}`, label }
  }
  if (proposal.kind === 'continuity') {
    const code = rows.find(({ topic }) => topic === 'continuity')?.code
    // Fewer months are stricter, so the comparison is the reverse of the one above: with a code
    // value of 6, a proposed 12 becomes 6 and 3 stays.
    if (!code || code.value >= proposal.data) return proposal
    const label = `${proposal.label} — code minimum governs (${code.label})`
    return { ...proposal, data: code.value, to: `${code.value} months`, label }
  }
  return proposal
}
