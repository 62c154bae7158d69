// Undo within a field that holds rows or named values, such as the sections of a manual or the settings of a project:
// what the operation changed goes back, and what anybody changed since stays.
import { isSame } from './changes.ts'
import { isNamed } from './parts.ts'
import { numbered } from './rows.ts'

type Values = Record<string, unknown>

/** `was` and `made` are the value before and after the operation, `now` is what became of it. */
export function takenBack(was: unknown, made: unknown, now: unknown): unknown {
  if (isSame(now, made)) return was
  if (isSame(was, made)) return now
  if (Array.isArray(was) && Array.isArray(made) && Array.isArray(now)) return rowsBack(was, made, now)
  return isNamed(was) && isNamed(made) && isNamed(now) ? valuesBack(was, made, now) : now
}

function valuesBack(was: Values, made: Values, now: Values): Values {
  const values = { ...now }
  for (const name of new Set([...Object.keys(was), ...Object.keys(made)])) {
    const value = takenBack(was[name], made[name], now[name])
    if (value === undefined) delete values[name]
    else values[name] = value
  }
  return values
}

function rowsBack(was: readonly unknown[], made: readonly unknown[], now: readonly unknown[]): unknown[] {
  const [before, after, there] = [numbered(was), numbered(made), numbered(now)]
  const rows = [...there].flatMap(([key, row]) => {
    if (!before.has(key)) return isSame(after.get(key), row) ? [] : [row]
    return [after.has(key) ? takenBack(before.get(key), after.get(key), row) : row]
  })
  for (const [place, [key, row]] of [...before].entries())
    if (!after.has(key) && !there.has(key)) rows.splice(place, 0, row)
  return rows
}
