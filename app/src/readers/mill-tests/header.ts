// Reads what stands above the tables of a certificate: its number, order, date, maker and material.
import type { Day } from '../../kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { dateLike, toISO } from '../dates.ts'
import { labelled, lines as linesOf, NUMBERED } from '../labelled-values.ts'
import type { MtrCertificate } from './certificate.ts'
import { formOf } from './product-form.ts'
import { sizeOf } from './sizes.ts'
import { specsIn } from './specs.ts'

export type CertificateHeader = Pick<
  MtrCertificate,
  'certNo' | 'poNo' | 'date' | 'manufacturer' | 'specs' | 'spec' | 'size' | 'schedule' | 'wall' | 'form'
>

export function headerOf(text: unknown): CertificateHeader {
  const lines = linesOf(text).map(foldWideGaps)
  const having = (words: RegExp) => lines.filter(line => words.test(line))
  const specLines = having(SPEC_WORDS).join(' ')
  const specs = specsIn(specLines)
  if (!specs.length) specs.push(...specsIn(lines.join(' ')))
  const sizeLines = having(SIZE_WORDS).filter(line => !headsChemistry(line) && !/elong|dehnung/i.test(line))
  return {
    certNo: certificateNumber(text),
    poNo: orderNumber(lines.join('\n')),
    date: dateOfIssue(lines),
    manufacturer: labelledMaker(lines) || companyOnTop(lines),
    specs,
    spec: specs.join(' / '),
    ...sizeOf(sizeLines.join(' ; ')),
    form: formOf(`${having(PRODUCT_WORDS).join(' ')} ${specLines}`) || formOf(lines.slice(0, 12).join(' ')),
  }
}

const SPEC_WORDS = /\b(?:spec|specification|standard|material|(?:steel )?grade|werkstoff|product|description|norm)\b/i
const SIZE_WORDS = /\b(?:description|product|size|dimensions?|abmessung(?:en)?|nps|od)\b|"|sch/i
const PRODUCT_WORDS = /\b(?:product|description|commodity|item|bezeichnung|goods)\b/i

/** Three blanks part two cells of a line; more say nothing else. */
const foldWideGaps = (line: string) => line.replace(/\s{3,}/g, '   ')

function headsChemistry(line: string): boolean {
  const heat = /\b(?:heat|schmelze)\b/i.exec(line)
  return heat !== null && /\b(?:c|mn)\b/i.test(line.slice(heat.index + heat[0].length))
}

/** A label with its translation and its field code: "Zeugnis-Nr. / Certificate No.   A03". */
const labelOf = (words: string) =>
  new RegExp(String.raw`\b(?:${words})(?:\s?/\s?(?:${words}))?(?:[\s:([]{1,4}A0\d\b[\])]?(?=[\s:]))?`, 'i')

const NUMBER = String.raw`(?:no\b\.?|number\b|nr\b\.?|#)`
const CERTIFICATE_NUMBER = labelOf(
  String.raw`(?:cert(?:ificate)?\.?|t\.?c\.|zeugnis-?|c?mtr|report|document)\s?${NUMBER}|zeugnisnummer`,
)

export const certificateNumber = (text: unknown): string =>
  labelled(linesOf(text).map(foldWideGaps).join('\n'), CERTIFICATE_NUMBER, NUMBERED)

const PO = String.raw`p\.?\s?o\.?`
const ORDER = labelOf(
  [
    String.raw`cust(?:omer)?\.?\s?${PO}(?![a-z])(?:\s?${NUMBER})?`,
    String.raw`${PO}\s?${NUMBER}`,
    String.raw`(?:purchase|customer)\s?order(?:\s?${NUMBER})?`,
    String.raw`bestell-?\s?nr\b\.?`,
    // A mill's own order is no purchase order.
    String.raw`(?<!(?:sales|mill|works?)\s)order\s?no\b\.?`,
  ].join('|'),
)
/** "Customer order: PO 4102" has the number 4102. */
const ORDER_WITH_PREFIX = new RegExp(String.raw`(?:${ORDER.source})\s?[:#]?\s?(?:p[./]?o\.?\s)?`, 'i')

const orderNumber = (text: string): string =>
  labelled(text, ORDER_WITH_PREFIX, NUMBERED) || labelled(text, /\bcontract\s?no\b\.?/i, NUMBERED)

const DATE_LABEL =
  /\b(?:issue\s?date|date\s?of\s?issue|datum(?:\s?\/\s?date)?|date\s?issued|cert(?:ificate)?\s?date|date)\b/i

function dateOfIssue(lines: string[]): Day {
  for (const line of lines) {
    const label = DATE_LABEL.exec(line)
    if (!label) continue
    const printed = dateLike(line.slice(label.index + label[0].length))
    const isDayFirst = /datum/i.test(line) || /\b\d{1,2}\.\d{1,2}\.\d{4}/.test(line)
    const date = toISO(isDayFirst ? printed.replace(/^(\d{1,2})[-/](\d{1,2})[-/]/, '$1.$2.') : printed)
    if (date) return date
  }
  return ''
}

const MAKER_LABEL = /\b(?:manufacturer|producer|made by|mill name|steel mill|hersteller|mill)\b\s?:/i

function labelledMaker(lines: string[]): string {
  const line = lines.find(text => MAKER_LABEL.test(text)) ?? ''
  const [label = ''] = MAKER_LABEL.exec(line) ?? []
  return label && firstCell(line.slice(line.indexOf(label) + label.length))
}

/** Empty when the cell is blank: what follows the gap belongs to another label. */
const firstCell = (text: string) => fold(text.split(/\s{3}/, 1)[0])

const CUSTOMER =
  /\b(?:customer|cust|ship to|sold to|consignee|bill to|buyer|purchaser|kunde|empfänger|end user|project)\b/i
const COMPANY =
  /(?<!\w)(?:co\.?,? ?ltd|co\.|inc|llc|l\.l\.c|ltd|limited|gmbh|ag|sa|s\.a|s\.p\.a|spa|corp|corporation|company|plc|pvt|b\.v\.|kg|s\.r\.l|oy|ab|tubular|steel|forge|forging|tube|pipe ?mill|mills?|werke?|metals?|industries|seamless)(?!\w)/i
const TITLE = /certificate|test report|certification|zeugnis/i

/** The letterhead, when no label names the maker; "Material: steel pipe" is none. */
function companyOnTop(lines: string[]): string {
  for (const line of lines.slice(0, 6)) {
    const name = firstCell(line.trimStart()).split(/ [-–] /, 1)[0]!
    if (CUSTOMER.test(name) || /^\d|:/.test(name) || name.length < 5 || !COMPANY.test(name) || TITLE.test(name))
      continue
    const maker = name.replace(/ ?(?:certified )?mill ?test.*$/i, '')
    if (maker) return maker
  }
  return ''
}
