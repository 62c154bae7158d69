// All that measuring and test equipment adds to the window.
import { today } from '../../../base/kernel/common/days.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { calibrationProblem, instrumentIn, instruments } from '../../quality/window/instruments.ts'
import { calibrationOn, instrumentNamedIn } from '../common/calibration.ts'
import { calibrationFindings } from '../common/calibration-findings.ts'
import { installCalibrate } from './calibrate.ts'
import { installInstrumentDemo } from './demo.ts'
import { installEquipment } from './equipment.ts'
import { installUses, usesOf } from './uses.ts'

export function installInstruments(): void {
  installUses()
  installEquipment()
  installCalibrate()
  installInstrumentDemo()
  // The uses are narrowed to the open project, while the equipment is that of the whole register.
  // Both are read anew whenever the flags are worked out.
  EXT.flags.push(() =>
    calibrationFindings(
      db.equipment,
      item => usesOf(item).filter(({ projectId }) => projectId === db.currentProjectId),
      today(),
    ),
  )
  // Offers quarantined items too, with type and due date as the hint, such as "Pressure gauge ·
  // due 2026-05-01".
  instruments.extend(
    () => () =>
      db.equipment
        .filter(({ status }) => status !== 'Out of service')
        .map(({ number, type, calDue }) => [number, `${type}${calDue && ` · due ${calDue}`}`] as const),
  )
  instrumentIn.extend(() => report => instrumentNamedIn(report, db.equipment)?.number ?? '')
  // Undefined means no objection. A number that is not in the register raises none here either, as
  // there is no calibration to judge. Names are compared through nameKey, so the spelling on a
  // record need not match exactly.
  calibrationProblem.extend(() => (number, day) => {
    const item = db.equipment.find(one => nameKey(one.number) === nameKey(number))
    const { ok, text } = item ? calibrationOn(item, day) : { ok: true, text: '' }
    return ok ? undefined : text
  })
}
