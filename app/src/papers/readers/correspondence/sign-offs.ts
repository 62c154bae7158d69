// Whose signature a date belongs to: "Approved by: M. Ruiz   Date: 17.03.2026" does not tell when a report was raised.
import type { Day } from '../../../base/kernel/common/records.ts'
import { type Form, isLabelled, type Wording } from '../forms/fields.ts'
import { dateIn } from './lines.ts'

interface SignedDate {
  day: Day
  /** The words of the label that the date stands beside or below; none for the first of a form. */
  of: string[]
}

const DATE: readonly Wording[] = [['date']]
/** They stand between a signer's part and the date. */
const BETWEEN: readonly Wording[] = [['name'], ['signature', 'name'], ['title'], ['company'], ['by']]
const MOST_LINES = 5

export const signedDates = (form: Form): SignedDate[] =>
  form.fields.flatMap((field, at): SignedDate[] => {
    if (!isLabelled(field.words, DATE)) return []
    const days = field.values.map(dateIn)
    const before = form.fields.slice(0, at).findLast(({ words }) => !isLabelled(words, BETWEEN))
    if (!before || field.line - before.line > MOST_LINES) return [{ day: days[0] ?? '', of: [] }]
    const heads = form.fields.filter(({ line, values }) => line === before.line && line < field.line && !values.length)
    if (heads.length < 2) return [{ day: days[0] ?? '', of: before.words }]
    // "Prepared   Reviewed   Closed" over a row of dates: where one has not signed, the columns are not known.
    return heads.length === days.length ? heads.map(({ words }, column) => ({ day: days[column]!, of: words })) : []
  })
