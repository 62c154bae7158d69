// A coating report for the demo project, of steel that was too close to the dew point at first, and two coating systems.
import { inDays } from '../../../base/kernel/common/days.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { DEMO_INSPECTOR } from '../../welding/window/demo.ts'
import { DEMO_ID, hasDemoId, removeDemoEntries } from '../../welding/window/demo-removal.ts'
import { type CoatingReportRecord, PREPS } from '../common/records.ts'
import { STARTERS } from '../common/systems.ts'

/**
 * The values are chosen to show the checks at work. At 07:30 the dew point is about 61 °F, only
 * some 3 below the steel; by 11:00 the gap is over 20. The first spot of the intermediate coat
 * averages 4.2 mils, under its minimum of 5 but above 80 % of it. With no result set, the item
 * stands as in progress at that coat.
 */
const report = (projectId: string): CoatingReportRecord => ({
  id: uid(),
  projectId,
  ref: 'CR-001',
  date: inDays(-3),
  item: 'Fuel gas spools FGS-001 to FGS-004',
  location: 'FGS-ISO-001',
  spec: 'Client spec 09-90-00, system 3',
  system: 'Zinc-rich epoxy primer / epoxy intermediate',
  prep: PREPS[0]!,
  abrasive: 'Steel grit G40',
  profile: { min: '2', max: '3.5', readings: ['2.6', '2.9', '3.1', '2.8'] },
  ambient: [
    { time: '07:30', airF: '68', rh: '78', steelF: '64' },
    { time: '11:00', airF: '81', rh: '55', steelF: '86' },
  ],
  coats: [
    {
      ...{ name: 'Primer', product: 'Zinc-rich epoxy', min: '3', max: '5' },
      spots: [
        ['3.9', '4.1', '4.0'],
        ['4.4', '4.8', '4.5'],
        ['3.5', '3.7', '3.8'],
      ],
    },
    {
      ...{ name: 'Intermediate', product: 'High-build epoxy', min: '5', max: '7' },
      spots: [
        ['4.2', '4.4', '4.0'],
        ['5.6', '5.9', '6.1'],
      ],
    },
  ],
  holiday: { voltage: '67.5 V wet sponge', result: 'Pass', count: '' },
  gauges: 'DFT-01, HD-01',
  inspector: DEMO_INSPECTOR,
  result: '',
  notes: '',
})

export function installCoatingDemo(): void {
  EXT.demo.push(({ id }) => {
    db.coatings.push(report(id))
    // The report is added in any case, the systems only to an empty library, so existing ones
    // aren't mixed with samples.
    if (db.coatSystems.length > 0) return
    // Ids built from DEMO_ID let the removal below recognise these systems.
    db.coatSystems.push(
      ...STARTERS.slice(0, 2).map((system, at) => ({ ...structuredClone(system), id: `${DEMO_ID}${at}` })),
    )
  })
  removeDemoEntries.extend(next => id => {
    // Has to run first: the ids in use are gathered from the reports that remain after it.
    next(id)
    const used = new Set(db.coatings.map(({ sysId }) => sysId))
    // A demo system stays as long as a remaining report of any project was filled from it.
    db.coatSystems = db.coatSystems.filter(one => !hasDemoId(one) || used.has(one.id))
  })
}
