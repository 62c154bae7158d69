// Coating inspection: reports, how far each coated item is, and the library of coating systems.
import { today } from '../../../base/kernel/common/days.ts'
import { listed } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import { tabbedScreen } from '../../../base/reports/window/tabbed-screen.ts'
import { INSTRUMENT_USES } from '../../instruments/window/uses.ts'
import { coatingFindings } from '../common/coating-findings.ts'
import { installCoatingSystems, systemsTab } from './coating-systems.ts'
import { installCoatingDemo } from './demo.ts'
import { boardTab } from './item-board.ts'
import { coatingRow, installCoatingReports, reportsTab } from './reports.ts'

/**
 * Meant to run once: sheets, flags and instrument uses are pushed onto shared lists, and a second
 * call would enter them twice.
 */
export function installCoatings(): void {
  tabbedScreen({
    screen: 'coatings',
    label: 'Coatings',
    icon: 'coatings',
    section: 'Field QC',
    place: 50,
    heading: 'Coatings inspection',
    text: 'Coating inspection reports: surface preparation and profile, ambient readings with the dew point worked out, dry film thickness per coat checked to SSPC-PA 2 against the specified range, and holiday testing.',
    buttons: html`<button class="button" data-act="csys-new">Add coating system</button>
      <button class="button main-action" data-act="coat-new">New coating report</button>`,
    tabs: [
      { key: 'reports', label: () => 'Reports', draw: reportsTab },
      { key: 'board', label: () => 'Item status board', draw: boardTab },
      { key: 'systems', label: () => `Coating systems (${db.coatSystems.length})`, draw: systemsTab },
    ],
    workbook: { what: 'Coating reports', sheets: coatingSheets },
  })
  installCoatingReports()
  installCoatingSystems()
  installCoatingDemo()
  // Wrapped in a function so that the reports are read when a workbook is made. Without reports it
  // adds no sheet, while the workbook of the screen itself gets its sheet even then.
  EXT.sheets.push(() => (mine('coatings').length > 0 ? coatingSheets() : []))
  // The day is asked for at each call, so an app left open overnight judges by the new date.
  EXT.flags.push(() => coatingFindings(mine('coatings'), db.equipment, today()))
  // Reads the reports of all projects, not just those of mine, and hands on the projectId with
  // each use. A report with gauges 'DFT-01, HD-01' gives two uses, both opening that report.
  INSTRUMENT_USES.push(() =>
    db.coatings.flatMap(({ id, ref, date, projectId, gauges }) =>
      listed(gauges).map(equip => ({
        ...{ equip, kind: 'Coating report', ref, date, projectId },
        opens: ['coat-edit', id] as const,
      })),
    ),
  )
}

const coatingSheets = () => [{ name: 'Coatings', rows: mine('coatings').map(coatingRow) }]
