// What belongs to a project's documents and is kept elsewhere: links to them, the construction schedule, and
// transmittals.
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT, type ListKey } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import { tabbedScreen } from '../../../base/reports/window/tabbed-screen.ts'
import { installComingInspections } from './coming-inspections.ts'
import { installScheduleDemo } from './demo.ts'
import { installImport } from './import-schedule.ts'
import { installLinks, linksTab } from './links.ts'
import { scheduleTab } from './schedule-tab.ts'
import { installTransmittals, transmittalsTab } from './transmittals.ts'

/**
 * Gives back a function, so the count is taken when the label is asked for, not once at
 * installation. With 1234 links the label reads "Document links (1,234)".
 */
const counted = (label: string, list: ListKey) => () => `${label} (${mine(list).length.toLocaleString('en')})`

export function installSchedule(): void {
  // The schedule's list is registered here, while links and transmittals register theirs in their
  // own install functions.
  EXT.lists.schedule = { ofProject: 'scheduled task', always: { code: '', name: '', start: '', finish: '' } }
  tabbedScreen({
    screen: 'docs',
    label: 'Documents & schedule',
    icon: 'schedule',
    section: 'Field QC',
    place: 100,
    heading: 'Documents & schedule',
    text: "Links to documents kept in SharePoint, OneDrive or the client's system; the construction schedule for an inspection look-ahead; and transmittals exported as CSV.",
    tabs: [
      {
        ...{ key: 'links', label: counted('Document links', 'links'), draw: linksTab },
        // A button and its action meet only through the text in data-act, here the one that
        // installLinks registers. Renaming one without the other leaves a button that does
        // nothing.
        buttons: () => html`<button class="button main-action" data-act="link-new">Add link</button>`,
      },
      {
        ...{ key: 'schedule', label: counted('Schedule', 'schedule'), draw: scheduleTab },
        // Clearing is offered only while the project has activities. The buttons are a function as
        // well, so this follows each import and removal.
        buttons:
          () => html`${mine('schedule').length > 0 && html`<button class="button" data-act="sched-clear">Clear</button>`}
          <button class="button main-action" data-act="sched-import">Import schedule…</button>`,
      },
      {
        ...{ key: 'transmittals', label: counted('Transmittals', 'transmittals'), draw: transmittalsTab },
        buttons: () => html`<button class="button main-action" data-act="tr-new">New transmittal…</button>`,
      },
    ],
  })
  // These register the actions that the buttons above and the rows of the tabs name, and also add
  // the look-ahead to the requests screen and the activities to the demo project.
  installLinks()
  installImport()
  installComingInspections()
  installTransmittals()
  installScheduleDemo()
}
