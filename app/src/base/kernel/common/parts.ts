// The parts of a field that holds rows or named values: "rows/vt" is the row vt of the field rows. People who change
// different rows of one plan, or different settings of one project, keep both. So do those who each add a row, such as a
// photo of one weld: "photos/+{…}" is the row itself.
import { clone, isRecords, isSame } from './changes.ts'
import { keyOf, withOthers } from './rows.ts'

type Values = Record<string, unknown>

/** Of what was set, only the parts that differ from before. A field that gained or lost rows stays whole. */
export function partsThatDiffer(set: Values, before: Values = {}): Values {
  const changed = Object.entries(set).flatMap(([field, value]): [string, unknown][] => {
    const added = rowAdded(before[field] ?? [], value)
    if (added) return [[`${field}/${added}`, true]]
    const [was, is] = [partsOf(before[field]), partsOf(value)]
    if (!was || !is || !goesOn(was, is, Array.isArray(value))) return [[field, value]]
    const parts = [...is].filter(([part, now]) => !was.has(part) || !isSame(now, was.get(part)))
    return parts.map(([part, now]) => [`${field}/${part}`, now])
  })
  return Object.fromEntries(changed)
}

/** One row after those that were there. Several at a time, such as a new plan, belong together. */
function rowAdded(was: unknown, is: unknown): string | undefined {
  if (!Array.isArray(was) || !Array.isArray(is) || is.length !== was.length + 1) return undefined
  const row = is.at(-1)
  return isNamed(row) && isSame(was, is.slice(0, -1)) && !hasRow(was, row) ? `+${JSON.stringify(row)}` : undefined
}

const hasRow = (rows: readonly unknown[], row: Values): boolean => rows.some(other => isRow(other, row))

/** Also when the row was changed since, if it has an id. Rows without one change as a whole list. */
const isRow = (other: unknown, row: Values): boolean => keyOf(other) === keyOf(row)

export const isNamed = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function partsOf(value: unknown): Map<string, unknown> | undefined {
  if (isRecords(value)) return value.length > 0 ? new Map(value.map(row => [row.id, row])) : undefined
  return isNamed(value) ? new Map(Object.entries(value)) : undefined
}

/** Rows keep their order; named values may come to the others. */
const goesOn = (was: Map<string, unknown>, is: Map<string, unknown>, isList: boolean): boolean =>
  isList ? [...was.keys()].join('/') === [...is.keys()].join('/') : [...was.keys()].every(part => is.has(part))

/** Of what was set, the lists as they stood before. */
export function listsBefore(set: Values, before: Values = {}): Values {
  const lists = Object.keys(set).filter(place => Array.isArray(set[place]))
  return Object.fromEntries(lists.map(place => [place, valueAt(before, place) ?? []]))
}

function valueAt(record: Values, place: string): unknown {
  const [field, part] = split(place)
  return part === undefined ? record[field] : partsOf(record[field])?.get(part)
}

/**
 * Sets a field, or a part of one. A row that is gone stays so, and a list keeps what others did to it since it stood as
 * it `was`.
 */
export function put(record: Values, place: string, value: unknown, was?: unknown): void {
  const [field, part] = split(place)
  const whole = record[field]
  if (part === undefined) record[field] = clone(ofBoth(was, value, whole))
  else if (part.startsWith('+')) addRow(record, field, JSON.parse(part.slice(1)))
  else if (isRecords(whole)) record[field] = whole.map(row => (row.id === part ? clone(value) : row))
  else record[field] = { ...(whole as Values), [part]: clone(ofBoth(was, value, (whole as Values)?.[part])) }
}

const ofBoth = (was: unknown, made: unknown, now: unknown): unknown =>
  Array.isArray(was) && Array.isArray(made) && Array.isArray(now) ? withOthers(was, made, now) : made

/** Once, however often the change arrives. It comes last each time, so that all computers have one order. */
function addRow(record: Values, field: string, row: Values): void {
  const rows = Array.isArray(record[field]) ? record[field] : []
  const there = rows.find(other => isRow(other, row))
  record[field] = [...rows.filter(other => other !== there), there ?? row]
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

export const partOf = (place: string): string | undefined => split(place)[1]

/** A record as a colleague left it, with what this user changed meanwhile. */
export function withOwn(theirs: Values, mine: Values, own: Iterable<string>, before: Values = {}): Values {
  const both = { ...theirs }
  for (const place of own) {
    const [field, part] = split(place)
    if (part?.startsWith('+') || (part !== undefined && partsOf(both[field])))
      put(both, place, valueAt(mine, place), valueAt(before, place))
    else if (mine[field] === undefined) delete both[field]
    else both[field] = ofBoth(before[field] ?? [], mine[field], both[field])
  }
  return both
}
