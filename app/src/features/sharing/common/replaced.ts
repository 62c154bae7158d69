// Two who did not know of each other's change set one field: the later change counts, and the earlier value would be
// gone unseen, were it the reject of a weld.
import { key } from './merge.ts'
import { memberOf } from './overlooked.ts'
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
  const byId = [...Map.groupBy(patches, ({ id }) => id).values()]
  const ofSeveral = byId.filter(changes => changes.some(({ by }) => by !== changes[0]!.by))
  return [...Map.groupBy(ofSeveral.flat(), key).values()].flatMap(inRecord).slice(-MOST_TOLD)
}

function inRecord(changes: readonly TeamPatch[]): Replaced[] {
  const last = new Map(changes.flatMap(change => Object.keys(change.set ?? {}).map(field => [field, change] as const)))
  return [...last].flatMap(([field, change]) => {
    const { c, id, t, by, who, knew = t, set = {} } = change
    const isUnseen = (other: TeamPatch) => other.t > knew && other.t < t && memberOf(other.by) !== memberOf(by)
    const earlier = changes.findLast(other => isUnseen(other) && field in (other.set ?? {}))
    const value = earlier?.set?.[field]
    const now = set[field] ?? ''
    // What people enter is text. Lists are merged, and what was blank is no loss.
    if (!earlier || !value || typeof value !== 'string' || typeof now !== 'string' || value === now) return []
    return { c, id, field, value, by: earlier.who, now, nowBy: who }
  })
}
