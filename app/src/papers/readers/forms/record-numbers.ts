// The numbers of procedures and records, as forms write them: "HW-CS-WPS-001", "HW 0034-05", "615".

import { cleanId } from '../../../trade/written-values.ts'
import { dateLike } from '../dates.ts'
import type { Cell } from './cell-labels.ts'
import { type Form, isLabelled, placesOf, type Wording } from './fields.ts'

/** What a form prints behind a number, at times without a gap: "WPS-101Date: 2021-01-01", "PQR-7 Rev. 2". */
const NEXT_LABEL =
  /(?:\s+|(?<=\d))(?:rev(?:ision)?|date|dated|dt|issue|page|sheet|supporting|types?|process|by|for|stamp|welder|welded|and|with)\b.*|\sR\.? ?\d{1,2}$|\s[☐☒].*/is
const CODE =
  /^(?:p?\p{Lu}[\p{Lu}&]{0,11}[ -]){0,3}(?=\S*\d)[\p{L}\d_&][\p{L}\d_./&+-]{0,30}(?: (?=\S*\d|[A-Z]\b)[A-Z0-9][A-Z0-9./-]{0,15}){0,2}$/u
/** "per AWS D1.1", "ASME Section IX": a standard is named beside the title. */
const STANDARD =
  /^(?:per\b|see\b|to\b|(?:AWS|ANSI|AASHTO)\W*[A-D]\d|ASME\b|API\W*(?:std\W*|standard\W*)?(?:1104|5L)|(?:EN|ISO|BS|DIN)\W*(?:EN|ISO)?\W*\d{4}|section\b|QW-?\d)/i

/** The whole number, or nothing: a part of it, such as "5120-TG-", would be another procedure's. */
export function recordNumber(written: string): string {
  // Narrow cells break a number behind a hyphen.
  const text = written
    .replace(/(?<=\S)-\s+(?=\S)/g, '-')
    .replace(NEXT_LABEL, '')
    .replace(/\s*\(.*$/s, '')
  const id = cleanId(text.replace(/^(?:no|nr|number|#)[.:]*\s+/i, ''))
  const isOther = STANDARD.test(id) || dateLike(id) === id || /[-/]$/.test(id) || id.length > 40
  return CODE.test(id) && !isOther ? id : ''
}

/** A number that a narrow cell broke behind its hyphen goes on below. */
const restBelow = ({ lines }: Form, written: string, line: number, cell: number): string =>
  /\S-$/.test(written) ? ((lines[line + 1]?.[cell] ?? lines[line + 1]?.at(-1))?.text ?? '') : ''

/** "Identification #   PQR 231", "WPS ref.   pWPS 111/4": the letters belong to the number, though they could be a label. */
function codeBeside({ fields, lines }: Form, at: number): string[] {
  const { words, line, cell, values } = fields[at]!
  const { text = '' } = lines[line]![cell + 1] ?? {}
  const isOfNumber = words.some(word => /^(?:id|no|reference)$/.test(word))
  return isOfNumber && !values.length && /^(?:p?WPS|PQR|WPQ)[ -]?\d\S*$/.test(text) ? [text] : []
}

/** The number behind such a label. */
export function recordNumberOf(form: Form, wordings: readonly Wording[]): string {
  for (const [at, { words, line, cell }] of form.fields.entries()) {
    if (!isLabelled(words, wordings)) continue
    for (const [written = ''] of [...placesOf(form, at), codeBeside(form, at)]) {
      const number = recordNumber(written + restBelow(form, written, line, cell))
      if (number) return number
    }
  }
  return ''
}

/** The list behind such a label: "5501, 5502" and, in the same column of the next line, "5503, 5504". */
export function recordNumbers(form: Form, wordings: readonly Wording[]): string[] {
  for (const [at, { words, line, cell }] of form.fields.entries()) {
    if (!isLabelled(words, wordings)) continue
    for (const [written = ''] of placesOf(form, at)) {
      const list = numbersIn(written + restBelow(form, written, line, cell))
      const isBeside = form.fields[at]!.values.length > 0
      if (list.length) return [...list, ...continued(form, line + (isBeside ? 1 : 2), cell, list)]
    }
  }
  return []
}

const numbersIn = (written: string): string[] =>
  written
    .split(/\s*(?:[,;&]|\band\b|\/(?=\s))\s*/i)
    .map(recordNumber)
    .filter(Boolean)

const isLabelledBy = (left: Cell | undefined, { value }: Cell): boolean =>
  value !== '' && left?.labels.at(-1)?.values[0] === value

/** Numbers of the same kind are more of the list; anything else begins another field. */
function continued({ lines }: Form, line: number, cell: number, list: string[]): string[] {
  const kind = (number: string) => number.replace(/\d+/g, '9').replace(/[A-Z]$/, '')
  const isMore = (number: string) => !list.includes(number) && kind(number) === kind(list.at(-1)!)
  // What is labelled there is another field.
  const row = lines[line]?.filter((_, at, cells) => !isLabelledBy(cells[at - 1], cells[at]!)) ?? []
  // Another column may stand beside it in this line alone.
  const more = [row[cell], row.at(-1)]
    .map(under => numbersIn(under?.value ?? ''))
    .find(numbers => numbers.length > 0 && numbers.every(isMore))
  return more ? [...more, ...continued({ lines, fields: [] }, line + 1, cell, more)] : []
}
