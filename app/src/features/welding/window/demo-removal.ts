// What came with the demo project goes with it, so that nobody picks its welders and WPSs for a real weld.
import type { Project } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { goesAlong, removeRecords } from '../../../base/kernel/window/projects.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import type { ContinuityEntry, WelderRecord, WpsRecord } from '../common/records.ts'
import { DEMO_COMPANY, DEMO_SOURCE } from './demo.ts'

/** "Demo 2" is one, "Demolition of unit 5" is none. */
export const isDemo = ({ name }: Pick<Project, 'name'>): boolean => /^Demo(?!\w)/.test(name)

/** An entry of the registers that all projects share. */
export function isFromDemo(entry: WelderRecord | WpsRecord | ContinuityEntry): boolean {
  if ('company' in entry) return entry.company === DEMO_COMPANY
  return 'source' in entry ? entry.source === DEMO_SOURCE : 'number' in entry && entry.number.startsWith('DEMO-WPS-')
}

/** Begins the id of what a feature's demo adds to a register that all projects share. */
export const DEMO_ID = 'demo-'

export const hasDemoId = ({ id }: { id: string }): boolean => id.startsWith(DEMO_ID)

/** Each feature takes along what it added to the registers that all projects share. Here, what no other welds name. */
export const removeDemoEntries = extendable((_projectId: string): void => {
  const stamps = new Set(db.welds.flatMap(weld => weldersOf(weld.welders)))
  const numbers = new Set(db.welds.map(weld => nameKey(weld.wps)))
  db.welders = db.welders.filter(welder => !isFromDemo(welder) || stamps.has(stampKey(welder.stamp)))
  db.wps = db.wps.filter(wps => !isFromDemo(wps) || numbers.has(nameKey(wps.number)))
  // A real welder may have the stamp of one who was made up.
  db.continuity = db.continuity.filter(entry => !isFromDemo(entry))
})

export function installDemoRemoval(): void {
  removeRecords.extend(next => id => {
    next(id)
    if (db.projects.some(project => project.id === id && isDemo(project))) removeDemoEntries(id)
  })
  goesAlong.add(project => isDemo(project) && ' Those that came with the demo go with it.')
}
