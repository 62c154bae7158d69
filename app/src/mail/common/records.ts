// E-mails and letters, each on the thread of the record that it is about.
import type { Day } from '../../kernel/common/records.ts'
import type { MailAttachment } from './channels.ts'

export interface MailRecord {
  id: string
  projectId: string
  /** Its thread: "ncr:" and the NCR's id, and so on. Empty for what belongs to none. */
  recKey: string
  /** From the client, or from our side. */
  dir: 'in' | 'out'
  /** Written by the app; the user sends it in their mail program. */
  draft?: boolean
  /** ISO date and time. */
  date: string
  from: string
  to: string
  cc: string
  subject: string
  text: string
  attachments: MailAttachment[]
  /** Stored path of the e-mail, the draft or the letter; may be empty. */
  file: string
  /** Letters have "doc:" and their stored path. */
  messageId?: string
  added: Day
}

export interface MailRecords {
  mail: MailRecord[]
}
