// Numbers of records and documents, such as NCR-014. None is given twice.
import type { Project } from './records.ts'
import { nameKey } from './text.ts'

/** One more than the highest so far: a gap left by a deleted record is not filled. */
export function nextRef(prefix: string, list: readonly { ref?: string }[]): string {
  const numbers = list.map(({ ref }) => Number(String(ref ?? '').replace(/^\D+/, '')) || 0)
  const highest = numbers.reduce((most, number) => Math.max(most, number), 0)
  return `${prefix}-${String(highest + 1).padStart(3, '0')}`
}

/** The reference itself, or the next of its series when a colleague has taken it meanwhile. */
export function freeRef(ref: string, list: readonly { ref?: string }[]): string {
  if (!list.some(other => other.ref === ref)) return ref
  const prefix = ref.replace(/-?\d+$/, '')
  return nextRef(
    prefix,
    list.filter(other => other.ref?.startsWith(`${prefix}-`)),
  )
}

/**
 * PQR-003: one more than there are, or the next that is free, since after a deletion the count names one in use. Other
 * projects may have `taken` it, too: "26-001 Dairy" and "26-002 Brewery" are both 2600.
 */
export function nextNumber(prefix: string, numbers: readonly string[], taken = numbers): string {
  const inUse = new Set(taken.map(nameKey))
  for (let count = numbers.length + 1; ; count++) {
    const number = `${prefix}-${String(count).padStart(3, '0')}`
    if (!inUse.has(number)) return number
  }
}

/** What stands for the project in the numbers of its documents: "POWE" in ITP-POWE-001. */
export const projectCode = ({ name }: Pick<Project, 'name'>): string =>
  name
    .replace(/[^\p{L}\p{N}]/gu, '')
    .slice(0, 4)
    .toUpperCase()

/**
 * Whether a title or a subject names a project, by its name or by the number in it: "26-023 Brewery", "NCR-001 / 26-023". A single
 * word such as "Repair" may mean anything.
 */
export function namesProject(title: string, name: string): boolean {
  const words = name.trim().split(/\s+/)
  // Not "P91" or "DN200", nor the month of an outage, which stands in the names of many files.
  const isDate = (word: string) => /^(?:19|20)\d\d(?:-\d\d?){0,2}$/.test(word)
  const numbers = words.filter(word => /^[^.]*(?:\d-\d|\d{4})[^.]*$/.test(word) && /\D/.test(word) && !isDate(word))
  return [...(words.length > 1 ? [words] : []), ...numbers.map(number => [number])].some(named => {
    const written = named.map(RegExp.escape).join(String.raw`\s+`)
    return new RegExp(String.raw`(?<![\p{L}\d.-])${written}(?![\p{L}\d])`, 'iu').test(title)
  })
}
