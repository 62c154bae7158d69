// The printed traveler goes with the spool through the shop: what is known of it, and room to sign each step by hand.
import { today } from '../../../base/kernel/common/days.ts'
import { NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { Html, html, type Value } from '../../../base/page/html.ts'
import { qrSvg } from '../../../base/page/qr-code.ts'
import { toast } from '../../../base/page/toast.ts'
import { PRODUCT } from '../../../base/product.ts'
import { exportName, inFileName } from '../../../base/reports/common/file-name.ts'
import { saveSheets } from '../../../base/reports/window/report-page.ts'
import { withInchMark } from '../../../trade/measures.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { spCode } from '../common/field-link.ts'
import { drawingsOf } from '../common/spool-welds.ts'
import type { StepState } from '../common/steps-from-log.ts'
import type { Traveler, TravelerStep } from '../common/travelers.ts'
import { shownTravelers, travelerOf } from './travelers.ts'

/**
 * Shared by the single print and the print of the list. All travelers go into one document, a
 * section for each, and an empty list ends in a message instead of a file.
 */
async function spPdf(travelers: readonly Traveler[], suggestedName: string): Promise<void> {
  if (travelers.length === 0) return toast('No spools to print')
  // The style is wrapped as Html because it is ready markup, not text to be shown.
  const page = html`<!doctype html><html lang="en"><head><meta charset="utf-8"><title>Spool travelers</title>
    <style>${new Html(STYLE)}</style></head><body>${travelers.map(spTravelerPage)}</body></html>`
  await saveSheets(suggestedName, page.toString(), `${plural(travelers.length, 'traveler')} saved`)
}

/**
 * Builds one section, which the style puts on a sheet of its own. The welds are sorted into a new
 * array by number, so the traveler's own order stays as it was; without welds a single row spans
 * the table and says so.
 */
function spTravelerPage(traveler: Traveler): Html {
  const { spool, welds, steps } = traveler
  const { name, client, site } = proj()
  // Drops empty parts before joining, so a spool with a material but no size prints no stray dot.
  const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' · ')
  return html`<section>
    <header><div><p class="client">${joined(client, site)}</p><p>SPOOL TRAVELER</p><h1>${spool.spoolNo}</h1><p>${name}</p></div>
      <div class="code">${qrSvg(spCode(spool, welds))}</div></header>
    <table class="facts"><tbody>
      ${facts(['Drawing', spool.drawing || drawingsOf(welds)], ['System', spool.system], ['Line class', spool.lineClass])}
      ${facts(['Size / material', joined(withInchMark(spool.size), spool.material)], ['Coating', spool.coating || 'None'], ['Need by', spool.needBy])}
      ${facts(['Welds', welds.length], ['Ship to', spool.shipTo], ['Printed', today()])}
    </tbody></table>
    ${spool.hold?.on && html`<p class="held">ON HOLD — ${spool.hold.reason}</p>`}
    <table class="steps"><thead><tr><th>#</th><th>Step</th><th>Status (Tolvex)</th><th>Initials</th><th>Date</th><th>Remarks</th></tr></thead>
      <tbody>${steps.map(stepRow)}</tbody></table>
    <table class="welds"><thead><tr>${WELD_HEADINGS.map(heading => html`<th>${heading}</th>`)}</tr></thead>
      <tbody>${
        welds.length > 0
          ? welds.toSorted((a, b) => NUMCMP(a.weldNo, b.weldNo)).map(weldRow)
          : html`<tr><td colspan="${WELD_HEADINGS.length}">No welds in the weld log for this spool yet.</td></tr>`
      }</tbody></table>
    <footer>Keep this traveler with the spool. Initial and date each step as it is completed; QC transfers sign-offs into ${PRODUCT}. Prepared with ${PRODUCT}</footer>
  </section>`
}

/**
 * One call makes one table row. Each call above passes three pairs, which keeps the rows at six
 * cells.
 */
const facts = (...pairs: readonly (readonly [label: string, value: Value])[]): Html =>
  html`<tr>${pairs.map(([label, value]) => html`<th>${label}</th><td>${value}</td>`)}</tr>`

/**
 * A state without an entry here prints no mark, only the step's text.
 */
const MARKS: Partial<Record<StepState, string>> = { done: '✓ ', na: 'N/A ', bad: '✕ ' }

/**
 * Rows are numbered from 1, while the index starts at 0. Initials are printed only for a signature
 * marked done, whereas date and remarks need no such mark. A truck takes the place of the note:
 * with T-77 the remark reads "Ticket T-77" and the note is left out.
 */
const stepRow = ({ stage, state, text, signed }: TravelerStep, at: number): Html =>
  html`<tr><td>${at + 1}</td><td><b>${stage.label}</b></td><td>${MARKS[state]}${text}</td>
    <td>${signed?.done && signed.by}</td><td>${signed?.date}</td><td>${signed?.truck ? `Ticket ${signed.truck}` : signed?.note}</td></tr>`

/**
 * The order must match the cells of weldRow, one for each heading. The row for a spool without
 * welds takes its span from this length.
 */
const WELD_HEADINGS = ['Weld', 'Size', 'Welder', 'Fit-up', 'Welded', 'VT', 'NDE', 'Heat 1 / 2']

/**
 * The NDE cell stays empty unless the weld is selected for it; then it shows method and result, or
 * whichever of them is there. Heats work alike: two are parted by a slash, one stands alone.
 */
const weldRow = (weld: WeldRecord): Html =>
  html`<tr><td><b>${weld.weldNo}</b></td><td>${weld.size}</td><td>${weld.welders}</td><td>${weld.fitUp}</td><td>${weld.weldDate}</td>
    <td>${weld.visual}</td><td>${weld.ndeSelected && [weld.ndeMethod, weld.ndeResult].filter(Boolean).join(' ')}</td>
    <td>${[weld.heat1, weld.heat2].filter(Boolean).join(' / ')}</td></tr>`

/**
 * Each section but the last ends its page, so no blank sheet follows. Table headings repeat when a
 * table runs on to another page, and rows are not split between pages. The steps table has fixed
 * column widths and a least row height, which leaves room to write by hand. A test measures the
 * page margin and the size of the code, so changing either means changing its numbers too.
 */
const STYLE = `
  @page { size: letter; margin: .45in }
  body { margin: 0; color: #000; background: #fff; font: 9pt/1.35 Inter, "Segoe UI", "Helvetica Neue", Arial, sans-serif }
  section:not(:last-child) { break-after: page }
  header { display: flex; justify-content: space-between; align-items: start; gap: 12pt; padding-bottom: 9pt; margin-bottom: 8pt; border-bottom: 2.25pt solid #000 }
  header p, h1 { margin: 0 }
  .client { font-size: 8pt; text-transform: uppercase }
  h1 { font-size: 26pt; line-height: 1.15; overflow-wrap: anywhere }
  .code { flex: none; width: 1.05in; height: 1.05in }
  .code svg { display: block }
  table { width: 100%; margin-bottom: 8pt; border-collapse: collapse }
  th, td { box-sizing: border-box; padding: 2pt 4pt; border: .75pt solid #b4b4b4; text-align: left; vertical-align: top; overflow-wrap: anywhere }
  th { background: #ececec; font-weight: 600 }
  thead { display: table-header-group }
  tr { break-inside: avoid }
  .facts th { width: 11% }
  .steps { table-layout: fixed }
  .steps tbody tr { height: 22px }
  .steps th:nth-child(1) { width: 4% }
  .steps th:nth-child(2) { width: 30% }
  .steps th:nth-child(3) { width: 22% }
  .steps th:nth-child(4) { width: 16% }
  .steps th:nth-child(5) { width: 12% }
  .welds { font-size: 8pt }
  .held { padding: 4pt 6pt; border: 1.5pt solid #c00; color: #c00; font-weight: 700 }
  footer { font-size: 7.5pt; color: #444 }
`

export function installTravelerPages(): void {
  // The spool is looked up at the click; if it is gone by then, nothing happens.
  EXT.actions['sp-pdf'] = async ({ dataset }) => {
    const traveler = travelerOf(dataset.id)
    if (traveler) await spPdf([traveler], `Spool traveler ${inFileName(traveler.spool.spoolNo)}.pdf`)
  }
  // Prints what the list shows after its filters and in its order, the same rows that the number
  // on the button counts.
  EXT.actions['sp-pdf-all'] = () => spPdf(shownTravelers(), exportName(proj().name, 'spool travelers', today(), 'pdf'))
}
