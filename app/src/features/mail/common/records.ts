// E-mails and letters, each on the thread of the record that it is about.
import type { Day } from '../../../base/kernel/common/records.ts'

export interface MailAttachment {
  name: string
  /** Path in the documents folder. */
  stored: string
  /** Bytes. */
  size: number
}

/** What an e-mail or a letter says. */
export interface Message {
  /** ISO date and time. */
  date: string
  /** "Ann Lee <ann@client.example>"; several are parted by "; ". */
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
  /** A program's reply while its user is away, which answers nothing. */
  isAuto?: boolean
}

export interface MailRecord extends Message {
  id: string
  projectId: string
  /** Its thread: "ncr:" and the NCR's id, and so on. Empty for what belongs to none. */
  recKey: string
  /** From the client, or from our side. */
  dir: 'in' | 'out'
  /** Written by the app; the user sends it in their mail program. */
  draft?: boolean
  added: Day
}

export interface MailRecords {
  mail: MailRecord[]
  /** Of the company, for all projects. */
  prefs?: {
    /** Where clients were asked to rate a job last. */
    reviewLink?: string
  }
}

export interface MailProjectRecords {
  /** The person at the client's who was asked last. */
  clientContact?: string
}

export interface MailSettings {
  /** Names under which our own company writes, parted by commas. */
  ourNames?: string
}
