// Files a received e-mail in the documents folder, with the attachments that are worth keeping.
import { readFileSync, statSync } from 'node:fs'
import { LARGEST_EMAIL, type ReadEmail, TOO_LARGE } from '../common/channels.ts'
import { mailName } from './eml.ts'
import { keptAttachments } from './kept-attachments.ts'
import { mailFiler } from './mail-files.ts'
import type { ParsedEmail } from './parsed-email.ts'
import { readEml } from './read-eml.ts'
import { readMsg } from './read-msg.ts'

/** Of a text: nobody reads on, and every record is kept in memory. */
const LONGEST = 60_000

/** Outlook's files begin like old Office documents. */
const OUTLOOK = [0xd0, 0xcf, 0x11, 0xe0]

async function readEmail(bytes: Uint8Array, name: string): Promise<ParsedEmail> {
  const mail = await (isOutlook(bytes, name) ? readMsg(bytes) : readEml(bytes))
  return { ...mail, attachments: keptAttachments(mail.attachments) }
}

const isOutlook = (bytes: Uint8Array, name: string): boolean =>
  (bytes.length > 8 && OUTLOOK.every((byte, at) => bytes[at] === byte)) || /\.msg$/i.test(name)

/** `name` is the file's own, as the user knows it. */
export async function storeEmail(documents: string, path: string, name: string): Promise<ReadEmail> {
  const file = statSync(path)
  if (!file.isFile()) throw new Error('not a readable email file')
  if (file.size > LARGEST_EMAIL) throw new Error(TOO_LARGE)
  const bytes = new Uint8Array(readFileSync(path))
  const { attachments, text, ...mail } = await readEmail(bytes, name)
  const date = mail.date || new Date().toISOString()
  const received = mailFiler(documents, `mail/${date.slice(0, 7)}`, 'others')
  const title = mailName(mail.subject || 'email', 60)
  return {
    ...mail,
    date,
    source: name,
    text: text.slice(0, LONGEST),
    file: received.file(`${title}${isOutlook(bytes, name) ? '.msg' : '.eml'}`, bytes),
    attachments: attachments.map(({ name, bytes }, at) => received.attachment(at, name, bytes, mailName(name))),
  }
}
