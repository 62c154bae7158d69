// All that welding QC adds to the window.
import type { QcFlag } from '../../kernel/common/records.ts'
import type { Steps } from '../../kernel/common/steps.ts'
import { db, replaceDb } from '../../kernel/window/database.ts'
import { localDay } from '../../kernel/window/ids.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { evaluateInSteps } from '../common/evaluate.ts'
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
import { installLineClasses } from './line-classes.ts'
import { installLotGrouping } from './lot-grouping.ts'
import { installLots } from './lots.ts'
import { installPaletteEntries } from './palette-entries.ts'
import { installProjectRules } from './project-rules.ts'
import { installSelection } from './selection.ts'
import { installSheets } from './sheets.ts'
import { installSizeUnit } from './size-unit.ts'
import { installWeldDrawer } from './weld-drawer.ts'
import { installWeldLog } from './weld-log.ts'
import { installWeldLogKeys } from './weld-log-keys.ts'
import { installWelderEditor } from './welder-editor.ts'
import { installWelders } from './welders.ts'
import { installWpsEditor } from './wps-editor.ts'
import { installWpsRegister } from './wps-register.ts'

/**
 * One shared list, so projects without findings get the same object at each call.
 */
const NONE: readonly QcFlag[] = []
/**
 * Findings by project id, held in memory only. Going back to a project shows its last findings
 * until the next run replaces them.
 */
const weldFindings = new Map<string, readonly QcFlag[]>()

/** What the checks found last on the welds of the open project; the quality figures count them. */
export const weldFlags = (): readonly QcFlag[] => weldFindings.get(db.currentProjectId) ?? NONE

function* checkWelds(): Steps<QcFlag[]> {
  // Read once, before the first pause: the user may open another project between steps, and the
  // findings must still be filed under the one they were made for.
  const project = db.currentProjectId
  const found = yield* evaluateInSteps(db, project, localDay())
  // Reached only when the evaluation has run to its end; until then weldFlags goes on giving the
  // previous findings.
  weldFindings.set(project, found)
  return found
}

/**
 * Meant to run once: the pushes and extensions below add to what is there, so a second call would
 * run the checks and hooks twice.
 */
export function installWelding(): void {
  // Only welds are marked as belonging to a project; welders, WPSs and the continuity log are
  // shared by all projects.
  Object.assign(EXT.lists, {
    welds: { ofProject: true },
    welders: {},
    wps: {},
    continuity: {},
  })
  EXT.projects.push(project => {
    // Fills in settings only where a project has none at all; existing settings that lack a single
    // value are left as they are. The literal is built anew at each call, so no two projects share
    // a lineClasses array.
    project.settings ??= { defaultPct: 5, defaultMethod: 'RT', continuityMonths: 6, repairAlertPct: 5, lineClasses: [] }
  })
  EXT.ensure.push(({ welders }) => {
    // The qualification rules call array methods on quals and would throw on a welder without a
    // list.
    for (const welder of welders) if (!Array.isArray(welder.quals)) welder.quals = []
  })
  replaceDb.extend(next => (data, kind) => {
    // Changes the data in place, before next takes it over, so that what follows already meets
    // text where numbers stood.
    numbersToText(data)
    next(data, kind)
  })
  // The generator function itself is handed over, not a running generator, so each round of checks
  // can start afresh.
  EXT.flags.push(checkWelds)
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
  installExams()
  installAutoSelect()
  installLots()
  installLotGrouping()
  installWelders()
  installWelderEditor()
  // EXT.actions holds one handler for each name, so a later installer that assigns the same name
  // takes it over.
  installContinuityLog()
  installWpsRegister()
  installWpsEditor()
  installClearRegisters()
  installProjectRules()
  installJointRules()
  installDemo()
  installDemoRemoval()
  installFirstSteps()
  installSheets()
  installBulkData()
  installPaletteEntries()
}
