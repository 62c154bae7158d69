// What a report says of each weld, gathered row by row, and the one result that comes of it.
import type { ExamResult } from '../../welding/common/records.ts'
import { isRepair, type KnownWeld } from './known-welds.ts'
import { standing } from './results.ts'

/** One row of a report: a weld number as written, and the project's weld when there is one. */
export interface Finding {
  token: string
  weld: KnownWeld | undefined
  result: ExamResult
  line: string
}

/** A result matched to a weld of the project. */
export interface NdeRow {
  weldId: string
  weldNo: string
  drawing: string
  /** The weld number as the report writes it. */
  token: string
  result: ExamResult
  /** The source text. */
  line: string
}

export type UnmatchedNdeRow = Pick<NdeRow, 'token' | 'result' | 'line'>

/** One row for each weld that has a result, in the order of the report. */
export function settle(findings: readonly Finding[]): { rows: NdeRow[]; unmatched: UnmatchedNdeRow[] } {
  const rows = new Map<string, NdeRow>()
  const unmatched: UnmatchedNdeRow[] = []
  for (const { token, weld, line, ...finding } of findings) {
    const result = repairedResult(token, finding.result)
    if (!result) continue
    if (!weld) {
      unmatched.push({ token, result, line })
      continue
    }
    const earlier = rows.get(weld.id)
    if (earlier && standing(earlier.result, result) === earlier.result) continue
    const { id, weldNo = '', drawing = '' } = weld
    rows.set(id, { weldId: id, weldNo, drawing, token, result, line })
  }
  return { rows: [...rows.values()], unmatched }
}

/** "W-12-R1 Accept" says that W-12 was repaired. */
export const repairedResult = (token: string, result: ExamResult): ExamResult =>
  result === 'Accept' && isRepair(token) ? 'Repaired - Accept' : result

/** Whether a row with this first cell closes a table of results, and says nothing of the weld above it. */
export const isFooter = (lead: string): boolean =>
  FOOTER.test(lead) || (/^[a-z][a-z ./'’]*:/i.test(lead) && !VIEW.test(lead))

const VIEW = /^(?:view|film|side|station|location|area|zone|section)(?: ?no\.?)? ?:/i

const FOOTER = new RegExp(
  `^(?:${[
    'abbreviations?|legend|key|notes?|totals?|summary|page|form|client ?rep|level|name|date|signature|signed|stamp',
    'technician|radiographer|examiner|inspector|interpreter|evaluator|reviewer|witness|q[ac]',
    '(?:examin|inspect|interpret|evaluat|review|perform|approv|check|verifi|prepar|witness)ed|(?:accept|reject)ed by',
  ].join('|')})\\b`,
  'i',
)
