// All that the welding registers add to the window.
import { installDrawings } from './drawings.ts'
import { installHeat } from './heat.ts'
import { installProduction } from './production.ts'
import { installProjectSettings } from './project-setting.ts'
import { installWelderPerformance } from './welder-performance.ts'

export function installRegisters(): void {
  installProjectSettings()
  installHeat()
  installWelderPerformance()
  installProduction()
  installDrawings()
}
