// The QC checks stand in tables, one row a check. This is the form of a row and the way to run a table.
import type { QcFlag, Severity } from '../../../base/kernel/common/records.ts'
import type { ExamEntry, WeldRecord } from './records.ts'

export interface Check<Subject> {
  /** The clause that it rests on, or the reason where no code asks for it. */
  basis: string
  severity: Severity
  category: string
  when: (subject: Subject) => unknown
  message: (subject: Subject) => string
  /** Findings of one group show as one line, `groupMsg`, with their number for {n}. */
  group?: (subject: Subject) => string | undefined
  groupMsg?: (subject: Subject) => string
  /** What that line leads to, and whether even one finding leads to no weld: see QcFlag. */
  groupLeads?: Pick<QcFlag, 'groupTo' | 'spansWelds'>
}

/** The NCR by which the client accepted the weld as it is, though this examination had rejected it. */
export type Concession = (weld: WeldRecord, exam: ExamEntry) => string | undefined

/** Appends a flag for each check that finds something; `about` names the weld, lot or welder concerned. */
export function runChecks<Subject>(
  flags: QcFlag[],
  checks: readonly Check<Subject>[],
  subject: Subject,
  about: Partial<QcFlag>,
): void {
  for (const check of checks) {
    if (!check.when(subject)) continue
    const { severity, category } = check
    const flag: QcFlag = { severity, category, message: check.message(subject), ...about }
    const group = check.group?.(subject)
    if (group) Object.assign(flag, { group, groupMsg: check.groupMsg?.(subject), ...check.groupLeads })
    flags.push(flag)
  }
}
