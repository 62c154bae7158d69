// Finds the day of an examination. Whether 05/03/2026 is of March or of May, the report's other dates tell.
import type { Day } from '../../../base/kernel/common/records.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { labelledDate } from '../labelled-values.ts'

export function examDate(text: unknown, isDayFirst = false): Day {
  const written = String(text ?? '')
  const report = inOneOrder(written, daysComeFirst([written], isDayFirst))
  return (
    labelledDate(report, /date\s*of\s*(?:exam|test|inspection)|(?:exam|examination|test|inspection)\s*date/i) ||
    labelledDate(
      report,
      /\b(?:examined|tested|inspected|shot|radiographed|scanned) on\b|\bdate (?:examined|tested|inspected)\b/i,
    ) ||
    labelledDate(report, /(?<!\b(?:due|rev|rev\.|revision|calibration|cal\.|expiry|issue|order)\s)\bdate\b/i)
  )
}
