// Filler metal from its certificate through the oven to the weld.
import { db, mine } from '../../../base/kernel/window/database.ts'
import { savesSetting } from '../../../base/kernel/window/project-setting.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { go, render, view } from '../../../base/kernel/window/screen.ts'
import { leaveDialog } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { tabbedScreen } from '../../../base/reports/window/tabbed-screen.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { CONSUMABLE_DEFAULTS, consumableFlags } from '../common/electrode-control.ts'
import { installFillerDemo } from './demo.ts'
import { installFillerLots, lotRow, lotsTab } from './filler-lots.ts'
import { installRodIssues, issueRow, issuesTab } from './rod-issues.ts'
import { installRodOvens, ovensTab, readingRow, settings } from './rod-ovens.ts'
import { installWeldLots, showWeldsOf, traceRows, traceTab } from './weld-lots.ts'

/**
 * Both inputs show what settings() gives, so a project without its own consumables settings sees
 * the defaults here. savesSetting ties each input to its key under 'consumables', so a renamed key
 * has to change here too.
 */
const limits = (): Html => html`<label>Low-H exposure limit <input type="number" min="0" step="0.5" class="short"
    ${savesSetting('consumables', 'lowHydExposureHrs')} value="${settings().lowHydExposureHrs}"> h</label>
  <label class="tick"><input type="checkbox" ${savesSetting('consumables', 'requireLotOnWeld')} ${
    settings().requireLotOnWeld && html`checked`
  }>Flag welds without a lot</label>`

/**
 * Hooks the feature into the app: the screen with its tabs and workbook, the findings, and the
 * action that leads from a lot to its welds. The five install calls at the end add the actions
 * that the buttons above name, such as lot-new and oven-new.
 */
export function installConsumables(): void {
  // Only a project without consumables settings gets them. The spread makes a copy for each
  // project, since with a shared object a change in one project would change the defaults of all
  // others.
  EXT.projects.push(project => {
    project.settings.consumables ??= { ...CONSUMABLE_DEFAULTS }
  })
  const showTab = tabbedScreen({
    screen: 'consumables',
    label: 'Consumables',
    icon: 'consumables',
    section: 'Welding QC',
    place: 90,
    heading: 'Consumables',
    text: 'Filler metal lots with their certificates, rod oven temperatures, electrodes issued to and returned by each welder, and the lots used on every weld — so any joint traces back to its filler certificate.',
    buttons: html`<button class="button" data-act="oven-new">Add rod oven</button>
      <button class="button" data-act="rod-issue">Issue electrodes</button>
      <button class="button main-action" data-act="lot-new">Add filler lot</button>`,
    tabs: [
      { key: 'lots', label: () => `Filler lots (${db.consumables.length})`, draw: lotsTab },
      {
        key: 'issue',
        // An issue counts as out as long as it has no return date.
        label: () => `Issue / return (${mine('rodIssues').filter(({ retDate }) => !retDate).length} out)`,
        draw: issuesTab,
      },
      { key: 'ovens', label: () => `Rod ovens (${db.ovens.length})`, draw: ovensTab },
      { key: 'trace', label: () => 'Weld traceability', draw: traceTab },
    ],
    beside: limits,
    workbook: {
      what: 'Consumables',
      // A function, so the rows are built from the records as they are when the workbook is asked
      // for.
      sheets: () => [
        { name: 'Filler lots', rows: db.consumables.map(lotRow) },
        { name: 'Issue log', rows: mine('rodIssues').map(issueRow) },
        { name: 'Oven log', rows: mine('ovenLogs').map(readingRow) },
        { name: 'Weld traceability', rows: traceRows() },
      ],
    },
  })
  // Lots, procedures and ovens come from the whole database, but readings and issues only from the
  // open project.
  EXT.flags.push(() =>
    consumableFlags(
      pWelds(),
      {
        consumables: db.consumables,
        wps: db.wps,
        wpsdocs: db.wpsdocs,
        ovens: db.ovens,
        readings: mine('ovenLogs'),
        issues: mine('rodIssues'),
      },
      settings(),
    ),
  )
  EXT.actions['filler-welds'] = ({ dataset }) =>
    leaveDialog(() => {
      // The lot and the tab are chosen before anything is drawn, so that the screen comes up with
      // both.
      showWeldsOf(dataset.v ?? '')
      showTab('trace')
      // On the consumables screen a new drawing is enough; from any other screen the user has to
      // be taken there first.
      if (view === 'consumables') render()
      else go('consumables')
    })
  installFillerLots()
  installRodIssues()
  installRodOvens()
  installWeldLots()
  installFillerDemo()
}
