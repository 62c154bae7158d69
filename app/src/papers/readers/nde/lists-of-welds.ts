// Some reports only list the welds of each drawing by their result: "Drawing   Accepted welds   Rejected welds".
import type { LayoutTable } from '../layout-tables.ts'
import { headingInEnglish } from './other-languages.ts'
import { weldColumn } from './result-columns.ts'
import { headingOf } from './tables/column-kinds.ts'
import type { Verdict } from './verdicts.ts'
import type { Log } from './weld-log.ts'
import { namesWelds } from './welds-in-cell.ts'

/** "Accepted joints" and "Welds to be repaired" over a list of welds, or over a table without a column of results. */
export const verdictOfTitle = (title: string): Verdict =>
  TITLES.find(([, words]) => words.test(title.replace(/^(?:[A-Z]|\d{1,2})[.)] ?/, '').trim()))?.[0] ?? ''

const WELDS = '(?:welds?|joints?|seams?)(?: (?:nos?|numbers?)\\b)?'
const TITLES: [Verdict, RegExp][] = (
  [
    ['Accept', '(?:accepted|acceptable)', 'accepted'],
    ['Reject', '(?:rejected|defective|repair)', '(?:rejected|for repair|to be repaired|requiring repair)'],
  ] as const
).map(([verdict, before, behind]) => [
  verdict,
  new RegExp(String.raw`^(?:list of )?${before} ${WELDS}\W*$|^${WELDS} ${behind}\W*$`, 'i'),
])

/** With a row for each list, as other reports have one for each weld. */
export function withListsAsRows(table: LayoutTable, log: Log): LayoutTable {
  const { headers, cols, rows, lines } = table
  // "Comply   Do not comply" over "G1, G2, G3   G4"
  const told = headers.map((header, at) => {
    const { kind } = headingOf(headingInEnglish(header))
    const cells = /^(?:accept|reject)$/.test(kind) ? rows.flatMap(row => (/\d/.test(row[at]!) ? row[at]! : [])) : []
    return { verdict: kind === 'accept' ? 'Accept' : 'Reject', cells } as const
  })
  const named = told.flatMap(({ cells }) => cells)
  const areNamed = named.length > 1 && named.every(cell => namesWelds(cell, log))
  const verdicts = headers.map(
    (header, at): Verdict =>
      verdictOfTitle(header) || (areNamed && told[at]!.cells.length > 0 ? told[at]!.verdict : ''),
  )
  const lists = headers.flatMap((_, at) => (verdicts[at] ? [at] : []))
  // "Accepted welds: 12" counts them.
  const areListed = rows.some(cells => lists.some(at => /\d\D+\d|\p{L}\W?\d/u.test(cells[at]!)))
  const weld = weldColumn(headers)
  // "Joint numbers" may stand over both.
  if (!areListed || (weld !== -1 && !verdicts[weld])) return table
  const others = headers.flatMap((_, at) => (verdicts[at] ? [] : [at]))
  const found = rows.flatMap((cells, row) => lists.flatMap(at => (/\d/.test(cells[at]!) ? [{ cells, row, at }] : [])))
  const place = cols[lists[0]!]!
  return {
    ...table,
    headers: ['Weld No', 'Result', ...others.map(at => headers[at]!)],
    cols: [place, place, ...others.map(at => cols[at]!)],
    rows: found.map(({ cells, at }) => [cells[at]!, verdicts[at]!, ...others.map(other => cells[other]!)]),
    lines: found.map(({ row }) => lines[row]!),
  }
}
