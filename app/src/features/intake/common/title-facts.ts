// What a workbook says of all rows of its table: "Hardness report HT-014   Date   2026-03-14" above it, and who made the
// examinations, often below.
import type { ReaderSheet } from '../../../papers/readers/document.ts'
import { isFooter } from '../../../papers/readers/nde/findings.ts'
import { parseNDEReport } from '../../../papers/readers/nde/report.ts'

/** `header`: the place of the row that names the columns. */
export function titleFacts(sheets: readonly { sheet: ReaderSheet; header: number }[]) {
  const lines = sheets.flatMap(({ sheet: { aoa = [] }, header }) => {
    const rows = aoa.map(row => row.map(cell => String(cell ?? '').trim()).filter(Boolean))
    return [...rows.slice(0, header), ...rows.slice(header + 1).filter(([lead = '']) => isFooter(lead))]
  })
  const { method, reportNo, revision, date, technician } = parseNDEReport(lines.map(row => row.join('   ')).join('\n'))
  return { method, reportNo, revision, date, technician }
}
