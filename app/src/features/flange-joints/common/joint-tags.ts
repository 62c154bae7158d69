// The tags of many joints at once: one on each line, or a single line that gives a range.

/** More at once are a slip of the keyboard. */
const MOST = 2000

const RANGE = /^(.*?)(\d+)\s*(?:\.{2,3}|…|\sto\s)\s*(.*?)(\d+)$/i

/** "FJ-008..FJ-012" and "FJ-008..012" are five tags. None when a range is too long. */
export function tagsIn(typed: string): string[] | undefined {
  const lines = typed
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
  const [, prefix = '', first = '', again = '', last = ''] = (lines.length === 1 && RANGE.exec(lines[0]!)) || []
  if (!last || (again && again !== prefix)) return lines
  const count = Number(last) - Number(first) + 1
  if (count > MOST) return undefined
  return Array.from(
    { length: Math.max(0, count) },
    (_, at) => prefix + String(Number(first) + at).padStart(first.length, '0'),
  )
}
