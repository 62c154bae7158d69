// Reads checklists with a column for each weld: "Check   FW-9   FW-10" over its checks, and a row with the results.
import type { LayoutCell } from '../document.ts'
import { cellsOf } from '../layout-tables.ts'
import type { Finding } from './findings.ts'
import { type KnownWeld, weldFinder } from './known-welds.ts'
import { drawingsOfLines, type Page } from './page-verdicts.ts'
import { placeReader } from './places.ts'
import { hasResults, resultColumns, weldColumn } from './result-columns.ts'
import { tickOrCross } from './ticks.ts'
import { type Verdict, verdictOf } from './verdicts.ts'

/** Nothing where no line names two welds of the log beside each other, with a result below each. */
export function resultsAcross(
  pages: readonly Page[],
  known: readonly KnownWeld[],
  legend: ReadonlyMap<string, Verdict>,
): Finding[] | undefined {
  const { findDrawing } = placeReader(known)
  const findWeld = weldFinder(known)
  const drawings = drawingsOfLines(pages, text => findDrawing(text).drawing)
  const findings: Finding[] = []
  let heads: { cell: LayoutCell; finding: Finding }[] = []
  for (const line of pages.flat()) {
    const cells = cellsOf(line)
    const named = cells.flatMap(cell => {
      const weld = NUMBER.test(cell.s) ? findWeld(cell.s, drawings.get(line)) : undefined
      return weld
        ? { cell, finding: { token: cell.s, weld, verdict: '' as const, isListed: true, line: line.text } }
        : []
    })
    // "No. of films   2   2   3"
    const areOthers = new Set(named.map(({ finding }) => finding.weld)).size < named.length
    const areNumbers =
      named.length > 0 && named.every(({ cell }) => /^\d+$/.test(cell.s)) && weldColumn([cells[0]!.s]) === -1
    if (named.length > 1 && named.length >= cells.length - MOST_BESIDE && !areOthers && !areNumbers) heads = named
    const [label, ...values] = cells
    if (!label || heads.length < 2 || !hasResults(resultColumns([label.s], -1))) continue
    const under = heads.map(({ cell, finding }) => {
      const value = values.find(value => heads.every(other => distance(value, cell) <= distance(value, other.cell)))
      return {
        ...finding,
        verdict: value ? tickOrCross(value.s) || verdictOf(value.s, legend) : ('' as const),
        line: line.text,
      }
    })
    if (under.filter(({ verdict }) => /Accept|Reject/.test(verdict)).length > 0.6 * heads.length)
      findings.push(...under)
  }
  return findings.length > 0 ? findings : undefined
}

/** FW-9, 12 or W3A */
const NUMBER = /^(?:[A-Z]{1,4}-?)?\d{1,4}[A-Z]?(?: ?-?R\d)?$/i

/** "ISO 6520   Check" before the welds, "Limit" behind them */
const MOST_BESIDE = 3

const distance = (one: LayoutCell, other: LayoutCell): number => Math.abs(one.x0 + one.x1 - other.x0 - other.x1)
