// Finds the column of the drawings by what stands in it.
import type { LayoutTable } from '../layout-tables.ts'
import { isLegend } from './findings.ts'

/** Whatever its heading, "Spool" or "System", a column is that of the drawings when it holds the project's. */
export function withDrawingColumn<Named extends { weld: number; drawing: number }>(
  parts: readonly Pick<LayoutTable, 'headers' | 'rows'>[],
  columns: Named,
  isDrawing: (cell: string) => boolean,
): Named {
  if (columns.drawing !== -1) return columns
  const ofWelds = parts.flatMap(({ rows }) => rows.filter(row => row[columns.weld] && !isLegend(row)))
  const holdsDrawings = (at: number) => {
    const cells = ofWelds.flatMap(row => row[at] || [])
    return cells.length > 0 && cells.every(isDrawing)
  }
  const others = parts[0]!.headers.keys().filter(at => at !== columns.weld)
  return { ...columns, drawing: others.find(holdsDrawings) ?? -1 }
}
