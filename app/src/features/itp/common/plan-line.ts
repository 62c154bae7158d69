// The line in which the quality plan names the project's inspection and test plan.
import type { ItpRecord } from './records.ts'

/**
 * The document number, revision and status stand between these two fixed parts.
 */
const START = 'Inspection and test plan '
const SETS = 'sets the hold, witness and review points'

/**
 * Running it again updates the line in place, because what it writes is also what it searches for.
 */
export function withItpLine(
  text: string,
  itp: Pick<ItpRecord, 'docNo' | 'rev' | 'status' | 'approvedDate' | 'approvedBy'>,
): string {
  const { docNo, rev, status, approvedDate, approvedBy } = itp
  const state = status === 'approved' ? `approved ${approvedDate} by ${approvedBy}` : 'not yet client approved'
  const line = `${START}${docNo} Rev ${rev} (${state}) ${SETS} for this project; hold points are released in the QC system before work continues.`
  const lines = text.split('\n')
  // SETS finds the line when the document number does not begin with "ITP-".
  const at = lines.findIndex(line => line.startsWith(`${START}ITP-`) || (line.startsWith(START) && line.includes(SETS)))
  return at >= 0 ? lines.with(at, line).join('\n') : [line, text].filter(Boolean).join('\n\n')
}
