/*
 * Checks when a torque is worked out, and how withBoth merges a second tightening into a joint.
 * Its result holds only some fields, so the tests spread it over the joint to see the whole
 * record.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type FlangeJointRecord, torqueText } from './records.ts'
import { tighteningText, withBoth } from './tightenings.ts'

// A typed torque wins even with a tensioner.
test('a joint whose bolts are pulled has no torque, unless somebody gives one', () => {
  const joint = { boltDia: '1-1/2', stressKsi: '50', k: '0.17' } as FlangeJointRecord
  assert.match(torqueText(joint), /^\d+ ft·lb$/)
  assert.equal(torqueText({ ...joint, method: 'Hydraulic tensioner' }), '')
  assert.equal(torqueText({ ...joint, method: 'Hydraulic tensioner', torque: '900 Nm' }), '900 Nm')
})

test('a joint that is tightened again keeps both records, whichever is entered first', () => {
  const first = { date: '2026-05-01', assembler: 'Lee', tool: 'TW-1', verifiedBy: 'Smith', verifiedDate: '2026-05-02' }
  const joint = { tag: 'FJ-1', torque: '300', status: 'Verified', ...first } as FlangeJointRecord
  const again = { ...joint, ...withBoth(joint, { date: '2026-06-10', torque: '330', tool: 'TW-2' }) }
  // Nobody has verified it since.
  assert.deepEqual([again.status, again.torque, again.tool, again.verifiedDate], ['Tightened', '330', 'TW-2', ''])
  // The joint has no method, which is kept as an empty text.
  assert.deepEqual(again.earlierTightenings, [{ ...first, method: '', torque: '300' }])

  // A typed verification date keeps the verifier and leaves the status alone.
  const verified = withBoth(joint, { date: '2026-06-10', verifiedDate: '2026-06-10' })
  assert.deepEqual([verified.verifiedBy, verified.status], ['Smith', undefined])

  // April lies before the May record, which therefore stays current; tool and assembler, not
  // typed, are taken from the joint.
  const late = { ...joint, ...withBoth(joint, { date: '2026-04-01', torque: '280' }) }
  assert.deepEqual([late.date, late.torque, late.status, late.verifiedBy], ['2026-05-01', '300', 'Verified', 'Smith'])
  assert.deepEqual(late.earlierTightenings!.map(tighteningText), ['2026-04-01 · 280 ft·lb · TW-1 · Lee'])
})
