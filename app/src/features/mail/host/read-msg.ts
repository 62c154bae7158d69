// Reads e-mails as Outlook saves them (.msg).
import msgreader, { type FieldsData } from '@kenjiuno/msgreader'
import { addressParser, decodeWords } from 'postal-mime'
import { isAutoReply } from '../common/messages.ts'
import { htmlText } from './html-text.ts'
import { addressText, isoTime, type ParsedEmail, type ReceivedFile } from './parsed-email.ts'
import { attachmentsOf, parseMime, textOf } from './read-eml.ts'
import { decoded } from './winmail.ts'

type Reader = InstanceType<typeof msgreader.default>

/** Old messages are written in the letters of the computer's language. */
const LETTERS: Readonly<Record<number, string>> = { 1049: 'windows-1251', 1041: 'cp932', 2052: 'gbk', 1028: 'big5' }
const WESTERN = 'windows-1252'

export async function readMsg(bytes: Uint8Array): Promise<ParsedEmail> {
  try {
    return await read(bytes)
  } catch (cause) {
    throw new Error('it is damaged, or no Outlook message', { cause })
  }
}

async function read(bytes: Uint8Array): Promise<ParsedEmail> {
  let { reader, message } = open(bytes, WESTERN)
  const letters = LETTERS[message.messageLocaleId ?? 0]
  if (letters) ({ reader, message } = open(bytes, letters))

  const header = headersOf(message.headers)
  const { attachments, text } = await contentOf(reader, message)
  const {
    subject = '',
    messageClass = '',
    recipients = [],
    messageDeliveryTime,
    clientSubmitTime,
    creationTime,
  } = message
  const recipientsOf = (kind: string) =>
    recipients
      .filter(({ recipType = 'to' }) => recipType === kind)
      .map(({ name, smtpAddress, email }) => addressText(name, [smtpAddress, email].find(isAddress)))
      .join('; ')
  return {
    subject,
    from: senderOf(message, header('From')),
    to: recipientsOf('to'),
    cc: recipientsOf('cc'),
    date: isoTime([messageDeliveryTime, clientSubmitTime, creationTime].find(Boolean) ?? header('Date')),
    messageId: message.messageId || header('Message-ID'),
    inReplyTo: header('In-Reply-To'),
    isAuto: /OofTemplate/i.test(messageClass) || isAutoReply(subject, header('Auto-Submitted')),
    text: (message.body?.trim() || htmlOf(message, letters) || text).trim(),
    attachments,
  }
}

function open(bytes: Uint8Array, ansiEncoding: string): { reader: Reader; message: FieldsData } {
  const reader = new msgreader.default(new DataView(bytes.buffer, bytes.byteOffset, bytes.length))
  reader.parserConfig = { ansiEncoding }
  const message = reader.getFileData()
  if (message.error) throw new Error(message.error)
  return { reader, message }
}

/** The value of a line of the headers with which the mail travelled; its continuation lines belong to it. */
const headersOf =
  (headers = '') =>
  (name: string): string =>
    new RegExp(String.raw`^${name}:[^\S\n]*(.*(?:\r?\n[^\S\n].*)*)`, 'im')
      .exec(headers)?.[1]
      ?.replace(/\s+/g, ' ')
      .trim() ?? ''

const isAddress = (text?: string): boolean => text?.includes('@') ?? false

/** Within a company the sender's address is a path of its directory: "/O=FIRM/CN=QC". */
function senderOf(message: FieldsData, header: string): string {
  const { senderName, senderSmtpAddress, senderEmail, creatorSMTPAddress, inetAcctName } = message
  const [inHeader] = addressParser(header, { flatten: true })
  const address = [senderSmtpAddress, senderEmail, inHeader?.address, creatorSMTPAddress, inetAcctName].find(isAddress)
  return addressText(senderName || decodeWords(inHeader?.name ?? ''), address)
}

function htmlOf({ bodyHtml, html }: FieldsData, letters?: string): string {
  return htmlText(bodyHtml || (html ? decoded(html, letters) : ''))
}

/** A signed mail is one attachment, which holds the text and the real ones. */
async function contentOf(reader: Reader, message: FieldsData): Promise<{ attachments: ReceivedFile[]; text: string }> {
  const attachments: ReceivedFile[] = []
  let text = ''
  for (const attachment of message.attachments ?? []) {
    const content = fileOf(reader, attachment)
    if (!content) continue
    if (/^multipart\/signed/i.test(content.type)) {
      const signed = await parseMime(content.bytes)
      text = textOf(signed)
      attachments.push(...attachmentsOf(signed))
    } else attachments.push(content)
  }
  return { attachments, text }
}

function fileOf(reader: Reader, attachment: FieldsData): ReceivedFile | undefined {
  const { fileName, fileNameShort, name, attachMimeTag: type = '', attachmentHidden, innerMsgContent } = attachment
  try {
    const { content } = reader.getAttachment(attachment)
    const title = attachment.innerMsgContentFields?.subject || name || 'e-mail'
    return {
      name: innerMsgContent ? `${title}.msg` : fileName || fileNameShort || name || '',
      type,
      inline: attachmentHidden === true,
      bytes: content,
    }
  } catch {
    // A link to a file elsewhere has no content.
    return undefined
  }
}
