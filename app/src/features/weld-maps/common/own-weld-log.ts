// The weld log of the open project, as the check against the weld maps reads it.
import type { WeldRecord } from '../../welding/common/records.ts'
import type { LogRow } from './weld-log-table.ts'

export interface OwnWeldLog {
  /** Of the project. */
  name: string
  rows: LogRow[]
}

export const logRowOf = (weld: WeldRecord, at: number): LogRow => {
  const { weldNo = '', drawing = '', sheet = '', size = '', spool = '', notes = '' } = weld
  const pieces = notes.split(';').map(piece => piece.trim())
  return {
    row: at + 1,
    ...{ weldNo, drawing, sheet, size, spool },
    shopField: fieldWordOf(pieces.filter(piece => !NAMES.test(piece)).join('; ')),
    // "Line up again" names none.
    line: /^Line (.*\d.*)/.exec(pieces.find(piece => /^Line .*\d/.test(piece)) ?? '')?.[1] ?? '',
    status: statusOf(weld),
  }
}

/** A line such as 6"-FW-1001 carries feed water, and says nothing of its welds. */
const NAMES = /^(?:Line|Tolvex no\.|Client ID) /

function fieldWordOf(notes: string): LogRow['shopField'] {
  if (/field\s*fit|\bFFW\b/i.test(notes)) return 'Field fit'
  return /field weld|\bFW\b/i.test(notes) ? 'Field' : ''
}

function statusOf({ hold, visual, ndeResult, weldDate }: WeldRecord): string {
  if (hold) return 'HOLD'
  return visual === 'Accept' || ndeResult === 'Accept' || weldDate ? 'Welded' : ''
}
