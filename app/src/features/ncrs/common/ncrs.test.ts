import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weld } from '../../welding/testing/records.ts'
import { weldsOfNcrs } from './ncr-welds.ts'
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

test('an NCR is about the joint of a pipeline also where it leaves out the station', () => {
  const joints = ['KP12+350 J-0412', 'KP12+350 J-1', 'KP20+100 J-1'].map(number => weld(number))
  const named = (weldNo: string) => {
    const ncr = newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', weldNo })
    return weldsOfNcrs([ncr], joints)
      .get(ncr)
      ?.map(({ id }) => id)
  }
  assert.deepEqual(named('J-0412'), ['KP12+350 J-0412'])
  assert.deepEqual(named('KP20+100 J-1'), ['KP20+100 J-1'])
})

test('an NCR stays with its weld when the drawing is numbered anew', () => {
  const renumbered = weld('4', { formerNumbers: [{ weldNo: '3', until: '2026-06-10' }] })
  const isAbout = (date: string) => {
    const ncr = newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', weldNo: '3', date })
    return weldsOfNcrs([ncr], [renumbered]).get(ncr)?.length === 1
  }
  assert.deepEqual(['2026-06-01', '2026-06-20'].map(isAbout), [true, false])
})
