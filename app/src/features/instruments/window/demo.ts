// Instruments for the demo project: one has expired, and one soon will. They go with the last record that names them.
import { inDays } from '../../../base/kernel/common/days.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { DEMO_ID, hasDemoId, removeDemoEntries } from '../../welding/window/demo-removal.ts'
import type { EquipmentRecord } from '../common/records.ts'
import { allUses } from './uses.ts'

/**
 * dueIn counts days from today and is negative for a date that has passed, so the demo looks the
 * same whenever it is loaded.
 */
type Device = Pick<EquipmentRecord, 'number' | 'type' | 'make' | 'model' | 'serial'> & { dueIn: number }

/**
 * With -6 PG-102 is reported as overdue, and with 18 HD-01 falls within the 30 days of
 * calibrationFindings; the others lie beyond.
 */
const DEVICES: readonly Device[] = [
  { number: 'PG-101', type: 'Pressure gauge', make: 'Demo Gauge', model: '4.5 in.', serial: 'G-20417', dueIn: 120 },
  { number: 'PG-102', type: 'Pressure gauge', make: 'Demo Gauge', model: '4.5 in.', serial: 'G-20418', dueIn: -6 },
  {
    ...{ number: 'PR-201', type: 'Pressure / temperature recorder' },
    ...{ make: 'Demo Recorder', model: 'Two-pen', serial: 'R-1183', dueIn: 75 },
  },
  { number: 'DFT-01', type: 'DFT gauge', make: 'Demo Coat', model: 'F2', serial: 'D-55102', dueIn: 200 },
  { number: 'HD-01', type: 'Holiday detector', make: 'Demo Coat', model: 'Spark', serial: 'H-0931', dueIn: 18 },
]

/**
 * The id prefix is what marks the instrument for removal later. With no history, calDue alone
 * decides whether it was in calibration.
 */
const device = ({ dueIn, ...named }: Device): EquipmentRecord => ({
  ...named,
  id: DEMO_ID + named.number,
  range: '',
  calDate: '',
  calInterval: '12',
  calDue: inDays(dueIn),
  calBy: 'Demo Calibration Lab',
  certNo: `CAL-${named.number}`,
  location: 'Site QC trailer',
  status: 'In service',
  calHistory: [],
})

export function installInstrumentDemo(): void {
  EXT.demo.push(() => {
    // A number that the register already holds is not added again, whether it came from an earlier
    // demo or from the user.
    const known = new Set(db.equipment.map(({ number }) => number))
    db.equipment.push(...DEVICES.filter(({ number }) => !known.has(number)).map(device))
  })
  removeDemoEntries.extend(next => id => {
    // The entries must go first: otherwise their own uses would still count and keep the
    // instruments. One that a remaining record names stays, as does any without a demo id.
    next(id)
    const used = new Set(allUses().map(({ equip }) => nameKey(equip)))
    db.equipment = db.equipment.filter(item => !hasDemoId(item) || used.has(nameKey(item.number)))
  })
}
