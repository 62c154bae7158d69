// One inspection and test plan, with what can be done at its stage.
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render, screenHead } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { sigBadges } from '../../quality/window/signatures.ts'
import { specTag } from '../../specs/common/spec-tag.ts'
import type { ItpRecord, ItpStatus } from '../common/records.ts'
import { statusTag } from './itp-list.ts'
import { ITP_STATUS, isApplied, it, itpTabs } from './itp-state.ts'

/**
 * A button is shown when the plan's status is in its list, so what can be done at a stage is
 * decided by the table below and not by conditions in the drawing.
 */
interface StageButton {
  action: string
  label: string
  at: readonly ItpStatus[]
  isMain?: boolean
  /** Offered only while the plan is not the project's own. */
  toApply?: boolean
  tip?: string
}

/**
 * The order here is the order on the screen. The action itp-apply stands twice, as the main step
 * for an approved plan and as a plain shortcut with a tip for a draft. An approved plan that is
 * already applied keeps Details, PDF, Excel and New revision.
 */
const BUTTONS: readonly StageButton[] = [
  { action: 'itp-details', label: 'Details', at: ['draft', 'issued', 'returned', 'approved'] },
  { action: 'itp-pdf', label: 'PDF', at: ['draft', 'issued', 'returned', 'approved'] },
  { action: 'itp-xlsx', label: 'Excel', at: ['draft', 'issued', 'returned', 'approved'] },
  { action: 'itp-issue', label: 'Email to client for approval', at: ['draft', 'returned'], isMain: true },
  { action: 'itp-markup', label: 'Import client markup', at: ['issued'], isMain: true },
  { action: 'itp-approve', label: 'Mark approved', at: ['issued', 'returned'] },
  { action: 'itp-apply', label: 'Apply to project', at: ['approved'], isMain: true, toApply: true },
  { action: 'itp-revise', label: 'New revision', at: ['issued', 'approved'] },
  {
    action: 'itp-apply',
    label: 'Apply to project now',
    at: ['draft'],
    toApply: true,
    tip: 'Use this ITP on the project now, without client approval',
  },
]

/**
 * Draws the head with its buttons, the tab chips, the body of the chosen tab, and the signatures
 * below it whichever tab is open.
 */
export function itpDetail(itp: ItpRecord): Html {
  const { specId, docNo, rev, title, status } = itp
  const spec = db.specs.find(({ id }) => id === specId)
  // The remembered key may be unset or belong to no tab, and then the first one is drawn. At least
  // one tab must have been installed by this time.
  const tab = itpTabs.find(({ key }) => key === it.tab) ?? itpTabs[0]!
  // Two tests: the status must be listed, and a button marked toApply drops out once the plan is
  // applied.
  const offered = BUTTONS.filter(({ at, toApply }) => at.includes(status) && !(toApply && isApplied(itp)))
  return html`<p><button class="link" data-act="itp-back">← ITPs</button></p>
  ${screenHead(
    `${docNo} Rev ${rev}`,
    html`${title}${spec && ` · from ${specTag(spec)}`} ${statusTag(itp)} ${isApplied(itp) && html`<span class="tag good">applied to project</span>`}`,
    offered.map(
      ({ action, label, isMain, tip }) =>
        html`<button class="button ${isMain && 'main-action'}" data-act="${action}" ${tip && html`title="${tip}"`}>${label}</button>`,
    ),
  )}
  <div class="toolbar">${chips(
    'itp-tab',
    tab.key,
    itpTabs.map(({ key, label }) => [key, label(itp)]),
  )}</div>
  ${tab.draw(itp)}
  ${sigBadges('itp', itp.id)}`
}

/**
 * Newest first. Entries are appended as they happen, and toReversed works on a copy, so the stored
 * order stays as it is; itpHtml relies on it to find when a revision began. A status without a
 * label is shown as its raw word.
 */
const history = ({ history }: ItpRecord): Html => html`<div class="table-box"><table>
    <thead><tr><th>Rev</th><th>Status</th><th>Date</th><th>Note</th></tr></thead>
    <tbody>${history
      .toReversed()
      .map(
        ({ rev, status, date, note }) =>
          html`<tr><td>${rev}</td><td>${ITP_STATUS[status] ?? status}</td><td>${date}</td><td class="wrap">${note}</td></tr>`,
      )}</tbody></table></div>`

export function installItpDetail(): void {
  itpTabs.push({ key: 'history', label: () => 'History', draw: history })
  // Without an id no plan is found, so the view draws the list. The tab is left as it was.
  EXT.actions['itp-back'] = () => {
    it.id = undefined
    render()
  }
  // Each chip carries the key of its tab in data-v; without one the table of activities is chosen.
  EXT.actions['itp-tab'] = chip => {
    it.tab = chip.dataset.v ?? 'itp'
    render()
  }
}
