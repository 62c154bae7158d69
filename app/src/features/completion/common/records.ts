// What shows that a system is finished: its certificates.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface CompletionRecords {
  systemsMc: SystemCompletionRecord[]
}

export interface SystemCompletionRecord {
  id: string
  projectId: string
  system: string
  /** Mechanical completion and handover, once they are signed. */
  mc?: { date: Day }
  ho?: { date: Day }
}
