// The main window: every feature's install() in order, then the data.
// What a feature adds to the window is all in its install().
import { installCompletion } from './completion/window/install.ts'
import { installGuide } from './guide/window/install.ts'
import { installIndustry } from './industry/window/install.ts'
import { installIntake } from './intake/window/install.ts'
import { installItp } from './itp/window/install.ts'
import { installAbout } from './kernel/window/about.ts'
import { installAskFields } from './kernel/window/ask-fields.ts'
import { installBackup } from './kernel/window/backup.ts'
import { installChanges } from './kernel/window/changes.ts'
import { installCommands } from './kernel/window/commands.ts'
import { installDocuments } from './kernel/window/documents.ts'
import { installDrawer } from './kernel/window/drawer.ts'
import { installElements } from './kernel/window/elements.ts'
import { installOtherComputer } from './kernel/window/other-computer.ts'
import { installPalette } from './kernel/window/palette.ts'
import { installProjects } from './kernel/window/projects.ts'
import { installRecordEditor } from './kernel/window/record-editor.ts'
import { installSaving } from './kernel/window/saving.ts'
import { installSideBar } from './kernel/window/side-bar.ts'
import { start } from './kernel/window/start.ts'
import { installTheme } from './kernel/window/theme.ts'
import { installUndo } from './kernel/window/undo.ts'
import { installWorking } from './kernel/window/working.ts'
import { installMail } from './mail/window/install.ts'
import { installMaterials } from './materials/window/materials.ts'
import { installChartTips } from './page/chart-tips.ts'
import { installDialogs } from './page/dialogs.ts'
import { holdBrowserKeys, installEvents } from './page/events.ts'
import { installGrids } from './page/grid.ts'
import { installOwnTyping } from './page/own-typing.ts'
import { watchRegisters } from './page/register.ts'
import { installProcedures } from './procedures/window/install.ts'
import { installQuality } from './quality/window/install.ts'
import { installRegisters } from './registers/window/install.ts'
import { installNcrs } from './registers/window/install-ncrs.ts'
import { installReports } from './reports/window/data-screen.ts'
import { installSharing } from './sharing/window/install.ts'
import { installSpecs } from './specs/window/install.ts'
import { installWelding } from './welding/window/install.ts'

holdBrowserKeys()
installEvents()
watchRegisters()
installDialogs()
installGrids()
installOwnTyping()
installChartTips()
installDrawer()
installCommands()
installTheme()
installChanges()
installSaving()
installOtherComputer()
installWorking()
installUndo()
installRecordEditor()
installAskFields()
installProjects()
installBackup()
installDocuments()
installAbout()
installPalette()
installReports()
installWelding()
installQuality()
installSharing()
installIntake()
installMaterials()
installProcedures()
installMail()
installNcrs()
installSpecs()
installItp()
installRegisters()
installIndustry()
installCompletion()
installGuide()
installElements()
installSideBar()

void start()
