// The weld log of the open project, as the check against the weld maps reads it.
import { madeWhere } from '../../welding/common/made-where.ts'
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
    shopField: madeWhere({ notes }),
    // "Line up again" names none.
    line: /^Line (.*\d.*)/.exec(pieces.find(piece => /^Line .*\d/.test(piece)) ?? '')?.[1] ?? '',
    status: statusOf(weld),
  }
}

function statusOf({ hold, visual, ndeResult, weldDate }: WeldRecord): string {
  if (hold) return 'HOLD'
  return visual === 'Accept' || ndeResult === 'Accept' || weldDate ? 'Welded' : ''
}
