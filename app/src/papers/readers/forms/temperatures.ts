// The preheat and the interpass temperature of a procedure, in °F.

import { tempF } from '../../../trade/written-values.ts'
import { type Field, type Form, rowsOf, under, valueFor, type Wording } from './fields.ts'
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
  const written = rowsOf(form, INTERPASS).filter(({ cells }) => read(cells[0]!) !== '')
  const stated = written.find(({ field }) => field.values.length > 0)
  if (stated || !written[0]) return read(stated?.cells[0] ?? both(form)[1]!)
  const passes = columnBelow(form, written[0].field).map(value =>
    Number(read(withUnit(value, written[0]!.field.remark))),
  )
  return String(Math.max(...passes, Number(read(written[0].cells[0]!))))
}

/** A table of passes gives the temperature before each: the highest counts. */
function columnBelow({ lines }: Form, { line, cell }: Field): string[] {
  const width = lines[line]!.length
  // Lines of a cell or two may be of anything.
  if (width < 3) return []
  const rows = lines.slice(line + 1)
  const end = rows.findIndex(row => row.length !== width)
  return rows.slice(0, end < 0 ? undefined : end).map(row => row[cell]!.text)
}

/** A number without a unit is in °C on a form that knows no other. */
function inUnitOf(whole: string, value: string): string {
  const isMetric = /(?:[°º˚]|\bdeg\w*\.?)\s?C(?![a-z])|celsius|centigrade/i.test(whole)
  const isOther = /(?:[°º˚'’]|\bdeg\w*\.?|\d)\s?F(?![a-z-])|fahrenheit/i.test(whole)
  return isMetric && !isOther && /^\D*\d+(?:\.\d+)?\s*(?:min\.?|max\.?)?$/i.test(value)
    ? value.replace(/(\d)(?!.*\d)/, '$1 °C')
    : value
}
