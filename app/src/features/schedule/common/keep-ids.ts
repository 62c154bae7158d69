// A schedule is imported again every week. What the last one had already keeps its id, so that nobody is called to an
// inspection twice.
import type { ReadSchedule } from './channels.ts'
import type { PlannedWork, ScheduleActivity } from './records.ts'

/** The ids of those that were there before. */
export function keptIds(
  before: readonly ScheduleActivity[],
  { activities, codesMove }: ReadSchedule,
): Map<PlannedWork, string> {
  const ids = new Map<PlannedWork, string>()
  const found = new Set<string>()
  const keep = (keyOf: (activity: PlannedWork) => string) => {
    const old = Map.groupBy(
      before.filter(({ id }) => !found.has(id)),
      keyOf,
    )
    const read = Map.groupBy(
      activities.filter(activity => !ids.has(activity)),
      keyOf,
    )
    for (const [key, same] of read) {
      const known = old.get(key) ?? []
      // Of three that were two, nobody can tell which is new.
      if (!key || known.length !== same.length) continue
      for (const [at, activity] of same.entries()) {
        ids.set(activity, known[at]!.id)
        found.add(known[at]!.id)
      }
    }
  }
  keep(({ code, name }) => code && `${code}\n${name}`)
  // One that was renamed keeps its code; where codes follow from the place in the list, one that moved keeps its name.
  keep(({ code, name }) => (codesMove ? name : code))
  return ids
}
