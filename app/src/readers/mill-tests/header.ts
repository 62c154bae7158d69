// Reads what stands above the tables of a certificate: its number, order, date, maker and material.
import type { Day } from '../../kernel/common/records.ts'
import { dateLike, toISO } from '../dates.ts'
import { lines as linesOf } from '../labelled-values.ts'
import type { MtrCertificate } from './certificate.ts'
import { labelledValue } from './label-values.ts'
import { makerOf } from './maker.ts'
import { formOf } from './product-form.ts'
import { type TableLine, tableLine } from './row-places.ts'
import { sizeOf } from './sizes.ts'
import { specsIn } from './specs.ts'

export type CertificateHeader = Pick<
  MtrCertificate,
  'certNo' | 'poNo' | 'date' | 'manufacturer' | 'specs' | 'spec' | 'size' | 'schedule' | 'wall' | 'form'
>

export const headerOf = (text: unknown): CertificateHeader =>
  headerOn(linesOf(text).map(line => tableLine({ text: line })))

/** The lines know the places of their cells, so that a value can stand below its label. */
export function headerOn(rows: TableLine[]): CertificateHeader {
  const texts = rows.map(row => row.cells.map(cell => cell.s).join('   '))
  const having = (words: RegExp) => texts.filter(text => words.test(text))
  const specLines = having(SPEC_WORDS).join(' ')
  const named = specsIn(specLines)
  const specs = withGrade(named.length ? named : specsIn(texts.join(' ')), rows, specLines)
  const sizeLines = having(SIZE_WORDS).filter(text => !headsChemistry(text) && !OTHER_SIZES.test(text))
  return {
    certNo: certificateNumber(rows),
    poNo: orderNumber(rows),
    date: dateOfIssue(rows, texts.join('\n')),
    manufacturer: makerOf(rows),
    specs,
    spec: specs.join(' / '),
    ...sizeOf(sizeLines.join(' ; ')),
    form: formOf(`${having(PRODUCT_WORDS).join(' ')} ${specLines}`) || formOf(texts.slice(0, 12).join(' ')),
  }
}

/** "Standard: ASTM A312   Grade: TP316L", "Steel: 1.4432 / TP316L   Specification: ASTM A312" */
function withGrade(specs: string[], rows: TableLine[], specLines: string): string[] {
  const [spec, other] = specs.filter(name => /^A\d+$/.test(name))
  if (!spec || other) return specs
  const labelled = labelledValue(rows, GRADE_LABEL, text => /^(?=\S*[A-Z\d])\S{1,10}/.exec(text)?.[0] ?? '')
  const grades = [labelled, `GR ${labelled}`, /\bTP ?3\d\d[A-Z]{0,2}\b/.exec(specLines)?.[0] ?? '']
  const graded = grades.flatMap(grade => specsIn(`${spec} ${grade}`)).find(name => name.startsWith(`${spec} `))
  return specs.map(name => (name === spec ? (graded ?? spec) : name))
}
const GRADE_LABEL = /(?<!\p{L})(?:(?:steel |material )?grade|type|quality|材质|牌号)(?: no\.?)?(?= ?:|$)/iu

const SPEC_WORDS = /\b(?:spec|specification|standard|material|(?:steel )?grade|werkstoff|product|description|norm)\b/i
const SIZE_WORDS = /\b(?:description|product|size|dimensions?|abmessung(?:en)?|nps|od)\b|"|sch/i
const PRODUCT_WORDS = /\b(?:product|description|commodity|item|bezeichnung|goods)\b/i

/** Those of test pieces: "Elongation in 2", "Impact sample size: 10x7.5x55 mm". */
const OTHER_SIZES = /[kp]si\b|\bmpa\b|elong|dehnung|impact|charpy|sample|specimen|test ?piece|gau?ge length/i

function headsChemistry(line: string): boolean {
  const heat = /\b(?:heat|schmelze)\b/i.exec(line)
  return heat !== null && /\b(?:c|mn)\b/i.test(line.slice(heat.index + heat[0].length))
}

/** A label with its translation, "Zeugnis-Nr. / Certificate No.", or as a scan gives it: "Certlflcate N0." */
function labelOf(words: string, end = ''): RegExp {
  const scanned = words.replace(/i/g, '[il1|]').replace(/(?<!\\)o/g, '[o0]')
  return new RegExp(String.raw`(?<![\p{L}\d])(?:${scanned})(?:\s?/\s?(?:${scanned}))?${end}`, 'iu')
}

const NUMBER = String.raw`(?:(?:no|nos|nr|nbr|num|number)(?![\p{L}\d])\.?|#|n°|№)`
const CERTIFICATE = String.raw`(?:cert(?:ificate)?\.?|zeugnis-?|t\.?c\.?|m\.?t\.?[cr]\.?|cmtr|report|document)`
const CERTIFICATE_NUMBER = labelOf(String.raw`${CERTIFICATE}\s?${NUMBER}|zeugnisnummer`)
/** "Test Certificate : HR/18-19/07" */
const CERTIFICATE_ALONE = labelOf(
  String.raw`(?:test|inspection|mill|works?) (?:cert(?:ificate)?|report)|m\.?t\.?[cr]\.?`,
  String.raw`\s?:`,
)

/** The maker's approvals have certificate numbers too. */
const APPROVAL =
  /\b(?:iso|ohsas|iatf)[ -]?(?!10474)\d|accredit|approv|licen[cs]e|notified\s+body|(?:quality|management)\s+system|\b(?:abs|dnv|gl|lr|bv|rina|ccs|kr|nk|ped|ad\s?2000|tüv|tuv|ce|nabl|ukas|asme|api)\s+(?:[a-z]+\s+)?$/i

export function certificateNumber(rows: TableLine[]): string {
  const isApproval = (before: string) => APPROVAL.test(before)
  return (
    labelledValue(rows, CERTIFICATE_NUMBER, numberIn, isApproval) ||
    labelledValue(rows, CERTIFICATE_ALONE, numberIn, isApproval) ||
    numberBesideTitle(rows)
  )
}

/** "CERTIFICATE OF TEST   NO. T-4410" */
function numberBesideTitle(rows: TableLine[]): string {
  const numbers = rows.slice(0, 15).map(({ cells }) => TITLE_AND_NUMBER.exec(cells.map(cell => cell.s).join(' '))?.[1])
  return numbers.map(text => numberIn(text ?? '')).find(number => number) ?? ''
}
const TITLE_AND_NUMBER =
  /(?:certificate|report|zeugnis)(?: (?:of|test|conformance|conformity|compliance|analysis|inspection|quality|and|\/|\(?(?:EN|ISO|DIN)[ \d:./]+\)?|[23]\.\d[A-C]?))* (?:nr\.? ?\/ ?)?(?:no\b\.?|nr\b\.?|#) ?:? ?(\S+(?: \d+)?)/i

/** One word with a digit, also behind a short prefix: "4711/24", "QC 4711"; no date, and no type of certificate. */
function numberIn(text: string): string {
  const [number = ''] = /^(?:[A-Z]{1,4} (?=\d{3}))?(?=[^\s\d]*\d)[a-z\d](?:[\w./-]*\w)?/i.exec(text) ?? []
  return dateLike(number) === number || /^\d\.\d/.test(number) ? '' : number
}

const PO = String.raw`p\.?\s?o\.?`
const ORDER = labelOf(
  [
    String.raw`(?:cust(?:omer)?(?:['’]?s)?|your|buyer['’]?s|client)\.?\s?(?:${PO}(?![\p{L}])|(?:purchase\s)?order)(?:\s?${NUMBER})?`,
    String.raw`${PO}\s?${NUMBER}`,
    String.raw`purchase\s?order(?:\s?${NUMBER})?`,
    String.raw`bestell-?\s?nr\b\.?`,
  ].join('|'),
)
/** A mill's own order is no purchase order. */
const OTHER_ORDER = labelOf(
  String.raw`(?<!(?:sales|mill|works?|our|production)\s)order\s?${NUMBER}|contract\s?${NUMBER}`,
)
/** "Customer order: PO 4102" has the number 4102. */
const withoutPrefix = (text: string) => numberIn(text.replace(/^p[./]?o\.?[\s:#]+/i, ''))

/** Where the place for the customer's order is empty, another order is not his. */
function orderNumber(rows: TableLine[]): string {
  const isNamed = rows.some(row => row.cells.some(cell => ORDER.test(cell.s)))
  return labelledValue(rows, isNamed ? ORDER : OTHER_ORDER, withoutPrefix)
}

/** The first that gives a date counts. */
const DATE_LABELS = [
  labelOf(
    String.raw`(?:issue|issuing|cert(?:ificate)?\.?|report|m\.?t\.?[cr]\.?|document)\s?date|date\s?of\s?(?:issue|certificate|report)|date\s?issued|issued(?:\s?on)?|ausstellungsdatum`,
  ),
  labelOf(String.raw`datum|dated?|dt\.`),
]

/** Dates of other things: "Date shipped", "Order date", "Date of manufacture", and of an order: "4102 Dt. 21/08/2021". */
const isOtherDate = (before: string, cell: string) =>
  (/(?<!\b[A-DZ]\d)\d\s*$/.test(before) && !/cert|report|\bt\.?c\b/i.test(before)) ||
  /(?:ship\w*|order|p\.?o\.?|due|deliver\w*|invoice|print\w*|test\w*|roll\w*|mfg\.?|manufactur\w*|production|heat|melt\w*|cast\w*|revision|rev\.?|received|expir\w*|valid\w*)\s*$/i.test(
    before,
  ) ||
  /\bdate\s*(?:shipped|ordered|due|of\s?(?:ship|order|deliver|manufact|test|melt|rolling|production)|received|tested|printed)/i.test(
    cell,
  )

function dateOfIssue(rows: TableLine[], text: string): Day {
  const isDayFirst = daysComeFirst(text)
  const read = (printed: string) => {
    const date = dateLike(printed)
    return toISO(isDayFirst ? date.replace(/^(\d{1,2})[-/](\d{1,2})[-/]/, '$1.$2.') : date)
  }
  return DATE_LABELS.map(label => labelledValue(rows, label, read, isOtherDate)).find(date => date) ?? ''
}

/** A German certificate, one with dates such as 05.03.2024, or with a 21/08/2024 and no 08/21/2024, has the day first. */
function daysComeFirst(text: string): boolean {
  if (/\bdatum\b/i.test(text) || /\b\d{1,2}\.\d{1,2}\.\d{4}/.test(text)) return true
  const dates = Array.from(text.matchAll(/(?<![\d/-])(\d{1,2})([-/])(\d{1,2})\2(?:\d{4}|\d{2})(?![\d/-])/g))
  const isOver12 = (index: 1 | 3) => dates.some(date => Number(date[index]) > 12)
  return isOver12(1) && !isOver12(3)
}
