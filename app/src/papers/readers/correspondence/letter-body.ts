// What a letter or e-mail says, without its head, its signature and the history quoted below it.
import { CLOSING, isClosing, SALUTATION } from './closings.ts'
import type { LetterKind } from './letter-kind.ts'
import { clean } from './lines.ts'

/** An answer quotes the messages before it; the newest stands on top. */
export function newestMessage(text: string): string {
  const secondHead = Array.from(text.matchAll(/^[^\S\n]*From:/gim))[1]
  const starts = [/^-{2,}[^\S\n]*Original Message/im, /^On [^\n]{6,120}(?:\n[^\n]{0,80})?wrote:/im].map(start =>
    text.search(start),
  )
  return text.slice(0, Math.min(...[...starts, secondHead?.index ?? -1].map(at => (at < 0 ? text.length : at))))
}

const SUBJECT_LINE = /^[^\S\n]*(?:Sub(?:ject)?|Re|Regarding)[^\S\n]*:.*\n?/im
const HEAD_LINE = /^[^\S\n]*(?:To|From|Cc|Sent|Date|Attachments)[^\S\n]*:.*$/gim

interface FormTexts {
  question: string
  response: string
  remarks: string
}

export function bodyOf(kind: LetterKind, message: string, { question, response, remarks }: FormTexts): string {
  if (kind === 'Transmittal') return remarks
  if (kind === 'RFI' && question) return question + (response && `\n\nResponse: ${response}`)
  const text = kind === 'Letter' ? beforeThanks(message) : message
  const subject = SUBJECT_LINE.exec(text)
  if (!subject) return belowGreeting(text)
  return clean(beforeClosing(text.slice(subject.index + subject[0].length)).replace(HEAD_LINE, ''))
}

/** What a letter says to whom it greets; all of a paper that greets nobody. */
export function belowGreeting(message: string): string {
  const lines = message.split('\n')
  const greeting = lines.findIndex(line => SALUTATION.test(line))
  return clean(beforeClosing(lines.slice(greeting + 1).join('\n')).replace(HEAD_LINE, ''))
}

/** "Thank you," above nothing but a name and a title ends a letter. */
function beforeThanks(text: string): string {
  const lines = text.split('\n')
  const thanks = lines.findLastIndex(isClosing)
  const below = lines.slice(thanks + 1).filter(line => line.trim())
  const isSigned =
    below.length > 0 && below.length <= 4 && below.every(line => /^\D{2,50}(?<![.?!:])$/.test(line.trim()))
  return thanks >= 0 && isSigned ? lines.slice(0, thanks).join('\n') : text
}

/** Without the signature. Thanks may close a short note, but also stand in its midst. */
export function beforeClosing(text: string): string {
  const lines = text.split('\n')
  const closing = lines.findIndex(line => CLOSING.test(line))
  return lines.slice(0, closing < 0 ? undefined : closing).join('\n')
}
