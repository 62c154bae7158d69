// What shows that a system is finished: its test packs, its punch list and its certificates.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface CompletionRecords {
  testPacks: TestPackRecord[]
  punch: PunchRecord[]
  systemsMc: SystemCompletionRecord[]
}

export interface TestPackRecord {
  id: string
  projectId: string
  number: string
  system?: string
  status?: string
  /** The day the test is planned for. */
  planned?: Day
  testDate?: Day
}

export interface PunchRecord {
  id: string
  projectId: string
  number: string
  system?: string
  /** "A" must be closed before mechanical completion. */
  category?: string
  status?: string
}

export interface SystemCompletionRecord {
  id: string
  projectId: string
  system: string
  /** Mechanical completion and handover, once they are signed. */
  mc?: { date: Day }
  ho?: { date: Day }
}
