// Lists that several people change. A row is known by its id, or by what it says.
import { isSame } from './changes.ts'

type Rows = readonly unknown[]

export const keyOf = (row: unknown): unknown => (row as { id?: string } | null)?.id || JSON.stringify(row)

/** By their keys. Equal rows are told apart by which of them they are. */
export function numbered(rows: Rows): Map<string, unknown> {
  const counts = new Map<unknown, number>()
  return new Map(
    rows.map(row => {
      const key = keyOf(row)
      const count = (counts.get(key) ?? 0) + 1
      counts.set(key, count)
      return [`${count} ${key}`, row]
    }),
  )
}

/**
 * What somebody who knew a list as it `was` has `made` of it, with what others changed in it `now`. Of one row both
 * changed, the own one counts.
 */
export function withOthers(was: Rows, made: Rows, now: Rows): Rows {
  if (isSame(was, now)) return made
  const [before, own, there] = [numbered(was), numbered(made), numbered(now)]
  const kept = [...own].flatMap(([key, row]) => {
    if (!before.has(key)) return [row]
    if (!there.has(key)) return []
    return [isSame(before.get(key), row) ? there.get(key) : row]
  })
  const added = [...there].filter(([key]) => !before.has(key) && !own.has(key))
  return [...kept, ...added.map(([, row]) => row)]
}
