// A log may give the repair of a weld a row of its own: 12R1 below 12. It tells how weld 12 ended, and is no other weld.
import { filled } from '../../../base/kernel/common/filled.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { withoutRepair } from '../../../papers/readers/nde/known-welds.ts'
import { normResult } from '../../../trade/result-words.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { numberOnDrawing, weldIdentity } from '../../welding/common/weld-identity.ts'
import type { ImportedRow } from './weld-rows.ts'

/** The row as one of the weld that was repaired. */
export const ofRepaired = (row: ImportedRow): ImportedRow => ({ ...row, weldNo: withoutRepair(row.weldNo) })

/** Those whose weld is on record or in the log itself. What is on record as a weld of its own stays one. */
export function repairRows(rows: readonly ImportedRow[], welds: readonly WeldRecord[]): ReadonlySet<ImportedRow> {
  const repairs = rows.filter(({ weldNo = '' }) => withoutRepair(weldNo) !== weldNo.trim())
  if (repairs.length === 0) return new Set()
  const own = new Set(welds.map(weldIdentity))
  const numbers = new Set([...welds, ...rows].map(numberOnDrawing))
  return new Set(repairs.filter(row => !own.has(weldIdentity(row)) && numbers.has(numberOnDrawing(ofRepaired(row)))))
}

/** Who repaired it, and when, stays in the notes: the weld keeps who made it. */
export function repairOf(row: ImportedRow, { weldNo = '', drawing = '', notes = '' }: WeldRecord): ImportedRow {
  const results = Object.entries(filled(row)).filter(([key]) =>
    /^(?:nde(?!Selected|Tier|Excl)|visual|x_(?!line))/.test(key),
  )
  const who = [row.welders, normDate(row.weldDate ?? '')].filter(Boolean).join(', ')
  const note = who && `Repair ${row.weldNo}: ${who}`
  return {
    ...Object.fromEntries(results.map(([key, text]) => [key, EXAMINED.test(key) ? afterRepair(text!) : text])),
    ...(note && !notes.includes(note) && { notes: [notes, note].filter(Boolean).join('; ') }),
    weldNo,
    drawing,
  }
}

const EXAMINED = /^(?:ndeResult|x_(?:RT|PT|MT|UT|PAUT))$/

const afterRepair = (words: string): string => (normResult(words) === 'Accept' ? 'Repaired - Accept' : words)
