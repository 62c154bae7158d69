// Reads when a certificate was issued, among the dates of orders, tests and shipments.
import type { Day } from '../../../base/kernel/common/records.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { dateLike, toISO } from '../dates.ts'
import { labelledValue, labelOf } from './label-values.ts'
import type { TableLine } from './row-places.ts'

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

export function dateOfIssue(rows: TableLine[], text: string): Day {
  const isDayFirst = isFromAbroad(text) || daysComeFirst([text])
  const read = (printed: string) => toISO(inOneOrder(dateLike(printed), isDayFirst))
  return DATE_LABELS.map(label => labelledValue(rows, label, read, isOtherDate)).find(date => date) ?? ''
}

/** Decimal commas, a German or an Indian date ("Dt. 02/11/2023"), or one such as 05.03.2024: the day stands first. */
const isFromAbroad = (text: string): boolean =>
  (text.match(/(?<![\d.,])0,\d{2,3}(?![\d.,])/g) ?? []).length > 2 ||
  /\bdatum\b|\bdt\. ?\d|\b\d{1,2}\.\d{1,2}\.\d{4}/i.test(text)
