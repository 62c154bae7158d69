// Filler metal and a rod oven for the demo project. They go with the last weld or reading that needs them, so that
// nobody picks them for a real weld.
import { inDays, validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { DEMO_INSPECTOR } from '../../welding/window/demo.ts'
import { DEMO_ID, hasDemoId, removeDemoEntries } from '../../welding/window/demo-removal.ts'
import { weldLots } from '../common/filler-metal.ts'
import type { FillerLotRecord } from '../common/records.ts'

/**
 * Counts back from today: ago(40) is inDays(-40). The demo dates therefore stay recent whenever
 * the demo is loaded.
 */
const ago = (days: number): string => inDays(-days)

/**
 * The id is DEMO_ID with the lot number behind it, by which removeDemoRecords finds the lot again.
 * The given fields come last and so replace the blanks.
 */
const lot = (number: string, fields: Partial<FillerLotRecord>): FillerLotRecord => ({
  id: DEMO_ID + number,
  lot: number,
  cls: '',
  sfa: '',
  size: '',
  maker: '',
  received: '',
  qty: '',
  unit: 'lb',
  expires: '',
  certNo: '',
  po: '',
  supplier: '',
  notes: '',
  ...fields,
})

const lots = (): FillerLotRecord[] => [
  lot('L7018-2291', {
    cls: 'E7018-1',
    sfa: 'A5.1',
    size: '1/8',
    maker: 'Demo Rod Co.',
    received: ago(40),
    qty: '200',
    certNo: 'C-2291',
  }),
  lot('W70S6-0815', {
    cls: 'ER70S-6',
    sfa: 'A5.18',
    size: '3/32',
    maker: 'Demo Wire Co.',
    received: ago(35),
    qty: '50',
    certNo: 'C-0815',
  }),
]

function addDemoRecords({ id: projectId }: Project): void {
  // Demo lots go only into an empty register, never among lots that are already there.
  if (db.consumables.length === 0) db.consumables.push(...lots())
  if (db.ovens.length === 0) {
    const ovenId = `${DEMO_ID}oven`
    db.ovens.push({ id: ovenId, name: 'OV-1', location: 'Rod shack', minF: '250', maxF: '300', equip: '' })
    // The oven has a demo id, the reading an ordinary one. As long as this reading exists, its
    // ovenId keeps the oven from being removed.
    db.ovenLogs.push({ id: uid(), projectId, ovenId, date: ago(1), time: '07:00', tempF: '265', by: DEMO_INSPECTOR })
  }
  const joints = ofProject(db.welds, projectId).filter(({ weldDate }) => validDate(weldDate))
  // Up to twelve welds with a valid date get both lots, written as one text with a comma between
  // them, which replaces what the field held.
  for (const weld of joints.slice(0, 12)) weld.fillerLots = 'W70S6-0815, L7018-2291'
}

/**
 * One set holds the name keys of lots in use, on welds or in rod issues, together with the ids of
 * ovens that have readings. It looks at all projects, as lots and ovens are shared.
 */
function removeDemoRecords(): void {
  const used = new Set([
    ...db.welds.flatMap(weldLots).map(nameKey),
    ...db.rodIssues.map(issue => nameKey(issue.lot)),
    ...db.ovenLogs.map(({ ovenId }) => ovenId),
  ])
  // A lot without a demo id stays in any case; a demo lot stays only while a weld or an issue
  // names it.
  db.consumables = db.consumables.filter(one => !hasDemoId(one) || used.has(nameKey(one.lot)))
  db.ovens = db.ovens.filter(one => !hasDemoId(one) || used.has(one.id))
}

export function installFillerDemo(): void {
  EXT.demo.push(addDemoRecords)
  removeDemoEntries.extend(next => id => {
    // The earlier removal runs first. Otherwise entries that are about to go would still count as
    // users of the demo lots and oven.
    next(id)
    removeDemoRecords()
  })
}
