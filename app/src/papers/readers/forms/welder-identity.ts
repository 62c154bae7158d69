// Tells a welder's name and stamp from the labels and empty fields that stand where they should.
import { type Form, valueFor, type Wording } from './fields.ts'
import { isLabel } from './label-words.ts'

/** What a narrow form prints behind the name: "J. Okafor  Stamp: JBY". */
const NEXT_FIELD =
  /\s*(?:,\s*)?(?:\b(?:identification|stamp|stencil|symbol|I\.?D\b|badge|clock|date|SSN|employee)\b.*|\(.*|\s{2}.*)$/is

/** A name of letters, in capitals at least where it begins; companies and labels are none. */
export function personIn(value: string): string {
  const name = value
    .replace(/^(?:Mr|Mrs|Ms|Herrn?|Frau|Sr|Sra)\b\.? ?(?=\p{Lu})/iu, '')
    .replace(NEXT_FIELD, '')
    // Specks behind the name on a scan: "Tom Barker poe".
    .replace(/(?<=^(?:\p{Lu}[\p{L}.'’-]* ){2,3})\p{Ll}+$/u, '')
    .replace(/[,;:]$/, '')
    .trim()
  // Terrence "T.J." Landry
  const isName =
    /^\p{L}[\p{L}.'’,-]*(?: (?:[\p{L}.'’,-]+|["“][\p{L}. ]{1,12}["”])){0,4}$/u.test(name) && name.length > 1
  const isOther = /^(?:N\.?\/?A\.?|none|signature|symbol|type|welding|process|position)\b/i.test(name)
  return isName && !isOther && !isLabel(name) ? name : ''
}

/** A short code in capitals or with a digit: K207, OP 12, AO'D. A social security number is not to be kept. */
function stampIn(value: string): string {
  const written = value.replace(/^[#"“]\s?|(?<=\d)(?:date|process|type)\b.*|["”]$/gis, '')
  const [, stamp = ''] =
    /^([a-z0-9][a-z0-9/.'’*+&_-]{0,11}(?: (?=[a-z-]{0,2}\d)[a-z0-9-]{1,6})?)(?:$|\s(?!\d))/i.exec(written) ?? []
  const isCode = /\d|^[A-Z/.'’*+&_-]+$/.test(stamp) && !NO_STAMP.test(stamp)
  // "Designation: EN ISO 9606-1 141 T BW" names the standard.
  const isStandard = /^(?:[A-Z]{2,3}[ -])?(?:EN|ISO|DIN|ASME|AWS|API)\b/.test(written)
  return isCode && !isStandard && !isLabel(stamp) && !/^\d{1,2}[/-]\d{1,2}[/-]\d{2,4}$/.test(stamp) ? stamp : ''
}

const NO_STAMP = /^(?:N[/.]?A\.?|NONE|NIL|CARD|RECORD|TEST|FORM|TB[AD]|\d{3}-\d\d-\d{4})$/i

/** A stamp goes before an employee's number, wherever it stands. */
const STAMP: readonly Wording[][] = [
  [
    // "Clock No. –  Stamp No."
    ['stamp', 'no welder operator id symbol clock'],
    ['symbol', 'welder no'],
    ['mark', 'welder id'],
  ],
  [
    ['id', 'no welder operator'],
    ['welder no', 'operator'],
    ['employee no', 'id'],
    ['clock no', 'employee'],
  ],
]

/** A stamp that cannot be read is not replaced by an employee's number. */
export function stampOf(form: Form): string {
  for (const wordings of STAMP) {
    const stamp = stampIn(valueFor(form, wordings, value => stampIn(value) !== ''))
    if (stamp) return stamp.toUpperCase()
    if (valueFor(form, wordings, isSign)) return ''
  }
  // "Welder   Owen Blythe (PF-88)"
  const inBrackets = (value: string) => stampIn(/^\p{L}[\p{L}.'’ -]+ \((\S{1,10})\)$/u.exec(value)?.[1] ?? '')
  return inBrackets(valueFor(form, [['welder', 'name']], value => inBrackets(value) !== '')).toUpperCase()
}

const isSign = (value: string): boolean =>
  /^\S{1,12}$/.test(value) && /[^\s—–_.:/-]/.test(value) && !NO_STAMP.test(value) && !isLabel(value)
