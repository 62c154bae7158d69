/*
 * Checks three things about NCRs: which flags they raise, which welds they are about, and when one
 * turns a rejected weld into an accepted one. Each test builds its NCRs with `newNcr`, which fills
 * the fields left out, and varies a few values. The last test goes the whole way: `concessions`
 * matches NCRs to welds through `weldsOfNcrs`, and the evaluation of the project uses the result
 * to word its flags.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { evaluateInSteps } from '../../welding/common/evaluate.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { database, exam, weld } from '../../welding/testing/records.ts'
import { concessions } from './concessions.ts'
import { weldsOfNcrs } from './ncr-welds.ts'
import { type NcrRecord, ncrFlags, newNcr } from './ncrs.ts'

test('an NCR is late, or waits for the client’s approval of what is not as ordered', () => {
  // Today is fixed at 2026-05-10, so the due dates below lie just on and just before the limit.
  const flags = (values: Partial<NcrRecord>) =>
    ncrFlags([newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', ...values })], '2026-05-10').map(
      ({ severity, message }) => [severity, message],
    )
  const needsApproval = ['medium', 'NCR-001: "Repair" needs client approval before the work is accepted']
  assert.deepEqual(flags({ disposition: 'Repair', clientApproval: 'Requested' }), [needsApproval])
  // Due today is not yet late, as `isLate` asks for a day before today.
  assert.deepEqual(flags({ disposition: 'Repair', due: '2026-05-10' }), [needsApproval])
  assert.deepEqual(flags({ disposition: 'Repair', clientApproval: 'Not required' }), [])
  assert.deepEqual(flags({ disposition: 'Rework' }), [])
  // This one is late and also lacks the client's approval, but an NCR gives at most one flag, and
  // lateness is asked first.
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
  // The short number matches because a weld also goes by the part after its station.
  assert.deepEqual(named('J-0412'), ['KP12+350 J-0412'])
  // Both stations have a J-1. The NCR's number is not shortened, so with its station it matches
  // only one of them.
  assert.deepEqual(named('KP20+100 J-1'), ['KP20+100 J-1'])
})

test('an NCR stays with its weld when the drawing is numbered anew', () => {
  const renumbered = weld('4', { formerNumbers: [{ weldNo: '3', until: '2026-06-10' }] })
  const isAbout = (date: string) => {
    const ncr = newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', weldNo: '3', date })
    return weldsOfNcrs([ncr], [renumbered]).get(ncr)?.length === 1
  }
  // The former number 3 counts up to 2026-06-10. An NCR raised on 2026-06-01 means this weld by
  // it; one raised on 2026-06-20 does not.
  assert.deepEqual(['2026-06-01', '2026-06-20'].map(isAbout), [true, false])
})

test('a rejected weld that the client accepts as it is asks for no repair', () => {
  const rt = {
    ndeSelected: true,
    ndeMethod: 'RT',
    ndeResult: 'Reject',
    ndeReport: 'RT-1187',
    ndeDate: '2026-05-04',
  } as const
  const approved: Partial<NcrRecord> = {
    ...{
      weldNo: 'W-5',
      location: 'ISO-1 / S3',
      date: '2026-05-06',
      disposition: 'Use as is',
      clientApproval: 'Approved',
    },
    description: 'RT rejected, report RT-1187: concavity',
  }
  // Puts the changed weld and NCR through the full evaluation and keeps only the messages about
  // W-5 being rejected or failed, so other flags of the weld do not disturb the comparison.
  const told = (weldFields: Partial<WeldRecord>, values: Partial<NcrRecord> = {}, welds: WeldRecord[] = []) => {
    const all = [weld('W-5', weldFields), ...welds]
    const ncr = newNcr({ id: 'a', projectId: 'p', ref: 'NCR-004', ...approved, ...values })
    const found = atOnce(
      evaluateInSteps(database({ welds: all }), 'p', '2026-12-31', undefined, concessions([ncr], all)),
    )
    return found
      .filter(({ message }) => /^Weld W-5.*(?:reject|failed)/.test(message))
      .map(flag => `${flag.severity}: ${flag.message}`)
  }
  const open = 'high: Weld W-5 rejected by RT (report RT-1187) — repair and re-examine'
  const accepted = 'info: Weld W-5 rejected by RT (report RT-1187), accepted as it is under NCR-004'
  assert.deepEqual(told(rt), [accepted])
  // No report is named here, so the method has to match: "Radiography" stands for RT, and the
  // examination of 2026-05-04 is not later than the NCR of 2026-05-06.
  assert.deepEqual(told(rt, { description: 'Radiography: concavity' }), [accepted])
  // Each case spoils one condition of the concession. The last names another report and is dated
  // before the examination, so its word "RT" does not count either.
  const cases: [string, Partial<NcrRecord>][] = [
    ['the client has not answered', { clientApproval: 'Requested' }],
    ['it is repaired', { disposition: 'Repair' }],
    ['another defect', { description: 'Heat number not legible' }],
    ['another weld', { weldNo: 'W-6' }],
    ['rejected again after it', { description: 'RT rejected, report RT-1150', date: '2026-04-01' }],
  ]
  for (const [what, values] of cases) assert.deepEqual(told(rt, values), [open], what)
  // Needs an id of its own, as both welds have the number W-5. With the location empty the NCR is
  // about both, and `concessions` accepts neither.
  const other = { ...weld('W-5', { drawing: 'ISO-2' }), id: 'other' }
  assert.deepEqual(told(rt, { location: '' }, [other]), [open], 'nobody can tell which weld')
  const undercut = { visual: 'Reject', visualDate: '2026-05-04' } as const
  assert.deepEqual(told(undercut, { description: 'Visual inspection rejected, undercut' }), [
    'info: Weld W-5 failed visual inspection, accepted as it is under NCR-004',
  ])
  // A named report is enough by itself; method and dates are compared only if it is not found.
  assert.deepEqual(told({ exams: [exam('PT', 'Reject', { report: 'PT-3' })] }, { description: 'PT-3: pore' }), [
    'info: Weld W-5 rejected by PT (report PT-3), accepted as it is under NCR-004',
  ])
})
