// Finds the day of an examination. Whether 05/03/2026 is of March or of May, the report's other dates tell.

import { daysBetween } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { dateLike, toISO } from '../dates.ts'
import { labelledDates, lines } from '../labelled-values.ts'

/** From the surest to the vaguest. */
const LABELS = [
  /date\s*of\s*(?:exam|test|inspection|radiograph|[rumpv]t\b)|(?:exam|examination|test|inspection|\b[rumpv]t)\s*date/i,
  /\b(?:examined|tested|inspected|shot|radiographed|scanned) on\b|\bdate (?:examined|tested|inspected)\b/i,
  /(?<!\b(?:due|rev|rev\.|eff|eff\.|effective|revision|calibration|cal\.|expiry|issue|order|request)\s)\bdate\b/i,
  // In Italian, Portuguese and Polish, and in India
  /(?<=^|\s{2})(?:data|dt\.?|dated)(?= ?:|\s{2})|(?<=\s)data(?= ?:? ?\d)/i,
  // In India: "Report No. & Date   KQI/1096 Dt. 16/12/2023"
  /\breport\b.{1,60}\bdt\b/i,
  // "No. 2025-UT-0149 27.5.2025"
  /(?:^|\s{2})(?:report )?n[or]?[.°º]* ?\S*\d\S*(?= (?:\/ )?\d{1,2}[./-]\d{1,2}[./-]\d{4}\b)/i,
  // "N° 1187/24 del 11/11/2024", "Nr. 87 din 11.03.2025"
  /(?:^|\s{2})n(?:o|r)?[.°º]* ?(?:[A-Z]{1,4} )?\S*\d\S* (?:del|din|vom|du|of|dated|z dnia|zo dňa|ze dne)\b/i,
  /\breport\b.{1,40}\bissued\b/i,
]

/** `texts`: the report, and other readings of its fields. */
export function examDate(texts: readonly string[], isDayFirst: boolean): Day {
  const areDaysFirst = daysComeFirst(texts, isDayFirst)
  const inOrder = texts.map(text => inOneOrder(text, areDaysFirst).replace(OF_FORM, '$<above>'))
  for (const label of LABELS)
    for (const text of inOrder) {
      const days = labelledDates(text, label)
      const day = days.find(day => !days.some(other => daysBetween(day, other) > LONGEST_JOB))
      if (day) return day
    }
  return ''
}

/** In days. The edition of the form, which may stand above the report's own date, is older. */
const LONGEST_JOB = 180

/** "Format No: SNS/RT/F-01" over "Rev: 03" over "Date: 01.04.2018", "Version: 04 Date: 10/01/2020" */
const OF_FORM =
  /(?<above>\b(?:rev(?:ision)?|versi[oó]n)\b\.? ?(?:no\b\.?)? ?:? ?\d{1,2}(?:\n(?:[^\n]* {2})?| +))date ?: ?[\d./-]+(?=\n)/gi

/** Of a report that has no other, wherever it stands. */
export function onlyDate(text: string, isDayFirst: boolean): Day {
  const days = lines(inOneOrder(text, daysComeFirst([text], isDayFirst)))
    .flatMap(line => line.split(/\s{2,}/))
    .flatMap(part => (OF_OTHERS.test(part) ? [] : toISO(dateLike(part)) || []))
  return new Set(days).size === 1 ? days[0]! : ''
}

/** "PT REPORT PT-12   ISO-5   14 March 2026", where no other date could be meant. */
export function onlyDateOnTop(text: string, isDayFirst: boolean): Day {
  const dated = lines(inOneOrder(text, daysComeFirst([text], isDayFirst)))
    .slice(0, TOP_LINES)
    .flatMap(line => {
      const parts = line.split(/\s{2,}| \| /)
      return parts.filter((part, at) => {
        const label = /\d/.test(parts[at - 1] ?? '') ? '' : parts[at - 1]
        return toISO(dateLike(part)) && !OF_OTHERS.test(`${label} ${part}`)
      })
    })
  const alone = dated.filter(part => part.length < LONGEST_DATE)
  const [day, other] = alone.length > 0 ? alone : dated
  return day && !other ? toISO(dateLike(day)) : ''
}

/** "13 September 2023", but "Lift test 12/02/23" is of the yoke. */
const LONGEST_DATE = 18
const TOP_LINES = 8
const OF_OTHERS =
  /\b(?:rev|form|patvirtint|edition|procedure|due|cal|exp|valid|issue|accredit|order|contract|since|founded)/i
