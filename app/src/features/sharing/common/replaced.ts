// Two who did not know of each other's change set one field: the later change counts, and the earlier value would be
// gone unseen, were it the reject of a weld.
import { key } from './merge.ts'
import { knowledgeIn } from './reach.ts'
import type { TeamPatch } from './records.ts'

export interface Replaced {
  c: string
  id: string
  field: string
  value: string
  by: string
  now: string
  nowBy: string
}

const MOST_TOLD = 50

/** Of changes in their order. Whoever sets the field again, knowing of both, has settled it. */
export function replacedIn(patches: readonly TeamPatch[]): Replaced[] {
  // Of the thousands that an import brings, hardly any was changed by two.
  const ids = changedByTwo(patches)
  if (ids.size === 0) return []
  const ofTwo = patches.filter(({ id }) => ids.has(id))
  const knows = knowledgeIn(patches)
  return [...Map.groupBy(ofTwo, key).values()].flatMap(changes => inRecord(changes, knows)).slice(-MOST_TOLD)
}

function changedByTwo(patches: readonly TeamPatch[]): Set<string> {
  const first = new Map<string, string>()
  const found = new Set<string>()
  for (const { id, by } of patches) {
    const other = first.get(id)
    if (other === undefined) first.set(id, by)
    else if (other !== by) found.add(id)
  }
  return found
}

type Knows = ReturnType<typeof knowledgeIn>

function inRecord(changes: readonly TeamPatch[], knows: Knows): Replaced[] {
  // The first one has replaced nothing, and of an import it sets every field.
  const fields = new Set(changes.slice(1).flatMap(({ set = {} }) => Object.keys(set)))
  return [...fields].flatMap(field => {
    const ofField = changes.filter(({ set = {}, unset }) => field in set || unset?.includes(field))
    return inField(field, ofField, knows) ?? []
  })
}

/** The last value that everybody who set the field since did not know. */
function inField(field: string, changes: readonly TeamPatch[], knows: Knows): Replaced | undefined {
  const { c, id, who, set = {} } = changes.at(-1)!
  const now = set[field] ?? ''
  const lost = changes.findLast(
    (change, at) => isLoss(change.set?.[field], now) && !changes.slice(at + 1).some(next => knows(next, change)),
  )
  return lost && { c, id, field, value: String(lost.set![field]), by: lost.who, now: String(now), nowBy: who }
}

/** What people enter is text. Lists are merged, and what was blank is no loss. */
const isLoss = (value: unknown, now: unknown): boolean =>
  typeof value === 'string' && value !== '' && typeof now === 'string' && value !== now
