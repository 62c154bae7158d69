// Reads the number of a certificate and that of the customer's order, among those of approvals and other orders.
import { dateLike } from '../dates.ts'
import { labelledValue, labelOf } from './label-values.ts'
import type { TableLine } from './row-places.ts'

const NUMBER = String.raw`(?:(?:no|nos|nr|nbr|num|number|číslo)(?![\p{L}\d])\.?|#|n\.?[°º]|n\.|№)`
const CERTIFICATE = String.raw`(?:cert(?:i|ifica(?:te|tion|to|do|t))?\.?|сертификат(?:\sкачества)?|zeugnis-?|prüfbescheinigung|atest|świadectwo(?:\sodbioru)?(?:\s3\.[12])?|t\.?c\.?|m\.?t\.?[cr]\.?|cmtr|report|document)`
/** "Nº Certificado", "Nr świadectwa" */
const NUMBER_OF_CERTIFICATE = String.raw`${NUMBER}\s?(?:de\s|del\s|du\s)?(?:certifica(?:do|to|t)|świadectwa|atestu|certifikátu|zeugnis)(?:\s3\.[12])?`
const CERTIFICATE_NUMBER = labelOf(
  String.raw`${CERTIFICATE}\s?${NUMBER}|zeugnisnummer|${NUMBER_OF_CERTIFICATE}(?!\p{L})`,
)
/** "Test Certificate : HR/18-19/07" */
const CERTIFICATE_ALONE = labelOf(
  String.raw`(?:test|inspection|mill|works?) (?:cert(?:ificate)?|report)|certificate|m\.?t\.?[cr]\.?`,
  String.raw`\s?:`,
)

/** The maker's approvals have certificate numbers too. */
const APPROVAL =
  /\b(?:iso|ohsas|iatf)[ -]?(?!10474)\d|accredit|approv|licen[cs]e|notified\s+body|(?:quality|management)\s+system|\b(?:abs|dnv|gl|lr|bv|rina|ccs|kr|nk|ped|ad\s?2000|tüv|tuv|ce|nabl|ukas|asme|api)\s+(?:[a-z]+\s+(?:q\d\s+)?)?$/i

export function certificateNumber(rows: TableLine[]): string {
  const isApproval = (before: string) => APPROVAL.test(before)
  return (
    labelledValue(rows, CERTIFICATE_NUMBER, numberIn, isApproval) ||
    labelledValue(rows, CERTIFICATE_ALONE, numberIn, isApproval) ||
    numberBesideTitle(rows) ||
    numberBelowTitle(rows) ||
    labelledValue(rows.slice(0, 10), NUMBER_LABEL, text => (text.length > 4 ? numberIn(text) : ''))
  )
}

/** "MATERIAL TEST REPORT MTR-2210", or "No. A/26-331" on a line of its own in the letterhead. */
function numberBelowTitle(rows: TableLine[]): string {
  const cells = rows.slice(0, 10).flatMap(row => row.cells)
  const lines = rows.slice(0, 10).map(row => row.cells.map(cell => cell.s).join(' '))
  const found = [...cells.map(({ s }) => s), ...lines].map(
    text => (AFTER_TITLE.exec(text) ?? NUMBER_ALONE.exec(text))?.[1],
  )
  return found.map(text => numberIn(text ?? '')).find(number => number) ?? ''
}
const AFTER_TITLE =
  /(?:^|^\D* )(?:\w+ ){0,2}(?:certificate|report|mtr) ((?!(?:EN|ISO|DIN|ASTM|ASME|PAGE|REV|TYPE|DATE)\b)[A-Z]{1,5}[-/ ]?\d[\w/-]*|\d{2,}[-/]\d{3,})$/i
const NUMBER_ALONE =
  /^(?:\p{L}+\.? ?\/ ?)?(?:(?:no|nr|number|n[°ºo.]|№)\.?(?![\p{L}\d]) ?\/? ?){1,2}#? ?:? ?((?:[A-Z]{1,4} (?=\d))?\S+)(?=$| (?:data|dated?|datum|fecha|pag[ei]?|rev|vom|del|du)\b)/iu

/** "Nº / No." over "C2511-0087" */
const NUMBER_LABEL = /^(?:(?:no|nr|n[°ºo.]|№)\.?(?: ?\/ ?|$)){1,2}:?$/i

/** "CERTIFICATE OF TEST   NO. T-4410" */
function numberBesideTitle(rows: TableLine[]): string {
  const numbers = rows.slice(0, 15).map(({ cells }) => TITLE_AND_NUMBER.exec(cells.map(cell => cell.s).join(' '))?.[1])
  return numbers.map(text => numberIn(text ?? '')).find(number => number) ?? ''
}
const TITLE_AND_NUMBER =
  /(?:certificate|report|zeugnis)(?: (?:of|test|conformance|conformity|compliance|analysis|inspection|quality|and|\/|\(?(?:EN|ISO|DIN)[ \d:./]+\)?|[23]\.\d[A-C]?))* (?:nr\.? ?\/ ?)?(?:no\b\.?|nr\b\.?|#|№|n[°º]) ?:? ?(\S+(?: \d+)?)/i

/** One word with a digit, also behind a short prefix: "4711/24", "QC 4711", "CR 25/118"; no date, standard or type. */
function numberIn(text: string): string {
  if (/^(?:PN[- ]?|BS )?(?:EN|ISO|DIN|ASTM|ASME|API)\b/.test(text)) return ''
  const [number = ''] = GROUPED.exec(text) ?? NUMBER_WORD.exec(text) ?? []
  return dateLike(number) === number || /^\d\.\d/.test(number) ? '' : number
}

const NUMBER_WORD = /^(?:[A-Z]{1,4} (?=\d{3}|\d+[-/]\d))?(?=[^\s\d]*\d)[a-z\d](?:[\w./-]*\w)?/i
/** "25 1187" */
const GROUPED = /^\d{1,4}(?: \d{3,6}){1,2}$/

const PO = String.raw`p[./]?\s?o\.?`
const ORDER = labelOf(
  [
    String.raw`(?:cust(?:omer)?(?:['’]?s)?|your|buyer['’]?s|client)\.?\s?(?:${PO}(?![\p{L}])|(?:purchase\s)?order|ref(?:erence|\.)?(?!\p{L}))(?:\s?${NUMBER})?`,
    String.raw`${PO}\s?${NUMBER}|p\.\s?o\.(?=$|\s?:?\s?(?:[a-z]{1,4}-?)?\d)|p\.?o\.?(?=\s?:)`,
    String.raw`purchase\s?order(?:\s?${NUMBER})?`,
    String.raw`bestell-?\s?(?:nr\b\.?|nummer)|(?:kunden)?bestellung(?=\s?(?::|\/|$))`,
    String.raw`(?:n[°º.]\s?(?:de\s)?)?(?:commande|pedido)(?:\s?${NUMBER}|(?=\s?:))`,
    String.raw`${NUMBER}\s?(?:pedido|zamówienia|objednávky|ordine)|(?:su|ihre|votre|vostro|vs\.?)\s(?:pedido|bestellung|commande|ordine)(?:\s?${NUMBER})?`,
    String.raw`(?:ordine|commande|pedido|encomenda)\s(?:d[oe]l?\s)?cliente?(?!\p{L})(?:\s?${NUMBER})?|orde[nm]\sde\scompra|objednávka(?=\s?(?::|\/|$))|po(?=\s\d{4,})|zamówienie(?=\s?:)|sipariş\s?${NUMBER}`,
  ].join('|'),
)
/** A mill's own order is no purchase order, nor is that to ship. */
const OTHER_ORDER = labelOf(
  String.raw`(?<!(?:sales|mill|works?|our|production|ship(?:ping)?|shop|job|delivery|to|per|the)\s)order(?:\s?${NUMBER}|(?=\s?(?::|$)))`,
)
const CONTRACT = labelOf(String.raw`contract(?:\s?${NUMBER}|(?=\s?:))`)
/** "Customer order: PO 4102" has the number 4102. */
const withoutPrefix = (text: string) => numberIn(text.replace(/^p[./]?o\.?[\s:#]+/i, ''))

/** Where the place for the customer's order is empty, another order or a contract is not it. */
export function orderNumber(rows: TableLine[]): string {
  const named = [ORDER, OTHER_ORDER].find(label => rows.some(row => row.cells.some(cell => label.test(cell.s))))
  return labelledValue(rows, named ?? CONTRACT, withoutPrefix)
}
