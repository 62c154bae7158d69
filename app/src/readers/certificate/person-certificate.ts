// Reads a person's certificate or wallet card: what it certifies, its number, its dates and the holder.
import type { Day } from '../../kernel/common/records.ts'
import { isDate } from '../cell-kinds.ts'
import type { ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import { cleanName, labelled, labelledDate, lines, PERSON } from '../labelled-values.ts'

export const CERT_TYPES = [
  'SCWI',
  'CWI',
  'CAWI',
  'API 570',
  'API 510',
  'API 653',
  'API 1169',
  'NACE/AMPP CIP',
  'ACI',
  'NDE Level III',
  'NDE Level II',
  'NDE Level I',
  'TWIC',
] as const

export type CertificateType = (typeof CERT_TYPES)[number]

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
  const card = String(text ?? '')
  const own = `${withoutSigners(card)}\n${String(file ?? '').replace(/[_-]+/g, ' ')}`
  const type = typeOf(own)
  const level = type === 'NACE/AMPP CIP' ? levelOf(own) : type.startsWith('NDE') ? methodsOf(own) : ''
  const number = numberOf(own)
  const dated = card.replace(DATE_LABELS, '\n$&')
  const issued = labelledDate(dated, ISSUED)
  const expires = labelledDate(dated, EXPIRES)
  const values = { type, level, number, issued, expires, name: nameOf(card) }
  const marks = ['type', 'level', 'number', 'issued', 'expires', 'name'] as const
  return { ...withFound(values, marks), empty: card.trim() === '' }
}

/** A Level II card is signed by a Level III, often with a number of his own. */
const withoutSigners = (card: string) =>
  lines(card)
    .filter(line => !SIGNER.test(line))
    .join('\n')

const SIGNER =
  /^\s*(?:examiner|signature|signed|(?:certified|approved|examined|administered|authori[sz]ed|verified|reviewed)\s+by)\b/i

/** The first that fits, in this order: a senior inspector's card also reads "certified welding inspector". */
const INSPECTORS: [CertificateType, RegExp][] = [
  ['SCWI', /senior[\s-]+certified[\s-]+welding[\s-]+inspector|\bSCWI\b/i],
  ['CWI', /certified[\s-]+welding[\s-]+inspector|\bCWI\b/i],
  ['CAWI', /certified[\s-]+associate[\s-]+welding[\s-]+inspector|\bCAWI\b/i],
  ['API 570', /\bAPI[\s-]*(?:ICP[\s-]*)?570\b|piping[\s-]+inspector/i],
  ['API 510', /\bAPI[\s-]*(?:ICP[\s-]*)?510\b|pressure[\s-]+vessel[\s-]+inspector/i],
  ['API 653', /\bAPI[\s-]*(?:ICP[\s-]*)?653\b|above[\s-]*ground[\s-]+storage[\s-]+tank/i],
  ['API 1169', /\bAPI[\s-]*1169\b|pipeline[\s-]+construction[\s-]+inspector/i],
  ['NACE/AMPP CIP', /coating[\s-]+inspector|\b(?:CIP|NACE|AMPP)\b/i],
  ['ACI', /american[\s-]+concrete[\s-]+institute|\bACI\b/i],
]

const NDE =
  /\b(?:SNT[\s-]TC[\s-]1A|CP[\s-]189|ASNT|ISO[\s-]*9712|NDT|NDE|ultrasonic|radiograph|magnetic\s*particle|penetrant|[URMP]T\b)/i
const NO_NDE = /welding\s+inspector|coating\s*inspector|\bAPI[\s-]*\d/i
const TWIC = /transportation[\s-]+worker|\bTWIC\b/i

function typeOf(text: string): CertificateType | '' {
  const inspector = INSPECTORS.find(([, sign]) => sign.test(text))?.[0]
  if (inspector) return inspector
  const level = NDE.test(text) && !NO_NDE.test(text) ? levelOf(text) : ''
  const nde = CERT_TYPES.find(type => type === `NDE Level ${ROMAN[level] ?? level}`)
  return nde ?? (TWIC.test(text) ? 'TWIC' : '')
}

const ROMAN: Record<string, string> = { 1: 'I', 2: 'II', 3: 'III' }

/** The first level that the text gives: beside the word, or under it as a column's heading. */
function levelOf(text: string): string {
  const all = lines(text)
  for (const [at, line] of all.entries()) {
    const [label, beside] = /\blevel(?:[\s:-]*([Il|1]{1,3}|[23])(?!\w))?/i.exec(line) ?? []
    if (!label) continue
    const level = beside ?? /(?:^|\s{2})([Il|]{1,3})(?=\s{2}|$)/.exec(all[at + 1] ?? '')?.[1]
    // Scanning turns the capital I into a small l, a bar or a 1.
    if (level) return /^[123]$/.test(level) ? level : 'I'.repeat(level.length)
  }
  return ''
}

const METHODS: [string, RegExp][] = [
  ['UT', /\bUT\b|ultrason/i],
  ['RT', /\bRT\b|radiograph/i],
  ['MT', /\bMT\b|magnetic\s*particle/i],
  ['PT', /\bPT\b|penetrant/i],
  // The eye test that every NDE certificate reports is no method.
  ['VT', /\bVT\b|visual(?!\s+acuity)/i],
]

/** Utah, Montana and Vermont in an address. */
const STATE = /\b(?:UT|MT|VT)\.?\s+\d{5}\b/g

function methodsOf(text: string): string {
  const subject = text.replace(STATE, ' ')
  const named = METHODS.filter(([, sign]) => sign.test(subject))
  return named.map(([method]) => method).join(', ')
}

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
  /\b(?:issued?(?:\s*date)?\b|certified(?:\s*(?:on|date)\b|(?=:?\s*\d))|date\s*(?:of\s*(?:issue|certification)|certified|issued)\b|effective\b)/i

/** Of two labels on one line, each takes the date before the next. */
const DATE_LABELS = new RegExp(`${EXPIRES.source}|${ISSUED.source}`, 'gi')

// "Name:" stands alone or speaks of the holder: companies, projects and files have names too.
const HOLDER =
  /(?:^|[\n\t|]|\s\s|(?:[Ff]ull|[Hh]older|[Ee]mployee|[Cc]andidate|[Tt]echnician|[Ii]nspector)(?:['’]s)?\s)[Nn]ame/
const INTRODUCED = new RegExp(
  `(?:certif(?:y|ies) that|awarded to|presented to|${HOLDER.source}[ \\t]*[:-])\\s*(${PERSON.source})`,
  'gu',
)
const NAME_ALONE = /^\p{Lu}\p{Ll}+(?: \p{Lu}\.?)? \p{Lu}[\p{L}'’-]+$/u

/** Capitalised words that such papers print where a name could stand. */
const NO_NAME =
  /\b(?:Certif\w*|Welding|Inspect\w*|Institute|Society|American|Level|Petroleum|Coating|Concrete|Association|Number|Date|Issued?|Expir\w*|Card|Training|Testing|Magnetic|Particle|Liquid|Penetrant|Ultrasonic|Radiograph\w*|Visual|Technician|Examin\w*|Quality|Manager|Director|Services?|Company|International|National|Method|Employee|Practice|Transportation|Worker)\b/

function nameOf(card: string): string {
  const introduced = Array.from(card.matchAll(INTRODUCED), ([, name = '']) => name).filter(name => name.includes(' '))
  const alone = lines(card).map(line => line.trim())
  const name = [...introduced, ...alone.filter(line => NAME_ALONE.test(line))].find(name => !NO_NAME.test(name))
  return cleanName(name)
}
