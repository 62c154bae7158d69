// All that the spools add to the window.
import { today } from '../../../base/kernel/common/days.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { tile } from '../../../base/kernel/window/screen.ts'
import { BLANK_SPOOL } from '../common/new-spools.ts'
import { spoolFlags } from '../common/spool-checks.ts'
import { SP_STAGES, USUAL_STEPS } from '../common/stages.ts'
import { installSpoolDemo } from './demo.ts'
import { installEditSpool, spoolFields } from './edit-spool.ts'
import { installSignStep } from './sign-step.ts'
import { installSpoolExport } from './spool-export.ts'
import { installSpoolHold } from './spool-hold.ts'
import { installSpoolsScreen } from './spools-screen.ts'
import { installTravelerPages } from './traveler-pages.ts'
import { travelers } from './travelers.ts'

/**
 * Sign-offs lie on the spool record itself as st_cut, st_ship and so on, and the edit form does
 * not list them. Their labels come from all stages, including those that a project has switched
 * off.
 */
const labels = () => [...spoolFields(), ...SP_STAGES.map(({ k, label }) => ({ k: `st_${k}`, label }))]

export function installSpools(): void {
  EXT.lists.spools = { ofProject: 'spool traveler', always: BLANK_SPOOL, labels }
  EXT.projects.push(({ settings }) => {
    // Fills in projects that have no choice yet and leaves others alone. The copy keeps projects
    // from sharing one object with the defaults.
    settings.spoolSteps ??= { ...USUAL_STEPS }
  })
  // Travelers and date are fetched inside the function, so the flags follow the data and the day.
  EXT.flags.push(() => spoolFlags(travelers(), today()))
  // Without spools there is no tile, rather than one that reads 0/0.
  EXT.tiles.push(() => {
    const all = travelers()
    return all.length > 0
      ? tile('Spools shipped', `${all.filter(({ isShipped }) => isShipped).length}/${all.length}`)
      : ''
  })
  installSpoolsScreen()
  installEditSpool()
  installSignStep()
  installSpoolHold()
  installTravelerPages()
  installSpoolExport()
  installSpoolDemo()
}
