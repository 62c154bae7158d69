// Two who did not know of each other's change set one field: the later change counts, and the earlier value would be
// gone unseen, were it the reject of a weld.
import { key } from './merge.ts'
import { memberOf } from './reach.ts'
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
  const ofTwo = ids.size > 0 ? patches.filter(({ id }) => ids.has(id)) : []
  return [...Map.groupBy(ofTwo, key).values()].flatMap(inRecord).slice(-MOST_TOLD)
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

function inRecord(changes: readonly TeamPatch[]): Replaced[] {
  const last = new Map<string, TeamPatch>()
  // The first one has replaced nothing, and of an import it sets every field.
  for (const change of changes.slice(1)) for (const field in change.set) last.set(field, change)
  return [...last].flatMap(([field, change]) => {
    const { c, id, who, set = {} } = change
    const earlier = unseenBefore(change, field, changes)
    const value = earlier?.set?.[field]
    const now = set[field] ?? ''
    // What people enter is text. Lists are merged, and what was blank is no loss.
    if (!earlier || !value || typeof value !== 'string' || typeof now !== 'string' || value === now) return []
    return { c, id, field, value, by: earlier.who, now, nowBy: who }
  })
}

/** The last change of a field by somebody else, if whoever set it next did not know of that. */
function unseenBefore(next: TeamPatch, field: string, changes: readonly TeamPatch[]): TeamPatch | undefined {
  const { t, by, knew = t, was = {} } = next
  const before = changes.filter(other => other.t < t && changesField(other, field))
  const isOther = (other: TeamPatch) => memberOf(other.by) !== memberOf(by)
  const last = before.at(-1)
  // What was made offline arrives late: it may be older than what its successor knew of the record.
  if (last && isOther(last) && field in was && String(was[field]) !== String(last.set?.[field] ?? '')) return last
  return before.findLast(other => other.t > knew && isOther(other))
}

const changesField = ({ set, unset }: TeamPatch, field: string): boolean =>
  (set !== undefined && field in set) || unset?.includes(field) === true
