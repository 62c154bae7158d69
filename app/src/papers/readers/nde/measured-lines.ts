// What a report measured and does not tell weld by weld in a table: on the sheet of one weld, or once for a whole
// furnace load.
import type { LayoutLine } from '../document.ts'
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import { isMeasured, type Measured, type MeasurementReader } from '../measurements/measured.ts'
import type { Finding } from './findings.ts'
import { weldColumn } from './result-columns.ts'

type Page = readonly LayoutLine[]

/** By the lines that tell it; those of a table by its headers. */
export function measuredInLines(
  pages: readonly Page[],
  tables: readonly LayoutTable[],
  measurements: MeasurementReader,
): ReadonlyMap<LayoutLine, Measured> {
  const measured = new Map<LayoutLine, Measured>()
  for (const line of pages.flat()) {
    const found = measurements.inLine(cellsOf(line).map(cell => cell.s))
    if (isMeasured(found)) measured.set(line, found)
  }
  for (const { headers, rows, lines } of tables) {
    const inRow = measurements.inRow(headers, -1)
    rows.forEach((cells, at) => {
      const found = inRow(cells)
      if (isMeasured(found)) measured.set(lines[at]!, found)
    })
  }
  return measured
}

/** The chart of a load holds for each of its welds, unless the paper shows several charts. */
export function withMeasuredForAll(
  findings: Finding[],
  pages: readonly Page[],
  tables: readonly LayoutTable[],
  measurements: MeasurementReader,
): Finding[] {
  const others = tables.filter(({ headers }) => weldColumn(headers) === -1)
  const inTables = new Set(tables.filter(table => !others.includes(table)).flatMap(({ lines }) => lines))
  const outside = pages.map(page => page.filter(line => !inTables.has(line)))
  const all = measuredInLines(outside, others, measurements).values().toArray()
  const common: Measured = {}
  for (const key of ['temp', 'hold', 'specified'] as const) {
    const values = new Set(all.flatMap(one => one[key] || []))
    const [only] = values
    if (only && values.size === 1) common[key] = only
  }
  return isMeasured(common)
    ? findings.map(finding => ({ ...finding, measured: { ...common, ...finding.measured } }))
    : findings
}
