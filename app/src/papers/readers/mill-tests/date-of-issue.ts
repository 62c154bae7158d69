// Reads when a certificate was issued, among the dates of orders, tests and shipments.
import type { Day } from '../../../base/kernel/common/records.ts'
import { daysComeFirst, inOneOrder, tellDayOrder } from '../date-order.ts'
import { dateLike, toISO } from '../dates.ts'
import { labelledValue, labelOf } from './label-values.ts'
import type { TableLine } from './row-places.ts'

/** The first that gives a date counts. */
const DATE_LABELS = [
  labelOf(
    String.raw`(?:issue|issuing|cert(?:ificate)?\.?|report|m\.?t\.?[cr]\.?|document)\s?date|date\s?of\s?(?:issue|certificate|report)|date\s?issued|issued(?:\s?on)?|ausstellungsdatum|data\s?(?:wystawienia|wydania)`,
  ),
  labelOf(String.raw`datum|dated?|dt\.|vom|del|du(?=\s\d)|fecha|дата|data(?=\s?(?::|$|\d))`),
]

/** Dates of other things: "Date shipped", "Order date", "Date of manufacture", and of an order: "4102 Dt. 21/08/2021". */
const isOtherDate = (before: string, cell: string) =>
  (/(?<!\b[A-DZ]\d)\d\s*$/.test(before) && !OWN_NUMBER.test(before)) || isOfOtherEvent(before, cell)

const isOfOtherEvent = (before: string, cell: string) =>
  /(?:order|p\.?o\.?)(?: ?(?:no|number|nr)\.?)? ?(?:&|and) ?$/i.test(before) ||
  /(?:ship\w*|order|p\.?o\.?|due|deliver\w*|invoice|print\w*|test\w*|roll\w*|mfg\.?|manufactur\w*|production|heat|melt\w*|cast\w*|revision|rev\.?|received|expir\w*|valid\w*)\s*$/i.test(
    before,
  ) ||
  /\bdate\s*(?:shipped|ordered|due|of\s?(?:ship|order|deliver|manufact|test|melt|rolling|production)|received|tested|printed)/i.test(
    cell,
  )

/** Of the certificate: "MTC No: 917", "Číslo / No.: 25/5518" */
const OWN_NUMBER =
  /cert|report|zeugnis|\bm?t\.?[cr]\b|^(?:\p{L}+ ?\/ ?)?n(?:[ro]\b\.?|[.°º]) ?:? ?(?:[A-Z]{1,4} )?\S+\s*$/iu

export function dateOfIssue(rows: TableLine[], text: string): Day {
  const isDayFirst = isFromAbroad(text) || daysComeFirst([text]) || (isMetric(text) && !tellDayOrder([text]))
  const read = (printed: string) => toISO(inOneOrder(dateLike(printed), isDayFirst))
  // Some letterheads hold nothing but the date.
  const alone = rows.slice(0, 10).flatMap(({ cells }) => cells.filter(({ s }) => dateLike(s) === s))
  return (
    DATE_LABELS.map(label => labelledValue(rows, label, read, isOtherDate)).find(date => date) ||
    (alone.length === 1 ? read(alone[0]!.s) : '') ||
    // "Customer: Summit   PO#: 8812   Date: 09/03/2025"
    labelledValue(rows.slice(0, 15), labelOf('date', String.raw`\s?:`), read, isOfOtherEvent)
  )
}

const isMetric = (text: string): boolean => /\bmpa\b|n\/mm/i.test(text) && !/\b[kp]si\b/i.test(text)

/** Decimal commas, a German or an Indian date ("Dt. 02/11/2023"), one such as 05.03.2024, or a British paper. */
const isFromAbroad = (text: string): boolean =>
  (text.match(/(?<![\d.,])0,\d{2,3}(?![\d.,])/g) ?? []).length > 2 ||
  /\bdatum\b|\bdt\.? ?\d|\b\d{1,2}\.\d{1,2}\.\d{4}|\b(?:BS|DIN|PN|UNI|NF|UNE)[ -]EN\b|\bdd\/mm/i.test(text)
