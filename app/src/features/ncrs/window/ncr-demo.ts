// Nonconformance reports for the demo project: of a supplier, of the shop, and one that the client raised.
import { inDays } from '../../../base/kernel/common/days.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { DEMO_INSPECTOR } from '../../welding/window/demo.ts'
import { type NcrRecord, newNcr } from '../common/ncrs.ts'

/**
 * A function and not a constant, so the dates are worked out when a demo project is filled, not
 * when the module loads. The order counts: the number of each NCR comes from its place in this
 * list. Each record gives only what its story needs, and newNcr supplies the rest. The last one
 * names neither a status nor a disposition, so it stands as freshly raised, while the others show
 * later stages.
 */
const ncrs = (): Partial<NcrRecord>[] => [
  {
    date: inDays(-50),
    title: 'Four elbows delivered with the wrong schedule',
    requirement: 'Purchase order, line class B2',
    description: 'Four 4 in elbows are marked schedule 40. The order asks for schedule 80.',
    raisedBy: DEMO_INSPECTOR,
    cause: 'The supplier took them from the wrong bin.',
    causeCat: 'Supplier',
    supplier: 'Demo Steel',
    cost: '640',
    disposition: 'Reject / replace',
    clientApproval: 'Not required',
    dispositionNote: 'Returned, and replaced at the supplier’s cost.',
    due: inDays(-30),
    status: 'Closed',
    closedDate: inDays(-33),
    verification: 'Marking and wall thickness of the new elbows checked at receipt.',
  },
  {
    date: inDays(-31),
    title: 'Root gap wider than the WPS allows',
    weldNo: 'W4012',
    requirement: 'DEMO-WPS-001',
    description: 'The gap is 3/16 in. The WPS allows 1/8 in.',
    raisedBy: DEMO_INSPECTOR,
    causeCat: 'Workmanship',
    hours: '2',
    disposition: 'Rework',
    clientApproval: 'Not required',
    dispositionNote: 'Cut the tacks and fit the joint again.',
    due: inDays(-24),
    status: 'Closed',
    closedDate: inDays(-29),
    verification: 'Gap measured again before welding.',
  },
  {
    date: inDays(-12),
    title: 'Undercut beyond the limit',
    weldNo: 'W4020',
    requirement: 'ASME B31.3, Table 341.3.2',
    description: 'Undercut of 1/16 in along 2 in of the cap.',
    raisedBy: DEMO_INSPECTOR,
    causeCat: 'Workmanship',
    hours: '5',
    disposition: 'Rework',
    clientApproval: 'Not required',
    dispositionNote: 'Blend, weld by the same WPS, and repeat the visual examination.',
    due: inDays(9),
    status: 'Dispositioned',
  },
  {
    date: inDays(-6),
    title: 'Certificates of two filler metal lots missing',
    requirement: 'Project specification, quality records',
    description: 'The client’s sample of the turnover records lacks the certificates of two lots.',
    raisedBy: 'H. Brandt (client QA lead)',
    causeCat: 'Documentation',
    hours: '3',
    due: inDays(14),
  },
]

export function installNcrDemo(): void {
  // Nothing is added at install time. The callback runs when a demo project is made, and takes
  // that project's id for its NCRs.
  EXT.demo.push(({ id: projectId }: Project) => {
    // entries() counts from 0, so the first record becomes NCR-001 and the fourth NCR-004. The two
    // zeros are fixed text, which gives three digits for up to nine records. The record is spread
    // last, so a ref or id written in the list would win over the one made here.
    for (const [at, ncr] of ncrs().entries())
      db.ncrs.push(newNcr({ id: uid(), projectId, ref: `NCR-00${at + 1}`, ...ncr }))
  })
}
