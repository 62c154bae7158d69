// The post-weld heat treatment that a WPS or PQR states.
import { type Form, under, valueFor, type Wording } from './fields.ts'

const NO_TREATMENT =
  /^(?:n\.?\s?\/?\s?a\.?|-+|none(?: required)?|no|nil|not (?:required|applicable|permitted|performed))\.?$/i
const TREATMENT: readonly Wording[] = [
  ['pwht', 'temp range type'],
  ['post weld heat treatment', 'temp range type pwht'],
  ['heat treatment', 'after weld'],
]
const TEMPERATURE: readonly Wording[] = [
  ['temp', 'range holding min'],
  ['holding', 'temp range'],
]

/** As written, or "None" when the form says that there is none; empty when it says nothing. */
export function heatTreatment(form: Form): string {
  // Words alone are the next column's heading.
  const isTreatment = (value: string) => /\d/.test(value) || NO_TREATMENT.test(value)
  const value =
    valueFor(form, TREATMENT, isTreatment) || valueFor(under(form, TREATMENT, TEMPERATURE), TEMPERATURE, isTreatment)
  return NO_TREATMENT.test(value) ? 'None' : value
}
