// The welders that all projects share: their qualifications, and whether each is still current.
import { NUMCMP } from '../../kernel/common/text.ts'
import { db } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { screenHead } from '../../kernel/window/screen.ts'
import { type Html, html } from '../../page/html.ts'
import type { WelderRecord } from '../common/records.ts'
import { continuityLog } from './continuity-log.ts'
import { type ContinuityRow, continuityRows, statusTag } from './continuity-rows.ts'
import { diaTip, docLink } from './register-cells.ts'

function weldersView(): Html {
  // The sort works on a copy, so db.welders itself keeps its stored order.
  const welders = db.welders.toSorted((a, b) => NUMCMP(a.stamp, b.stamp))
  return html`${screenHead(
    'Welders',
    'Shared across all projects. Continuity rolls forward with every weld and continuity entry in the process: due = last use + the continuity period.',
    html`<button class="button main-action" data-act="add-welder">Add welder</button>`,
  )}
  <div class="table-box"><table>
    <thead><tr><th>Stamp</th><th>Name</th><th>Process</th><th>WPQ no.</th><th class="number">Max thk (in)</th><th>Diameter</th>
      <th>Positions</th><th>F-No</th><th>Qualified</th><th>Last activity</th><th>Continuity due</th>
      <th><span class="unseen">Status</span></th><th><span class="unseen">WPQ</span></th></tr></thead>
    <tbody>${welders.map(welderRows)}</tbody>
  </table>
  ${welders.length === 0 && html`<p class="empty">No welders yet. Add one by hand.</p>`}</div>
  ${continuityLog()}`
}

/**
 * A welder takes as many table rows as it has continuity rows. With three, the first shows stamp
 * and name and the other two leave those cells blank. All of them carry the same data-id, so a
 * click on a later row still opens this welder.
 */
function welderRows(welder: WelderRecord): Html {
  const rows = continuityRows(welder)
  const who = html`<td><button class="row-name">${welder.stamp}</button></td><td>${welder.name}</td>`
  // Without a second argument the row counts as the first one and shows who the welder is, which
  // the row for a welder without qualifications relies on.
  const row = (cells: Html, at = 0) =>
    html`<tr data-act="edit-welder" data-id="${welder.id}">${at === 0 ? who : html`<td></td><td></td>`}${cells}</tr>`
  // Two cells for the welder, the dash and ten blanks make 13, the number of headings in
  // weldersView.
  if (rows.length === 0) return row(html`<td>—</td>${Array.from({ length: 10 }, () => html`<td></td>`)}`)
  return html`${rows.map((status, at) => row(qualification(status), at))}`
}

/**
 * Eleven cells in the order of the headings from Process on. A new column needs a heading, a cell
 * here and one more blank in the row for a welder without qualifications.
 */
const qualification = (row: ContinuityRow): Html =>
  html`<td>${row.process}</td><td>${row.wpqNo}</td><td class="number">${row.maxThk}</td>
    <td title="${diaTip(row.diaQual)}">${row.diaQual}</td><td>${row.positions}</td><td>${row.fNo}</td>
    <td>${row.qualDate}</td><td>${row.last}</td>
    <td>${row.due} ${
      row.assumed &&
      html`<span class="tag" title="No records between the ${row.qualDate} test and the first recorded use on ${row.assumed}. Continuity is taken as unbroken; set 'Continuity verified to' on the welder if you have the records.">assumed</span>`
    }</td>
    <td>${row.process && statusTag(row)}</td><td>${docLink(row.doc)}</td>`

/**
 * The view is handed over as a function, so db.welders is read afresh at every draw.
 */
export function installWelders(): void {
  EXT.views.welders = { draw: weldersView, label: 'Welders', icon: 'welders', section: 'Welding QC', place: 40 }
}
