// The page of a printed WPS, PQR or welder test: its head, its tables and the line at its foot.
import { PRODUCT } from '../../../kernel/common/product.ts'
import { Html, html, type Value } from '../../../page/html.ts'
import { metaTable } from '../../../reports/window/report-parts.ts'
import { RPT_CSS } from '../../../reports/window/report-style.ts'
import { codeOf } from '../../common/codes.ts'
import { filler } from '../../common/fillers.ts'
import { fNoOf } from '../../common/process-rows.ts'
import type { BaseMetalBlock, ProcedureRecord, ProcessRow } from '../../common/records.ts'

/** A label and its value; a row without a value at all is left out, an empty one shows a dash. */
export type Line = readonly [label: string, value: Value]

/**
 * What wbShell needs for one paper. The lines of meta follow the document number in the head, so
 * they need not repeat it.
 */
interface Page {
  title: string
  docNo: string
  meta: readonly Line[]
  body: Html
  record: ProcedureRecord
}

/**
 * Returns a whole document as a string, with its styles inside, so that it needs no stylesheet of
 * the app. The record supplies the company and the code named in the head.
 */
export function wbShell({ title, docNo, meta, body, record }: Page): string {
  // The styles are wrapped in Html so that they go in as they are, with their quotes and ">"
  // intact. STYLE comes after RPT_CSS, so its rules win where both are equally specific.
  const page = html`<html lang="en"><head><meta charset="utf-8"><title>${docNo}</title>
    <style>${new Html(RPT_CSS + STYLE)}</style></head>
  <body class="procedure"><header class="report-head">
      <div><div class="company">${record.company}</div><h1>${title}</h1><div>${codeOf(record).name}</div></div>
      <aside><b>${PRODUCT}</b>${metaTable([['Document', docNo], ...meta])}</aside>
    </header>
    ${body}
    <footer>Qualified ranges are worked out by ${PRODUCT} from the clauses referenced, as paraphrased summaries. The edition of the code named in the contract governs; the signatories are responsible for the content.</footer>
  </body></html>`
  // The doctype must come first in the document, or a browser lays the page out in quirks mode.
  return `<!doctype html>${page}`
}

/** A form fills the sheet: everything a little smaller than in a report that is read as text. */
const STYLE = `
  .procedure { font-size: 9pt }
  .procedure h2 { font-size: 9.5pt; margin: 5pt 0 0; padding: 2pt 4pt; text-transform: uppercase; letter-spacing: 0.03em;
    background: #e6e4e0; border: 0.75pt solid #b5b5b5; border-bottom: 0; display: flex; justify-content: space-between }
  .procedure h2 small { font-weight: normal; text-transform: none; letter-spacing: 0 }
  .procedure table { font-size: 8.5pt }
  .procedure .report-head aside { max-width: 45% }
  .procedure .company { font-variant: small-caps; font-size: 11pt; letter-spacing: 0.03em }
  .halves { display: grid; grid-template-columns: 1fr 1fr; gap: 0 8pt }
  .halves > div { display: flex; flex-direction: column; min-width: 0 }
  .halves table { flex: 1 }
  .procedure th, .procedure td { overflow-wrap: break-word; padding: 1.6pt 4pt }
  table.values td:first-child { width: 38%; color: #4d4d4d }
  table.wide-values td:first-child { width: 19% }
  table.processes { font-size: 7.5pt }
  .procedure table.processes :is(th, td) { padding: 1.6pt 3pt }
  .procedure table.sign { margin-top: 0 }
  .closing { break-inside: avoid }
  footer { margin-top: 5pt; font-size: 7pt; color: #6b6b6b }
`

/** What the signatories declare, on one sheet with their signatures. */
export const statement = (tested: string, record: ProcedureRecord, signatures: Html): Html =>
  html`<div class="closing"><p>We certify that the statements in this record are correct and that the ${tested} were prepared, welded and tested in accordance with the requirements of ${codeOf(record).short}.</p>
    ${signatures}</div>`

/** A titled block; forms after ASME IX name the paragraph that it answers. */
export const section = (title: string, content: Value, record?: ProcedureRecord, clause?: string): Html =>
  html`<h2>${title}${record && clause && codeOf(record).id === 'asme' && html`<small>${clause}</small>`}</h2>${content}`

/**
 * Each side gets a div of its own because the grid has two columns: without it, a heading and its
 * table would land in separate cells.
 */
export const halves = (left: Html, right: Html): Html =>
  html`<div class="halves"><div>${left}</div><div>${right}</div></div>`

/**
 * Takes false and undefined among the lines, so that a caller can write a condition in front of a
 * line. A wide table gives its labels 19% of the width instead of 38%, for use across the whole
 * sheet.
 */
export const kv = (lines: readonly (Line | false | undefined)[], wide = false): Html =>
  html`<table class="values${wide && ' wide-values'}">${lines.map(
    line => line && line[1] !== undefined && html`<tr><td>${line[0]}</td><td>${line[1] || '—'}</td></tr>`,
  )}</table>`

/**
 * A blank value gives an empty string and not a bare unit, so that callers can drop it or show a
 * dash: "20" with " cfh" gives "20 cfh".
 */
export const withUnit = (value: string | undefined, unit: string): string => (value?.trim() ? `${value}${unit}` : '')

/** "A106 Gr B · P-No 1 Gr 1" */
export function metalText({ spec, p, g }: BaseMetalBlock = {}): string {
  // The group counts within its P-No, so it is left out when there is no P-No. P-No 1 without a
  // group gives "P-No 1", and a block with neither shows its specification alone.
  const pNo = p ? `P-No ${p}${g ? ` Gr ${g}` : ''}` : ''
  return [spec, pNo].filter(Boolean).join(' · ')
}

/**
 * Keeps a heading together with the way to its value, so that procTable draws head and cells from
 * one list and they cannot get out of step.
 */
interface ProcessColumn {
  label: string
  value: (row: ProcessRow) => string | undefined
}

/**
 * A function because the heading of the deposit differs between papers. SFA and A-No are looked up
 * from the filler and are undefined for one that the lookup does not find; the F-No comes from
 * fNoOf, which the support checks use too.
 */
const COLUMNS = (deposit: string): ProcessColumn[] => [
  { label: 'Process', value: row => row.process },
  { label: 'Type', value: row => row.type },
  { label: 'SFA', value: row => filler(row.filler)?.sfa },
  { label: 'AWS class', value: row => row.filler },
  { label: 'F-No', value: fNoOf },
  { label: 'A-No', value: row => filler(row.filler)?.a },
  { label: 'Size', value: row => row.size },
  { label: deposit, value: row => withInchMark(row.deposit) },
  { label: 'Current', value: row => row.current },
  { label: 'Amps', value: row => row.amps },
  { label: 'Volts', value: row => row.volts },
  { label: 'Travel (in/min)', value: row => row.speed },
  {
    label: 'Gas / flow',
    // Parts without a value leave no separator behind: argon with a flow of 20 and nothing else
    // gives "argon · 20 cfh".
    value: ({ gas, flow, transfer, flux }) => [gas, withUnit(flow, ' cfh'), transfer, flux].filter(Boolean).join(' · '),
  },
]

/** 0.25 with its inch mark; "Unlimited" and what has a unit stay as they are. */
export const withInchMark = (length: string | undefined): string =>
  /^[\d./\s-]*\d$/.test(length ?? '') ? `${length}"` : (length ?? '')

/**
 * Draws a row for each process in the order of the record, with the deposit headed as a limit or
 * as the amount welded, as the caller asks.
 */
export function procTable(rows: readonly ProcessRow[], deposit: 'Max. deposit' | 'Deposit'): Html {
  const columns = COLUMNS(deposit)
  return html`<table class="processes"><thead><tr>${columns.map(({ label }) => html`<th>${label}</th>`)}</tr></thead>
    <tbody>${rows.map(row => html`<tr>${columns.map(({ value }) => html`<td>${value(row)}</td>`)}</tr>`)}</tbody></table>`
}
