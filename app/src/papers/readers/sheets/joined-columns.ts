// Two columns may be one: "Size / Sch." over "4 / 40", "NDE Report / Result" over "2401 / Acc", or both heats of a weld
// under "Heat No."
import { fold } from '../cell-kinds.ts'
import { inEnglish } from './headings.ts'
import { plainHeading } from './plain-heading.ts'

/** Each of them in a column of its own. */
export function withoutJoinedColumns(names: string[], rows: unknown[][]): { names: string[]; grid: unknown[][] } {
  const isOnlyHeat = names.filter(isHeat).length === 1
  const parted = names.map((name, at) => {
    const both = isHeat(name) && !name.includes('/') ? isOnlyHeat && ([name, name] as const) : namesIn(name)
    const cells = rows.map(row => row[at])
    const between = both && signsBetween(name, both).find(signs => arePairs(cells, signs))
    return both && between ? { both, between } : undefined
  })
  if (!parted.some(Boolean)) return { names, grid: rows }
  return {
    names: names.flatMap((name, at) => parted[at]?.both ?? name),
    grid: rows.map(row => names.flatMap((_, at) => (parted[at] ? pairIn(row[at], parted[at].between) : [row[at]]))),
  }
}

const isHeat = (name: string): boolean => /\bheat\b(?! ?(?:treat|input))/i.test(plainHeading(inEnglish(name)))

/** Of "Heat Nos. Pipe / Ftg." the second is "Heat Nos. Ftg." */
function namesIn(name: string): [string, string] | undefined {
  const [first = '', second = '', ...others] = fold(name)
    .split('/')
    .map(part => part.trim())
  if (!first || !second || others.length > 0) return undefined
  // "Diamètre / Diameter" is one column in two languages.
  if ([first, second].filter(part => inEnglish(part) !== part).length === 1) return undefined
  const [words, ownWords] = [first.split(' '), second.split(' ')]
  const shared = words.slice(0, Math.max(0, words.length - ownWords.length))
  return [first, [...shared, second].join(' ')]
}

/** Before a schedule also without blanks: 4/40, 6"/STD. */
const BETWEEN = /\s+\/\s+|\s*\/?\n\/?\s*|(?<=^\d[^/]*(?:\/\d+)?["”″]?)\/(?=(?:sch ?)?(?:[1-9]\d{1,2}S?|STD|X{1,2}S)$)/i

/** "J771, P20" */
const BETWEEN_HEATS = new RegExp(`${BETWEEN.source}|\\s*[,;&+]\\s*`, 'i')

/** "H4471 F220" under "Heat / Heat"; HT 2207 is one, and so is 4711 08 under "Heat" alone. */
const BETWEEN_NUMBERS = /(?<=\d\S*)\s+(?=\S*\d)/

function signsBetween(name: string, [first, second]: readonly [string, string]): RegExp[] {
  const signs = first === second ? BETWEEN_HEATS : BETWEEN
  return name.includes('/') && isHeat(first) && isHeat(second) ? [signs, BETWEEN_NUMBERS] : [signs]
}

const pairIn = (cell: unknown, between: RegExp): string[] => {
  const [first = '', second = ''] = String(cell ?? '').split(between)
  return [first, second]
}

/** A weld that has no report yet has neither part; one of its heats may be missing. */
function arePairs(cells: readonly unknown[], between: RegExp): boolean {
  // Below "F/U Date"
  if (cells.some(cell => /^\d{1,2}\/\d{1,2}\/\d{2}(?:\d\d)?$/.test(fold(cell)))) return false
  const counts = cells.flatMap(cell => (fold(cell) ? String(cell).trim().split(between).length : []))
  return counts.every(count => count <= 2) && counts.filter(count => count === 2).length > counts.length / 2
}
