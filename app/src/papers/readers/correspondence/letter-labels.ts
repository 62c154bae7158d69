// The labels at the head of letters, e-mails, transmittals and RFI forms. A blank stands for any number of blanks.
import type { LabelRow } from './form-labels.ts'

export const LETTER_LABELS = [
  [
    'ref',
    /Our Ref(erence)?\.?/,
    /Letter (No\.?|Ref\.?|(?=#))/,
    /(Trans(mittal)?\.?|RFI|Request for Information|TQ|Technical Query) (No\.?|Number|(?=#))/,
  ],
  // Forms carry a document number of their own, so these count only without one of the labels above.
  ['reference', /Ref(erence)? (No\.?|(?=#))/, /Document (No\.?|(?=#))/, /Ref\.?/],
  ['yourRef', /Your Ref(erence)?\.?/],
  ['date', /Dated?( \/ Time)?/, /Sent/, /Date Issued/],
  ['from', /From,?/, /Sender/, /Originator/, /(Raised|Initiated|Submitted|Requested) by/],
  ['to', /To,?/, /Addressee/],
  ['attention', /Attn\.?/, /Attention/],
  ['cc', /Cc/, /Copy to/],
  // "Title" without a colon heads a column of a transmittal's list.
  ['subject', /Subject/, /Re/, /Regarding/, /Title(?= :)/],
  ['purpose', /Purpose/, /(Transmitted|Issued) for/, /Action Required/],
  ['replyBy', /(Reply|Respond|Required) By/, /(Response|Answer|Reply) (Required|Needed) By/],
  ['question', /Question/, /Query/, /Request/],
  ['response', /Response/, /Answer/, /Reply/],
  ['project', /Project/],
  ['remarks', /Remarks/, /Comments/, /Notes/],
] as const satisfies readonly LabelRow[]

type LetterLabel = (typeof LETTER_LABELS)[number][0]
export type LetterValues = Partial<Record<LetterLabel, string>>

/** Labels whose values can stand in a table at the head of a form; others also head lists of documents. */
export const HEAD_LABELS = LETTER_LABELS.filter(([name]) =>
  ['ref', 'date', 'from', 'to', 'subject', 'purpose', 'replyBy'].includes(name),
)

export const LETTER_STOPS: readonly RegExp[] = [
  /(With )?((Best|Kind|Warm) )?Regards,?/,
  /(Yours )?(Very )?(Sincerely|Faithfully|Truly|Respectfully)( Yours| Submitted)?,?/,
  /Dear\b.{0,60}/,
  /Item/,
  /Copies/,
  /Received by/,
]

export const LETTER_SINGLE_LINE: readonly LetterLabel[] = [
  'ref',
  'reference',
  'yourRef',
  'date',
  'from',
  'to',
  'attention',
  'cc',
  'subject',
  'purpose',
  'replyBy',
  'project',
]
