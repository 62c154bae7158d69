// The spools as a workbook: where each is, and the day of each of its steps.
import type { Sheet, SheetRow } from '../../../base/kernel/common/records.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import type { Traveler, TravelerStep } from '../common/travelers.ts'
import { travelers } from './travelers.ts'

/**
 * The steps spread in between Coating and the truck give one column per step, headed by its label.
 * A label equal to one of the fixed keys would replace that key's value.
 */
const spRow = ({ spool, welds, steps, complete, isShipped, now }: Traveler): SheetRow => ({
  Spool: spool.spoolNo,
  Drawing: spool.drawing,
  System: spool.system,
  Welds: welds.length,
  'Now at': isShipped ? 'Shipped' : now?.label,
  'Steps done': `${complete}/${steps.length}`,
  Hold: spool.hold?.on ? spool.hold.reason || 'Yes' : '',
  Location: spool.location,
  'Need by': spool.needBy,
  Coating: spool.coating,
  ...Object.fromEntries(steps.map(step => [step.stage.label, whenDone(step)])),
  'Truck / ticket': spool.st_ship?.truck ?? '',
})

/**
 * A done step gives its signature's date, or "Done" where it carries none; any other state but N/A
 * falls back to the step's own text.
 */
function whenDone({ state, text, signed }: TravelerStep): string {
  if (state === 'na') return 'N/A'
  return state === 'done' ? signed?.date || 'Done' : text
}

const sheet = (): Sheet => ({ name: 'Spool Traveler', rows: travelers().map(spRow) })

export function installSpoolExport(): void {
  EXT.actions['sp-export'] = () => exportX('Spool traveler', [sheet()])
  // Registered as a function, so the rows are built at the time of asking.
  EXT.sheets.push(() => (travelers().length > 0 ? [sheet()] : []))
}
