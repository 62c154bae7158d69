// What the titles above a table of results say for all of its rows: "Hardness report HT-014   Date: 2026-03-14".
import { parseNDEReport } from '../../../papers/readers/nde/report.ts'

export function titleFacts(above: readonly string[]) {
  const { method, reportNo, revision, date, technician } = parseNDEReport(above.join('\n'))
  return { method, reportNo, revision, date, technician }
}
