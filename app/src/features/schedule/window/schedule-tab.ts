// The construction schedule, below the inspections that it calls for.
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import type { ScheduleActivity } from '../common/records.ts'
import { comingUp } from './coming-inspections.ts'

/**
 * Start and finish are shown just as they are stored. An activity from a file without such dates
 * has empty cells here.
 */
const COLUMNS: readonly Column<ScheduleActivity>[] = [
  { label: 'ID', cell: ({ code }) => code, style: 'whole' },
  { label: 'Activity', cell: ({ name }) => name, style: 'wide' },
  { label: 'Start', cell: ({ start }) => start },
  { label: 'Finish', cell: ({ finish }) => finish },
]

export function scheduleTab(): Html {
  // The sorting is kept under this name, as a schedule can have thousands of activities and the
  // tab is drawn again and again. Dates are stored as ISO text, so the order of the text is the
  // order of time.
  const activities = memoData('schedule by start', () => mine('schedule').sort((a, b) => plainOrder(a.start, b.start)))
  // The look-ahead is false when nothing comes up, and then leaves no trace on the tab. The
  // heading of the activities goes the same way, so an empty project shows just the hint with its
  // import button.
  return html`${comingUp('Inspections likely needed in the next 3 weeks', 'Inspection')}
    ${activities.length > 0 && html`<div class="section-head"><h2>Activities</h2></div>`}
    ${register({
      id: 'scheduleActivities',
      label: 'Activities',
      columns: COLUMNS,
      rows: activities,
      empty: {
        text: 'Import the construction schedule (Primavera P6 XER or XML, Microsoft Project XML, or CSV with ID, name, start and finish columns). Activities that need an inspection are picked out for the inspection request look-ahead.',
        buttons: [['Import schedule…', 'sched-import']],
      },
    })}`
}
