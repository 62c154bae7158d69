// The subject of a letter: what its label says, on as many lines as it takes, or what stands without a label
// between the address and the greeting.
import { fold } from '../cell-kinds.ts'
import { dateLike } from '../dates.ts'
import { CLOSING, SALUTATION } from './closings.ts'
import { ADDRESS_END, isLetterNumber } from './letter-head.ts'
import { LETTER_WORDS } from './letter-labels.ts'
import { firstCell } from './lines.ts'

/** A line that begins with a label: "References:", "Attn. M. Ruiz". */
const LABEL =
  /^(?:(?:att(?:n|ention)|cc|copy to|via|by|encl\w*|project|contract|job|date|our ref\w*|your ref\w*|ref\w*|to|from)\b.{0,20}[:.]|attn\b|for the attention\b|via\b|[a-z][a-z ]{1,25}:)/i
const MOST_LINES = 4

/** "Subject: Re: FW: supports" */
const REPLY = /(?<=\S\s{0,20})(?:(?:re|fwd?)\s{0,3}:\s{0,20})+$/i

/** The labelled subject begins with this text, and goes on to a blank line, a label or the greeting. */
export function wholeSubject(message: string, labelledSubject: string, mostLines = MOST_LINES): string {
  const lines = message.split('\n')
  const at = labelledSubject ? lines.findIndex(line => line.includes(labelledSubject)) : -1
  if (at < 0) return labelledSubject
  const line = lines[at]!
  const start = line.indexOf(labelledSubject)
  const [reply = ''] = REPLY.exec(line.slice(0, start)) ?? []
  const subject = reply + firstCell(line.slice(start))
  const below = lines.slice(at + 1, at + 1 + mostLines).map(line => line.trim())
  const end = below.findIndex(
    line =>
      !line ||
      LABEL.test(line) ||
      isHeading(line) ||
      SALUTATION.test(line) ||
      line.length > 110 ||
      / {3}|\t/.test(line),
  )
  // Without a blank line or a greeting only a small letter tells that the subject still goes on.
  const isText = below.findIndex(line => !/^\p{Ll}/u.test(line))
  // "Subject: Steam line" above "You are instructed to move it." on a form
  const isSentence = below.slice(0, Math.max(end, 0)).some(line => /\p{Ll}{2}\.$/u.test(line))
  const more = below.slice(0, end < 0 || isSentence ? Math.max(isText, 0) : end)
  return [subject, ...more].join(' ')
}

/** "Query", above its text. */
const isHeading = (line: string): boolean =>
  /^\p{Lu}/u.test(line) && line.split(' ').every(word => LETTER_WORDS.wordsOf(word) !== null)

/** "RFI #23: Orientation of valve HV-204" */
export const subjectInTitle = (text: string): string =>
  /^\s*(?:RFI|TQ|Transmittal)\b[^:\n]{0,30}\d ?[:–-] (\S[^\n]{3,150})$/im.exec(text.slice(0, 800))?.[1] ?? ''

export function unlabelledSubject(message: string): string {
  const lines = message.split('\n', 80).map(line => line.trim())
  const greeting = lines.findIndex(line => SALUTATION.test(line))
  if (greeting < 0) return ''
  const above = lines.slice(0, greeting)
  while (above.at(-1) === '') above.pop()
  const start =
    Math.max(
      above.lastIndexOf(''),
      above.findLastIndex(line => ADDRESS_END.test(line)),
    ) + 1
  const written = above.slice(start).filter(line => !LABEL.test(line) && dateLike(line) !== line)
  // The address itself stands there when the letter has no subject.
  const address = above.slice(0, start).filter(line => line && !dateLike(line) && !isLetterNumber(line))
  const date = above.findIndex(line => dateLike(line))
  const isBelowDate = date >= 0 && above.slice(date + 1).every(line => !line || written.includes(line))
  if (isBelowDate && written.length === 1) return fold(written[0])
  const isAddress = date < 0 || !above.slice(date + 1, start).some(line => address.includes(line))
  if (!isAddress && written.length && written.length <= MOST_LINES) return fold(written.join(' '))
  // British letters have it below the greeting.
  const below = lines.slice(greeting + 1)
  const at = below.findIndex(Boolean)
  const next = below[at] ?? ''
  const isCapitals = /^[^a-z]{8,100}$/.test(next) && /[A-Z]{4}/.test(next)
  const isAlone = at > 0 && below[at + 1] === '' && /^\p{Lu}.{6,90}[^\s.,:;!?]$/u.test(next)
  return (isCapitals || isAlone) && !CLOSING.test(next) ? fold(next) : ''
}
