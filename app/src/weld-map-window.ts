// The window of the Weld Map builder: the install() of each of its parts, in order.
// What a part adds to the window is all in its install().

import { ACTIONS } from './base/page/events.ts'
import { installPage } from './base/page/install.ts'
import { followTheme, toggleTheme } from './base/page/theme.ts'
import { installAiOptions } from './features/weld-maps/window/ai-options.ts'
import { installAiRead } from './features/weld-maps/window/ai-read.ts'
import { installCheck } from './features/weld-maps/window/check-tab.ts'
import { installDrawings } from './features/weld-maps/window/drawings-tab.ts'
import { installExport } from './features/weld-maps/window/export-tab.ts'
import { installFrame } from './features/weld-maps/window/frame.ts'
import { installHome } from './features/weld-maps/window/home.ts'
import { installInspector } from './features/weld-maps/window/inspector.ts'
import { installJointEdits } from './features/weld-maps/window/joint-edits.ts'
import { installKeys } from './features/weld-maps/window/keys.ts'
import { installLog } from './features/weld-maps/window/log-tab.ts'
import { installRateJob } from './features/weld-maps/window/rate-job.ts'
import { installReading } from './features/weld-maps/window/read-sheets.ts'
import { installSaving } from './features/weld-maps/window/saving.ts'
import { installSelection } from './features/weld-maps/window/selection.ts'
import { installSendJoints } from './features/weld-maps/window/send-joints.ts'
import { installSettings } from './features/weld-maps/window/settings-tab.ts'
import { installSheetList } from './features/weld-maps/window/sheet-list.ts'
import { installSpools } from './features/weld-maps/window/spools-tab.ts'
import { installWorking } from './features/weld-maps/window/working.ts'
import { installWritePapers } from './features/weld-maps/window/write-papers.ts'

// The calls from here on run once, when the module is loaded and all its imports have been
// evaluated. None is awaited and none is caught, so an error thrown by one keeps the parts below
// it from being installed.
installPage()
// Hands over the function itself without calling it. ACTIONS is one object shared by whoever
// imports it, so the entry is seen there too.
ACTIONS.theme = toggleTheme
followTheme()
// The imports are sorted by path, but these calls are not. Sorting them alike would change the
// order in which the parts are installed.
installWorking()
installFrame()
installSaving()
installSelection()
installReading()
installSheetList()
installJointEdits()
installInspector()
installDrawings()
installKeys()
installAiRead()
installAiOptions()
installWritePapers()
installRateJob()
installLog()
installSpools()
installCheck()
installSettings()
installSendJoints()
installExport()
// Comes last, so each part above has returned from its install by then.
installHome()
