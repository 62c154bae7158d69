// All that the welding registers add to the window.

import { installHeat } from '../../heat-treatment/window/heat-treatment.ts'
import { installConsumables } from './consumables.ts'
import { installRegisterDemo } from './demo.ts'
import { installDrawings } from './drawings.ts'
import { installProduction } from './production.ts'
import { installProjectSettings } from './project-setting.ts'
import { installSuppliers } from './suppliers.ts'
import { installUsedOn } from './used-on.ts'
import { installWelderPerformance } from './welder-performance.ts'

/**
 * Runs the installers one after the other; if one throws, those after it don't run.
 */
export function installRegisters(): void {
  // Adds the one input handler for all fields marked by `savesSetting`; it finds the setting by
  // their group and key.
  installProjectSettings()
  installHeat()
  installWelderPerformance()
  installProduction()
  installDrawings()
  installUsedOn()
  installConsumables()
  installSuppliers()
  installRegisterDemo()
}
