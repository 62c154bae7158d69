// The post-weld heat treatment that a WPS or PQR states.
import { after } from './lines.ts'

const NO_TREATMENT = /^(?:n\.?\/?a\.?|-+|none|no|nil|not required)$/i

/** As written, or "None" when the form says that there is none; empty when it says nothing. */
export function heatTreatment(joined: string[]): string {
  const isValue = (value: string) => /\d/.test(value) || !/^(?:temp|time|type|gas|holding|heating)/i.test(value)
  const heading = joined.findIndex(line => /post ?weld heat|QW-407/i.test(line))
  const value =
    after(joined, /PWHT|post ?weld heat treatment/, isValue) ||
    (heading < 0 ? '' : after(joined.slice(heading, heading + 3), /temp(?:erature(?: range)?|\.)/, isValue))
  return NO_TREATMENT.test(value) ? 'None' : value
}
