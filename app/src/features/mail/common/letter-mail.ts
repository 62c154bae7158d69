// Turns a letter that was read into a message as e-mail files give it, so that it joins the thread
// of the record that it names.
import type { LetterReading } from '../../../papers/readers/correspondence/letter.ts'
import type { LetterKind } from '../../../papers/readers/correspondence/letter-kind.ts'
import type { Message } from './records.ts'

export interface LetterMail extends Message {
  ok: true
  /** The document's file name. */
  source: string
  docKind: LetterKind
  docRef: string
}

export function asMail(letter: LetterReading, document: { file: string; stored?: string }): LetterMail {
  const stored = document.stored ?? ''
  return {
    ok: true,
    source: document.file,
    // Noon of the letter's day.
    date: letter.date && `${letter.date}T12:00:00`,
    from: letter.from,
    to: letter.to,
    cc: letter.cc,
    subject: mailSubject(letter),
    text: mailText(letter),
    attachments: [],
    file: stored,
    // The same document read twice counts as one message.
    messageId: `doc:${stored}`,
    docKind: letter.kind,
    docRef: letter.ref,
  }
}

/** Threads are found by the number in the subject. */
function mailSubject({ kind, ref, subject }: LetterReading): string {
  const title = subject || `${kind} ${ref}`.trim()
  return title.includes(ref) ? title : `${title} [${ref}]`
}

function mailText({ kind, body, documents, replyBy, yourRef }: LetterReading): string {
  const lines = [body]
  if (kind === 'Transmittal' && documents.length) {
    lines.push('', 'Documents:')
    for (const { docNo, rev, title } of documents) {
      lines.push(`- ${docNo}${rev && ` Rev ${rev}`}${title && ` — ${title}`}`)
    }
  }
  if (replyBy) lines.push('', `Reply by ${replyBy}`)
  if (yourRef) lines.push(`Your ref: ${yourRef}`)
  return lines.join('\n').trim()
}
