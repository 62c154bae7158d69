// Tells which weld each row of a table is about. A weld has a row for every film, and its number is printed once: beside
// the first of them, or beside their middle where the cells were merged.

import type { Named } from '../known-welds.ts'
import type { Row } from './rows.ts'

export interface Entry {
  row: Row
  /** None beside a further film */
  named: readonly Named[]
  /** The film or length that it is about */
  view: string
  hasResult: boolean
  /** Of a scan that has lost the number of its weld */
  isLost: boolean
}

export interface Group {
  named: readonly Named[]
  /** It may be of the weld above or below. */
  rows: { row: Row; isUnsure: boolean }[]
}

export function groupsOf(entries: readonly Entry[]): Group[] {
  const named = entries.flatMap(({ named }, at) => (named.length > 0 ? [at] : []))
  const groups = new Map(named.map((at): [number, Group] => [at, { named: entries[at]!.named, rows: [] }]))
  placesOf(entries, named).forEach((of, at) => {
    for (const place of of)
      groups.get(place)!.rows.push({ row: entries[at]!.row, isUnsure: of.length > 1 || entries[at]!.isLost })
  })
  const all: Group[] = []
  for (const group of groups.values()) {
    const before = all.at(-1)
    if (before && JSON.stringify(before.named) === JSON.stringify(group.named)) before.rows.push(...group.rows)
    else all.push(group)
  }
  return all
}

/** For each row the places of those that name its weld: two where it may be of either. */
function placesOf(entries: readonly Entry[], named: readonly number[]): number[][] {
  const [first] = named
  if (first === undefined) return entries.map(() => [])
  if (named.length === entries.length) return named.map(at => [at])
  const views = entries.map(({ view }) => view)
  const ends = endsByMarks(views, named)
  const isCentred = entries.slice(0, first).some(({ hasResult }) => hasResult)
  const isOther = ends?.some((_, at) => named[at] !== (ends[at - 1] ?? 0))
  if (isOther || isCentred) {
    const sure = ends ?? endsAround(entries.length, named)
    return entries.map((_, at) =>
      sure
        ? [named[sure.findIndex(end => at < end)]!]
        : [named.findLast(place => place <= at), named.find(place => place >= at)].filter(place => place !== undefined),
    )
  }
  const begins = named.map((place, at) => (at ? place - rowsAbove(entries, named, at) : 0))
  return entries.map((_, at) => [named[begins.findLastIndex(begin => begin <= at)]!])
}

/** Where the rows of each group end: groups begin alike, as in "A-B  B-C  A-B  B-C". */
function endsByMarks(marks: readonly string[], named: readonly number[]): number[] | undefined {
  const starts = marks.map(mark => /^[^\s-]+/.exec(mark)?.[0].toLowerCase())
  const first = starts.find(mark => mark !== undefined)
  const [, ...others] = starts.flatMap((mark, at) => (mark !== undefined && mark === first ? [at] : []))
  const ends = [...others, marks.length]
  const areSound =
    ends.length === named.length && named.every((place, at) => place < ends[at]! && place >= (ends[at - 1] ?? 0))
  return areSound ? ends : undefined
}

/** Or each reaches as far below its name as above it. */
function endsAround(length: number, named: readonly number[]): number[] | undefined {
  const ends: number[] = []
  for (const place of named) {
    const start = ends.at(-1) ?? 0
    if (place < start) return undefined
    ends.push(2 * place - start + 1)
  }
  return ends.at(-1) === length ? ends : undefined
}

/**
 * Where others have their result beside them, a weld without one, between two rows that have theirs, stands beside the
 * middle of its rows: as many are above it as below. `at`: of the weld among those named.
 */
function rowsAbove(entries: readonly Entry[], named: readonly number[], at: number): number {
  const hasResult = (place: number) => entries[place]?.hasResult === true
  const [before = -1, place = 0, next = entries.length] = [named[at - 1], named[at], named[at + 1]]
  const isBetween = before >= 0 && hasResult(before) && !hasResult(place)
  const hasRows = before < place - 1 && next > place + 1 && hasResult(place - 1) && hasResult(place + 1)
  const hasNextOwnRows = next === entries.length || hasResult(next)
  return isBetween && hasRows && hasNextOwnRows ? Math.min(next - place - 1, place - before - 1) : 0
}
