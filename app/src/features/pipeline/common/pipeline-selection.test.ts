/*
 * Selects girth welds, marks them as selected and expects both the findings and a second selection
 * to come out empty. The picks are random, so the test compares their number and never which welds
 * they are.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weld, welds } from '../../welding/testing/records.ts'
import { pipelineFindings } from './pipeline-findings.ts'
import { girthWeldsToSelect } from './pipeline-selection.ts'

test('after the automatic selection nothing is left to find', () => {
  // Of the 25 welds 3 are needed, of the three next day 1, and the tie-in makes 5. For liquid, the
  // 3 picked for D101 serve D102 too.
  const log = (): WeldRecord[] => [
    ...welds(25, { station: '1+000', welders: 'D101/D102' }),
    ...[1, 2, 3].map(no => weld(`b${no}`, { station: '2+000', weldDate: '2026-05-02', hold: no === 1 })),
    weld('t', { station: '3+000', tieIn: true }),
  ]
  for (const [system, count] of [
    ['gas', 5],
    ['liquid', 5],
  ] as const) {
    const settings = { on: true, system, classLocation: 1, code: '', method: 'RT' }
    const all = log()
    const picked = girthWeldsToSelect(settings, all)
    assert.equal(picked.length, count, system)
    assert.ok(!picked.some(({ hold }) => hold))
    for (const one of picked) one.ndeSelected = true
    assert.deepEqual(atOnce(pipelineFindings(settings, all)), [])
    assert.deepEqual(girthWeldsToSelect(settings, all), [])
  }
})
