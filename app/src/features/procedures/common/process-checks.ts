// Whether a process of a WPS was welded alike in its PQRs: with the same fillers and transfer, and deep enough.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { inches } from '../../../trade/lengths.ts'
import { fmtIn } from '../../../trade/measures.ts'
import { r3 } from '../../../trade/typed-values.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import type { PqrRanges } from './pqr-ranges.ts'
import type { Problem } from './problems.ts'
import { aNoOf, apiFiller, fNoOf, isShortCircuit } from './process-rows.ts'
import type { PqrRecord, ProcessRow, WpsDocRecord } from './records.ts'

export interface Support {
  pqr: PqrRecord
  ranges: PqrRanges
}

export function processProblems(
  wps: WpsDocRecord,
  row: ProcessRow,
  field: string,
  supports: Support[],
): (Problem | false)[] {
  const { process } = row
  // With no PQR to compare, this one finding is enough; going on would also report each variable
  // that is filled in as different.
  if (supports.length === 0) {
    return [{ text: `${process} is not qualified by the selected PQR.`, field: `${field}.process` }]
  }
  const tested = supports.flatMap(({ pqr }) => pqr.processes).filter(other => other.process === process)
  return [
    ...variablesOf(wps).map(({ what, name, of, clause }) => {
      // An empty value means that the row does not tell this variable, which is no difference;
      // `unknownFiller` asks for what is missing of the filler.
      const used = of(row)
      // One tested row with the same value is enough, and each variable may find its match in
      // another row. F-No 4 against tested rows with 3, 3 and 5 is reported with "F-No 3, 5".
      const known = [...new Set(tested.map(of))]
      return (
        used !== '' &&
        !known.includes(used) && {
          text: `${process} ${what}${name}${used} differs from the PQR (${name}${known.join(', ') || '—'}) — an essential variable (${clause}).`,
          field: `${field}.filler`,
        }
      )
    }),
    unknownFiller(wps, row, field, tested),
    depositProblem(wps, row, `${field}.deposit`, supports),
  ]
}

/** What is not known of a filler differs from no PQR. */
function unknownFiller(wps: WpsDocRecord, row: ProcessRow, field: string, tested: ProcessRow[]): Problem | false {
  const cls = row.filler?.trim()
  // Under API 1104 fillers are compared by group or class, so neither F-No nor A-No is asked for.
  // A filler that was itself tested needs neither.
  if (codeOf(wps).id === 'api1104' || tested.some(other => nameKey(other.filler) === nameKey(cls))) return false
  if (!fNoOf(row)) return { text: `Enter the F-No of the ${row.process} filler.`, field: `${field}.fNo` }
  // Fillers of steel have F-Nos up to 6; only they have an A-No.
  if (codeOf(wps).id !== 'asme' || aNoOf(row) || Number(fNoOf(row)) > 6) return false
  return {
    text: `Compare the A-No of ${cls || `the ${row.process} filler`} with the PQR (QW-404.5): it is not in the built-in list.`,
    field: `${field}.filler`,
  }
}

function depositProblem(wps: WpsDocRecord, row: ProcessRow, field: string, supports: Support[]): Problem | false {
  const deposit = inches(row.deposit)
  const limits = supports
    .flatMap(({ ranges }) => ranges.deposit ?? [])
    .filter(({ row: tested }) => tested.process === row.process)
  const alike = limits.filter(({ row: tested }) => isWeldedAlike(row, tested, wps))
  // Limits of tests welded alike come first, and the others count only if there are none: with 0.5
  // alike and 0.75 not, a deposit of 0.6 is too much. The greatest limit decides; they are not
  // added. Without limits `Math.max` gives -Infinity, which any deposit would exceed, so the next
  // line must test `limits.length` before it compares.
  const most = Math.max(...(alike.length > 0 ? alike : limits).map(({ max = 0 }) => max))
  if (deposit === undefined || limits.length === 0 || r3(deposit) <= most) return false
  return { text: `${row.process} deposit ${fmtIn(deposit)} is more than the PQR supports (${fmtIn(most)}).`, field }
}

/** What must be alike in the processes of WPS and PQR. */
const PROCESS_VARIABLES = [
  { codes: ['asme'], what: 'filler ', name: 'F-No ', of: fNoOf, clause: 'QW-404.4' },
  { codes: ['d11'], what: 'filler ', name: 'F-No ', of: fNoOf, clause: 'D1.1 Table 6.5' },
  { codes: ['asme'], what: 'filler ', name: 'A-No ', of: weldMetalOf, clause: 'QW-404.5' },
  { codes: ['api1104'], what: 'filler ', name: '', of: apiFiller, clause: 'API 1104 5.4.2.6' },
  { codes: ['asme'], what: '', name: 'transfer ', of: transferOf, clause: 'QW-409.2' },
  { codes: ['d11'], what: '', name: 'transfer ', of: transferOf, clause: 'D1.1 Table 6.5' },
]

/** A test with A-No 1 qualifies A-No 2, and the other way round. */
function weldMetalOf(row: ProcessRow): string {
  const aNo = aNoOf(row)
  return aNo === '1' || aNo === '2' ? '1 or 2' : aNo
}

function transferOf(row: ProcessRow): string {
  // Empty for other processes and for a transfer not filled in, so that neither counts as a
  // difference.
  if (row.process !== 'GMAW' || !row.transfer) return ''
  // Whatever is not short circuit is one kind: a change from spray to pulse is no finding.
  return isShortCircuit(row) ? 'by short circuit' : 'by spray, pulse or globules'
}

const variablesOf = (wps: WpsDocRecord) => PROCESS_VARIABLES.filter(({ codes }) => codes.includes(codeOf(wps).id))

/**
 * The code of the WPS chooses the variables, and this one tested row must match in all of them. A
 * variable that the WPS row leaves open matches anything, but one that it gives and the tested row
 * lacks does not match.
 */
export const isWeldedAlike = (row: ProcessRow, tested: ProcessRow, wps: WpsDocRecord): boolean =>
  row.process === tested.process && variablesOf(wps).every(({ of }) => !of(row) || of(row) === of(tested))
