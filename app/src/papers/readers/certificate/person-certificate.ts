// Reads a person's certificate or wallet card: what it certifies, its number, its dates and the holder.
import { addDays } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { translator } from '../../../trade/languages/in-english.ts'
import { isDate } from '../cell-kinds.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { toISO } from '../dates.ts'
import type { ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import { cleanName, labelled, labelledDate, lines, PERSON } from '../labelled-values.ts'
import { type CertificateType, certifiedFor } from './certified-for.ts'

export interface PersonCertificate extends ReaderResult<'type' | 'number' | 'expires' | 'name' | 'issued' | 'level'> {
  type: CertificateType | ''
  /** Of a coating inspector the level as written; of an NDE technician the methods: "UT, MT". */
  level: string
  number: string
  issued: Day
  expires: Day
  name: string
}

/** The file's name may tell the type of a scan whose text was not read. */
export function parseCert(text?: string | null, file?: string | null): PersonCertificate {
  const card = cardInEnglish(String(text ?? '')).replace(LAST_NAME_FIRST, '$1$3 $2')
  const own = `${withoutSigners(card)}\n${String(file ?? '').replace(/[_-]+/g, ' ')}`
  const { type, level } = certifiedFor(own)
  const number = numberOf(own) || (/CWI|CAWI/.test(type) ? (/(?<!\d)\d{8}(?!\d)/.exec(card)?.[0] ?? '') : '')
  const { issued, expires } = periodOf(card)
  const values = { type, level, number, issued, expires, name: nameOf(card) }
  const marks = ['type', 'level', 'number', 'issued', 'expires', 'name'] as const
  return { ...withFound(values, marks), empty: card.trim() === '' }
}

const inEnglish = translator('fields', 'reports')

/** Maria Corona and Mark Rohr stay, though "corona" and "Rohr" mean something. */
const cardInEnglish = (card: string): string =>
  card.replace(/[^\n]+/g, line => {
    const name = line.trim()
    const english = inEnglish(line)
    return isNameAlone(name) && english.trim().startsWith(`${name.split(' ')[0]} `) ? line : english
  })

/** "Name: Schäfer, Jörg", as certificates to ISO 9712 say it. */
const LAST_NAME_FIRST = /^(Name: )(\p{Lu}[\p{L}-]+), (\p{Lu}[\p{L}-]+)$/gmu

/** A Level II card is signed by a Level III, often with a number of his own. */
const withoutSigners = (card: string) =>
  lines(card)
    .filter(line => !SIGNER.test(line))
    .join('\n')

const SIGNER =
  /^\s*(?:examiner|signature|signed|(?:certified|approved|examined|administered|authori[sz]ed|verified|reviewed)\s+by)\b/i

const NUMBER_LABEL =
  /\b(?:cert(?:ificat(?:e|ion))?|card|licen[sc]e|credential|member|ID)\b\.?\s*(?:(?:no|number|ID)\b|#)/i

/** Right behind the label and with a digit: what follows an empty field is the next label. */
const NUMBER = /^(?=[^\s\d]*\d)[a-z0-9][\w./-]+\w/i

function numberOf(text: string): string {
  const number = labelled(text, NUMBER_LABEL, NUMBER)
  if (number && !isDate(number)) return number
  return /(?<!form\s)(?:\bNo\b\.?|#)\s*(\d{5,})\b/i.exec(text)?.[1] ?? ''
}

const EXPIRES =
  /\b(?:(?:expires|expiration|expiry|exp)\b\.?(?:\s*date\b)?|(?:valid|certified)\s*(?:until|through|thru)\b|valid\s*to\b|recert(?:ification)?\s*(?:date|due)\b)/i
const ISSUED =
  /\b(?:issued?(?:\s*date)?\b|valid\s*from\b|(?<!original\s)certification\s*date\b|certified(?:\s*(?:on|date)\b|(?=:?\s*\d))|date\s*(?:of\s*(?:issue|certification)|certified|issued)\b|effective\b)/i

function periodOf(card: string): Record<'issued' | 'expires', Day> {
  const read = (isDayFirst: boolean) => {
    const text = inOneOrder(card, isDayFirst)
    const dated = text.replace(DATE_LABELS, '\n$&')
    const dateOf = (label: RegExp) => labelledDate(dated, label) || dateBelow(text, label)
    return { issued: dateOf(ISSUED), expires: dateOf(EXPIRES) }
  }
  const monthFirst = read(false)
  const dayFirst = read(true)
  const isEuropean = daysComeFirst([card]) || (isOfWholeYears(dayFirst) && !isOfWholeYears(monthFirst))
  return isEuropean ? dayFirst : monthFirst
}

/** From 12/06/2023 until 11/06/2028: as days of June that makes five years. */
const isOfWholeYears = ({ issued, expires }: Record<'issued' | 'expires', Day>): boolean =>
  issued !== '' && expires !== '' && [expires, addDays(expires, 1)].some(day => day.slice(5) === issued.slice(5))

/** In a table of methods the dates stand below their headings; where they differ, the first to expire counts. */
function dateBelow(card: string, label: RegExp): Day {
  const rows = lines(card).map(line => line.trim().split(/\s{3,}/))
  const head = rows.findIndex(cells => cells.length > 2 && cells.some(cell => label.test(cell)))
  const column = rows[head]?.findIndex(cell => label.test(cell)) ?? -1
  const below = rows.slice(head + 1)
  const end = below.findIndex(cells => cells.length !== rows[head]?.length)
  const dates = (end < 0 ? below : below.slice(0, end)).map(cells => toISO(cells[column])).filter(Boolean)
  return dates.sort()[0] ?? ''
}

/** Of two labels on one line, each takes the date before the next. */
const DATE_LABELS = new RegExp(`${EXPIRES.source}|${ISSUED.source}`, 'gi')

// "Name:" stands alone or speaks of the holder: companies, projects and files have names too.
const HOLDER =
  /(?:^|[\n\t|]|\s\s|(?:[Ff]ull|[Hh]older|[Ee]mployee|[Cc]andidate|[Tt]echnician|[Ii]nspector)(?:['’]s)?\s)[Nn]ame/
const INTRODUCED = new RegExp(
  `(?:certif(?:y|ies) that|awarded to|presented to|${HOLDER.source}(?:[ \\t]*[:-]| {3}))\\s*(${PERSON.source})`,
  'gu',
)
const NAME_ALONE = /^\p{Lu}\p{Ll}+(?: \p{Lu}\.?)? \p{Lu}[\p{L}'’-]+$/u

/** Capitalised words that such papers print where a name could stand. */
const NO_NAME =
  /\b(?:Certif\w*|Welding|Inspect\w*|Institute|Society|American|Level|Petroleum|Coating|Concrete|Association|Number|Date|Issued?|Expir\w*|Card|Training|Testing|Magnetic|Particle|Liquid|Penetrant|Ultrasonic|Radiograph\w*|Visual|Technician|Examin\w*|Quality|Manager|Director|Services?|Company|International|National|Method|Employee|Practice|Transportation|Worker)\b/

/** "ANDRE DUPONT", but not "CERTIFIED WELDING INSPECTOR" */
const isInCapitals = (line: string): boolean =>
  /^\p{Lu}{2,}(?: \p{Lu}\.?)? \p{Lu}[\p{Lu}'’-]+$/u.test(line) && !new RegExp(NO_NAME, 'i').test(line)

const isNameAlone = (line: string): boolean => (NAME_ALONE.test(line) && !NO_NAME.test(line)) || isInCapitals(line)

function nameOf(card: string): string {
  const introduced = Array.from(card.matchAll(INTRODUCED), ([, name = '']) => name).filter(name => name.includes(' '))
  const alone = lines(card).map(line => line.trim())
  const named = [...introduced, ...alone.filter(line => NAME_ALONE.test(line)), ...alone.filter(isInCapitals)]
  const name = named.find(name => !NO_NAME.test(name))
  return cleanName(name).replace(/^(?:Mr|Mrs|Ms|Miss)\b\.? /, '')
}
