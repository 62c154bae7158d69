// A transmittal as a list for document control systems.
import type { Transmittal } from './records.ts'

const HEADINGS = ['Transmittal', 'Date', 'To', 'Purpose', 'Item', 'Document No', 'Title', 'Revision', 'Type']

export const transmittalCsv = ({ number, date, to, purpose, rows }: Transmittal): string =>
  [
    HEADINGS,
    ...rows.map(({ docNo, title, rev, type }, at) => [number, date, to, purpose, at + 1, docNo, title, rev, type]),
  ]
    .map(cells => cells.map(quoted).join(','))
    .join('\r\n')

/** Where a cell holds what parts cells or lines. */
const quoted = (cell: string | number): string =>
  /[",\r\n]/.test(String(cell)) ? `"${String(cell).replaceAll('"', '""')}"` : String(cell)
