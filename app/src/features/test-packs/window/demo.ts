// Test packs of the demo project: one accepted, one held up by its welds and its punch list, one by its gauge.
import { inDays } from '../../../base/kernel/common/days.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { DEMO_INSPECTOR } from '../../welding/window/demo.ts'
import type { PunchRecord, TestPackRecord } from '../common/records.ts'

/**
 * Only what differs from the usual values in addDemoPacks is given. The order matters, since punch
 * and the request pick their packs by position. The first holds 230 psig against 1.5 × 150 = 225
 * psig for a B31.3 hydrostatic test, so its pressure is enough.
 */
const packs = (): Partial<TestPackRecord>[] => [
  {
    number: 'TP-001',
    system: 'Service Air',
    drawings: 'SAD-ISO-001, SAD-ISO-002',
    design: '150',
    status: 'Accepted',
    testDate: inDays(-2),
    testPressure: '230',
    holdMin: '15',
    result: 'Pass',
    witness: DEMO_INSPECTOR,
    clientRep: 'Sample Power Co.',
  },
  {
    number: 'TP-002',
    system: 'Lube Oil Main',
    drawings: 'LOM-ISO-001, LOM-ISO-002, LOM-ISO-003, LOM-ISO-004',
    design: '285',
  },
  {
    number: 'TP-003',
    system: 'Fuel Gas Supply',
    drawings: 'FGS-ISO-001, FGS-ISO-002',
    design: '400',
    type: 'Pneumatic',
    medium: 'Nitrogen',
    gauges: 'PG-102',
  },
]

/**
 * Takes the packs after they have their ids and links the items by position. The two items of the
 * second pack take the usual status Open, and the first of them was due yesterday. The item of the
 * first pack is of category A as well, but closed on the day of the test, so it does not count as
 * open.
 */
const punch = ([first, second]: readonly TestPackRecord[]): Partial<PunchRecord>[] => [
  {
    number: 'PL-001',
    packId: second?.id,
    category: 'A',
    due: inDays(-1),
    description: 'Pipe support missing at the elbow before the lube oil cooler',
    location: 'LOM-ISO-002',
  },
  {
    number: 'PL-002',
    packId: second?.id,
    category: 'B',
    due: inDays(10),
    description: 'Flange bolts short of full thread engagement',
    location: 'LOM-ISO-003',
  },
  {
    number: 'PL-003',
    packId: first?.id,
    category: 'A',
    due: inDays(-1),
    description: 'Vent valve installed backwards',
    location: 'SAD-ISO-001',
    status: 'Closed',
    closedBy: DEMO_INSPECTOR,
    closed: inDays(-2),
  },
]

/** The witness of the next test is asked for already. */
const request = ({ id: projectId }: Project, { number, system }: TestPackRecord) => ({
  ...{ id: uid(), projectId, ref: 'IR-001', rowId: '', activity: `Hydrotest of ${number}`, point: 'Client H' },
  ...{ date: inDays(3), time: '09:00', location: system ?? '', notice: '48 h', status: 'Requested' },
  ...{ attendee: '', result: '', notes: '', created: inDays(0) },
})

/**
 * All days are counted from today with inDays, so the demo looks equally fresh whenever it is
 * loaded. The usual values come first and each pack is spread over them, which is how the first
 * gets to be Accepted and the third Pneumatic.
 */
function addDemoPacks(project: Project): void {
  const { id: projectId } = project
  const added = packs().map(pack => ({
    ...{ id: uid(), projectId, number: '', code: 'B31.3', type: 'Hydrostatic', medium: 'Water', ratio: '1' },
    ...({
      classLocation: '1',
      pwht: 'No',
      gauges: 'PG-101, PR-201',
      planned: inDays(5),
      status: 'Planned',
      walkdown: 'Required',
    } as const),
    ...pack,
  }))
  db.testPacks.push(...added)
  for (const item of punch(added)) {
    // Spread before the item, so that an item with its own status keeps it: PL-003 stays Closed.
    const usual = { discipline: 'Piping', raisedBy: DEMO_INSPECTOR, raised: inDays(-4), status: 'Open' } as const
    db.punch.push({ id: uid(), projectId, number: '', ...usual, ...item })
  }
  // The request has the fixed reference IR-001, so it is added only to a project that has no
  // request yet. The second pack is taken because it is still to be tested, which the exclamation
  // mark relies on.
  if (!db.requests.some(one => one.projectId === projectId)) db.requests.push(request(project, added[1]!))
}

export function installPackDemo(): void {
  EXT.demo.push(addDemoPacks)
}
