// Welds and results that stand in boxes, lists or columns, as the table that the readers of tables know.
import type { LayoutLine, LayoutPage } from '../../document.ts'
import type { LayoutTable } from '../../layout-tables.ts'

/** `more`: other lines that it was made from */
export const madeTable = (
  { page, ocr = false }: LayoutPage,
  headers: string[],
  rows: readonly { cells: string[]; line: LayoutLine }[],
  more: LayoutLine[] = [],
): LayoutTable => ({
  ...{ page, headers, above: [], ocr, more },
  cols: headers.map(label => ({ label, x0: 0, x1: 0 })),
  rows: rows.map(({ cells }) => cells),
  lines: rows.map(({ line }) => line),
})
