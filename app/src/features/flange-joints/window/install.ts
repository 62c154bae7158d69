// All that flange joints add to the window, and to the readiness of a test pack.

import { inDays } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { listed } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { INSTRUMENT_USES } from '../../instruments/window/uses.ts'
import { PACK_CHECKS } from '../../test-packs/common/readiness.ts'
import type { TestPackRecord } from '../../test-packs/common/records.ts'
import { DEMO_INSPECTOR } from '../../welding/window/demo.ts'
import { jointFlags } from '../common/joint-findings.ts'
import { type FlangeJointRecord, statusOf } from '../common/records.ts'
import { installAddJoints } from './add-joints.ts'
import { installJointRegister, USUAL } from './joints.ts'

/**
 * Groups the joints of the current project by pack once and keeps the map, so that asking for pack
 * after pack does not go through all joints again. A pack without joints gets an empty list.
 */
const jointsOf = ({ id }: TestPackRecord): readonly FlangeJointRecord[] =>
  memoData('joints of packs', () => Map.groupBy(mine('joints'), ({ packId }) => packId)).get(id) ?? []

/**
 * Does nothing when the project has joints already, so a second run adds no duplicates.
 */
function addDemoJoints({ id: projectId }: Project): void {
  if (ofProject(db.joints, projectId).length > 0) return
  const [pack] = ofProject(db.testPacks, projectId)
  // Without a test pack in the project, drawing and pack stay empty.
  const shared = {
    ...{ projectId, drawing: listed(pack?.drawings)[0] ?? '', packId: pack?.id ?? '', ...USUAL },
    ...{ size: '4', rating: '300', gasket: 'Spiral wound 316/graphite', boltDia: '0.75', boltQty: '8' },
  }
  const verified = { status: 'Verified', verifiedBy: DEMO_INSPECTOR, verifiedDate: inDays(-5) } as const
  for (const number of [1, 2, 3, 4]) {
    // FJ-001 and FJ-002 are verified, the other two only tightened. This is spread last, since
    // USUAL would otherwise leave all four as assembled.
    const standing = number <= 2 ? verified : ({ status: 'Tightened' } as const)
    db.joints.push({ id: uid(), tag: `FJ-00${number}`, ...shared, ...standing })
  }
}

export function installFlangeJoints(): void {
  installJointRegister()
  installAddJoints()
  // Reads the lists when the checks run, not at installation.
  EXT.flags.push(() => jointFlags(mine('joints'), db.testPacks, db.equipment))
  // Those that are opened for the test carry its blinds.
  PACK_CHECKS.push({
    key: 'joints',
    label: 'Flange joints tightened',
    noun: 'not tightened',
    // A pack without flange joints is not asked about them.
    applies: ({ pack }) => jointsOf(pack).length > 0,
    // A joint without a status counts as assembled and holds up the pack too.
    open: ({ pack }) =>
      jointsOf(pack)
        .filter(joint => statusOf(joint) === 'Assembled')
        .map(({ id, tag }) => ({ name: tag, opens: ['joints-edit', id], key: id })),
  })
  // The rest of the record, without its earlier tightenings, serves as the latest one. A joint
  // tightened with TW-1 and later with TW-2 thus reports two uses; a tightening without a tool
  // reports none.
  INSTRUMENT_USES.push(() =>
    db.joints.flatMap(({ id, projectId, tag, earlierTightenings = [], ...newest }) =>
      [...earlierTightenings, newest].flatMap(({ tool, date = '' }) =>
        tool ? [{ equip: tool, kind: 'Flange joint', ref: tag, date, projectId, opens: ['joints-edit', id] }] : [],
      ),
    ),
  )
  EXT.demo.push(addDemoJoints)
}
