// In which order the sections of the book come, and how they are called.
import type { TurnoverLayout } from './records.ts'

export const COVER = 'cover'

/** Of a section of the project's own. */
export const customKey = (id: string): string => `c:${id}`

/** The cover first, then the user's order, then what it does not name yet. */
export function toKeys({ order, custom }: TurnoverLayout, known: readonly string[]): string[] {
  const all = [...known, ...custom.map(({ id }) => customKey(id))]
  const ordered = order.filter(key => all.includes(key))
  return [COVER, ...new Set([...ordered, ...all])].filter((key, at) => key !== COVER || at === 0)
}

/** Moves a section by one place; the cover stays first. */
export function moved(keys: readonly string[], key: string, step: number): string[] {
  const others = keys.filter(one => one !== COVER)
  const from = others.indexOf(key)
  const to = from + step
  if (from < 0 || to < 0 || to >= others.length) return others
  others.splice(from, 1)
  others.splice(to, 0, key)
  return others
}
