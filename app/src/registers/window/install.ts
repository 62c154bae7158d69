// All that the welding registers add to the window.
import { installHeat } from './heat.ts'

export function installRegisters(): void {
  installHeat()
}
