// Mills print long names of columns a word a line: "YIELD" over "STRENGTH" over "0.2%" over "KSI". No line of such a
// header names the table, but all together do.
import type { LayoutCell } from '../document.ts'
import { type TableLine, tableLine } from './row-places.ts'
import { readHeader, type TableHeader } from './table-header.ts'
import { isHeatLike, numOf } from './values.ts'

const MOST_LINES = 9
const MOST_COLUMNS = 60

/** The header right above a row of values; what stands before `start` is another table's. */
export function readTallHeader(lines: readonly TableLine[], at: number, start: number): TableHeader | undefined {
  const row = lines[at]!
  if (row.isRunTogether || row.cells.length < 3 || row.cells.length > MOST_COLUMNS) return undefined
  if (!row.cells.some(({ s }) => numOf(s) !== undefined)) return undefined
  const columns = row.cells.map((): LayoutCell[] => [])
  let top = at
  while (top > Math.max(start, at - MOST_LINES)) {
    const cells = lines[top - 1]!.cells
    const places = cells.map(cell => columnUnder(cell, row.cells))
    if (!cells.every(isName) || places.includes(-1) || new Set(places).size < places.length) break
    for (const [index, place] of places.entries()) columns[place]!.unshift(cells[index]!)
    top--
  }
  if (at - top < 2) return undefined
  const names = columns.filter(cells => cells.length > 0).map(wholeName)
  const text = names.map(({ s }) => s).join('   ')
  const header = readHeader([tableLine({ text, cells: names }), ...lines.slice(at, at + 3)], 0, 0)
  return header?.end === 1 ? { ...header, end: at } : undefined
}

/** "2" and "0.2%" go on with a name, "25G4417" is a heat. */
const isName = ({ s }: LayoutCell): boolean => !isHeatLike(s) && !/^\d*[.,]\d{2,}$/.test(s)

/** The only value that a name stands over; -1 when it is a title over several, or over none. */
function columnUnder({ x0, x1 }: LayoutCell, values: readonly LayoutCell[]): number {
  const under = values.flatMap((value, at) => (value.x0 < x1 && value.x1 > x0 ? at : []))
  return under.length === 1 ? under[0]! : -1
}

const wholeName = (cells: readonly LayoutCell[]): LayoutCell => ({
  s: cells.map(({ s }) => s).join(' '),
  x0: Math.min(...cells.map(({ x0 }) => x0)),
  x1: Math.max(...cells.map(({ x1 }) => x1)),
})
