// Tells which weld each row of a table is about. A weld has a row for every film, and its number is printed once:
// beside its first row, or beside the middle of its rows where the cells were merged.
import type { Finding } from './findings.ts'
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
    if (row.verdict === '') return []
    const welds = groups[at]!.flatMap(named => rows[named]!.welds)
    // When one of several welds was not accepted and nothing tells which, none of them is known to be.
    const verdict = welds.length === 1 || row.verdict === 'Accept' ? row.verdict : 'Unclear'
    return welds.map((weld): Finding => ({ ...weld, verdict, view: row.view, line: row.line }))
  })
}

/** For each row the places of the rows that name its weld: two when it may belong to either. */
function groupsOf(rows: ResultRow[]): number[][] {
  const named = rows.flatMap(({ welds }, at) => (welds.length ? [at] : []))
  const [first] = named
  if (first === undefined) return rows.map(() => [])
  const ends = endsByViews(rows, named)
  const isCentred = rows.slice(0, first).some(row => row.verdict !== '')
  const isOther = ends && named.some((place, at) => place !== (at ? ends[at - 1]! : 0))
  if (isOther || isCentred) {
    const sure = ends ?? endsAround(rows.length, named)
    if (sure) return rows.map((_, at) => [named[sure.findIndex(end => at < end)]!])
    return rows.map((_, at) =>
      [named.findLast(place => place <= at), named.find(place => place >= at)].filter(place => place !== undefined),
    )
  }
  return rows.map((_, at) => named.filter(place => place <= at).slice(-1))
}

/**
 * The films of each weld begin anew, "A-B  B-C  C-A  A-B  B-C  C-A" or "0-20  20-0  0-30  30-0": where its group
 * ends, if each group then has one number.
 */
function endsByViews(rows: ResultRow[], named: number[]): number[] | undefined {
  const marks = rows.map(({ view }) => /^[^\s-]+/.exec(view)?.[0].toLowerCase())
  const first = marks.find(mark => mark !== undefined)
  const [, ...starts] = marks.flatMap((mark, at) => (mark !== undefined && mark === first ? [at] : []))
  const ends = [...starts, rows.length]
  const areSound =
    ends.length === named.length && named.every((place, at) => place < ends[at]! && place >= (ends[at - 1] ?? 0))
  return areSound ? ends : undefined
}

/** Each group reaches as far below its number as above it; nothing when that does not come out. */
function endsAround(length: number, named: number[]): number[] | undefined {
  const ends: number[] = []
  for (const place of named) {
    const start = ends.at(-1) ?? 0
    if (place < start) return undefined
    ends.push(2 * place - start + 1)
  }
  return ends.at(-1) === length ? ends : undefined
}
