// The main window: every feature's install() in order, then the data.
// What a feature adds to the window is all in its install().
import { installGuide } from './guide/window/install.ts'
import { installAbout } from './kernel/window/about.ts'
import { installBackup } from './kernel/window/backup.ts'
import { installDocuments } from './kernel/window/documents.ts'
import { installElements } from './kernel/window/elements.ts'
import { holdBrowserKeys, installEvents } from './kernel/window/events.ts'
import { installPalette } from './kernel/window/palette.ts'
import { installProjects } from './kernel/window/projects.ts'
import { installSaving } from './kernel/window/saving.ts'
import { installSideBar } from './kernel/window/side-bar.ts'
import { start } from './kernel/window/start.ts'
import { installTheme } from './kernel/window/theme.ts'
import { installUndo } from './kernel/window/undo.ts'
import { installWorking } from './kernel/window/working.ts'
import { watchDialog } from './page/dialogs.ts'
import { watchRegisters } from './page/register.ts'
import { installReports } from './reports/window/data-screen.ts'
import { installWelding } from './welding/window/install.ts'

holdBrowserKeys()
watchDialog()
installEvents()
watchRegisters()
installTheme()
installSaving()
installWorking()
installUndo()
installProjects()
installBackup()
installDocuments()
installAbout()
installPalette()
installWelding()
installReports()
installGuide()
installElements()
installSideBar()

void start()
