// E-mails that the app writes: drafts that open in the user's own mail program, who sends them there.

export interface MailAttachment {
  name: string
  /** Path in the documents folder. */
  stored: string
  /** Bytes. */
  size: number
}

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

export interface MailChannels {
  /** Writes the draft with copies of its attachments, and opens it. */
  'mail:draft': (request: DraftRequest) => Draft
}
