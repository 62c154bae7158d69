// E-mails that come in as files, and those that the app writes: drafts that open in the user's own mail program,
// where the user sends them.
import type { MailAttachment, Message } from './records.ts'

export interface DraftRequest {
  to: string
  cc: string
  subject: string
  /** Plain text. */
  body: string
  /** Documents of the app, and the names that they get. */
  stored?: { stored: string; name: string }[]
  /** Files of the user. */
  paths?: string[]
  /** Report pages, attached as PDF. */
  pdfs?: { name: string; html: string; landscape: boolean }[]
}

export interface Draft {
  /** Path of the draft in the documents folder. */
  file: string
  attachments: MailAttachment[]
  /** Names of documents and files that could not be read, and are missing. */
  skipped: string[]
}

/** More are asked for in groups. */
export const MOST_AT_ONCE = 50

/** In bytes. */
export const LARGEST_EMAIL = 80 * 1024 * 1024
export const TOO_LARGE = 'it is larger than 80 MB'

/** Where dropped e-mails lie until they are read. */
export const DROPPED_KIND = 'mail-dropped'

/** On the user's disk, or a copy in the documents folder. */
export type MailFile = { name: string } & ({ path: string } | { stored: string })

/** An e-mail that was read and stored. Without a date it has that of reading. */
export interface ReadEmail extends Message {
  /** Its file's own name. */
  source: string
  inReplyTo: string
}

export type ReadEntry = ({ ok: true } & ReadEmail) | { ok: false; source: string; error: string }

export interface PickedFile {
  path: string
  name: string
}

export interface MailChannels {
  /** Answers one entry for each, in their order; at most 50. Copies of dropped ones are removed once they were read. */
  'mail:read': (emails: MailFile[]) => ReadEntry[]
  /** Asks for e-mails and letters, and keeps copies of the letters. */
  'mail:pick': () => MailFile[]
  /** Asks for files to attach. */
  'mail:attach-pick': () => PickedFile[]
  /** Writes the draft with copies of its attachments, and opens it. */
  'mail:draft': (request: DraftRequest) => Draft
}
