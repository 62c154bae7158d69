// The spools of the demo project, at every stage of the shop.
import { inDays, today, validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { spoolsOfLog } from '../common/new-spools.ts'
import type { SignedStep, SpoolRecord } from '../common/records.ts'
import { spoolKeys, weldsBySpool } from '../common/spool-welds.ts'

const BAYS = ['Bay 1', 'Bay 2', 'Paint shop', 'Laydown yard']

/**
 * Days count backwards: 20 gives a date twenty days before today.
 */
const signed = (by: string, daysAgo: number): SignedStep => ({ done: true, date: inDays(-daysAgo), by, note: '' })

/**
 * Has no done, so the step reads as not required, yet counts as complete.
 */
const bare = (): SignedStep => ({ na: true, date: today(), by: 'QC', note: 'Ships bare' })

function addDemoSpools({ id: projectId }: Project): void {
  const welds = ofProject(db.welds, projectId)
  const keyOf = spoolKeys(welds)
  const bySpool = weldsBySpool(welds, keyOf)
  const spools = spoolsOfLog(welds, []).map((spool, at): SpoolRecord => {
    const isBare = at % 3 === 2
    // The spools were made from these same welds, so a group exists under each key. One weld
    // without a valid date keeps the spool from being released.
    const isWelded = bySpool.get(keyOf(spool))!.every(({ weldDate }) => validDate(weldDate))
    const isReleased = isWelded && at % 2 === 0
    return {
      ...spool,
      id: uid(),
      projectId,
      created: today(),
      coating: isBare ? '' : 'Inorganic zinc / epoxy / polyurethane',
      location: BAYS[at % BAYS.length]!,
      needBy: inDays((at % 6) * 4 - 6),
      st_cut: signed('Shop', 20),
      ...(isReleased && { st_qc: signed('QC', 6) }),
      ...(isReleased && at % 4 === 0 && { st_blast: signed('Paint shop', 4), st_coat: signed('Paint shop', 3) }),
      ...(isBare && { st_blast: bare(), st_coat: bare(), st_coatInsp: bare() }),
      ...(at === 5 && {
        hold: { on: true, reason: 'NCR-003: flange bolt holes off 2-hole', by: 'QC', date: inDays(-2) },
      }),
    }
  })
  db.spools.push(...spools)
}

export function installSpoolDemo(): void {
  EXT.demo.push(addDemoSpools)
}
