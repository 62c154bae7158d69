/** A table as text that Excel and databases read. */
export const csvOf = (rows: readonly (readonly (string | number)[])[]): string =>
  rows.map(cells => cells.map(quoted).join(',')).join('\r\n')

/** Where a cell holds what parts cells or lines. */
const quoted = (cell: string | number): string =>
  /[",\r\n]/.test(String(cell)) ? `"${String(cell).replaceAll('"', '""')}"` : String(cell)
