// Reads one piece of project correspondence: a letter, a printed e-mail, a transmittal, a request for
// information (RFI) or a technical query (TQ). Nothing is stored before a person has checked it.
import type { Day } from '../../../base/kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { withoutDates } from '../dates.ts'
import type { PageLayout, ReaderResult } from '../document.ts'
import { type Form, type Labels, likeliest, readForm } from '../forms/fields.ts'
import { formLines } from '../forms/lines.ts'
import { textFor } from '../forms/texts.ts'
import { withFound } from '../found.ts'
import type { KnownWeld } from '../nde/known-welds.ts'
import { checkBoxes } from './choices.ts'
import { beforeClosing, bodyOf, newestMessage } from './letter-body.ts'
import { addressee, dateAtTop, isLetterNumber, numberByDate, sender } from './letter-head.ts'
import { type LetterKind, letterKind } from './letter-kind.ts'
import {
  ATTENTION,
  COPIES,
  DATE,
  FROM,
  LETTER_WORDS,
  PURPOSE,
  QUESTION,
  REF,
  REMARKS,
  REPLY_BY,
  RESPONSE,
  SUBJECT,
  TITLE,
  TO,
  YOUR_REF,
} from './letter-labels.ts'
import { subjectInTitle, unlabelledSubject, wholeSubject } from './letter-subject.ts'
import { clean, dateIn, firstCell, isDated } from './lines.ts'
import { withMailHead } from './mail-head.ts'
import { drawingsIn, recordNumbers, weldsIn } from './mentions.ts'
import { withParagraphs } from './paragraphs.ts'
import { signedDates } from './sign-offs.ts'
import { type TransmittedDocument, transmittedDocuments } from './transmitted-documents.ts'

const MARKS = ['ref', 'date', 'from', 'to', 'subject'] as const

export interface LetterReading extends ReaderResult<(typeof MARKS)[number]> {
  kind: LetterKind
  /** The document's own number; an e-mail has none. */
  ref: string
  yourRef: string
  subject: string
  date: Day
  from: string
  to: string
  cc: string
  purpose: string
  replyBy: Day
  question: string
  response: string
  /** The day of the response, if the form tells it. */
  responded: Day
  body: string
  /** The numbers of all records that it mentions, its own left out. */
  refs: string[]
  /** Numbers of known welds, and drawings of known welds, that it mentions; only when known welds were given. */
  welds?: string[]
  drawings?: string[]
  /** What a transmittal lists. */
  documents: TransmittedDocument[]
}

interface LetterOptions {
  knownWelds?: readonly KnownWeld[]
  layout?: PageLayout | null
  /** How dates are written where the letter's own do not tell. */
  isDayFirst?: boolean
}

export function parseLetter(document: unknown, { knownWelds, layout, isDayFirst }: LetterOptions = {}): LetterReading {
  const text = withMailHead(withParagraphs(String(document ?? '').replaceAll('\r', ''), layout))
  const areDaysFirst = daysComeFirst([text], isDayFirst)
  const dayIn = (written = ''): Day => dateIn(inOneOrder(written, areDaysFirst))
  const kind = letterKind(text)
  const message =
    kind === 'Email' ? newestMessage(text) : kind === 'Transmittal' ? text.replace(WITHOUT_COLON, '$1: ') : text
  const form = readForm(formLines(message.replace(REPLY, '$1').replace(ASKED_BY, '$1:')), LETTER_WORDS)
  const value = (labels: Labels, accept = hasWords) => likeliest(form, labels, accept)
  const textUnder = (labels: Labels) => beforeClosing(textFor(form, labels, hasWords))

  const { ref, yourRef } = numbers(form, kind, text)
  const purpose = purposeOf(textUnder(PURPOSE))
  const labelledSubject = wholeSubject(
    message,
    value(kind === 'Transmittal' ? SUBJECT : [...SUBJECT, ...TITLE]),
    kind === 'Email' ? 0 : undefined,
  )
  const subject = fold(
    labelledSubject || (kind === 'Letter' ? unlabelledSubject(message) : subjectInTitle(message)),
  ).replace(/^(?:re|fwd?)\s*:/i, prefix => prefix.toUpperCase())
  const isQuery = kind === 'RFI' || kind === 'TQ'
  const [question, response] = isQuery ? [clean(textUnder(QUESTION)), answerIn(textUnder(RESPONSE))] : ['', '']
  const body = bodyOf(kind, message, { question, response, remarks: clean(textUnder(REMARKS)) })
  const reading = withFound(
    {
      kind,
      ref,
      yourRef,
      subject: subject || (kind === 'Transmittal' ? transmittalSubject(ref, purpose) : ''),
      date: dayIn(value(DATE, isDated)) || dateAtTop(inOneOrder(text, areDaysFirst)),
      from: value(FROM) || sender(kind, message),
      to: addressee(kind, { to: value(TO), attention: value(ATTENTION), subject }, text),
      cc: value(COPIES) || (COPIES_BELOW.exec(message)?.[1] ?? ''),
      purpose,
      replyBy: dayIn(value(REPLY_BY, isDated) || REPLY_ASKED.exec(message)?.[1]),
      question,
      response,
      responded: response && dayIn(signedDates(form).find(({ of }) => of.some(isOfReply))?.value),
      body,
      refs: recordNumbers([subject, yourRef, body, text], ref),
      ...(knownWelds && { welds: weldsIn(text, knownWelds), drawings: drawingsIn(text, knownWelds) }),
      documents: kind === 'Transmittal' ? transmittedDocuments(layout) : [],
    },
    MARKS,
  )
  return { ...reading, empty: text.trim() === '' }
}

/** "Subject: Re: supports" has one label. */
const REPLY = /(\bsubject\s{0,20}:\s{0,20})(?:(?:re|fwd?)\s{0,3}:\s{0,20})+/gi

/** "To Hanjin Piping", on a line of its own */
const WITHOUT_COLON = /^(To|From|Date) (?=[\p{Lu}\d][^:\n]*$)/gmu

/** "Question from Will Tanaka at 08:12 on Jun 9, 2025" heads the question. */
const ASKED_BY =
  /^[^\S\n]*((?:official )?(?:question|response|answer|reply)) from [^\n:]{3,60}(?::\d\d)?[^\n:]{0,20}\d{4}$/gim

/** "Kindly confirm by 28 March 2023"; what shall be done by a day is another matter. */
const REPLY_ASKED =
  /\b(?:(?:response|reply|answer) (?:is )?(?:required|requested|needed|due) by|(?:please|kindly)\s+(?:advise|answer|confirm|reply|respond|revert)(?:\s+to\s+us)?\s+(?:by|before|(?:no|not)\s+later\s+than))\s+([^.;\n]{6,30})/i

/** "c.c. Document Control", below the signature. */
const COPIES_BELOW = /^[^\S\n]*c\.?c\.? ([^\n]{2,100})$/im

/** An answer that is still to come: whoever asked goes on waiting. */
const NOTHING_YET = /^(?:.{0,30}\bTB[AD]|(?:still )?under review|pending|(?:answer|reply|response)? ?to follow)\.?$/i

const hasWords = (text: string): boolean => /[\p{L}\d]{2}/u.test(text) && !NOTHING_YET.test(text.trim())
const isOfReply = (word: string): boolean => word === 'reply' || word === 'replied'

/** The letter's own number and the addressee's. "Ref: your letter L-20-011 dated …" is no number of its own. */
function numbers(form: Form, kind: LetterKind, text: string): { ref: string; yourRef: string } {
  const isQuoted = (value: string) => /^your\b|\bdated\b/i.test(value)
  // "Reference: Contract CF-11, Phase 2"
  const isOfOther = (value: string) => /^(?:contract|project|job|purchase order|dwg|drawing)\b/i.test(value)
  const hasNumber = (value: string) => /\d/.test(withoutDates(value))
  const quoted = likeliest(form, YOUR_REF, hasNumber) || likeliest(form, REF, isQuoted)
  const yourRef = QUOTED_NUMBER.exec(quoted)?.[1] ?? quoted
  if (kind === 'Email') return { ref: '', yourRef }
  const [own, ofForm] = REF.map(wordings => {
    const written = likeliest(form, [wordings], value => hasNumber(value) && !isQuoted(value) && !isOfOther(value))
    return written.split(/ (?:date|rev|page)\b/i, 1)[0]!.replace(/[.,;]$/, '')
  })
  const others = kind === 'Letter' ? [ofForm, numberByDate(text)] : [numberInTitle(kind, text), ofForm]
  return { ref: own || others.find(Boolean) || '', yourRef }
}

/** "1) Your letter MPW/GHOC/0412 dated 1 Sep 2025" */
const QUOTED_NUMBER = /\byour (?:letter|fax|e-?mail)(?: ref\.?| no\.?)?:? ((?=\S*\d)[A-Z][\w/.-]+)/i

/** "TRANSMITTAL NO. 14", "TRANSMITTAL NOTE   No.: 14", "RE: Transmittal 2023-114" */
function numberInTitle(kind: Exclude<LetterKind, 'Letter' | 'Email'>, text: string): string {
  const head = text.split('\n', 15).filter(line => !/\b(?:reply|response|answer|your)\b/i.test(line))
  const title = { Transmittal: 'transmittal', RFI: 'RFI|request for information', TQ: 'TQ|(?:technical|site) query' }[
    kind
  ]
  const number = new RegExp(
    String.raw`\b(?:${title})(?: note| form| sheet)?(?:\s*(?:no\.?|number|#)|(?=\s))\s*:?\s*(?=\S*\d)([\w/-]{1,30})`,
    'i',
  )
  // In a title block the number stands below its label.
  const isLabel = new RegExp(String.raw`\b(?:${title})\s*(?:no\.?|number|#)$`, 'i')
  const below = head.find((line, at) => isLabel.test(head[at - 1]?.trim() ?? '') && isLetterNumber(line.trim()))
  return (
    head
      .map(line => withoutDates(fold(line)))
      .map(line => number.exec(line)?.[1])
      .find(Boolean) ??
    below?.trim() ??
    // "No. 0118", beside the title or above it
    head.map(line => /^\s*no\.? ?:? ?(\d[\w/-]{1,20})$/i.exec(line)?.[1]).find(Boolean) ??
    ''
  )
}

/** A form prints the answers that can be given, with a box each. */
function answerIn(text: string): string {
  const { ticked, written } = checkBoxes(text)
  return clean([...ticked, written].join('\n'))
}

/** Forms print all purposes with a box each. */
function purposeOf(value = ''): string {
  const { found, ticked } = checkBoxes(value)
  return found ? ticked.join(', ') : firstCell(value)
}

const transmittalSubject = (ref: string, purpose: string): string =>
  `Transmittal ${ref}${purpose && ` — ${purpose}`}`.trim()
