// What shows that a system is finished: its certificates.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface CompletionRecords {
  systemsMc: SystemCompletionRecord[]
}

export interface SystemCompletionRecord {
  id: string
  projectId: string
  /** As the welds and test packs name it. */
  system: string
  desc?: string
  /** Mechanical completion and handover, once they are signed. */
  mc?: CompletionCertificate
  ho?: CompletionCertificate
  /** Withdrawn ones, oldest first; `by` is who withdrew it. */
  mcVoided?: (CompletionCertificate & { voided: Day })[]
  sigIds?: string[]
}

export interface CompletionCertificate {
  date: Day
  /** The signer's name and role. */
  by: string
  /** What was still open and accepted so. */
  exceptions: string[]
  /** To whom the system was handed over. */
  to: string
}
