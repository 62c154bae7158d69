// The parts of a field that holds rows or named values: "rows/vt" is the row vt of the field rows. People who change
// different rows of one plan, or different settings of one project, keep both.
import { clone, isRecords, isSame } from './changes.ts'

type Values = Record<string, unknown>

/** Of what was set, only the parts that differ from before. A field that gained or lost rows stays whole. */
export function partsThatDiffer(set: Values, before: Values = {}): Values {
  const changed = Object.entries(set).flatMap(([field, value]): [string, unknown][] => {
    const [was, is] = [partsOf(before[field]), partsOf(value)]
    if (!was || !is || !goesOn(was, is, Array.isArray(value))) return [[field, value]]
    const parts = [...is].filter(([part, now]) => !was.has(part) || !isSame(now, was.get(part)))
    return parts.map(([part, now]) => [`${field}/${part}`, now])
  })
  return Object.fromEntries(changed)
}

export const isNamed = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function partsOf(value: unknown): Map<string, unknown> | undefined {
  if (isRecords(value)) return value.length > 0 ? new Map(value.map(row => [row.id, row])) : undefined
  return isNamed(value) ? new Map(Object.entries(value)) : undefined
}

/** Rows keep their order; named values may come to the others. */
const goesOn = (was: Map<string, unknown>, is: Map<string, unknown>, isList: boolean): boolean =>
  isList ? [...was.keys()].join('/') === [...is.keys()].join('/') : [...was.keys()].every(part => is.has(part))

/** Sets a field, or a part of one. A row that is gone stays so. */
export function put(record: Values, place: string, value: unknown): void {
  const [field, part] = split(place)
  const whole = record[field]
  if (part === undefined) record[field] = clone(value)
  else if (isRecords(whole)) record[field] = whole.map(row => (row.id === part ? clone(value) : row))
  else record[field] = { ...(whole as Values), [part]: clone(value) }
}

/** Adds what was set later. */
export function setLater(earlier: Values, later: Values): void {
  for (const [place, value] of Object.entries(later)) {
    const [field, part] = split(place)
    if (part !== undefined && field in earlier) put(earlier, place, value)
    else {
      if (part === undefined) unset(earlier, field)
      earlier[place] = value
    }
  }
}

/** Forgets what was set of a field and its parts. */
export function unset(set: Values, field: string): void {
  for (const place of Object.keys(set)) if (fieldOf(place) === field) delete set[place]
}

const split = (place: string): [field: string, part?: string] => {
  const at = place.indexOf('/')
  return at < 0 ? [place] : [place.slice(0, at), place.slice(at + 1)]
}

export const fieldOf = (place: string): string => split(place)[0]

/** A record as a colleague left it, with what this user changed meanwhile. */
export function withOwn(theirs: Values, mine: Values, own: Iterable<string>): Values {
  const both = { ...theirs }
  for (const place of own) {
    const [field, part] = split(place)
    if (part !== undefined && partsOf(both[field])) put(both, place, partsOf(mine[field])?.get(part))
    else if (mine[field] === undefined) delete both[field]
    else both[field] = mine[field]
  }
  return both
}
