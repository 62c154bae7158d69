// The labels at the head of letters, e-mails, transmittals and RFI forms, the surest first.
import type { Labels } from '../forms/fields.ts'
import { vocabulary } from '../forms/vocabulary.ts'

/**
 * Each key is the word in which the label lists below are written, and its value holds other words
 * that count as the same: "SI No.: 0064" is read by 'letter no', since si stands beside letter.
 * Keep reply and replied as two keys. letter.ts looks for both names when it dates an answer, and
 * as one key "Answered by" would read as 'reply by', the day an answer is due. A new word here can
 * also cut a subject short, because a capitalised line made up of known words ends it.
 */
export const LETTER_WORDS = vocabulary(
  {
    our: '',
    your: '',
    ref: 'reference',
    references: '',
    no: 'number numbers nr num id',
    letter: 'memo instruction si',
    transmittal: 'trans',
    submittal: '',
    rfi: '',
    information: '',
    tq: 'stq sq',
    technical: '',
    query: 'queries',
    document: 'doc documents',
    form: '',
    rev: 'revision',
    page: 'sheet sheets',
    date: 'dated dt',
    time: '',
    sent: '',
    raised: 'issued submitted requested initiated',
    issue: '',
    from: '',
    sender: 'originator',
    to: '',
    addressee: 'recipient addressed',
    attention: 'attn att',
    official: 'engineer subcontractor consultant designer client contractor',
    cc: '',
    copy: 'copies',
    subject: 're regarding sub',
    title: '',
    purpose: 'reason',
    transmitted: '',
    action: '',
    required: 'need needed due',
    reply: 'respond response answer',
    replied: 'answered responded',
    by: '',
    question: '',
    request: '',
    description: 'details',
    proposed: 'proposal suggested recommended',
    solution: 'resolution',
    project: '',
    job: '',
    contract: '',
    remarks: 'comments notes',
    received: '',
    signed: 'signature',
    name: '',
    item: '',
    discipline: '',
    priority: '',
    impact: '',
    ball: '',
    court: '',
    in: '',
    cost: '',
    schedule: '',
    drawing: 'dwg drawings',
    specification: 'spec',
    attachments: 'enclosures enclosure encl',
    return: '',
    code: '',
    of: '',
    the: '',
    and: '',
    for: '',
    is: '',
    are: '',
    these: '',
    with: '',
    engineering: '',
    please: '',
    serial: '',
    as: '',
    checked: '',
    below: '',
  },
  {
    small: 'of the and is are these with in engineering please serial as checked below',
    noSubject: 'ball no by for page time name required information',
    hasSentences: true,
  },
)

/**
 * Must stay at two groups: letter.ts takes them apart by position, the document's own number first
 * and the form's second, and would drop a third.
 */
export const REF: Labels = [
  [
    ['our ref', 'no'],
    ['letter no', 'ref'],
    ['letter ref', 'no'],
    ['transmittal no', 'ref document'],
    ['submittal no', 'ref transmittal'],
    ['transmittal ref', 'no'],
    ['rfi no', 'ref'],
    ['rfi'],
    ['request for information no'],
    ['tq no', 'ref'],
    ['technical query no', 'ref'],
  ],
  // Forms carry a document number of their own, so these count only without one of the labels above.
  [['ref', 'no'], ['document no']],
]
export const YOUR_REF: Labels = [[['your ref', 'no']]]
export const DATE: Labels = [[['date', 'issue time sent of letter transmittal raised'], ['sent']]]
export const FROM: Labels = [[['from', 'received'], ['sender'], ['raised by'], ['signed', 'by']]]
/**
 * "Ball in Court" names who has to act next, so it gives the addressee only where no other label
 * does.
 */
export const TO: Labels = [[['to'], ['to raised'], ['to sent'], ['addressee', 'to']], [['ball court']]]
export const ATTENTION: Labels = [[['attention']]]
export const COPIES: Labels = [[['cc'], ['copy to']]]
/**
 * Except for transmittals, letter.ts puts TITLE behind this as a further group.
 */
export const SUBJECT: Labels = [[['subject']]]
/** It also heads a column of a transmittal's list. */
export const TITLE: Labels = [[['title']]]
export const PURPOSE: Labels = [
  [['purpose', 'issue for of'], ['transmitted', 'for'], ['raised for'], ['action required']],
]
/**
 * "Reply requested by" fits the first wording, because requested is listed under raised.
 */
export const REPLY_BY: Labels = [
  [
    ['reply by', 'required raised date'],
    ['reply required', 'by date'],
    ['required by', 'date'],
    ['required date', 'by'],
  ],
]
/**
 * A bare "Description" may head other text too, so it comes after the wordings that name a
 * question.
 */
export const QUESTION: Labels = [
  [
    ['question'],
    ['query'],
    ['request'],
    ['description query'],
    ['description request'],
    ['description question'],
    ['information raised'],
  ],
  [['description']],
]
export const RESPONSE: Labels = [[['reply', 'official']]]
export const REMARKS: Labels = [[['remarks']]]
