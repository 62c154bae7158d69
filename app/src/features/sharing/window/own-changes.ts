// What this user changed, as the team gets it: of a record that colleagues work on, too, only the own parts.
import { isSame } from '../../../base/kernel/common/changes.ts'
import { listsBefore, partsThatDiffer, setLater, unset } from '../../../base/kernel/common/parts.ts'
import type { Change } from '../../../base/kernel/window/changes.ts'
import type { TeamChange } from '../common/channels.ts'

/** Several changes of one record, as typing gives them, are one, unless this user heard of a colleague's in between. */
export function asOne(changes: readonly Change[]): TeamChange[] {
  const merged: TeamChange[] = []
  const last = new Map<string, TeamChange>()
  /** How each record was before it was changed. */
  const known = new Map<TeamChange, Change['before']>()
  for (const { c, id, set = {}, unset: gone = [], add, del, back, before } of changes) {
    const place = `${c} ${id}`
    const parts = add || c === '$' ? set : partsThatDiffer(set, before)
    const earlier = last.get(place)
    if (earlier?.set && !add && !del && known.get(earlier)?._at === before?._at) {
      for (const field of gone) unset(earlier.set, field)
      setLater(earlier.set, parts)
      const left = new Set([...(earlier.unset ?? []).filter(field => !(field in set)), ...gone])
      if (left.size > 0) earlier.unset = [...left]
      else delete earlier.unset
      continue
    }
    if (del) deleted.set(place, before ?? {})
    const change: TeamChange = del ? { c, id, del } : { c, id, set: { ...(back ? sinceDeletion(place, set) : parts) } }
    if (before && c !== '$') change.knew = Number(before._at) || 0
    if (gone.length > 0) change.unset = [...gone]
    if (add) change.add = add
    if (back) change.back = back
    merged.push(change)
    last.set(place, change)
    if (!add && !del && c !== '$') known.set(change, before)
  }
  for (const [change, before] of known) {
    const was = listsBefore(change.set ?? {}, before)
    if (Object.keys(was).length > 0) change.was = was
  }
  return merged
}

/** Records as they were when this user deleted them. */
const deleted = new Map<string, Record<string, unknown>>()

/** What comes back takes the others' changes along: only what differs from the deleted record is this user's. */
function sinceDeletion(place: string, set: Record<string, unknown>): Record<string, unknown> {
  const was = deleted.get(place) ?? {}
  return Object.fromEntries(Object.entries(set).filter(([field, value]) => !isSame(value, was[field])))
}
