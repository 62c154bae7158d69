// Reads one piece of project correspondence: a letter, a printed e-mail, a transmittal, a request for
// information (RFI) or a technical query (TQ). Nothing is stored before a person has checked it.
import type { Day } from '../../../base/kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { dateLike, withoutDates } from '../dates.ts'
import type { PageLayout, ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import type { KnownWeld } from '../nde/known-welds.ts'
import { checkBoxes } from './choices.ts'
import { writeOutCells } from './form-cells.ts'
import { clean, dateIn, fields, firstCell } from './form-fields.ts'
import { bodyOf, newestMessage } from './letter-body.ts'
import { addressee, dateAtTop, numberByDate, sender } from './letter-head.ts'
import { type LetterKind, letterKind } from './letter-kind.ts'
import { HEAD_LABELS, LETTER_LABELS, LETTER_SINGLE_LINE, LETTER_STOPS, type LetterValues } from './letter-labels.ts'
import { unlabelledSubject, wholeSubject } from './letter-subject.ts'
import { drawingsIn, recordNumbers, weldsIn } from './mentions.ts'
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
}

export function parseLetter(document: unknown, { knownWelds, layout }: LetterOptions = {}): LetterReading {
  const text = String(document ?? '').replaceAll('\r', '')
  const kind = letterKind(text)
  const message = kind === 'Email' ? newestMessage(text) : text
  const values = fields(writeOutCells(message, HEAD_LABELS), LETTER_LABELS, LETTER_STOPS, LETTER_SINGLE_LINE)

  const { ref, yourRef } =
    kind === 'Email' ? { ref: '', yourRef: firstCell(values.yourRef) } : numbers(values, kind, text)
  const purpose = purposeOf(values.purpose)
  const labelledSubject = kind === 'Email' ? values.subject : wholeSubject(message, values.subject ?? '')
  const written = labelledSubject || (kind === 'Letter' ? unlabelledSubject(message) : '')
  const subject = fold(written).replace(/^(?:re|fwd?)\s*:/i, prefix => prefix.toUpperCase())
  const body = bodyOf(kind, message, values)
  const reading = withFound(
    {
      kind,
      ref,
      yourRef,
      subject: subject || (kind === 'Transmittal' ? transmittalSubject(ref, purpose) : ''),
      date: dateLike(values.date ?? '') ? dateIn(values.date) : dateAtTop(text),
      from: firstCell(values.from, 3) || sender(kind, message),
      to: addressee(kind, values, text),
      cc: fold(values.cc),
      purpose,
      replyBy: dateIn(values.replyBy),
      question: clean(values.question),
      response: clean(values.response),
      body,
      refs: recordNumbers([subject, yourRef, body, text], ref),
      ...(knownWelds && { welds: weldsIn(text, knownWelds), drawings: drawingsIn(text, knownWelds) }),
      documents: kind === 'Transmittal' ? transmittedDocuments(layout) : [],
    },
    MARKS,
  )
  return { ...reading, empty: text.trim() === '' }
}

/** The letter's own number and the addressee's. "Ref: your letter L-20-011 dated …" is no number of its own. */
function numbers(values: LetterValues, kind: LetterKind, text: string): { ref: string; yourRef: string } {
  const isQuoted = (value: string) => /^your\b|\bdated\b/i.test(value)
  const written = [values.ref, values.reference].map(value =>
    firstCell(value)
      .split(/ (?:date|rev|page)\b/i, 1)[0]!
      .replace(/[.,;]$/, ''),
  )
  const yourRef = firstCell(values.yourRef)
  return {
    ref: written.find(value => /\d/.test(value) && !isQuoted(value)) ?? numberInHead(kind, text),
    // Left blank, the label has the next line for its value: the letter's date or the address.
    yourRef: /[\d/]/.test(withoutDates(yourRef)) ? yourRef : (written.find(isQuoted) ?? ''),
  }
}

/** "TRANSMITTAL NO. 14" in the title, "RE: Transmittal 2023-114", or a letter's number beside its date. */
function numberInHead(kind: LetterKind, text: string): string {
  if (kind === 'Letter') return numberByDate(text)
  const head = text.split('\n', 15).filter(line => !/\b(?:reply|response|answer|your)\b/i.test(line))
  const title = { Transmittal: 'transmittal', RFI: 'RFI|request for information', TQ: 'TQ|technical query', Email: '' }[
    kind
  ]
  const number = new RegExp(
    String.raw`\b(?:${title})(?:\s*(?:no\.?|number|#)|(?=\s))\s*:?\s*(?=\S*\d)([\w/-]{1,30})`,
    'i',
  )
  return (
    head
      .map(line => withoutDates(fold(line)))
      .map(line => number.exec(line)?.[1])
      .find(Boolean) ?? ''
  )
}

/** Forms print all purposes with a box each. */
function purposeOf(value = ''): string {
  const { found, ticked } = checkBoxes(value)
  return found ? ticked.join(', ') : firstCell(value, 3)
}

const transmittalSubject = (ref: string, purpose: string): string =>
  `Transmittal ${ref}${purpose && ` — ${purpose}`}`.trim()
