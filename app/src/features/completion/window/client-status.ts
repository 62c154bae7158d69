// The client status page: the project's quality on one web page of its own, to send along or to post.

import { today, validDate } from '../../../base/kernel/common/days.ts'
import { percentOf } from '../../../base/kernel/common/percent.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { headButtons } from '../../../base/kernel/window/screen.ts'
import { Html, html, type Value } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { PRODUCT } from '../../../base/product.ts'
import { exportName } from '../../../base/reports/common/file-name.ts'
import { isOpen, isSoon } from '../../itp/common/requests.ts'
import { packsInOrder } from '../../test-packs/window/packs.ts'
import { isExamined, isReject } from '../../welding/common/results.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { doneText, type SystemCheck } from '../common/systems.ts'
import { completionOf, mcStatus, mcSystems } from './completion-state.ts'

/**
 * Builds the whole page as one string with its styles inside, so that the saved file needs no
 * other file beside it. A section without anything to show gives false and leaves out its heading
 * too.
 */
function clientStatusHtml(): string {
  const { name, client, site } = proj()
  // The styles are wrapped in `Html` to go in as ready markup, unlike the project's name and site,
  // which are passed as plain values.
  return html`<!doctype html><html lang="en"><head><meta charset="utf-8">
    <meta name="viewport" content="width=device-width, initial-scale=1"><title>${name} — QC status ${today()}</title>
    <style>${new Html(STYLE)}</style></head><body>
    <p class="muted">${[client, site].filter(Boolean).join(' · ')}</p>
    <h1>${name} — quality status</h1>
    <p class="muted">As of ${today()}. Read-only summary prepared with ${PRODUCT}.</p>
    ${tiles()}${systems()}${testPacks()}${inspections()}${ncrs()}${punchList()}</body></html>`.toString()
}

function tiles(): Html {
  const welds = pWelds()
  const packs = mine('testPacks')
  // The repair rate is a share of the examined welds and not of all welds, so those still waiting
  // for NDE do not make it look better.
  const examined = welds.filter(isExamined)
  // False stands for "nothing examined yet", which avoids dividing by zero and shows as a dash.
  // With 40 examined welds, 3 rejected ones give 7.5% and the bad colour, while 2 give 5.0% and
  // still the good one, as the limit itself passes. The comparison uses the figure before
  // rounding.
  const rejected = examined.length > 0 && (examined.filter(isReject).length / examined.length) * 100
  const accepted = welds.filter(({ visual }) => visual === 'Accept').length
  const tile = (label: string, value: Value, state = '') =>
    html`<div class="tile"><span>${label}</span><b class="${state}">${value}</b></div>`
  // The two percentages show a dash where there is nothing to divide by; the tiles that count show
  // their zeros.
  return html`<div class="tiles">
    ${tile('Welds', `${welds.filter(({ weldDate }) => validDate(weldDate)).length} / ${welds.length}`)}
    ${tile('Visual accepted', welds.length > 0 ? `${percentOf(accepted, welds.length, 0)}%` : '—')}
    ${tile('NDE examined', examined.length)}
    ${rejected === false ? tile('Repair rate', '—') : tile('Repair rate', `${rejected.toFixed(1)}%`, rejected > 5 ? 'bad' : 'good')}
    ${tile('Test packs accepted', `${packs.filter(({ status }) => status === 'Accepted').length} / ${packs.length}`)}
    ${tile('Open NCRs', mine('ncrs').filter(({ status }) => status !== 'Closed').length)}</div>`
}

/** A row of one cell goes across the table; without rows there is no table. */
const table = (heading: string, headings: readonly string[], rows: readonly (readonly Value[])[]): Html | false =>
  rows.length > 0 &&
  html`<h2>${heading}</h2><div class="scroll"><table><thead><tr>${headings.map(name => html`<th>${name}</th>`)}</tr></thead>
    <tbody>${rows.map(row => html`<tr>${row.map(cell => html`<td ${row.length === 1 && html`colspan="${headings.length}"`}>${cell}</td>`)}</tr>`)}</tbody></table></div>`

function systems(): Html | false {
  // Takes either certificate, and a dash stands for one that has not been signed.
  const signed = (certificate: { date: string } | undefined): Value =>
    certificate ? html`<span class="good">✓ ${certificate.date}</span>` : '—'
  return table(
    'Systems',
    ['System', 'Welds done', 'NDE open', 'Test packs', 'A punch open', 'MC', 'Handover'],
    mcSystems().map(system => {
      // Worked out once for the row, as four of its cells read from it.
      const checks = mcStatus(system)
      // The exclamation mark relies on `mcStatus` giving these keys for each system. If one of
      // them were renamed or dropped there, the page would fail here rather than show an empty
      // cell.
      const check = (k: SystemCheck['k']) => checks.find(one => one.k === k)!
      // A system has no record until something is recorded for it, hence the optional access in
      // the last two cells.
      const record = completionOf(system)
      return [
        html`<b>${system}</b>`,
        doneText(check('welds')),
        check('nde').open.length || '—',
        doneText(check('packs')),
        check('punchA').open.length || '—',
        signed(record?.mc),
        signed(record?.ho),
      ]
    }),
  )
}

/**
 * The last column shows the planned date for as long as a pack has no test date.
 */
const testPacks = (): Html | false =>
  table(
    'Test packs',
    ['Pack', 'System', 'Status', 'Test date'],
    packsInOrder().map(({ number, system, status, testDate, planned }) => [
      number,
      system,
      status,
      testDate || planned,
    ]),
  )

/**
 * The 14 days in the heading are plain text, while `isSoon` sets the actual limit, so a change to
 * one needs the same change to the other. Sorting happens on the filtered copy and leaves the
 * project's own list in its order.
 */
const inspections = (): Html | false =>
  table(
    'Inspections in the next 14 days',
    ['Date', 'Request', 'Activity', 'Point', 'Status'],
    mine('requests')
      .filter(request => isOpen(request) && isSoon(request, today()))
      .sort((a, b) => plainOrder(a.date, b.date))
      .map(({ date, time, ref, activity, point, status }) => [`${date} ${time}`, ref, activity, point, status]),
  )

/**
 * Tells three cases apart: a project without NCRs gets no section, one whose NCRs are all closed
 * gets a line that says so, and otherwise the open ones are listed.
 */
function ncrs(): Html | false {
  const all = mine('ncrs')
  const open = all.filter(({ status }) => status !== 'Closed')
  const rows = open.map(({ ref, date, title, disposition, status }) => [ref, date, title, disposition, status])
  // A row of a single cell, which `table` stretches across the five columns.
  const none = [html`<span class="good">All NCRs closed</span>`]
  return table(
    'Nonconformance reports',
    ['NCR', 'Raised', 'Title', 'Disposition', 'Status'],
    all.length > 0 && rows.length === 0 ? [none] : rows,
  )
}

/**
 * Closed items still count towards having a list, so a project with 5 closed A items and nothing
 * else reads "A: 0 open of 5", followed by zeros for B and C.
 */
function punchList(): Html | false {
  const all = mine('punch')
  if (all.length === 0) return false
  const counts = ['A', 'B', 'C'].map(letter => {
    const items = all.filter(({ category }) => category === letter)
    return `${letter}: ${items.filter(({ status }) => status !== 'Closed').length} open of ${items.length}`
  })
  return html`<h2>Punch list</h2><p>${counts.join(' · ')}</p>`
}

/**
 * Only the third column of a table may wrap, which is where the long texts such as an NCR's title
 * stand. On a screen a wide table scrolls within its box; paper cannot scroll, so print shows the
 * overflow. The basis of 26% puts three tiles in a printed row, since four would need 104%, and
 * the six tiles fill two rows.
 */
const STYLE = `
  body { max-width: 1000px; margin: 0 auto; padding: 24px 16px; color: #1a1f26; background: #fff; font: 15px/1.5 system-ui, sans-serif }
  h1 { margin: 0; font-size: 26px }
  h2 { margin: 28px 0 8px; font-size: 18px; break-after: avoid }
  p { margin: 4px 0 }
  .muted { color: #5c6672 }
  .good { color: #1d7a3e }
  .bad { color: #b3261e }
  .tiles { display: flex; flex-wrap: wrap; gap: 12px; margin-top: 20px }
  .tile { display: flex; flex: 1 0 100px; flex-direction: column; justify-content: space-between; padding: 12px; border: 1px solid #d5d9df; border-radius: 6px }
  .tile span { color: #5c6672; font-size: 13px }
  .tile b { font-size: 22px; white-space: nowrap }
  .scroll { overflow-x: auto }
  table { width: 100%; border-collapse: collapse; font-size: 14px }
  th, td { padding: 6px 10px; border-bottom: 1px solid #d5d9df; text-align: left }
  th { color: #5c6672; font-weight: 600 }
  td:not(:nth-child(3)) { white-space: nowrap }
  tr { break-inside: avoid }
  @media (max-width: 500px) {
    table { font-size: 12.5px }
    th, td { padding: 6px 10px 6px 0 }
  }
  @page { margin: 14mm; @bottom-right { content: "Page " counter(page) " of " counter(pages); color: #5c6672; font: 10px sans-serif } }
  @media print {
    body { padding: 0; font-size: 13px }
    table { font-size: 12px }
    .tile { flex-basis: 26% }
    .scroll { overflow: visible }
  }
`

/**
 * The page is built at the moment of saving, so it is a snapshot that later changes to the project
 * do not reach.
 */
async function saveStatus(): Promise<void> {
  const saved = await askHost('file:saveText', {
    suggestedName: exportName(proj().name, 'QC status', today(), 'html'),
    content: clientStatusHtml(),
    ext: 'html',
    label: 'Web page',
  })
  // Without a saved file, as when the host answers with nothing, no message appears.
  if (saved) toast('Client status page saved — send it as an attachment or post it on the project site')
}

export function installClientStatus(): void {
  EXT.actions['client-status'] = saveStatus
  // The function is asked for a screen and gives false for others than `client`. The button's
  // `data-act` has to equal the action's key above.
  headButtons.add(
    screen =>
      screen === 'client' &&
      html`<button class="button" data-act="client-status" title="A read-only web page with progress, systems, test packs, NCRs and the inspection look-ahead">Client status page</button>`,
  )
}
