// The day on which a test coupon was welded, among the other dates of a form.
import type { Day } from '../../../base/kernel/common/records.ts'
import { findDate } from './dates.ts'
import { type Form, rowsOf, type Wording } from './fields.ts'
import { processTables } from './process-table.ts'

const OF_TEST: readonly Wording[] = [
  ['date test', 'weld qualification coupon'],
  ['date tested', 'weld'],
  ['date welded', 'test coupon'],
  ['date weld', 'test coupon'],
  ['date qualification', 'test'],
]

/** The date beside its label, else the first "Date" that belongs to no signature; nothing without such a label. */
export function testDate(form: Form): Day | undefined {
  const written = rowsOf(form, OF_TEST).find(({ cells }) => /\d/.test(cells[0]!))
  // One that cannot be read is not replaced by another.
  if (written) return findDate(written.cells[0])
  // A summary has a row for each test; its own date is that of its issue.
  const [first] = processTables(form)
    .flatMap(table => table.map(({ under }) => findDate(under([['date'], ...OF_TEST]))))
    .filter(day => day !== '')
    .sort()
  if (first) return first
  const isSignature = (at: number, line: number) =>
    form.fields[at]?.line === line && /\b(?:by|signature)\b/.test(form.fields[at].words.join(' '))
  const plain = rowsOf(form, [['date']]).find(
    ({ field, cells }) => !isSignature(form.fields.indexOf(field) - 1, field.line) && findDate(cells[0]) !== '',
  )
  return plain && findDate(plain.cells[0])
}
