// What a workbook says of all rows of its table: "Hardness report HT-014   Date   2026-03-14" above it, and who made the
// examinations, often below.
import { daysComeFirst } from '../../../papers/readers/date-order.ts'
import type { ReaderSheet } from '../../../papers/readers/document.ts'
import { isFooter } from '../../../papers/readers/nde/findings.ts'
import { parseNDEReport } from '../../../papers/readers/nde/report.ts'

/** `header`: the place of the row that names the columns. The days in the table tell how those above it are written. */
export function titleFacts(sheets: readonly { sheet: ReaderSheet; header: number }[], isUsuallyDayFirst = false) {
  const texts = sheets.flatMap(({ sheet: { aoa = [] } }) => aoa.map(row => row.join('  ')))
  const isDayFirst = daysComeFirst(texts, isUsuallyDayFirst)
  const lines = sheets.flatMap(({ sheet: { aoa = [] }, header }) => {
    const rows = aoa.map(row => row.map(cell => String(cell ?? '').trim()).filter(Boolean))
    return [...rows.slice(0, header), ...rows.slice(header + 1).filter(([lead = '']) => isFooter(lead))]
  })
  const { method, reportNo, revision, date, technician } = parseNDEReport(
    lines.map(row => row.join('   ')).join('\n'),
    [],
    null,
    isDayFirst,
  )
  return { method, reportNo, revision, date, technician }
}
