// The preheat and the interpass temperature of a procedure, in °F.

import { tempF } from '../../../trade/written-values.ts'
import { type Form, under, valueFor, type Wording } from './fields.ts'
import { withUnit } from './lines.ts'

const PREHEAT: readonly Wording[] = [['pre heat', 'temp min range qualified base metal']]
const INTERPASS: readonly Wording[] = [['inter pass', 'temp max range']]
const IN_BLOCK: readonly Wording[] = [['temp', 'min range']]

export function preheatOf(form: Form, whole: string): string {
  const read = (value: string) => tempF(inUnitOf(whole, value))
  const accept = (value: string) => read(value) !== ''
  return read(
    valueFor(form, PREHEAT, accept) || both(form)[0] || valueFor(under(form, PREHEAT, IN_BLOCK), IN_BLOCK, accept),
  )
}

/** "Preheat / Interpass: 10 / 250 °C" */
const BOTH: readonly Wording[] = [['pre heat inter pass', 'temp min max']]

function both(form: Form): string[] {
  const [least = '', most = ''] = valueFor(form, BOTH, value => /\d/.test(value)).split('/')
  return [withUnit(least, most), most]
}

export function interpassOf(form: Form, whole: string): string {
  const read = (value: string) => tempF(inUnitOf(whole, value))
  return read(valueFor(form, INTERPASS, value => read(value) !== '') || both(form)[1]!)
}

/** A number without a unit is in °C on a form that knows no other. */
function inUnitOf(whole: string, value: string): string {
  const isMetric = /(?:[°º˚]|\bdeg\w*\.?)\s?C(?![a-z])|celsius|centigrade/i.test(whole)
  const isOther = /(?:[°º˚'’]|\bdeg\w*\.?|\d)\s?F(?![a-z-])|fahrenheit/i.test(whole)
  return isMetric && !isOther && /^\D*\d+(?:\.\d+)?\s*(?:min\.?|max\.?)?$/i.test(value)
    ? value.replace(/(\d)(?!.*\d)/, '$1 °C')
    : value
}
