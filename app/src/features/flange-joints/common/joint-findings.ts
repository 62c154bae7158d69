// What the checks find on flange joints.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { calibrationOn, instrumentFinder } from '../../instruments/common/calibration.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import type { TestPackRecord } from '../../test-packs/common/records.ts'
import { type FlangeJointRecord, statusOf } from './records.ts'

/**
 * Spread into each finding, so that all of them share one category and one view.
 */
const ABOUT = { category: 'Flange joints', view: 'joints' }

/**
 * Gives a joint no finding, one or both: a tool out of calibration on the day, and a joint left
 * broken after its pack was accepted.
 */
export function jointFlags(
  joints: readonly FlangeJointRecord[],
  packs: readonly TestPackRecord[],
  equipment: readonly EquipmentRecord[],
): QcFlag[] {
  // The finder and the map are made once for all joints, which saves a search through both lists
  // for each joint.
  const instrument = instrumentFinder(equipment)
  const packOf = new Map(packs.map(pack => [pack.id, pack]))
  return joints.flatMap(joint => {
    const { id, tag, tool, date = '', packId = '' } = joint
    const about = { ...ABOUT, opens: ['joints-edit', id] as const }
    const flags: QcFlag[] = []
    // Judged on the day of tightening, not today. Without a tool or a valid date there is nothing
    // to judge, and the joint passes.
    const { ok, text } = tool && validDate(date) ? calibrationOn(instrument(tool), date) : { ok: true, text: '' }
    if (!ok)
      flags.push({ ...about, severity: 'high', message: `Joint ${tag} was tightened on ${date} with ${tool}: ${text}` })
    const pack = packOf.get(packId)
    // A joint without a pack, or whose pack is not found, gets no finding here.
    if (pack?.status === 'Accepted' && statusOf(joint) === 'Broken for test')
      flags.push({
        ...about,
        severity: 'medium',
        message: `Joint ${tag} is still broken for the test of ${pack.number}, which is accepted — reinstate and verify`,
        group: 'fj-reinstate',
        groupMsg: '{n} flange joint(s) broken for tests that are accepted — reinstate and verify',
      })
    return flags
  })
}
