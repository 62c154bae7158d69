// What the main window has without any feature: saving, undo, projects, backups, the palette …

import { installAbout } from './about.ts'
import { installAskFields } from './ask-fields.ts'
import { installBackup } from './backup.ts'
import { installChanges } from './changes.ts'
import { installCommands } from './commands.ts'
import { installDocuments } from './documents.ts'
import { installDrawer } from './drawer.ts'
import { installNewDay } from './new-day.ts'
import { installOtherComputer } from './other-computer.ts'
import { installPalette } from './palette.ts'
import { installProjectSettings } from './project-setting.ts'
import { installProjects } from './projects.ts'
import { installRecordEditor } from './record-editor.ts'
import { installSaving } from './saving.ts'
import { installTheme } from './theme.ts'
import { installUndo } from './undo.ts'
import { installWorking } from './working.ts'

/**
 * Meant to run once, on a page that already holds `#projectSel`, which `installProjects` looks up
 * at once. A second run would add listeners twice: one Ctrl+K would then open the palette with the
 * first and close it with the second.
 */
export function installKernel(): void {
  installDrawer()
  installCommands()
  installTheme()
  installChanges()
  installSaving()
  // Wraps `storeData` of saving.ts: a save that fails is checked against the state of another
  // computer before the failure goes on.
  installOtherComputer()
  installWorking()
  installUndo()
  installRecordEditor()
  installAskFields()
  installProjects()
  installProjectSettings()
  installBackup()
  installDocuments()
  installAbout()
  installPalette()
  installNewDay()
}
