// The main window: every feature's install() in order, then the data.
// What a feature adds to the window is all in its install().

import { installAbout } from './kernel/window/about.ts'
import { installBackup } from './kernel/window/backup.ts'
import { holdBrowserKeys, installEvents } from './kernel/window/events.ts'
import { installProjects } from './kernel/window/projects.ts'
import { installSaving } from './kernel/window/saving.ts'
import { installSideBar } from './kernel/window/side-bar.ts'
import { start } from './kernel/window/start.ts'
import { installTheme } from './kernel/window/theme.ts'
import { installUndo } from './kernel/window/undo.ts'
import { watchDialog } from './page/dialogs.ts'

holdBrowserKeys()
watchDialog()
installEvents()
installTheme()
installSaving()
installUndo()
installProjects()
installBackup()
installAbout()
installSideBar()

void start()
