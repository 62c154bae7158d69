/*
 * Checks how a weld made anew settles the one that was cut out: whether its examination ends the
 * open reject, and which note the old weld gets. endCutOuts changes the welds it is given, so the
 * tests read the outcome from the same objects.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { WeldRecord } from '../../welding/common/records.ts'
import { openRejects } from '../../welding/common/results.ts'
import { exam, project, weld } from '../../welding/testing/records.ts'
import { endCutOuts } from './cut-outs.ts'

test('a radiograph of the new weld ends a reject by ultrasound, and a hardness test ends none', () => {
  // Pairs one rejected weld with a new one of the given number. "J-12 RW" is matched although the
  // old number has "KP12+350" before it; "J-13 RW" is not.
  const after = (weldNo: string, fields: Partial<WeldRecord>) => {
    const rejected = weld('KP12+350 J-12', { exams: [exam('UT', 'Reject', { report: 'AUT-7', date: '2026-05-02' })] })
    const anew = weld(weldNo, fields)
    endCutOuts(project(), [anew], [rejected, anew])
    return rejected.exams?.map(({ method, result, report }) => `${method} ${result} ${report}`)
  }
  const radiograph = { ndeMethod: 'RT', ndeResult: 'Accept', ndeReport: 'RT-9', ndeDate: '2026-05-09' } as const
  assert.deepEqual(after('J-12 RW', radiograph), ['UT Repaired - Accept RT-9'])
  assert.deepEqual(after('J-12 RW', { exams: [exam('HT', 'Accept')] }), ['UT Reject AUT-7'])
  assert.deepEqual(after('J-13 RW', radiograph), ['UT Reject AUT-7'])
})

test('a sound weld that was cut out tells where it went, and a log without days ends a reject by its weld', () => {
  const exams = [exam('HT', 'Reject', { report: 'HT-5', date: '2025-04-16' })]
  const welds = [
    weld('FW-9', { weldDate: '2025-04-09', exams }),
    weld('FW-9C1', { weldDate: '2026-10-12', exams: [exam('HT', 'Accept', { report: '', date: '' })] }),
    weld('FW-9C2', { weldDate: '2027-03-01' }),
    weld('FW-8', { weldDate: '2025-04-09' }),
  ]
  // Runs three times over the same welds, first without FW-9C2 and then twice with all. The repeat
  // shows that no note is written a second time.
  for (const made of [welds.slice(0, 2), welds, welds]) endCutOuts(project(), made, welds)
  assert.deepEqual(
    welds.map(one => [one.notes ?? '', openRejects(one).length]),
    [
      ['Cut out and welded anew as FW-9C1; Cut out and welded anew as FW-9C2', 0],
      ['Cut out and welded anew as FW-9C2', 0],
      ['', 0],
      ['', 0],
    ],
  )
})
