import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { WeldRecord } from '../../welding/common/records.ts'
import { exam, project, weld } from '../../welding/testing/records.ts'
import { endCutOuts } from './cut-outs.ts'

test('a radiograph of the new weld ends a reject by ultrasound, and a hardness test ends none', () => {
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
