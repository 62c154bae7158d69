import { today } from '../common/days.ts'

/** Marks a new record. Unique by chance: seven random characters, then the time's last five. */
export const uid = (): string => Math.random().toString(36).slice(2, 9) + Date.now().toString(36).slice(-5)

/**
 * Ids for new records of a list that the data themselves name, such as the spools and welds of a log: colleagues who
 * add one on the same day, each offline, add one record. It may have been deleted that day, so `bringBack` it.
 */
export function idsByName(list: readonly { id: string }[]): (...names: unknown[]) => string {
  const taken = new Set(list.map(({ id }) => id))
  const day = today()
  return (...names) => {
    const id = digest(JSON.stringify([...names, day]))
    if (taken.has(id)) return uid()
    taken.add(id)
    return id
  }
}

/** Eleven characters that hardly any other text has. */
function digest(text: string): string {
  let [one, other] = [0xdeadbeef, 0x41c6ce57]
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at)
    one = Math.imul(one ^ code, 0x9e3779b1)
    other = Math.imul(other ^ code, 0x5f356495)
  }
  one = Math.imul(one ^ (one >>> 16), 0x85ebca6b) ^ Math.imul(other ^ (other >>> 13), 0xc2b2ae35)
  other = Math.imul(other ^ (other >>> 16), 0x85ebca6b) ^ Math.imul(one ^ (one >>> 13), 0xc2b2ae35)
  return (2 ** 32 * (0x1fffff & other) + (one >>> 0)).toString(36).padStart(11, '0')
}
