/*
 * Checks that a renewed certificate keeps its earlier term, so that work done under it stays
 * covered, and that a correction or a different card is not taken for a renewal.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weld } from '../../welding/testing/records.ts'
import { heldOn, withEarlierTerms } from './certificates.ts'
import { uncertifiedInspections } from './inspector-certificates.ts'
import type { StaffRecord } from './records.ts'

const card = { type: 'CWI', number: '17092', issued: '2024-02-01', expires: '2027-02-01', doc: 'cwi/old.pdf' }

test('what was inspected before a certificate was renewed rests on its earlier term', () => {
  // The new dates are typed over the old ones while the old paper is still attached, which is why
  // doc must move to the earlier term.
  const typed = { ...card, issued: '2027-04-10', expires: '2030-04-10' }
  const [renewed] = withEarlierTerms([typed], [card])
  // Before the first issue, within the first term, in the gap between the two, and within the
  // second.
  const days = ['2023-12-31', '2026-06-01', '2027-03-01', '2029-01-01']
  assert.deepEqual(
    days.map(day => heldOn(renewed!, day)),
    [false, true, false, true],
  )
  assert.deepEqual([renewed!.doc, renewed!.earlier?.[0]?.doc], [undefined, 'cwi/old.pdf'])

  // The second renewal adds its term to the one already kept, hence two.
  const again = { ...renewed!, issued: '2030-04-01', expires: '2033-04-10' }
  assert.equal(withEarlierTerms([again], [renewed!])[0]!.earlier?.length, 2)
})

test('an inspector is certified by whatever card may sign, for as long as it held', () => {
  const card = { type: 'ISO 9712 VT', level: '2', issued: '2024-02-01', expires: '2027-02-01' }
  const staff = [{ id: 'ann', name: 'Ann Lee', certs: [card] }] as unknown as StaffRecord[]
  // Each weld is numbered by its inspection date, so the result reads as the days that were not
  // covered.
  const welds = ['2026-06-01', '2027-03-01'].map(visualDate => weld(visualDate, { visualDate, visualBy: 'ann lee' }))
  const found = uncertifiedInspections(welds, staff, { mode: 'warn', rules: [{ kind: 'hold', cert: 'NDE Level II' }] })
  assert.deepEqual(
    found.map(({ weldNo }) => weldNo),
    ['2027-03-01'],
  )
})

test('a corrected date or another card renews nothing', () => {
  // Nine days later is within the thirty that still count as a correction.
  const corrected = { ...card, expires: '2027-02-10' }
  // The same type under another number is a second card.
  const other = { type: 'CWI', number: '555', expires: '2030-01-01' }
  assert.deepEqual(withEarlierTerms([corrected], [card]), [corrected])
  assert.deepEqual(withEarlierTerms([card, other], [card]), [card, other])
})
