import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type NcrRecord, ncrFlags, newNcr } from './ncrs.ts'

test('an NCR is late, or waits for the client’s approval of what is not as ordered', () => {
  const flags = (values: Partial<NcrRecord>) =>
    ncrFlags([newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', ...values })], '2026-05-10').map(
      ({ severity, message }) => [severity, message],
    )
  const needsApproval = ['medium', 'NCR-001: "Repair" needs client approval before the work is accepted']
  assert.deepEqual(flags({ disposition: 'Repair', clientApproval: 'Requested' }), [needsApproval])
  assert.deepEqual(flags({ disposition: 'Repair', due: '2026-05-10' }), [needsApproval])
  assert.deepEqual(flags({ disposition: 'Repair', clientApproval: 'Not required' }), [])
  assert.deepEqual(flags({ disposition: 'Rework' }), [])
  assert.deepEqual(flags({ disposition: 'Use as is', due: '2026-05-09' }), [
    ['high', 'NCR-001 was due to close 2026-05-09'],
  ])
  assert.deepEqual(flags({ title: 'Crack', due: '2026-05-09' }), [
    ['high', 'NCR-001 "Crack" was due to close 2026-05-09'],
  ])
  assert.deepEqual(flags({ status: 'Closed', due: '2026-05-09' }), [])
})
