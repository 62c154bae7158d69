// Where the rows of a table are drawn, they tell whose a line of text is: "Crack in root. Cut out" may stand a little
// higher than the weld that it is about, and is no remark on the one above.
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import type { ResultColumns } from './result-columns.ts'

/** With the remarks that stand above a weld's number in its own row beside that number. */
export function withDrawnRows(table: LayoutTable, columns: ResultColumns & { weld: number }): LayoutTable {
  const rows = table.rows.map(cells => [...cells])
  const places = table.lines.map(line => cellsOf(line).flatMap(({ grid }) => grid ?? []))
  rows.forEach((cells, at) => {
    if (cells[columns.weld] || !places[at]?.length) return
    const own = rows.findIndex((below, place) => place > at && below[columns.weld])
    const isOwn = places[at].every(cell =>
      places[own]?.some(({ table, rows }) => table === cell.table && rows.join() === cell.rows.join()),
    )
    const isRemark = cells.every((text, column) => !text || columns.remarks.includes(column))
    if (own === -1 || !isOwn || !isRemark) return
    rows[own] = rows[own]!.map((text, column) => [cells[column], text].filter(Boolean).join(' '))
    rows[at] = cells.map(() => '')
  })
  return { ...table, rows }
}
