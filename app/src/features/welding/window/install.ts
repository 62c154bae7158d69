// All that welding QC adds to the window.
import { replaceDb } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { numbersToText } from '../common/typed-numbers.ts'
import { installAutoSelect } from './auto-select.ts'
import { installBulkData } from './bulk-data.ts'
import { installBulkEdit } from './bulk-edit.ts'
import { installClearRegisters } from './clear-registers.ts'
import { installColumns } from './column-choice.ts'
import { installContinuityLog } from './continuity-log.ts'
import { installDashboard } from './dashboard.ts'
import { installDeletion } from './delete-welds.ts'
import { installDemo } from './demo.ts'
import { installDemoRemoval } from './demo-removal.ts'
import { installExams } from './exam-grid.ts'
import { installFirstSteps } from './first-steps.ts'
import { installJointRules } from './joint-rules.ts'
import { installContinuityKeeping } from './keep-continuity.ts'
import { installLineClasses } from './line-classes.ts'
import { installLotGrouping } from './lot-grouping.ts'
import { installLots } from './lots.ts'
import { installPaletteEntries } from './palette-entries.ts'
import { installProjectRules } from './project-rules.ts'
import { installSelection } from './selection.ts'
import { installSheets } from './sheets.ts'
import { installSizeUnit } from './size-unit.ts'
import { installUsedOn } from './used-on.ts'
import { installWeldDrawer } from './weld-drawer.ts'
import { installWeldFlags } from './weld-flags.ts'
import { WELD_FIELDS } from './weld-list.ts'
import { installWeldLog } from './weld-log.ts'
import { installWeldLogKeys } from './weld-log-keys.ts'
import { installWelderEditor } from './welder-editor.ts'
import { installWelders } from './welders.ts'
import { installWpsEditor } from './wps-editor.ts'
import { installWpsRegister } from './wps-register.ts'

/**
 * Meant to run once per window: each call would wrap the replacement of the database and add the
 * project hook and the first steps again.
 */
export function installWelding(): void {
  // Adds these four to the lists already registered and leaves the others alone. The labels of the
  // welds are a function, so they are worked out when asked for.
  Object.assign(EXT.lists, {
    welds: { ofProject: 'weld', counted: true, labels: () => WELD_FIELDS.map(([k, label]) => ({ k, label })) },
    welders: { always: { stamp: '', quals: [] } },
    wps: { always: { number: '' } },
    continuity: {},
  })
  EXT.projects.push(project => {
    // Missing, null or plain text settings give way to the defaults. An existing object is kept as
    // it is, even with keys missing, so readers of the settings still need a fallback of their
    // own, as the joint rules have.
    if (!(project.settings instanceof Object))
      project.settings = { defaultPct: 5, defaultMethod: 'RT', continuityMonths: 6, repairAlertPct: 5, lineClasses: [] }
  })
  replaceDb.extend(next => (data, kind) => {
    // Runs before the data is handed on, and its result is not used: it has to change the data in
    // place.
    numbersToText(data)
    next(data, kind)
  })
  // Each installer registers its own actions, inputs or extensions. A feature whose call is left
  // out can still be drawn by others, but its buttons have no handler.
  installWeldFlags()
  installLineClasses()
  installSizeUnit()
  installDashboard()
  installWeldLog()
  installWeldLogKeys()
  installColumns()
  installSelection()
  installDeletion()
  installBulkEdit()
  installWeldDrawer()
  installUsedOn()
  installExams()
  installAutoSelect()
  installLots()
  installLotGrouping()
  installWelders()
  installWelderEditor()
  installContinuityLog()
  installContinuityKeeping()
  installWpsRegister()
  installWpsEditor()
  installClearRegisters()
  installProjectRules()
  installJointRules()
  installDemo()
  installDemoRemoval()
  // Wraps the loading of the demo, so that trying it ticks off the first step.
  installFirstSteps()
  installSheets()
  installBulkData()
  installPaletteEntries()
}
