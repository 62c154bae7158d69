// All that a page of the app consists of before anything is drawn.

import { installChartTips } from './chart-tips.ts'
import { installDialogs } from './dialogs.ts'
import { holdBrowserKeys, installEvents } from './events.ts'
import { installGrids } from './grid.ts'
import { installNextSuggestions } from './next-suggestion.ts'
import { installOwnTyping } from './own-typing.ts'
import { watchRegisters } from './register.ts'

export function installPage(): void {
  holdBrowserKeys()
  installEvents()
  watchRegisters()
  installDialogs()
  installGrids()
  installNextSuggestions()
  installOwnTyping()
  installChartTips()
}
