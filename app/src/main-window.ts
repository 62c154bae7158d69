// The main window: every feature's install() in order, then the data.
// What a feature adds to the window is all in its install().

import { installAbout } from './base/kernel/window/about.ts'
import { installAskFields } from './base/kernel/window/ask-fields.ts'
import { installBackup } from './base/kernel/window/backup.ts'
import { installChanges } from './base/kernel/window/changes.ts'
import { installCommands } from './base/kernel/window/commands.ts'
import { installDocuments } from './base/kernel/window/documents.ts'
import { installDrawer } from './base/kernel/window/drawer.ts'
import { installElements } from './base/kernel/window/elements.ts'
import { installOtherComputer } from './base/kernel/window/other-computer.ts'
import { installPalette } from './base/kernel/window/palette.ts'
import { installProjects } from './base/kernel/window/projects.ts'
import { installRecordEditor } from './base/kernel/window/record-editor.ts'
import { installSaving } from './base/kernel/window/saving.ts'
import { installSideBar } from './base/kernel/window/side-bar.ts'
import { start } from './base/kernel/window/start.ts'
import { installTheme } from './base/kernel/window/theme.ts'
import { installUndo } from './base/kernel/window/undo.ts'
import { installWorking } from './base/kernel/window/working.ts'
import { installChartTips } from './base/page/chart-tips.ts'
import { installDialogs } from './base/page/dialogs.ts'
import { holdBrowserKeys, installEvents } from './base/page/events.ts'
import { installGrids } from './base/page/grid.ts'
import { installOwnTyping } from './base/page/own-typing.ts'
import { watchRegisters } from './base/page/register.ts'
import { installReports } from './base/reports/window/data-screen.ts'
import { installCompletion } from './features/completion/window/install.ts'
import { installGuide } from './features/guide/window/install.ts'
import { installIndustry } from './features/industry/window/install.ts'
import { installInstruments } from './features/instruments/window/install.ts'
import { installIntake } from './features/intake/window/install.ts'
import { installItp } from './features/itp/window/install.ts'
import { installMail } from './features/mail/window/install.ts'
import { installMaterials } from './features/materials/window/materials.ts'
import { installNcrs } from './features/ncrs/window/install.ts'
import { installProcedures } from './features/procedures/window/install.ts'
import { installQuality } from './features/quality/window/install.ts'
import { installRegisters } from './features/registers/window/install.ts'
import { installSharing } from './features/sharing/window/install.ts'
import { installSpecs } from './features/specs/window/install.ts'
import { installWelding } from './features/welding/window/install.ts'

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
installInstruments()
installSpecs()
installItp()
installRegisters()
installIndustry()
installCompletion()
installGuide()
installElements()
installSideBar()

void start()
