// The construction schedule, which tells what inspections come up.
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import { tabbedScreen } from '../../../base/reports/window/tabbed-screen.ts'
import { installComingInspections } from './coming-inspections.ts'
import { installScheduleDemo } from './demo.ts'
import { installImport } from './import-schedule.ts'
import { scheduleTab } from './schedule-tab.ts'

export function installSchedule(): void {
  EXT.lists.schedule = { ofProject: 'scheduled task', always: { code: '', name: '', start: '', finish: '' } }
  tabbedScreen({
    screen: 'docs',
    label: 'Documents & schedule',
    icon: 'schedule',
    section: 'Field QC',
    place: 100,
    heading: 'Documents & schedule',
    text: 'The construction schedule for an inspection look-ahead.',
    tabs: [
      {
        key: 'schedule',
        label: () => `Schedule (${mine('schedule').length.toLocaleString('en')})`,
        draw: scheduleTab,
        buttons:
          () => html`${mine('schedule').length > 0 && html`<button class="button" data-act="sched-clear">Clear</button>`}
          <button class="button main-action" data-act="sched-import">Import schedule…</button>`,
      },
    ],
  })
  installImport()
  installComingInspections()
  installScheduleDemo()
}
