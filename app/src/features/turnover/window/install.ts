// The turnover package: the data book that the client gets at handover.
import { installBuild } from './build-book.ts'
import { installCustomSections } from './custom-sections.ts'
import { installRegisterSections } from './register-sections.ts'
import { installTurnoverScreen } from './turnover-screen.ts'
import { installWeldSections } from './weld-sections.ts'

export function installTurnover(): void {
  installTurnoverScreen()
  installWeldSections()
  installRegisterSections()
  installCustomSections()
  installBuild()
}
