// Lists that several people change. A row is known by its id, or by what it says.
import { isSame } from './changes.ts'

type Rows = readonly unknown[]

export const keyOf = (row: unknown): unknown => (row as { id?: string } | null)?.id || JSON.stringify(row)

export const byKey = (rows: Rows): Map<unknown, unknown> => new Map(rows.map(row => [keyOf(row), row]))

/**
 * What somebody who knew a list as it `was` has `made` of it, with what others changed in it `now`. Of one row both
 * changed, the own one counts.
 */
export function withOthers(was: Rows, made: Rows, now: Rows): Rows {
  if (isSame(was, now)) return made
  const [before, own, there] = [byKey(was), byKey(made), byKey(now)]
  // Of equal rows none can be told from the other.
  if (before.size < was.length || own.size < made.length) return made
  const kept = made.flatMap(row => {
    const key = keyOf(row)
    if (!before.has(key)) return [row]
    if (!there.has(key)) return []
    return [isSame(before.get(key), row) ? there.get(key) : row]
  })
  return [...kept, ...now.filter(row => !before.has(keyOf(row)) && !own.has(keyOf(row)))]
}
