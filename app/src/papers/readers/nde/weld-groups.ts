// Tells which weld each row of a table is about. A weld has a row for every film, and its number is printed once:
// beside its first row, or beside the middle of its rows where the cells were merged.

import { isMeasured } from '../measurements/measured.ts'
import type { Finding } from './findings.ts'
import { endsByMarks, groupEnds } from './merged-cells.ts'
import type { ResultRow, TableRow } from './result-rows.ts'

/** Takes the rows of one drawing or of a whole table that goes on over the pages. */
export function findingsOf(rows: readonly TableRow[]): Finding[] {
  const found: Finding[] = []
  let part: ResultRow[] = []
  for (const row of [...rows, 'heading' as const]) {
    if (row === 'heading') {
      found.push(...findingsOfPart(part))
      part = []
    } else if (row !== 'footer') part.push(row)
  }
  return found
}

function findingsOfPart(rows: ResultRow[]): Finding[] {
  const groups = groupsOf(rows)
  return rows.flatMap((row, at) => {
    if (row.welds.length) return row.welds
    if (isBlank(row)) return []
    const welds = groups[at]!.flatMap(named => rows[named]!.welds)
    // When one of several welds was not accepted and nothing tells which, none of them is known to be.
    const verdict = welds.length === 1 || row.verdict === 'Accept' ? row.verdict : 'Unclear'
    const { view, line, measured = {} } = row
    return welds.map((weld): Finding => ({ ...weld, verdict, view, line, measured }))
  })
}

const isBlank = ({ verdict, measured }: ResultRow): boolean => verdict === '' && !isMeasured(measured)

/** For each row the places of the rows that name its weld: two when it may belong to either. */
function groupsOf(rows: ResultRow[]): number[][] {
  const named = rows.flatMap(({ welds }, at) => (welds.length ? [at] : []))
  const [first] = named
  if (first === undefined) return rows.map(() => [])
  const views = rows.map(({ view }) => view)
  const ends = endsByMarks(views, named)
  const isCentred = rows.slice(0, first).some(row => !isBlank(row))
  const isOther = ends && named.some((place, at) => place !== (at ? ends[at - 1]! : 0))
  if (isOther || isCentred) {
    const sure = groupEnds(views, named)
    if (sure) return rows.map((_, at) => [named[sure.findIndex(end => at < end)]!])
    return rows.map((_, at) =>
      [named.findLast(place => place <= at), named.find(place => place >= at)].filter(place => place !== undefined),
    )
  }
  const begins = named.map((place, at) => (at ? place - rowsAbove(rows, named, at) : 0))
  return named.flatMap((place, at) =>
    Array.from({ length: (begins[at + 1] ?? rows.length) - begins[at]! }, () => [place]),
  )
}

/**
 * Where others have their result beside them, a weld without one, between two rows that have theirs, stands beside the
 * middle of its rows: as many are above it as below. `at`: of the weld among those named.
 */
function rowsAbove(rows: readonly ResultRow[], named: readonly number[], at: number): number {
  const [before = -1, place = 0, next = rows.length] = [named[at - 1], named[at], named[at + 1]]
  const isBetween = before >= 0 && !isBlank(rows[before]!) && isBlank(rows[place]!)
  const hasRows = before < place - 1 && next > place + 1 && !isBlank(rows[place - 1]!) && !isBlank(rows[place + 1]!)
  const hasNextOwnRows = next === rows.length || !isBlank(rows[next]!)
  return isBetween && hasRows && hasNextOwnRows ? Math.min(next - place - 1, place - before - 1) : 0
}
