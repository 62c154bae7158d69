// What a letter or e-mail says, without its head, its signature and the history quoted below it.
import { CLOSING } from './closings.ts'
import { clean } from './form-fields.ts'
import type { LetterKind } from './letter-kind.ts'
import type { LetterValues } from './letter-labels.ts'

/** An answer quotes the messages before it; the newest stands on top. */
export function newestMessage(text: string): string {
  const secondHead = Array.from(text.matchAll(/^[^\S\n]*From:/gim))[1]
  const starts = [/^-{2,}[^\S\n]*Original Message/im, /^On [^\n]{6,120}(?:\n[^\n]{0,80})?wrote:/im].map(start =>
    text.search(start),
  )
  return text.slice(0, Math.min(...[...starts, secondHead?.index ?? -1].map(at => (at < 0 ? text.length : at))))
}

const SUBJECT_LINE = /^[^\S\n]*(?:Subject|Re|Regarding)[^\S\n]*:.*\n?/im
const HEAD_LINE = /^[^\S\n]*(?:To|From|Cc|Sent|Date|Attachments)[^\S\n]*:.*$/gim

export function bodyOf(kind: LetterKind, message: string, values: LetterValues): string {
  if (kind === 'Transmittal') return clean(values.remarks)
  if (kind === 'RFI' && values.question) {
    return clean(values.question) + (values.response ? `\n\nResponse: ${clean(values.response)}` : '')
  }
  const subject = SUBJECT_LINE.exec(message)
  const below = subject ? message.slice(subject.index + subject[0].length) : message
  const lines = below.split('\n')
  const closing = lines.findIndex(line => CLOSING.test(line))
  return clean(
    lines
      .slice(0, closing < 0 ? undefined : closing)
      .join('\n')
      .replace(HEAD_LINE, ''),
  )
}
