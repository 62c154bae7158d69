// A welder's qualification lives from the welds of every project. Those of a deleted one go on in the continuity log, or
// his later welds elsewhere would be flagged for a lapse that never was.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { removeRecords } from '../../../base/kernel/window/projects.ts'
import { procsOf } from '../../../trade/processes.ts'
import { weldersOf } from '../../../trade/typed-values.ts'
import type { ContinuityEntry } from '../common/records.ts'
import { welderByStamp, wpsNamed } from '../common/registers.ts'
import { addContEntries } from './continuity-log.ts'
import { isDemo } from './demo-removal.ts'

type Entry = Omit<ContinuityEntry, 'id'>

export function installContinuityKeeping(): void {
  removeRecords.extend(next => projectId => {
    const entries = usesIn(projectId)
    next(projectId)
    const known = welderByStamp(db.welders)
    addContEntries(entries.filter(({ stamp }) => known.has(stamp)))
  })
}

/** The first and the last day of each month on which a welder used a process: no gap grows by leaving out those between. */
function usesIn(projectId: string): Entry[] {
  const project = db.projects.find(({ id }) => id === projectId)
  if (!project || isDemo(project)) return []
  const wpsOf = wpsNamed(db.wps)
  const welders = welderByStamp(db.welders)
  const months = new Map<string, [first: Entry, last: Entry]>()
  for (const { projectId: owner, weldDate: date = '', wps, welders: names } of db.welds) {
    if (owner !== projectId || !validDate(date) || date > today()) continue
    for (const stamp of weldersOf(names)) {
      for (const process of procsOf(wpsOf(wps))) {
        if (!welders.get(stamp)?.quals.some(row => procsOf(row).includes(process))) continue
        const key = `${stamp}|${process}|${date.slice(0, 7)}`
        const use = { stamp, process, date, ref: project.name, source: 'Weld log of a deleted project' }
        const [first, last] = months.get(key) ?? [use, use]
        months.set(key, [date < first.date ? use : first, date > last.date ? use : last])
      }
    }
  }
  return [...months.values()].flat()
}
