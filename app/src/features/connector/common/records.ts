// What AI assistants have prepared. It changes nothing before a person takes it over.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { NcrRecord } from '../../ncrs/common/ncrs.ts'

export interface ConnectorRecords {
  /** Of all projects; none is ever removed. */
  aiDrafts: AiDraftRecord[]
}

export type AiDraftRecord = AiDraftBase & AiDraftContent

interface AiDraftBase {
  id: string
  /** "AI-007" */
  ref: string
  projectId: string
  /** The access key's name and role. */
  by: string
  role: string
  /** ISO time. */
  at: string
  status: 'pending' | 'approved' | 'discarded'
  decided?: Day
  /** The reference of what became of it. */
  result?: string
}

export type AiDraftContent =
  | {
      kind: 'ncr'
      payload: Pick<NcrRecord, 'title' | 'weldNo' | 'requirement' | 'description' | 'disposition'>
    }
  | {
      kind: 'rfi'
      payload: {
        subject: string
        details: string
        /** The client's contact. */
        from: string
      }
    }
  | {
      kind: 'reply'
      payload: {
        /** Of the thread that it belongs to. */
        recKey: string
        ref: string
        body: string
      }
    }
