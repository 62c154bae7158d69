// An unsent e-mail as a file: mail programs that honour its marker open it ready to send.
import { withoutAccents } from '../../../base/kernel/common/text.ts'

export interface DraftFile {
  /** A safe name, below. */
  name: string
  bytes: Uint8Array
}

const TYPES: Readonly<Record<string, string>> = {
  pdf: 'application/pdf',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  csv: 'text/csv',
  txt: 'text/plain',
}

export function buildEml(to: string, cc: string, subject: string, body: string, files: readonly DraftFile[]): string {
  const boundary = `qc-${Date.now().toString(36)}`
  const attachments = files.flatMap(({ name, bytes }) => [
    '',
    `--${boundary}`,
    `Content-Type: ${TYPES[extensionOf(name)] ?? 'application/octet-stream'}; name="${name}"`,
    `Content-Disposition: attachment; filename="${name}"`,
    'Content-Transfer-Encoding: base64',
    '',
    ...base64(bytes),
  ])
  const lines = [
    `To: ${oneLine(to)}`,
    ...(cc ? [`Cc: ${oneLine(cc)}`] : []),
    `Subject: ${encoded(subject)}`,
    'X-Unsent: 1',
    'MIME-Version: 1.0',
    `Content-Type: multipart/mixed; boundary="${boundary}"`,
    '',
    `--${boundary}`,
    'Content-Type: text/plain; charset=utf-8',
    'Content-Transfer-Encoding: base64',
    '',
    ...base64(Buffer.from(body)),
    ...attachments,
    '',
    `--${boundary}--`,
  ]
  return `${lines.join('\r\n')}\r\n`
}

/** A line break would begin another header. */
export const oneLine = (text: string): string => text.replace(/[\r\n]+/g, ' ')

export const encoded = (subject: string): string =>
  /^[ -~]*$/.test(subject) ? subject : `=?utf-8?B?${Buffer.from(subject).toString('base64')}?=`

export const base64 = (bytes: Uint8Array): string[] =>
  Buffer.from(bytes)
    .toString('base64')
    .match(/.{1,76}/g) ?? []

const extensionOf = (name: string): string => /\.([^.]+)$/.exec(name)?.[1]?.toLowerCase() ?? ''

/**
 * ASCII alone, as mail programs want it; a name that is too long keeps its extension. Windows opens no file whose whole
 * path has over 260 characters, or whose name ends in a dot.
 */
export function mailName(name: string, longest = 60): string {
  const safe = withoutAccents(name)
    .replace(/[^\w.\- ()]+/g, '_')
    .replace(/[. ]+$/, '')
  const extension = /\.\w{1,8}$/.exec(safe)?.[0] ?? ''
  return safe.length > longest ? safe.slice(0, longest - extension.length).trimEnd() + extension : safe
}
