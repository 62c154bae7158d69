import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type FlangeJointRecord, torqueText } from './records.ts'

test('a joint whose bolts are pulled has no torque, unless somebody gives one', () => {
  const joint = { boltDia: '1-1/2', stressKsi: '50', k: '0.17' } as FlangeJointRecord
  assert.match(torqueText(joint), /^\d+ ft·lb$/)
  assert.equal(torqueText({ ...joint, method: 'Hydraulic tensioner' }), '')
  assert.equal(torqueText({ ...joint, method: 'Hydraulic tensioner', torque: '900 Nm' }), '900 Nm')
})
