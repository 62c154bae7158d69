// An e-mail as its file tells it, whichever program wrote it.

export interface ParsedEmail {
  subject: string
  /** "Ann Lee <ann@client.example>"; several are parted by "; ". */
  from: string
  to: string
  cc: string
  /** ISO date and time; empty when the mail has none. */
  date: string
  messageId: string
  inReplyTo: string
  isAuto: boolean
  text: string
  attachments: ReceivedFile[]
}

export interface ReceivedFile {
  name: string
  /** As the mail calls its kind: "application/pdf". */
  type: string
  /** Shown within the text, as pasted pictures and logos are. */
  inline: boolean
  bytes: Uint8Array
}

export const addressText = (name = '', address = ''): string =>
  name && address && name !== address ? `${name} <${address}>` : address || name

export function isoTime(date: string | undefined): string {
  const time = new Date(date ?? '')
  return Number.isNaN(time.getTime()) ? '' : time.toISOString()
}
