/*
 * Checks withAnswer with a first answer, repeated ones and changed ones.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { withAnswer } from './answers.ts'

test('a changed answer stands above the former ones, and none of them counts as new again', () => {
  const day = '2026-08-12'
  assert.equal(withAnswer('', '5 m.', day), '5 m.')
  assert.equal(withAnswer('Client: 5 m.\nRevised.', '5 m. Revised', day), undefined)
  const changed = withAnswer('Not accepted', 'Accepted', day)
  assert.equal(changed, 'Accepted\n\nAnswer until 2026-08-12: Not accepted')
  // An answer that was replaced counts as known too, so an old paper coming in late doesn't bring
  // it back.
  assert.equal(withAnswer(changed!, 'not accepted.', '2027-08-12'), undefined)
  // The minus sign isn't evened out, so these are two answers.
  assert.ok(withAnswer('-5 °C', '5 °C', day))
  assert.match(withAnswer(changed!, '6 m', '2026-09-01')!, /^6 m\n\nAnswer until 2026-09-01: Accepted\n\nAnswer until/)
})
