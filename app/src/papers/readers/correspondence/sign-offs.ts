// Whose a name or a date on a form is: "Approved by: M. Ruiz   Date: 17.03.2026" does not tell when a report was raised.
import { type Form, isLabelled, placesOf, type Wording } from '../forms/fields.ts'

interface SignOff {
  value: string
  /** The words of the label that it stands beside or below; none for the first of a form. */
  of: string[]
}

const DATE: readonly Wording[] = [['date']]
const NAME: readonly Wording[] = [['name']]
/** They stand between a signer's part and the date. */
const BETWEEN: readonly Wording[] = [...DATE, ...NAME, ['signature', 'name'], ['title'], ['company'], ['by']]
const MOST_LINES = 5

export const signedDates = (form: Form): SignOff[] => signOffs(form, DATE)
export const signedNames = (form: Form): SignOff[] => signOffs(form, NAME)

const signOffs = (form: Form, labels: readonly Wording[]): SignOff[] =>
  form.fields.flatMap((field, at): SignOff[] => {
    if (!isLabelled(field.words, labels)) return []
    const { values, line } = field
    const value = placesOf(form, at)[0]?.[0] ?? ''
    const before = form.fields.slice(0, at).findLast(({ words }) => !isLabelled(words, BETWEEN))
    if (!before || line - before.line > MOST_LINES) return [{ value, of: [] }]
    const heads = form.fields.filter(head => head.line === before.line && head.line < line && !head.values.length)
    if (heads.length < 2) return [{ value, of: before.words }]
    // "Prepared   Reviewed   Closed" over a row of dates: where one has not signed, the columns are not known.
    return heads.length === values.length
      ? heads.map(({ words }, column) => ({ value: values[column]!, of: words }))
      : []
  })
