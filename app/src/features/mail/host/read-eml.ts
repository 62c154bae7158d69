// Reads e-mails in the form in which they travel, as most mail programs save them (.eml).
import PostalMime, { type Address, type Attachment, type Email } from 'postal-mime'
import { isAutoReply } from '../common/messages.ts'
import { htmlText } from './html-text.ts'
import { addressText, isoTime, type ParsedEmail, type ReceivedFile } from './parsed-email.ts'

/** What the thread shows for a mail whose text is locked away. */
const ENCRYPTED = 'This e-mail is encrypted or signed as a whole. Open it in your mail program to read it.'

export async function readEml(bytes: Uint8Array): Promise<ParsedEmail> {
  const mail = await parseMime(bytes)
  // The parser takes anything for an e-mail.
  if (!mail.from && !mail.date && !mail.subject && !mail.messageId) throw new Error('it holds no e-mail')
  const attachments = attachmentsOf(mail)
  const text = textOf(mail)
  const isLocked = !text && attachments.some(({ type }) => /pkcs7-mime|pgp-encrypted/i.test(type))
  return {
    subject: mail.subject ?? '',
    from: addresses(mail.from && [mail.from]),
    to: addresses(mail.to),
    cc: addresses(mail.cc),
    date: isoTime(mail.date),
    messageId: mail.messageId ?? '',
    inReplyTo: mail.inReplyTo ?? '',
    isAuto: isAutoReply(mail.subject ?? '', mail.headers.find(({ key }) => key === 'auto-submitted')?.value),
    text: isLocked ? ENCRYPTED : text,
    attachments,
  }
}

/** A forwarded mail stays an attachment; without the option its text is mixed in. */
export const parseMime = (bytes: Uint8Array): Promise<Email> =>
  PostalMime.parse(bytes, { forceRfc822Attachments: true })

export const textOf = ({ text, html }: Email): string => text?.trim() || htmlText(html ?? '')

export const attachmentsOf = ({ attachments, html = '' }: Email): ReceivedFile[] =>
  attachments.map(file => ({
    name: file.filename ?? '',
    type: file.mimeType,
    inline: isShown(file, html),
    bytes: new Uint8Array(file.content as ArrayBuffer),
  }))

/** Many programs give attachments an id, and some call them inline: only the text tells which it shows. */
function isShown({ contentId }: Attachment, html: string): boolean {
  const id = contentId?.replace(/^<|>$/g, '')
  return Boolean(id) && (html.includes(`cid:${id}`) || html.includes(`cid:${encodeURIComponent(id!)}`))
}

/** Groups are written out. */
const addresses = (list: readonly Address[] = []): string =>
  list
    .flatMap(one => one.group ?? one)
    .map(({ name, address }) => addressText(name, address))
    .join('; ')
