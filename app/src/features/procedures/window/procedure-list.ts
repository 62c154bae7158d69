// The procedures, their qualification records and the welder tests that were written here.

import { plainOrder } from '../../../base/kernel/common/text.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, type Empty, register } from '../../../base/page/register.ts'
import { withInchMark } from '../../../trade/measures.ts'
import { CODES } from '../../../trade/welding-codes.ts'
import { processNames } from '../common/process-rows.ts'
import type { PqrRecord, ProcedureRecord, WpsDocRecord } from '../common/records.ts'
import { basisOf } from '../common/wps-checks.ts'
import { type Kind, type PaperOf, papers, supportingPqrs, WB_NAME, wb, wbStatus } from './papers.ts'

/**
 * Ties each tab to the record type of its own papers, so a column of the welder tests cannot read
 * a field that only a PQR has.
 */
type Columns = { [K in Kind]: Column<PaperOf[K]>[] }

/**
 * This column and the next two take the common `ProcedureRecord`, which lets tabs of different
 * record types share them. A record without a code gets an empty cell.
 */
const code = { label: 'Code', cell: ({ code }: ProcedureRecord) => code && CODES[code]?.short }
const processes = { label: 'Processes', cell: (paper: ProcedureRecord) => processNames(paper.processes).join(' / ') }
const tested = { label: 'Tested', cell: ({ date }: ProcedureRecord) => date }

/**
 * The columns of each tab in the order they appear. A paper without a number shows a dash in its
 * first cell, so that its row does not start blank.
 */
const COLUMNS: Columns = {
  wps: [
    { label: 'WPS', cell: ({ number }) => number || '—' },
    { label: 'Rev', cell: ({ rev }) => rev },
    code,
    processes,
    { label: 'Thickness', cell: thicknessCell },
    { label: 'Qualified by', cell: qualifiedBy, style: 'wide' },
    { label: 'Status', cell: wps => wbStatus('wps', wps) },
  ],
  pqr: [
    { label: 'PQR', cell: ({ number }) => number || '—' },
    code,
    processes,
    {
      label: 'Base metals',
      // With one metal given, its specification stands alone, without the "to".
      cell: ({ base1, base2 }) => [base1?.spec, base2?.spec].filter(Boolean).join(' to '),
      style: 'wide',
    },
    { label: 'Coupon', cell: couponCell, style: 'wide' },
    tested,
    { label: 'Result', cell: pqr => wbStatus('pqr', pqr) },
  ],
  wpq: [
    { label: 'Test', cell: ({ number }) => number || '—' },
    { label: 'Welder', cell: ({ stamp, welderName }) => html`<b>${stamp}</b> ${welderName}`, style: 'wide' },
    code,
    processes,
    { label: 'Position', cell: ({ position }) => position },
    tested,
    { label: 'Result', cell: wpq => wbStatus('wpq', wpq) },
  ],
}

/**
 * The short form for a list: 0.188 and 1 give `0.188"–1"`, and an open top reads "Unl.". An end
 * that is missing is marked `?"`; with both missing the cell stays empty.
 */
function thicknessCell({ thkMin, thkMax }: WpsDocRecord): string {
  if (!thkMin && !thkMax) return ''
  const most = /^unlimited$/i.test(thkMax ?? '') ? 'Unl.' : withInchMark(thkMax) || '?"'
  return `${withInchMark(thkMin) || '?"'}–${most}`
}

/**
 * Here the PQRs are looked up for each row with `supportingPqrs`; a WPS that has none yet gets an
 * empty cell.
 */
function qualifiedBy(wps: WpsDocRecord): string {
  const basis = basisOf(wps)
  if (basis === 'swps') return `SWPS ${wps.swps?.designation ?? ''}`
  if (basis === 'prequalified') return 'Prequalified'
  return supportingPqrs(wps)
    .map(({ number }) => number)
    .join(', ')
}

/**
 * A pipe is described by its diameter, a plate by the word: 6.625 and 0.28 read `6.625" OD ×
 * 0.28"`. Measures not yet entered show as `?"`.
 */
function couponCell({ coupon }: PqrRecord): string {
  if (!coupon) return ''
  const form = coupon.form === 'plate' ? 'Plate' : `${withInchMark(coupon.od) || '?"'} OD`
  return `${form} × ${withInchMark(coupon.thk) || '?"'}`
}

const EMPTY: Record<Kind, Empty> = {
  wps: {
    text: 'No WPS written here yet. Qualify a PQR first, then write the WPS from it — or start a WPS and attach an existing PQR.',
    buttons: [['New WPS', 'wb-new']],
  },
  pqr: {
    text: 'No PQR yet. Start one from a common procedure and change what differs.',
    buttons: [['New PQR', 'wb-new']],
  },
  wpq: {
    text: "No welder tests yet. Record a test and Tolvex works out the welder's qualified ranges.",
    buttons: [['New Welder test (WPQ)', 'wb-new']],
  },
}

/**
 * The order of the keys is the order of the tabs, since `wbList` builds the chips from them.
 */
const TABS: Record<Kind, string> = { wps: 'WPS', pqr: 'PQR', wpq: 'Welder tests' }

/**
 * Everything follows `wb.tab`: the name on the main button, the chip that is marked and the table
 * below. The upload button appears among the PQRs only. The counts on the chips are taken from
 * `papers` at each call.
 */
export function wbList(): Html {
  return html`${screenHead(
    'Procedure builder',
    'Write PQRs, WPSs and welder qualification records to ASME IX, AWS D1.1 or API 1104. Tolvex works out what each test qualifies, keeps the WPS inside its PQR, prints the documents, and files them in the WPS register and welder records.',
    html`${wb.tab === 'pqr' && html`<button class="button" data-act="pqr-upload">Upload PQR PDFs</button>`}<button class="button main-action" data-act="wb-new">New ${WB_NAME[wb.tab]}</button>`,
  )}
  <div class="toolbar">${chips(
    'wb-tab',
    wb.tab,
    (Object.keys(TABS) as Kind[]).map(tab => [tab, TABS[tab], papers(tab).length]),
  )}</div>
  ${table(wb.tab)}`
}

/**
 * Draws the tab for any of the three kinds. The arguments of `plainOrder` are swapped to put the
 * latest date first; a paper without a date counts as an empty string and goes to the end.
 * `toSorted` returns a new array, so the one from `papers` keeps its order.
 */
function table<K extends Kind>(kind: K): Html {
  return register({
    id: `${kind}Papers`,
    label: TABS[kind],
    columns: COLUMNS[kind] as Column<PaperOf[K]>[],
    rows: papers(kind).toSorted((a, b) => plainOrder(b.date ?? '', a.date ?? '')),
    open: 'wb-open',
    empty: EMPTY[kind],
  })
}
