// What a report measured beside its results, and what the project's rules say to it: a weld that is too hard is no
// accepted one, though the report says so.
import { inShort, nameKey } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { Measured } from '../../../papers/readers/measurements/measured.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { type Judgement, judge } from '../../heat-treatment/common/judged-results.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import type { RowColumn } from './review-card.ts'

export interface MeasuredRow extends Measured {
  result: ExamResult
  /** The result that the report gives, where the rules gave the weld another one. */
  said?: ExamResult
}

/** The values as the weld's record keeps them. */
export const measuredValues = ({ readings = '', temp = '', hold = '' }: Measured): Partial<ExamEntry> => ({
  ...(readings.trim() && { readings: readings.trim() }),
  ...(temp.trim() && { temp: temp.trim() }),
  ...(hold.trim() && { hold: hold.trim() }),
})

const asSaid = (row: MeasuredRow, exam: ExamEntry): ExamEntry => ({ ...exam, result: row.said ?? row.result })

/** Takes over what follows from the rules, and gives the report's own result back where nothing does any more. */
export function applyRules(row: MeasuredRow, weld: WeldRecord | undefined, exam: ExamEntry): void {
  if (!weld) return
  const said = row.said ?? row.result
  const { result } = judge(proj(), weld, asSaid(row, exam), row.specified)
  row.result = result
  if (result === said) delete row.said
  else row.said = said
}

/** Names the welds that the report accepts, though they are too hard or of another alloy. */
export function overruled(rows: readonly (MeasuredRow & { weldNo: string })[]): Html | false {
  const rejected = rows.filter(({ said, result }) => said && said !== 'Reject' && result === 'Reject')
  return (
    rejected.length > 0 &&
    html`<p class="problem">Accepted in the report, though its own numbers say otherwise: ${inShort(rejected.map(({ weldNo }) => weldNo))}.</p>`
  )
}

const COLUMNS: Record<string, [key: 'readings' | 'temp' | 'hold', label: string][]> = {
  HT: [['readings', 'Readings']],
  PMI: [['readings', 'Alloy found']],
  PWHT: [
    ['temp', 'Soak temperature'],
    ['hold', 'Soak (min)'],
  ],
}

export const isMeasuring = (method: string): boolean => nameKey(method) in COLUMNS

/** For the examinations that measure something. */
export function measuredColumns<Row extends MeasuredRow>(
  rows: readonly Row[],
  methods: ReadonlySet<string>,
  weldOf: (row: Row) => WeldRecord | undefined,
  examOf: (row: Row) => ExamEntry,
): RowColumn<Row>[] {
  const columns = Object.entries(COLUMNS).flatMap(([method, own]) => (methods.has(method) ? own : []))
  if (columns.length === 0) return []
  const labels = new Map(columns.map(([key, label]) => [key, methods.size > 1 && key === 'readings' ? 'Found' : label]))
  const judgementOf = (row: Row) => {
    const weld = weldOf(row)
    return weld && judge(proj(), weld, asSaid(row, examOf(row)), row.specified)
  }
  const isAsked = rows.some(row => {
    const { asked, problem } = judgementOf(row) ?? {}
    return asked || problem
  })
  const asked: RowColumn<Row> = { label: 'Asked for', cell: row => byTheRules(judgementOf(row), row.said) }
  return [...Array.from(labels, ([key, label]): RowColumn<Row> => ({ label, key })), ...(isAsked ? [asked] : [])]
}

function byTheRules(judgement: Judgement | undefined, said: ExamResult | undefined): Html | undefined {
  if (!judgement) return undefined
  const { problem, result, asked } = judgement
  if (!problem) return html`<span class="muted">${asked}</span>`
  const why = `${problem.text}.${said ? ` The report says ${said}.` : ''}`
  return html`<span class="tag ${result === 'Reject' ? 'bad' : 'warn'}" title="${why}">${problem.short}</span>`
}
