// Tells what a person's certificate certifies: the kind of inspector, or the NDE level with its methods.
import { lines } from '../labelled-values.ts'
import { withoutScanErrors } from '../scan-errors.ts'

const CERT_TYPES = [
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

/** `level`: of a coating inspector as written, of an NDE technician the methods. */
export function certifiedFor(text: string): { type: CertificateType | ''; level: string } {
  const mended = withoutScanErrors(text)
  const type = typeOf(mended)
  const level = type === 'NACE/AMPP CIP' ? levelOf(mended) : type.startsWith('NDE') ? methodsOf(mended) : ''
  return { type, level }
}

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
    const level = beside ?? /(?:^|\s{2})([Il|]{1,3}|[123])(?=\s{2}|$)/.exec(all[at + 1] ?? '')?.[1]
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
  const level = ROMAN[levelOf(text)] ?? levelOf(text)
  // In a list of methods each has its own level, and only those of the first one are told.
  const isOfOther = (line: string) => {
    const own = /(?:^|\s{2}|level\s)(I{1,3}|[123])(?=\s{2}|$)/i.exec(line)?.[1]
    return own !== undefined && (ROMAN[own] ?? own.toUpperCase()) !== level
  }
  const subject = lines(text.replace(STATE, ' '))
    .filter(line => !isOfOther(line))
    .join('\n')
  const named = METHODS.filter(([, sign]) => sign.test(subject))
  return named.map(([method]) => method).join(', ')
}
