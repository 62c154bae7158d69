// Weld logs and registers are typed by people. These functions read such a text as the checks need it.
import { nameKey } from '../base/kernel/common/text.ts'
import { inches, inchesOf, lengthsIn, numberIn, plainWalls } from './lengths.ts'

/** By which a stamp is known, however it is written: "w 12" and "#W12" are W12. AB/2 is AB-2: a slash parts welders. */
export const stampKey = (stamp: string | undefined): string =>
  nameKey(stamp)
    .replace(/[\s#]+/g, '')
    .replace(/(?<=[^/,;&+])[/,;&+]+(?=[^/,;&+])/g, '-')

/** What stands beside the stamps: "D101 (root)", "Cap: D102", "D101 - D102", "n/a". */
const NO_STAMP =
  /\([^()]*\)|(?<!\S)[-–—]+(?!\S)|(?<!\S)[A-Z]+(?: PASS)?\s*[:=]|(?<!\S)(?:AND|N\/A|NONE|NA|GTAW|SMAW|GMAW|FCAW|TIG)(?!\S)|#/g

/** "W 12" is one stamp, "D101 D102" are two. */
const BLANK_IN_STAMP = /(?<=(?:^|[\s/,;&+])[A-Z]{1,4})\s+(?=\d+[A-Z]?(?:$|[\s/,;&+]))/g

/** The welders of a weld in the order typed: "d101/ d102" gives D101 and D102. */
export function stamps(weld: { welders?: string }): string[] {
  return nameKey(weld.welders)
    .replace(NO_STAMP, ' ')
    .replace(BLANK_IN_STAMP, '')
    .split(/[\s/,;&+]+/)
    .filter(Boolean)
}

/** Each welder of a weld once: a log may name him for the root and again for the cap. */
export function weldersOf(names: string | undefined): string[] {
  return [...new Set(stamps({ welders: names }))]
}

/** "Pete Miller" and "Miller, Pete" are often Miller alone. */
const surnameOf = (name = ''): string => /^[^\s,]+(?=,)|\S+$/.exec(name.trim())?.[0] ?? ''

/**
 * Whom somebody calls by his name gets his stamp of the register: "Pete Miller, D101" is J1, D101. Stamps of the
 * register are found first, with their blanks: of "JM 12" it tells whether one welder is meant or two.
 */
export function stampsForNames(register: readonly { stamp: string; name?: string }[]): (typed: string) => string {
  const known = new Set(register.map(({ stamp }) => stampKey(stamp)))
  const byName = Map.groupBy(register, ({ name }) => nameKey(name))
  const bySurname = Map.groupBy(register, ({ name }) => nameKey(surnameOf(name)))
  const stampOf = (written: string) => {
    const [only, other] = byName.get(nameKey(written)) ?? bySurname.get(nameKey(written)) ?? []
    if (nameKey(written) && only && !other && !known.has(stampKey(written))) return only.stamp
    const inBrackets = /\(([^()]+)\)/.exec(written)?.[1]
    if (inBrackets && known.has(stampKey(inBrackets))) return inBrackets.trim()
    const joined = written.split(/[-–]/)
    if (joined.every(part => known.has(stampKey(part))) && !known.has(stampKey(written))) return joined.join(', ')
    const parted = partedBy(known, written)
    const isReadAsSeveral = stamps({ welders: written }).length > 1
    return parted.length > 1 || (parted.length === 1 && isReadAsSeveral) ? parted.join(', ') : written
  }
  const slashed = [...known].flatMap(stamp => {
    const parts = stamp.split('-')
    if (parts.length < 2 || parts.some(part => known.has(part))) return []
    return {
      stamp,
      written: new RegExp(`(?<![^\\s,;/&+])${parts.map(RegExp.escape).join(' ?/ ?')}(?![^\\s,;/&+])`, 'gi'),
    }
  })
  return typed =>
    renamed(
      slashed.reduce((text, { stamp, written }) => text.replace(written, stamp), typed),
      stampOf,
    )
}

/** The known stamps that a text consists of, the longest first; none when any word is no stamp. */
function partedBy(known: ReadonlySet<string>, text: string): string[] {
  const words = nameKey(text).replace(NO_STAMP, ' ').split(/\s+/).filter(Boolean)
  const found: string[] = []
  while (words.length > 0) {
    const count = words.findLastIndex((_, at) => known.has(words.slice(0, at + 1).join(''))) + 1
    if (count === 0) return []
    found.push(words.splice(0, count).join(''))
  }
  return found
}

/** Another name for each of a typed list, with all between them as it was. */
export const renamed = (list: string, nameOf: (name: string) => string): string =>
  list
    .split(/(^\s+|\s*[,;/&+\n]\s*|\s+$)/)
    .map((part, at) => (at % 2 === 0 ? nameOf(part) : part))
    .join('')

/** A list of P-Nos or line classes: "1, 8; 5a" gives 1, 8 and 5A. */
export function codeList(list: string | undefined): string[] {
  return nameKey(list)
    .split(/[\s,;]+/)
    .filter(Boolean)
}

/** "1,250"; but a wall of "0,375" is less than an inch. */
const IN_THOUSANDS = /^[1-9]\d{0,2}(?:,\d{3})+$/

/** Numbers as programs write them: "1250" for "1,250", and "1.5" for "1,5". */
export const withPoints = (text: string): string =>
  text.replace(/\d+(?:,\d+)+/g, digits => digits.replaceAll(',', IN_THOUSANDS.test(digits) ? '' : '.'))

/** The number in a thickness or limit: 0.375 for '0.375"' and "0,375", 0.75 for "3/4". Converts no unit. */
export function num(typed: unknown): number | undefined {
  const text = withPoints(String(typed ?? ''))
  const number = /[/¼-¾⅐-⅞]/.test(text) ? numberIn(text) : Number.parseFloat(text.replace(/[^\d.-]/g, ''))
  return Number.isFinite(number) ? number : undefined
}

/** To three decimals, as limits are printed: 3/16 in. has to reach one of 0.188. */
export const r3 = (length: number): number => Math.round(length * 1000) / 1000

/** A wall, or a limit of one, in inches; none for "Unlimited", and for a schedule whose wall nobody looked up. */
export function wallOf(thickness: string | undefined): number | undefined {
  const wall = inches(thickness)
  return wall === Infinity ? undefined : wall
}

/** Of a limit in which somebody typed the whole range: 0.75 for "0.188 to 0.750", none for "≥ 5 mm". */
export function greatestWall(limit: string | undefined): number | undefined {
  const text = plainWalls(limit)
  if (UPWARDS.test(text)) return undefined
  const wall = wallOf(text)
  return wall !== undefined && IN_RANGE.test(text) ? inchesOf(lengthsIn(text).at(-1)!) : wall
}

const UPWARDS =
  /^(?:t ?)?(?:≥|>|from\b|over\b|ab\b|min(?:imum)?\b)(?!.*(?:\bto\b|≤|<|max|(?:mm|["”″])\s*[-–]\s*\d))|\b(?:and|or) (?:over|above|up|thicker)\b/i
const IN_RANGE = /\d\s*(?:mm|in\b\.?|["”″])?\s*(?:(?:up )?to|thru|through|max(?:imum)?\.?|[-–—÷~≤])\s*[\d.]/i

export const MPA_PER_KSI = 6.894757

export const ksiOfMpa = (mpa: number): number => Math.round((mpa / MPA_PER_KSI) * 10) / 10

/** Whether somebody typed a strength in MPa: no steel yields at 240 ksi, nor at 240 psi. */
export function isMpa(strength: unknown): boolean {
  const value = num(strength) ?? 0
  return value > 200 && value < 1000
}

/** A strength in ksi, also when it was given in MPa or psi: pipe steel yields at 52 ksi, 355 MPa or 52,000 psi. */
export function ksi(strength: unknown): number | undefined {
  const value = num(strength)
  if (value !== undefined && isMpa(strength)) return ksiOfMpa(value)
  return value !== undefined && value >= 1000 ? value / 1000 : value
}

/** A percentage, with or without its sign; none when the text is empty or holds anything else. */
export function percent(typed: unknown): number | undefined {
  const text = String(typed ?? '')
    .trim()
    .replace(/\s*%$/, '')
    .replace(',', '.')
  const number = Number(text)
  return text && Number.isFinite(number) ? number : undefined
}
