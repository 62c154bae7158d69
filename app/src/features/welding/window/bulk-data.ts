// What Import / export offers for the welding registers: the demo project, and emptying each of them.
import { plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { bulkDeletions, buttonRow, dataSection, dataSections } from '../../../base/reports/window/data-screen.ts'
import { pWelds } from './weld-list.ts'

/**
 * Registers a section that offers the demo project and three entries for emptying a register, each
 * naming an action that is handled elsewhere. The sections and texts are given as functions, so
 * that counts and the project name are read when they are called and not at installation.
 */
export function installBulkData(): void {
  dataSections.add(() =>
    dataSection(
      'Demo project',
      'Adds a sample powerhouse piping project with welders, WPSs and welds that include common problems, so you can see every check working.',
      buttonRow([['Load demo project', 'demo']]),
    ),
  )
  bulkDeletions.push(
    {
      place: 10,
      title: 'Clear the weld log',
      // Counts the list of `pWelds`, whereas the two entries below count whole registers, which
      // the projects share.
      text: () => `All ${plural(pWelds().length, 'weld')} in “${proj().name}”. The project and its rules stay.`,
      button: 'Clear weld log…',
      action: 'clear-welds',
    },
    {
      place: 30,
      title: 'Clear the welder register',
      text: () =>
        `All ${plural(db.welders.length, 'welder')}, their WPQs and the continuity log (shared by every project).`,
      button: 'Clear welders…',
      action: 'clear-register',
      value: 'welders',
    },
    {
      place: 40,
      title: 'Clear the WPS register',
      text: () => `All ${plural(db.wps.length, 'WPS')} (shared by every project).`,
      button: 'Clear WPSs…',
      action: 'clear-register',
      value: 'wps',
    },
  )
}
