import { today } from '../common/days.ts'

/** Marks a new record. Unique by chance: seven random characters, then the time's last five. */
export const uid = (): string => Math.random().toString(36).slice(2, 9) + Date.now().toString(36).slice(-5)

/**
 * Of a record that other data tell, such as a spool that the weld log names: colleagues who add it on one day, each
 * offline, add one record. It may have been deleted that day, so `bringBack` has to add it.
 */
export function idOfNamed(list: readonly { id: string }[], ...names: string[]): string {
  const id = encodeURIComponent([...names, today()].join(' '))
  return list.some(record => record.id === id) ? uid() : id
}
