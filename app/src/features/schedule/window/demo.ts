// The coming weeks of the demo project, as its planner sees them.
import { inDays } from '../../../base/kernel/common/days.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'

/**
 * Start is counted in days from today and may be negative; days is the length. The first line
 * began 12 days ago and, with 10 days, finished 2 days ago. The last starts in 30 days, which is
 * beyond the 21 days of the look-ahead.
 */
const PLAN: readonly [code: string, name: string, start: number, days: number][] = [
  ['PIP-1010', 'Fabricate spools, cooling water', -12, 10],
  ['PIP-1020', 'Erect cooling water piping, area 1', -3, 14],
  ['CIV-2040', 'Pour foundation of pump P-102', 2, 4],
  ['PIP-1110', 'PWHT of steam header welds', 4, 2],
  ['PIP-1130', 'Hydrotest steam loop 1', 9, 1],
  ['PIP-1140', 'Reinstate and bolt up steam loop 1', 11, 2],
  ['PIP-1210', 'Paint cooling water spools', 16, 5],
  ['PIP-1310', 'Walkdown, cooling water system', 30, 1],
]

export function installScheduleDemo(): void {
  // The dates are worked out when the demo project is made, not at installation.
  EXT.demo.push(({ id: projectId }) => {
    const activities = PLAN.map(([code, name, start, days]) => ({
      ...{ id: uid(), projectId, code, name, source: 'demo schedule' },
      ...{ start: inDays(start), finish: inDays(start + days) },
    }))
    db.schedule.push(...activities)
  })
}
