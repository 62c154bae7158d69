// Reads a printed table of several methods: in columns, "VT Acc.  VT Rej.  PT Acc.  PT Rej.", or in rows that name theirs;
// also a summary with the report, date and result of each.
import type { PageLayout } from '../document.ts'
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import { hasSeveralMethods } from './columns-of-methods.ts'
import { withDrawnRows } from './drawn-rows.ts'
import { isFooterOf, type NdeRow, type UnmatchedNdeRow } from './findings.ts'
import { weldsLabelled } from './heading.ts'
import { type KnownWeld, weldPrefixes } from './known-welds.ts'
import { detectMethod, type NdeMethod } from './methods.ts'
import { placeReader } from './places.ts'
import { drawingColumn, weldColumn } from './result-columns.ts'
import { columnsOf } from './result-rows.ts'
import { drawingsAbove, headingOf } from './result-tables.ts'
import { methodColumn, parseNDESheet } from './sheet.ts'
import { sideBySide } from './side-by-side.ts'
import type { Verdict } from './verdicts.ts'

/** Nothing when no table has results of several methods. `titled`: the only method that the report is about. */
export function resultsOfMethods(
  tables: readonly LayoutTable[],
  layout: PageLayout | null | undefined,
  known: readonly KnownWeld[],
  isDayFirst: boolean,
  legend: ReadonlyMap<string, Verdict>,
  titled: NdeMethod | '' = '',
): { rows: NdeRow[]; unmatched: UnmatchedNdeRow[] } | undefined {
  const summaries = tables
    .flatMap(sideBySide)
    .filter(table => hasSeveralMethods(table.headers) || haveOwnMethods(table))
  if (!summaries.length) return undefined
  const prefixes = weldPrefixes(known)
  const { findDrawing } = placeReader(known)
  const records = summaries.flatMap(table => {
    const { headers } = table
    const weld = weldColumn(headers)
    // The heading may name the only weld.
    const [only, other] = weld === -1 ? weldsAbove(table, layout, prefixes) : []
    if (weld === -1 && (!only || other)) return []
    const recordOf = (cells: readonly string[]) => Object.fromEntries(headers.map((header, at) => [header, cells[at]]))
    const columns = columnsOf(headers)
    const drawn = columns ? withDrawnRows(table, columns).rows : table.rows
    const welded = drawn.filter(cells => !isFooterOf(recordOf(cells)))
    const rows = weld !== -1 && haveOwnMethods(table) ? withWelds(welded, weld, methodColumn(headers)) : welded
    const drawing =
      drawingColumn(headers, weld) === -1 ? { Drawing: drawingsAbove(table, layout, findDrawing)[0] ?? '' } : {}
    return rows.map(cells => ({
      ...drawing,
      ...(only && { 'Weld No': only }),
      ...recordOf(cells),
    }))
  })
  const { rows, unmatched } = parseNDESheet(records, known, { method: '', text: '', legend }, isDayFirst)
  if (!rows.some(({ result }) => result)) return undefined
  // Before a magnetic particle test somebody looks at the weld. "Satis." there is no visual examination of its own.
  const tested = new Set(rows.flatMap(({ weldId, method }) => (method === titled ? weldId : [])))
  const isLook = ({ weldId, method, result }: (typeof rows)[number]) =>
    method === 'VT' && titled !== 'VT' && result === 'Accept' && tested.has(weldId)
  return {
    rows: rows.filter(row => !isLook(row)).map(row => ({ ...row, token: row.weldNo, line: '' })),
    unmatched: unmatched.map(({ weldNo, result }) => ({ token: weldNo, result, line: '' })),
  }
}

const weldsAbove = (
  table: LayoutTable,
  layout: PageLayout | null | undefined,
  prefixes: ReadonlySet<string>,
): Set<string> => new Set(headingOf(table, layout).flatMap(line => weldsLabelled(cellsOf(line), prefixes)))

/** "W-1   VT   Accept" over "W-1   MT   Reject" */
function haveOwnMethods({ headers, rows }: LayoutTable): boolean {
  const column = methodColumn(headers)
  return new Set(rows.flatMap(cells => detectMethod(cells[column]) || [])).size > 1
}

/**
 * The number of a weld may stand beside the middle of its rows, or between them. A method that comes again begins the next
 * weld; where that does not come out, nobody can tell whose the other rows are.
 */
function withWelds(rows: string[][], weld: number, method: number): string[][] {
  if (rows.every(cells => cells[weld])) return rows
  const groups: { methods: Set<string>; places: number[] }[] = []
  rows.forEach((cells, at) => {
    const made = detectMethod(cells[method])
    if (!made) return
    if (!groups.length || groups.at(-1)!.methods.has(made)) groups.push({ methods: new Set(), places: [] })
    groups.at(-1)!.methods.add(made)
    groups.at(-1)!.places.push(at)
  })
  const named = rows.flatMap((cells, at) => (cells[weld] ? [at] : []))
  const isSound =
    named.length === groups.length &&
    groups.every(({ places }, at) => Math.abs(2 * named[at]! - places[0]! - places.at(-1)!) <= 1)
  // Numbers at the top of their rows serve as they are.
  if (rows[0]![weld] && (!isSound || groups[0]!.places.length > 1)) return rows
  if (!isSound) return rows.map(cells => (cells[weld] || !detectMethod(cells[method]) ? cells : cells.with(weld, '?')))
  return groups.flatMap(({ places }, at) => places.map(place => rows[place]!.with(weld, rows[named[at]!]![weld]!)))
}
