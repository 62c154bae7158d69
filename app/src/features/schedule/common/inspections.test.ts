/*
 * Checks the two rules that make a schedule useful for inspections: `pointsOf` reads inspection
 * points from an activity's name, and `keptIds` carries ids over from one import to the next. Both
 * are tried on plain values made here, without files or a database.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { pointsOf } from './inspections.ts'
import { keptIds } from './keep-ids.ts'
import type { PlannedWork, ScheduleActivity } from './records.ts'

test('the name of an activity tells its inspections, and plants have many names with the same letters', () => {
  // The points come in the order of the table in `inspections.ts`, not of the words in the name:
  // "NDE/PWHT" gives PWHT first. An empty string means that no inspection is called for.
  const names: [name: string, points: string][] = [
    ['Hydrotest and reinstate loop 4', 'Pressure test witness (H); Bolt-up / torque verification (W)'],
    ['HYDRO - circuit 12', 'Pressure test witness (H)'],
    ['Hydrostatic testing', 'Pressure test witness (H)'],
    ['Hydrogen compressor: set on foundation', ''],
    ['Hydro-excavation of trench', ''],
    ['Hydro-treater piping', ''],
    ['Underground piping', ''],
    ['NDE/PWHT package 3', 'PWHT chart review / hardness (W); NDE review (R)'],
    ['Fit-up of spools', 'Fit-up and visual inspection (W)'],
    ['Retrofit upgrade of MCC', ''],
    ['PWHT of header welds', 'PWHT chart review / hardness (W)'],
    ['Weld and radiograph tie-ins', 'Fit-up and visual inspection (W); NDE review (R)'],
    ['Underground welding', 'Fit-up and visual inspection (W)'],
    ['Stress relief of vessel nozzles', 'PWHT chart review / hardness (W)'],
    ['Wasserdruckprobe Kreis 3', 'Pressure test witness (H)'],
    ['Montage der Rohrleitungen', 'Fit-up and visual inspection (W)'],
    ['Montage Kabelpritschen', ''],
    ['Wärmebehandlung der Schweißnähte', 'PWHT chart review / hardness (W)'],
    ['Soldadura y pruebas hidrostáticas', 'Pressure test witness (H); Fit-up and visual inspection (W)'],
    ['Покраска трубопроводов', 'Surface prep and DFT inspection (W)'],
    ['管道焊接', 'Fit-up and visual inspection (W)'],
  ]
  for (const [name, points] of names) assert.equal(pointsOf(name).join('; '), points, name)
})

test('the next import finds the activities of the last one', () => {
  const work = (code: string, name: string): PlannedWork => ({ code, name, start: '', finish: '' })
  // The id tells which stored activity it came from, so the expected lists below can be read
  // directly.
  const stored = (...activities: PlannedWork[]): ScheduleActivity[] =>
    activities.map(activity => ({ ...activity, id: `was ${activity.code}`, projectId: '', source: '' }))
  // Gives the ids in the order of the new list, undefined for an activity that is new. The map is
  // keyed by the objects themselves, so the same ones must be looked up.
  const kept = (before: PlannedWork[], activities: PlannedWork[], codesMove = false) => {
    const ids = keptIds(stored(...before), { activities, codesMove })
    return activities.map(activity => ids.get(activity))
  }

  const before = [work('P1', 'Hydrotest'), work('P2', 'Paint')]
  const renamed = [work('P0', 'Blast'), work('P2', 'Paint hall'), work('P1', 'Hydrotest')]
  // P1 is found by code and name together, P2 in the second round by its code alone, and P0 was
  // not there before.
  assert.deepEqual(kept(before, renamed), [undefined, 'was P2', 'was P1'])

  // A line was put in above: all others moved down.
  const outline = [work('1.1', 'Hydrotest'), work('1.2', 'Paint')]
  const moved = [work('1.1', 'Blast'), work('1.2', 'Hydrotest'), work('1.3', 'Paint')]
  // No pair of code and name fits any more, so the names decide. By code, Blast would have taken
  // the id of Hydrotest.
  assert.deepEqual(kept(outline, moved, true), [undefined, 'was 1.1', 'was 1.2'])
})
