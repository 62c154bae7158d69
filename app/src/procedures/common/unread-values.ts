// Values that no check can use, since they cannot be read: nobody shall take them for limits that hold.
import { readAt } from './field-path.ts'
import { fahrenheit, inches } from './measures.ts'
import type { Problem } from './problems.ts'
import type { ProcedureRecord } from './records.ts'

export function unreadValues(record: ProcedureRecord): Problem[] {
  const lengths = [
    'coupon.od',
    'coupon.thk',
    'thkMin',
    'thkMax',
    ...record.processes.map((_, at) => `processes.${at}.deposit`),
  ]
  return [
    ...lengths.flatMap(path => unread(record, path, inches, 'a length in inches')),
    ...unread(record, 'preheat', fahrenheit, 'a temperature in °F'),
  ]
}

function unread(
  record: ProcedureRecord,
  field: string,
  read: (typed: string) => number | undefined,
  what: string,
): Problem[] {
  const typed = String(readAt(record, field) ?? '').trim()
  return typed && read(typed) === undefined ? [{ text: `“${typed}” is not ${what}.`, field }] : []
}
