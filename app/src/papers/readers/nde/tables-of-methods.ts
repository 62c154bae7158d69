// Reads a printed table of several methods: in columns, "VT Acc.  VT Rej.  PT Acc.  PT Rej.", or in rows that name theirs;
// also a summary with the report, date and result of each.
import type { PageLayout } from '../document.ts'
import type { LayoutTable } from '../layout-tables.ts'
import { hasSeveralMethods } from './columns-of-methods.ts'
import { isFooter, type NdeRow, type UnmatchedNdeRow } from './findings.ts'
import { drawingFinder, type KnownWeld } from './known-welds.ts'
import { detectMethod } from './methods.ts'
import { drawingColumn, weldColumn } from './result-columns.ts'
import { drawingAbove } from './result-tables.ts'
import { methodColumn, parseNDESheet } from './sheet.ts'
import type { Verdict } from './verdicts.ts'

/** Nothing when no table has results of several methods. */
export function resultsOfMethods(
  tables: readonly LayoutTable[],
  layout: PageLayout | null | undefined,
  known: readonly KnownWeld[],
  isDayFirst: boolean,
  legend: ReadonlyMap<string, Verdict>,
): { rows: NdeRow[]; unmatched: UnmatchedNdeRow[] } | undefined {
  const summaries = tables.filter(
    table => weldColumn(table.headers) !== -1 && (hasSeveralMethods(table.headers) || haveOwnMethods(table)),
  )
  if (!summaries.length) return undefined
  const findDrawing = drawingFinder(known)
  const records = summaries.flatMap(table => {
    const { headers, rows } = table
    const weld = weldColumn(headers)
    const drawing = drawingColumn(headers, weld) === -1 ? { Drawing: drawingAbove(table, layout, findDrawing) } : {}
    return rows
      .filter(cells => !isFooter(cells.find(Boolean) ?? ''))
      .map(cells => ({ ...drawing, ...Object.fromEntries(headers.map((header, at) => [header, cells[at]])) }))
  })
  const { rows, unmatched } = parseNDESheet(records, known, { method: '', text: '', legend }, isDayFirst)
  if (!rows.some(({ result }) => result)) return undefined
  return {
    rows: rows.map(row => ({ ...row, token: row.weldNo, line: '' })),
    unmatched: unmatched.map(({ weldNo, result }) => ({ token: weldNo, result, line: '' })),
  }
}

/** "W-1   VT   Accept" over "W-1   MT   Reject" */
function haveOwnMethods({ headers, rows }: LayoutTable): boolean {
  const column = methodColumn(headers)
  return new Set(rows.flatMap(cells => detectMethod(cells[column]) || [])).size > 1
}
