/*
 * Runs the checks of a pipeline's weld log on small made-up logs and compares the exact messages.
 * `found` drives the stepwise check to its end and keeps the texts alone, so severity is not
 * tested here. GAS and LIQUID differ just in their system, which decides whether a share is
 * counted by day or by welder and day.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { exam, weld, welds } from '../../welding/testing/records.ts'
import { pipelineFindings } from './pipeline-findings.ts'

const GAS = { on: true, system: 'gas', classLocation: 1, code: '', method: '' }
const LIQUID = { ...GAS, system: 'liquid' }
const selected = { ndeSelected: true }
const placed = { station: '10+250' }

const found = (...given: Parameters<typeof pipelineFindings>): string[] =>
  atOnce(pipelineFindings(...given)).map(({ message }) => message)

test('each day of a gas line has its own share of examined girth welds', () => {
  const thursday = { ...placed, weldDate: '2026-04-30' }
  // Thursday has 23 + 2 girth welds, and 10% of 25 is 2.5, rounded up to 3. The 25 selected welds
  // of the other day don't make up for the one that is short, and the 40 socket welds would raise
  // the need to 7 if they counted.
  const days = [
    ...welds(25, { ...placed, ...selected }),
    ...welds(23, thursday),
    ...welds(2, { ...thursday, ...selected }),
    ...welds(40, { ...thursday, jointType: 'Socket weld' }),
  ]
  const share =
    '2026-04-30: 2 of 3 required girth welds selected for NDE (10% — 49 CFR 192.243(d)(1): at least 10% in class 1 locations)'
  assert.deepEqual(found(GAS, days), [share])
  assert.match(found({ ...GAS, classLocation: 3 }, days).join(), /2 of 25 .*100% in class 3 and 4/)
  assert.deepEqual(found({ ...GAS, on: false }, days), [])
})

test('of a liquid line one in ten of each welder’s welds is examined each day', () => {
  // The last weld counts for both its welders: D101 has 11 and needs 2, D102 has 1 and needs 1,
  // which is selected. Without the first weld D101 has 10, and 1 is enough.
  const eleven = [...welds(10, placed), weld(11, { ...placed, ...selected, welders: 'D101/D102' })]
  const short = 'Welder D101 on 2026-05-01: 1 of 2 required welds examined (10% per welder per day, 49 CFR 195.234)'
  assert.deepEqual(found(LIQUID, eleven), [short])
  assert.deepEqual(found(LIQUID, eleven.slice(1)), [])
})

test('every crossing and tie-in is examined, once it is welded', () => {
  // Weld 3 has no date and so is not yet welded, an AUT result counts for weld 5 like a selection,
  // and weld 6 lacks nothing but its station.
  const joints = [
    weld('1', { ...placed, crossing: true }),
    weld('2', { ...placed, tieIn: true }),
    weld('3', { ...placed, tieIn: true, weldDate: '' }),
    weld('4', { ...placed, tieIn: true, ...selected }),
    weld('5', { ...placed, tieIn: true, exams: [exam('AUT', 'Accept')] }),
    weld('6', { tieIn: true, ...selected }),
  ]
  assert.deepEqual(found(GAS, joints), [
    'Weld 1 at station 10+250 is a crossing weld and needs 100% NDE — not selected',
    'Weld 2 at station 10+250 is a tie-in weld and needs 100% NDE — not selected',
    '1 welded joint(s) have no station recorded: 6',
  ])
})
