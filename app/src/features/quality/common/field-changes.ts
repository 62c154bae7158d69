// What differs in a record, as the audit trail tells it: each field with its value before and after.
import { isSame, type Rec } from '../../../base/kernel/common/changes.ts'
import { isNamed } from '../../../base/kernel/common/parts.ts'
import { valueInWords } from './field-names.ts'
import type { FieldChange } from './records.ts'

/** Secrets, even hashed ones, are for nobody to read. */
const SECRET = ['pinHash', 'salt']

const LONGEST = 90
/** Enough to know the place in a long text. */
const LEAD = 40

/** `nameOf` tells how people call the record of an id, and gives back any other text. */
export function fieldChanges(before: Rec, after: Rec, nameOf = (text: string): string => text): FieldChange[] {
  const fields = [...new Set([...Object.keys(before), ...Object.keys(after)])]
  const inText = (value: unknown) => valueInWords(value, nameOf)
  const found = fields
    .filter(field => before[field] !== after[field] && !SECRET.includes(field) && !field.startsWith('_'))
    .flatMap(field => {
      const [was, is] = [before[field], after[field]]
      if (isSame(was, is)) return []
      const isShort = !isRows(is) && Math.max(inText(was).length, inText(is).length) <= LONGEST
      // The beginning of a long value says nothing of a change at its end.
      return isShort ? changeOf(field, was, is) : changesIn(field, was, is)
    })
  return (
    found
      // Only so many are kept: the rows of a plan must not crowd out its status.
      .toSorted(([a], [b]) => Number(a.includes(INSIDE)) - Number(b.includes(INSIDE)))
      .map(([place, was, is]) => [place, ...shortened(inText(was), inText(is))])
  )
}

/** Between a field and what lies in it. */
export const INSIDE = ' · '

/** The field that a change is about, or lies in. */
export const fieldOf = ([place]: FieldChange): string => place.split(INSIDE)[0]!

/** Down to the single value: "settings · lineClasses · B2 · pct". */
function changesIn(place: string, was: unknown, is: unknown): Part[] {
  const parts = isRows(was) && isRows(is) ? rowsThatDiffer(was, is) : isNamed(was) && isNamed(is) ? named(was, is) : []
  // Of rows that changed places alone none differs.
  if (parts.length === 0) return changeOf(place, was, is)
  return parts.flatMap(([name, ...values]) => changesIn(`${place}${INSIDE}${name}`, ...values))
}

const changeOf = (place: string, was: unknown, is: unknown): Part[] =>
  isSame(filled(was), filled(is)) ? [] : [[place, was, is]]

/** An empty list is as good as none: older records get them by themselves. */
const filled = (value: unknown): unknown => (Array.isArray(value) && value.length === 0 ? '' : (value ?? ''))

type Row = Record<string, unknown>
type Part = [name: string, was: unknown, is: unknown]

const isRows = (value: unknown): value is Row[] => Array.isArray(value) && value.every(isNamed)

const named = (was: Row, is: Row): Part[] =>
  [...new Set([...Object.keys(was), ...Object.keys(is)])].map(name => [name, was[name], is[name]])

/** In pairs: a row without an id is taken for the next one that changed. */
function rowsThatDiffer(was: readonly Row[], is: readonly Row[]): Part[] {
  const [old, now] = [notIn(is, was), notIn(was, is)]
  const name = namesOf(was.length > is.length ? was : is)
  return [...new Set([...old.keys(), ...now.keys()])].map(key => {
    const row = old.get(key) ?? now.get(key)!
    const at = was.indexOf(row) + 1 || is.indexOf(row) + 1
    return [name(row) || String(at), old.get(key), now.get(key)]
  })
}

function notIn(others: readonly Row[], rows: readonly Row[]): Map<unknown, Row> {
  const same = new Set(others.map(row => JSON.stringify(row)))
  return new Map(rows.filter(row => !same.has(JSON.stringify(row))).map((row, at) => [row.id ?? at, row]))
}

/** People know a row by the first text in which all of them differ: a line class, an activity. */
function namesOf(rows: readonly Row[]): (row: Row) => string {
  const differs = (field: string) => new Set(rows.map(row => row[field] || '')).size === rows.length
  const field = Object.keys(rows[0] ?? {}).find(
    field => field !== 'id' && typeof rows[0]![field] === 'string' && differs(field),
  )
  return row => String((field && row[field]) ?? '')
}

/** Long texts are cut; where their beginnings are alike, both begin shortly before what differs. */
function shortened(old: string, now: string): [string, string] {
  let alike = 0
  while (alike < now.length && now[alike] === old[alike]) alike++
  const isLong = Math.max(old.length, now.length) > LONGEST
  const from = isLong && alike > LONGEST - LEAD ? alike - LEAD : 0
  return [cut(old, from), cut(now, from)]
}

function cut(whole: string, from: number): string {
  const rest = from > 0 ? `…${whole.slice(from)}` : whole
  return rest.length > LONGEST ? `${rest.slice(0, LONGEST - 3)}…` : rest
}
