// Finds the day of an examination. Whether 05/03/2026 is of March or of May, the report's other dates tell.
import type { Day } from '../../kernel/common/records.ts'
import { labelledDate } from '../labelled-values.ts'

export function examDate(text: unknown): Day {
  const report = inOneOrder(String(text ?? ''))
  return (
    labelledDate(report, /date\s*of\s*(?:exam|test|inspection)|(?:exam|examination|test|inspection)\s*date/i) ||
    labelledDate(report, /(?<!\b(?:due|rev|rev\.|revision|calibration|cal\.|expiry|issue|order)\s)\bdate\b/i)
  )
}

const SLASHED = /(?<![\d/-])(\d{1,2})\s?([/-])\s?(\d{1,2})\s?\2\s?(\d{4}|\d{2})(?![\d/-])/g

/** With points the day stands first for every reader of dates. */
function inOneOrder(text: string): string {
  const dates = Array.from(text.matchAll(SLASHED))
  // "(dd/mm/yyyy)" stands beside the field.
  const isDayFirst =
    /\bdd[/-]mm\b/i.test(text) ||
    (dates.some(date => Number(date[1]) > 12) && !dates.some(date => Number(date[3]) > 12))
  return text.replace(SLASHED, isDayFirst ? '$1.$3.$4' : '$1/$3/$4')
}
