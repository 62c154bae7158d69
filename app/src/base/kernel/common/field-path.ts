// Reads and writes a field of a record by its path, such as `processes.1.filler`.

type Level = Record<string, unknown>

export function readAt(record: object, path: string): unknown {
  let level: unknown = record
  for (const key of path.split('.')) level = (level as Level | undefined)?.[key]
  return level
}

/** Makes the levels that are missing: a list where a number follows. */
export function writeAt(record: object, path: string, value: unknown): void {
  const keys = path.split('.')
  const last = keys.pop()!
  let level = record as Level
  for (const [at, key] of keys.entries()) {
    const next = keys[at + 1] ?? last
    level[key] ??= /^\d+$/.test(next) ? [] : {}
    level = level[key] as Level
  }
  level[last] = value
}
